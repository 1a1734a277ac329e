#pragma once

#include "client.h"
#include "countdown_timer.h"
#include "engine/ui/keyboard.h"
#include "localized_text.h"

namespace client {

/// The frame around the content of a dialog: background, title and close button. Moves up to make room for the
/// on-screen keyboard. See DialogBase.
class DialogFrame : public Component {
 public:
  DialogFrame();

  void OnStart() override {
    _animator->Set("IsShow", true);
    MakeNode(*GetScope(), "DialogShield", *this);  // briefly blocks taps that were meant for the previous view
  }
  void ShowWithoutAnimation() { _animator->Set("IsShow", true).Complete(); }  // for a dialog that replaces another one
  Motion Hide() { return _animator->Set("IsShow", false); }

  LocalizedText& Title() const { return *_title; }
  Button& CloseButton() const { return *_closeButton; }
  Button& Background() const { return *_background; }

  /// Shows a countdown in place of the close button. The button appears when the countdown ends.
  void ShowCloseButtonAfter(int seconds);
  void ShowCloseButton(bool isShown);

 private:
  void OnKeyboardHeightChanged(float keyboardHeight);

  Inject<Keyboard> _keyboard;
  Child<Node> _panel{"panel"};
  Motion _moveMotion;
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _title{"title"};
  Child<Button> _closeButton{"close"};
  Child<Button> _background{"background"};
  Child<Node> _closeTimer{"closeTimer"};
  Child<CountdownTimer> _closeCountdown{"closeSeconds"};
};

}  // namespace client
