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

constexpr float FullTurn = 360;

float WrapAngle(float degrees) {
  float remainder = std::fmod(degrees, FullTurn);
  return remainder < 0 ? remainder + FullTurn : remainder;
}

}  // namespace

WheelLayout WheelLayout::Of(const std::vector<data::MultipliedResource>& rewards,
                            const data::MultipliedResource& reward, std::size_t count) {
  std::vector<std::vector<data::MultipliedResource>> groups;
  for (const data::MultipliedResource& resource : rewards) {
    auto group =
        std::ranges::find_if(groups, [&](const auto& some) { return some.front().Currency == resource.Currency; });
    (group == groups.end() ? groups.emplace_back() : *group).push_back(resource);
  }
  WheelLayout layout{.slots = std::vector(count, reward)};
  std::optional<std::size_t> winningSlot;
  for (std::size_t i = 0; i < count && !groups.empty(); ++i) {
    const auto& group = groups[i % groups.size()];
    layout.slots[i] = group[i / groups.size() % group.size()];
    if (layout.slots[i].Currency == reward.Currency && layout.slots[i].Amount == reward.Amount) {
      winningSlot = i;
    }
  }
  layout.winningSlot = winningSlot.value_or((count / 2 + count - 1) % count);
  layout.slots[layout.winningSlot] = reward;
  return layout;
}

float AngleAfterSpin(float from, std::size_t slot, std::size_t count, int turns) {
  float target = FullTurn * static_cast<float>(slot) / static_cast<float>(count);
  float distance = WrapAngle(from) - target;
  return from - (distance <= 0 ? distance + FullTurn : distance) - FullTurn * static_cast<float>(turns);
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

/// Updates that arrive while the wheel is spinning are shown when it stops.
void WheelOfFortunePopup::OnOffersUpdated() {
  if (!_isSpinning) {
    Redraw();
  }
}

bool WheelOfFortunePopup::TryShowOffer() {
  const data::WheelOfFortuneOfferResponse& offer = Offer();
  if (offer.WheelRewards.empty() || _slots.empty()) {
    LogError("The wheel of fortune has no rewards or no slots");
    return false;
  }
  // The server only draws a reward if there is a spin left.
  const auto& reward = offer.CanClaim ? offer.Reward : offer.WheelRewards.front();
  WheelLayout layout = WheelLayout::Of(offer.WheelRewards, reward, _slots.size());
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    _slots[i]->SetReward(layout.slots[i]);
  }
  _winningSlot = layout.winningSlot;
  if (offer.CanClaim) {
    _canClaim->ApplyItems(offer.StyleType);
    _offerFrame->ShowOffer(offer);
    _offerFrame->SetClaimText("ui.offer.button.spin", {offer.SpinsLeft(), offer.TotalChargesAvailable});
    return true;
  }
  _canClaim->ApplyItems("Disabled");
  bool isResetPending = offer.ChargesResetTime && *offer.ChargesResetTime > _time->ServerTimestampSeconds();
  _offerFrame->ShowCooldown(isResetPending ? offer.ChargesResetTime : std::nullopt,
                            [this] { Start(_offers->UpdateOffers()); });
  return true;
}

/// Reloads the offer, because the popup may have been open overnight. Returns whether the wheel can spin.
Task<bool> WheelOfFortunePopup::RefreshOffer() {
  ShowLoader(true);
  co_await _offers->UpdateOffersIfStale();
  ShowLoader(false);
  co_return !IsCompleted() && TryUpdateState() && Offer().CanClaim;
}

/// A new day may begin during the ad. If the spin is then free, the ad counts towards the next one.
Task<> WheelOfFortunePopup::ShowAdAndSpin() {
  if (std::exchange(_isSpinning, true)) {
    co_return;
  }
  _offerFrame->SetInteractable(false);
  try {
    AdReward reward;
    bool canSpin = co_await RefreshOffer();
    if (canSpin && RequiresAd()) {
      reward = co_await _ads->ShowRewardedAd();
      canSpin = reward && co_await RefreshOffer();
    }
    if (canSpin) {
      if (co_await SpinAndClaim(RequiresAd() ? std::move(reward) : AdReward())) {
        co_await Delay(1);  // so that the player can see the reward
      }
      co_await _offers->UpdateOffers();  // also after a failure, because only the response may be lost
    }
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  _isSpinning = false;
  _offerFrame->ShowButtons(true);
  if (!IsCompleted()) {
    TryUpdateState();
  }
}

Task<bool> WheelOfFortunePopup::SpinAndClaim(AdReward reward) {
  AtomicBool::Guard guard(Handler().IsBeingClaimed);
  co_await Spin();
  co_return co_await Handler().ClaimOffer(std::move(reward));
}

Task<> WheelOfFortunePopup::Spin() {
  constexpr float MinSpinSeconds = 4;
  constexpr float MaxSpinSeconds = 6;
  _offerFrame->ShowButtons(false);
  float seconds = _random.Number(MinSpinSeconds, MaxSpinSeconds);
  _wheelAnimator->Set("Go", true);
  _pointerAnimator->Set("Backwards", 1);
  float from = _wheel->Get(Property::Rotation);
  _nextPinAngle = from;
  float to = AngleAfterSpin(from, _winningSlot, _slots.size(), static_cast<int>(seconds));
  co_await Component::Play(Rotate(*_wheel, to, seconds, Easing(Ease::InOutBack, 2 / seconds)));
  _wheelAnimator->Set("Go", false);
  _wheel->SetRotation(WrapAngle(to));
  _lastAngle = WrapAngle(to);
}

/// Bends the pointer at each pin, with a click, and lets it spring back.
void WheelOfFortunePopup::OnUpdate() {
  constexpr double MinTickIntervalSeconds = 0.05;
  float angle = WrapAngle(_wheel->Get(Property::Rotation));
  if (angle == _lastAngle) {
    BendPointer(0);
    return;
  }
  float sector = FullTurn / static_cast<float>(_slots.size());
  float speed = std::remainder(angle - std::exchange(_lastAngle, angle), FullTurn);
  double now = Loop::Current().RealTime.Now();
  if (std::remainder(angle - _nextPinAngle, FullTurn) < 0 && now - _lastTickTime > MinTickIntervalSeconds) {
    _sounds->Play(SoundType::ReelTick);
    _nextPinAngle = (std::ceil(angle / sector) - 1) * sector;
    _lastTickTime = now;
  }
  float position = std::fmod(angle, sector) / sector;
  if (speed < 0 && position > 0.75f) {
    _pointerAnimator->Set("Backwards", 0);
  }
  _pointerAnimator->Set("Speed", speed);
  BendPointer(position);
}

void WheelOfFortunePopup::BendPointer(float minBend) {
  constexpr float SecondsToSpringBack = 0.15f;
  _bend = std::max(minBend, _bend - GetStage().FrameSeconds() / SecondsToSpringBack);
  _pointerAnimator->Set("Position", _bend);
}

}  // namespace client
