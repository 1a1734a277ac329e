#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

/// The card of a toast, with the button that closes it and the bar that tells how long it stays.
class SocialNotificationFrame : public Component {
 public:
  Child<Button> CloseButton{"close"};
  Child<Box> Timer{"timer"};
};

}  // namespace client
