#include "wheel_of_fortune_popup.h"

#include <cmath>

#include "economy/ads/advertising_service.h"
#include "engine/scene/stage.h"
#include "offers_service.h"
#include "runtime/time_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"

namespace client {

namespace {

constexpr float Circle = 360;

float Wrapped(float degrees) {
  float rest = std::fmod(degrees, Circle);
  return rest < 0 ? rest + Circle : rest;
}

}  // namespace

WheelLayout WheelLayout::Of(const std::vector<data::MultipliedResource>& rewards,
                            const data::MultipliedResource& reward, std::size_t count) {
  std::vector<std::vector<data::MultipliedResource>> groups;
  for (const data::MultipliedResource& each : rewards) {
    auto group = std::ranges::find_if(groups, [&](const auto& some) { return some.front().Currency == each.Currency; });
    (group == groups.end() ? groups.emplace_back() : *group).push_back(each);
  }
  WheelLayout layout{.slots = std::vector(count, reward)};
  std::optional<std::size_t> winner;
  for (std::size_t i = 0; i < count && !groups.empty(); ++i) {
    const auto& group = groups[i % groups.size()];
    layout.slots[i] = group[i / groups.size() % group.size()];
    if (layout.slots[i].Currency == reward.Currency && layout.slots[i].Amount == reward.Amount) {
      winner = i;
    }
  }
  layout.winner = winner.value_or((count / 2 + count - 1) % count);
  layout.slots[layout.winner] = reward;
  return layout;
}

float AngleAfterSpin(float from, std::size_t slot, std::size_t count, int turns) {
  float target = Circle * static_cast<float>(slot) / static_cast<float>(count);
  float way = Wrapped(from) - target;
  return from - (way <= 0 ? way + Circle : way) - Circle * static_cast<float>(turns);
}

WheelOfFortunePopup::WheelOfFortunePopup() {
  _offerFrame->Claimed.Add(this, &WheelOfFortunePopup::ShowAdAndSpin);
  _offerFrame->Rejected.Add(this, [this] {
    if (!_isSpinning) {
      Reject();
    }
  });
  _offers->OffersUpdated.Add(this, &WheelOfFortunePopup::OnOffersUpdated);
}

/// What comes while the wheel turns is shown when it has stopped.
void WheelOfFortunePopup::OnOffersUpdated() {
  if (!_isSpinning) {
    Redraw();
  }
}

bool WheelOfFortunePopup::Present() {
  const data::WheelOfFortuneOfferResponse& offer = Offer();
  if (offer.WheelRewards.empty() || _slots.empty()) {
    LogError("The wheel of fortune has nothing to win");
    return false;
  }
  const auto& reward = offer.CanClaim ? offer.Reward : offer.WheelRewards.front();  // none is drawn without a turn
  WheelLayout layout = WheelLayout::Of(offer.WheelRewards, reward, _slots.size());
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    _slots[i]->SetReward(layout.slots[i]);
  }
  _winner = layout.winner;
  if (offer.CanClaim) {
    _canClaim->ApplyItems(offer.StyleType);
    _offerFrame->ShowOffer(offer);
    _offerFrame->SetClaimText("ui.offer.button.spin", {offer.SpinsLeft(), offer.TotalChargesAvailable});
    return true;
  }
  _canClaim->ApplyItems("Disabled");
  bool isAhead = offer.ChargesResetTime && *offer.ChargesResetTime > _time->ServerTimestampSeconds();
  _offerFrame->ShowWaiting(isAhead ? offer.ChargesResetTime : std::nullopt, [this] { Start(_offers->UpdateOffers()); });
  return true;
}

/// Shows what is offered now, as it may have been open over a night. Tells whether it can turn.
Task<bool> WheelOfFortunePopup::ShowNewest() {
  ShowLoader(true);
  co_await _offers->UpdateOldOffers();
  ShowLoader(false);
  co_return !IsCompleted() && TryUpdateState() && Offer().CanClaim;
}

/// The next day may begin during the ad, which is kept if the turn is free by then.
Task<> WheelOfFortunePopup::ShowAdAndSpin() {
  if (std::exchange(_isSpinning, true)) {
    co_return;
  }
  _offerFrame->SetInteractable(false);
  try {
    AdReward reward;
    bool canTurn = co_await ShowNewest();
    if (canTurn && IsForAd()) {
      reward = co_await _ads->ShowRewardedAd();
      canTurn = reward && co_await ShowNewest();
    }
    if (canTurn) {
      if (co_await SpinAndClaim(IsForAd() ? std::move(reward) : AdReward())) {
        co_await Delay(1);  // in which one sees what it is
      }
      co_await _offers->UpdateOffers();  // also after a failure, as the answer alone may have been lost
    }
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  _isSpinning = false;
  _offerFrame->ShowButtons(true);
  if (!IsCompleted()) {
    TryUpdateState();
  }
}

Task<bool> WheelOfFortunePopup::SpinAndClaim(AdReward reward) {
  AtomicBool::Run run(Handler().IsBeingTaken);
  co_await Spin();
  co_return co_await Handler().ClaimOffer(std::move(reward));
}

Task<> WheelOfFortunePopup::Spin() {
  constexpr float LeastSeconds = 4;
  constexpr float MostSeconds = 6;
  _offerFrame->ShowButtons(false);
  float seconds = _random.Number(LeastSeconds, MostSeconds);
  _wheelAnimator->Set("Go", true);
  _cursor->Set("Backwards", 1);
  float from = _wheel->Get(Property::Turn);
  _nextPin = from;
  float to = AngleAfterSpin(from, _winner, _slots.size(), static_cast<int>(seconds));
  co_await Component::Play(Turn(*_wheel, to, seconds, Pace(Ease::InOutBack, 2 / seconds)));
  _wheelAnimator->Set("Go", false);
  _wheel->SetTurn(Wrapped(to));
  _lastAngle = Wrapped(to);
}

/// The pointer bends at each pin, clicks, and springs back.
void WheelOfFortunePopup::OnUpdate() {
  constexpr double LeastPause = 0.05;
  float angle = Wrapped(_wheel->Get(Property::Turn));
  if (angle == _lastAngle) {
    Bend(0);
    return;
  }
  float sector = Circle / static_cast<float>(_slots.size());
  float speed = std::remainder(angle - std::exchange(_lastAngle, angle), Circle);
  double now = Loop::Current().RealTime.Now();
  if (std::remainder(angle - _nextPin, Circle) < 0 && now - _tickTime > LeastPause) {
    _sounds->Play(SoundType::ReelTick);
    _nextPin = (std::ceil(angle / sector) - 1) * sector;
    _tickTime = now;
  }
  float position = std::fmod(angle, sector) / sector;
  if (speed < 0 && position > 0.75f) {
    _cursor->Set("Backwards", 0);
  }
  _cursor->Set("Speed", speed);
  Bend(position);
}

void WheelOfFortunePopup::Bend(float push) {
  constexpr float SecondsToSpringBack = 0.15f;
  _bend = std::max(push, _bend - GetStage().Seconds() / SecondsToSpringBack);
  _cursor->Set("Position", _bend);
}

}  // namespace client
