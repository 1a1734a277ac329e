/*
 * Queues a popup for each chip or ticket reward and animates the amount flying to a balance on the
 * stage. Activation starts two independent tasks: one lands the flight when the first particles
 * arrive, the other closes the popup when its animation ends. Both use the flight that
 * Initialize() creates, so that must run first.
 */
#include "currency_particles_popup.h"

#include "engine/scene/stage.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/widgets/currency_particles.h"
#include "ui/widgets/currency_widgets.h"
#include "util/text_helper.h"

namespace client {

void CurrencyParticlesPopup::EnqueueAll(IUIController& uiController,
                                        const std::vector<data::ResourceUpdateItem>& rewards) {
  for (const data::ResourceUpdateItem& reward : rewards) {
    if (reward.Currency != data::Currency::LeaguePoints) {
      // Passes the change, not the new balance: a rise from 1000 to 1200 is shown as +200.
      uiController.EnqueuePopup<CurrencyParticlesPopup>(data::ResourceData{reward.Currency, reward.ChangeValue},
                                                        {.queue = PopupsQueueType::CurrencyParticles});
    }
  }
}

void CurrencyParticlesPopup::OnActivate() {
  PopupBase::OnActivate();
  // EnqueueAll() already skips league points, so this catches popups that were enqueued directly.
  if (_resource.Currency == data::Currency::LeaguePoints) {
    LogWarning("Unable to show CurrencyParticlesPopup with league points");
    Close();
    return;
  }
  Particles& particles = _resource.Currency == data::Currency::Chips ? *_chips : *_tickets;
  _amountText->SetText("+" + ToSeparatedString(_resource.Amount));
  SetParticlesTarget(particles);
  particles.Play();
  _sounds->Play(SoundType::ReelAppear);
  Start(UpdateBalanceWhenParticlesLand());
  Start(CloseAfterMotion());
}

// Picks the first target that accepts particles and shows this currency. If there is none, the
// particles' target is left as it was.
void CurrencyParticlesPopup::SetParticlesTarget(const Node& particles) const {
  for (const ICurrencyParticlesTarget* target : GetStage().FindAll<ICurrencyParticlesTarget>()) {
    if (target->CanBeParticlesTarget() && target->ContainerCurrency() == _resource.Currency) {
      particles.Find<CurrencyParticlesTargetManager>()->SetTarget(target->ParticlesTarget());
      return;
    }
  }
}

Task<> CurrencyParticlesPopup::UpdateBalanceWhenParticlesLand() {
  constexpr double FirstLandingSeconds = 1.1;  // the shortest lifetime of a particle
  co_await Delay(FirstLandingSeconds);
  _flight->Land();
}

Task<> CurrencyParticlesPopup::CloseAfterMotion() {
  try {
    co_await _animator->Fire("Show");
  } catch (const OperationCancelled&) {  // close anyway, or the next popups would never open
    LogInfo("The coin animation for {0} was interrupted", _resource.Amount);
    // If the animation is interrupted after 0.5 seconds, the 1.1 second delay has not landed the
    // flight yet. Without this call, the amount could stay hidden from the displayed balance.
    _flight->Land();
  }
  Close();
}

}  // namespace client
