#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "runtime/iui_controller.h"

namespace ui {
class Button;
}  // namespace ui

namespace client {

class DialogFrame;

void Parse(Words& words, ScreenLayer& layer);  // as in the code

enum class HandleBackButtonResult { Block, PassThrough };

/// What screens and popups have in common: they lie in a layer, come and go in the same way, and take the back key.
/// These parts of a template work by themselves, where it has them:
///
///   <Use template="Dialog" id="frame">   the window around the content; its button and its shade close the view
///   <Button id="close"/>                 the same for a view without such a frame
///   <Button id="background"/>            beside the content; closesByBackground="false" leaves a view open
///   <Animator id="animator">             its flag IsShow lets the view come, and go again
///
/// One without a frame and without that flag fades in as many seconds as `fade` says.
class ViewBase : public Component {
 public:
  ScreenLayer Layer() const { return _layer; }

  virtual void Close() = 0;

  /// Closes it where the player has not asked for that: a tap that comes just too late is not for what lies below.
  void CloseSuddenly();

  /// It has been closed, and is still to be seen. It is in nobody's way then.
  bool IsLeaving() const { return _isLeaving; }

  /// Whether a button could close it now, or once it is shown.
  bool CanClose() const;

  /// Closes it, if a button could do so, too. Tells whether the views below are to get the key as well.
  virtual HandleBackButtonResult HandleBackButton();

 protected:
  ViewBase(ScreenLayer layer, float fade);

  void Come();
  void Leave();

  /// Keeps taps for a moment from what lies below.
  void ShieldPlace();

  OptionalChild<DialogFrame> _frame{"frame"};
  OptionalChild<Animator> _animator{"animator"};
  Setting<bool> _closesByBackground{"closesByBackground", true};

 private:
  bool HasFlag() const;
  Task<> SetFlagSoon();
  Motion Hide();
  Task<> HideAndEnd();

  Setting<ScreenLayer> _layer;
  Setting<float> _fade;
  Button* _close = nullptr;
  Button* _background = nullptr;
  bool _isLeaving = false;
};

}  // namespace client
