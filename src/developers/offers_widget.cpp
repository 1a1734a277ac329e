/*
 * Shows the size of the offer queue, whether a cycle is being processed, and two cooldowns, all
 * read from the service at each refresh.
 */
#include "offers_widget.h"

#include <fmt/format.h>

#include "offers/offers_service.h"

namespace client {

void OffersWidget::UpdateStates() {
  // With 12 of 30 seconds remaining, the text is "12/30".
  auto describe = [](const OffersService::Cooldown& cooldown) {
    return fmt::format("{}/{}", cooldown.remainingSeconds, cooldown.totalSeconds);
  };
  _queueSize->SetText(std::to_string(_offers->QueueSize()));
  _processing->SetText(_offers->InProcessingCycle() ? "Processing" : "Idle");
  _popupCooldown->SetText(describe(_offers->PopupCooldown()));
  _cycleCooldown->SetText(describe(_offers->CycleCooldown()));
}

}  // namespace client
