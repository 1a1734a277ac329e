#pragma once

#include "client.h"
#include "countdown_timer.h"
#include "engine/ui/keyboard.h"
#include "localized_text.h"

namespace client {

/// What is around the content of a dialog: the shade, the title, and the button that closes it. See DialogBase. It
/// makes room for the keyboard of a phone.
class DialogFrame : public Component {
 public:
  DialogFrame();

  void OnStart() override {
    _animator->Set("IsShow", true);
    MakeNode(*Home(), "DialogShield", *this);  // as some come by themselves, where one taps something else
  }
  void ShowAtOnce() { _animator->Set("IsShow", true).Complete(); }  // in place of another dialog
  Motion Hide() { return _animator->Set("IsShow", false); }

  LocalizedText& Title() const { return *_title; }
  Button& CloseButton() const { return *_close; }
  Button& Background() const { return *_background; }

  /// Shows the seconds in place of the button, and then the button.
  void ShowCloseButtonAfter(int seconds);
  void ShowCloseButton(bool isShown);

 private:
  void MakeRoom(float keyboardHeight);

  Inject<Keyboard> _keyboard;
  Child<Node> _panel{"panel"};
  Motion _moving;
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _title{"title"};
  Child<Button> _close{"close"};
  Child<Button> _background{"background"};
  Child<Node> _closeTimer{"closeTimer"};
  Child<CountdownTimer> _closeSeconds{"closeSeconds"};
};

}  // namespace client
