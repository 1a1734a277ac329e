#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/screen_base.h"

namespace client {

/// The chats in a panel that a button opens, wherever there is no lobby.
class MessengerScreen : public ScreenBase {
 public:
  MessengerScreen();

  bool IsOpen() const { return _animator->IsOn("IsShow"); }
  void SetOpen(bool isOpen);

 private:
  Task<> Move(bool isOpen);

  Child<Node> _panel{"panel"};
  Child<Button> _openButton{"open"};
  Child<Button> _backgroundButton{"background"};
};

}  // namespace client
