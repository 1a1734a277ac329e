#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "runtime/iui_controller.h"

namespace ui {
class Button;
}  // namespace ui

namespace client {

class DialogFrame;

void Parse(Words& words, ScreenLayer& layer);  // accepts the names of the enumerators

enum class HandleBackButtonResult { Block, PassThrough };

/// Returns true if a large view, such as a screen, covers the view that contains this node. Menus must then close,
/// because they are drawn in front of everything else.
bool IsCovered(const Node& node);

/// Base class of screens and popups. Puts them into a layer, shows and hides them, and handles the back button. These
/// parts of a template work without any code:
///
///   <Use template="Dialog" id="frame">   the window around the content; its button and its background close the view
///   <Button id="close"/>                 closes a view without such a frame
///   <Button id="background"/>            behind the content; closes the view, unless closesByBackground="false"
///   <Animator id="animator">             its flag IsShow shows and hides the view
///
/// A view that has neither a frame nor this flag fades in and out within `fadeSeconds`.
class ViewBase : public Component {
 public:
  ScreenLayer Layer() const { return _layer; }

  virtual void Close() = 0;

  /// Closes a view that the player did not choose to close. Briefly blocks taps, so that one meant for this view does
  /// not hit the view behind it.
  void CloseAndBlockTaps();

  /// True during the closing animation, when the view no longer reacts to touches.
  bool IsClosing() const { return _isClosing; }

  /// Returns true if the player can close the view with its close button or by tapping the background.
  /// This can be called before the view is shown.
  bool CanClose() const;

  /// Closes the view if CanClose returns true. The result determines whether the views behind it receive the back
  /// button, too.
  virtual HandleBackButtonResult HandleBackButton();

 protected:
  ViewBase(ScreenLayer layer, float fadeSeconds);

  void AnimateIn();
  void BeginClosing();

  /// Briefly blocks taps on the views behind this one.
  void BlockTapsBelow();

  OptionalChild<DialogFrame> _frame{"frame"};
  OptionalChild<Animator> _animator{"animator"};
  Setting<bool> _closesOnBackgroundClick{"closesByBackground", true};

 private:
  bool HasShowFlag() const;
  Task<> SetShowFlagInNextFrame();
  Motion Hide();
  Task<> HideAndDestroy();

  Setting<ScreenLayer> _layer;
  Setting<float> _fadeSeconds;
  Button* _viewCloseButton = nullptr;
  Button* _background = nullptr;
  bool _isClosing = false;
};

}  // namespace client
