#pragma once

#include "engine/ui/controls.h"
#include "ui/framework/screen_base.h"

namespace client {

/// A button that opens the chats in a panel, for screens outside the lobby.
class MessengerScreen : public ScreenBase {
 public:
  MessengerScreen();

  bool IsOpen() const { return _animator->IsOn("IsShow"); }
  void SetOpen(bool isOpen);

 private:
  Task<> AnimatePanel(bool isOpen);

  Child<Node> _panel{"panel"};
  Child<Button> _openButton{"open"};
  Child<Button> _backgroundButton{"background"};
};

}  // namespace client
