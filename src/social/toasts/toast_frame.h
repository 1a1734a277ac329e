#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "toast_timer.h"

namespace client {

/// The background of a toast, with a close button and a bar that shows how much time has passed.
class ToastFrame : public Component {
 public:
  Child<Button> CloseButton{"close"};
  Child<ToastTimer> Timer{"timer"};
};

}  // namespace client
