#include "currency_particles_popup.h"

#include "engine/scene/stage.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/widgets/currency_particles.h"
#include "ui/widgets/currency_widgets.h"
#include "util/text_helper.h"

namespace client {

void CurrencyParticlesPopup::OnActivate() {
  PopupBase::OnActivate();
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

void CurrencyParticlesPopup::SetParticlesTarget(const Node& particles) const {
  std::vector<ICurrencyParticlesTarget*> targets = GetStage().FindAll<ICurrencyParticlesTarget>();
  auto found = std::ranges::find_if(targets, [this](const ICurrencyParticlesTarget* target) {
    return target->CanBeParticlesTarget() && target->ContainerCurrency() == _resource.Currency;
  });
  auto* manager = particles.Find<CurrencyParticlesTargetManager>();
  if (found != targets.end() && manager) {
    manager->SetTarget(dynamic_cast<Component&>(**found).GetNode());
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
  } catch (const OperationCancelled&) {
    LogInfo("The coin animation for {0} was interrupted", _resource.Amount);  // the next popups must still open
    _flight->Land();
  }
  Close();
}

}  // namespace client
