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
  _count->SetText("+" + ToSeparatedString(_resource.Amount));
  Aim(particles);
  particles.Play();
  _sounds->Play(SoundType::ReelAppear);
  Start(Land());
  Start(CloseAfterMotion());
}

void CurrencyParticlesPopup::Aim(const Node& particles) const {
  std::vector<ICurrencyParticlesTarget*> targets = GetStage().FindAll<ICurrencyParticlesTarget>();
  auto found = std::ranges::find_if(targets, [this](const ICurrencyParticlesTarget* target) {
    return target->CanBeParticlesTarget() && target->ContainerCurrency() == _resource.Currency;
  });
  auto* manager = particles.Find<CurrencyParticlesTargetManager>();
  if (found != targets.end() && manager) {
    manager->SetTarget(dynamic_cast<Component&>(**found).GetNode());
  }
}

Task<> CurrencyParticlesPopup::Land() {
  constexpr double SecondsToFirst = 1.1;  // as long as the coins live at least
  co_await Delay(SecondsToFirst);
  _flight->Land();
}

Task<> CurrencyParticlesPopup::CloseAfterMotion() {
  try {
    co_await _animator->Pull("Show");
  } catch (const OperationCancelled&) {
    LogInfo("The coins of {0} have been cut short", _resource.Amount);  // all that waits behind them goes on
    _flight->Land();
  }
  Close();
}

}  // namespace client
