#pragma once

#include "debug_widget.h"
#include "engine/scene/graphics.h"

namespace client {

class OffersService;

/// Shows what the next offer popup is waiting for.
class OffersWidget : public DebugWidget {
 public:
  OffersWidget() : DebugWidget(1) {}

 private:
  void UpdateStates() override;

  Inject<OffersService> _offers;
  Child<Text> _queueSize{"queueSize"};
  Child<Text> _processing{"processing"};
  Child<Text> _popupCooldown{"popupCooldown"};
  Child<Text> _cycleCooldown{"cycleCooldown"};
};

}  // namespace client
