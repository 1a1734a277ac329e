#pragma once

#include "ui/widgets/floating_menu.h"

namespace client {

/// The pop-up menu for an entry in the chat list.
class ChatMenu : public FloatingMenuBase {
 public:
  Child<Button> Clear{"clear"};
};

}  // namespace client
