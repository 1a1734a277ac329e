#pragma once

#include "ui/widgets/floating_menu.h"

namespace client {

/// What else one can do with a chat.
class ChatMenu : public FloatingMenuBase {
 public:
  Child<Button> Clear{"clear"};
};

}  // namespace client
