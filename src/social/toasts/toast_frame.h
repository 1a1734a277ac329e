#pragma once

#include "client.h"
#include "engine/ui/controls.h"
#include "toast_timer.h"

namespace client {

/// The card of a toast, with the button that closes it and the bar that tells how long it stays.
class ToastFrame : public Component {
 public:
  Child<Button> CloseButton{"close"};
  Child<ToastTimer> Timer{"timer"};
};

}  // namespace client
