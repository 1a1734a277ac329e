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

using RewardGroup = std::vector<data::MultipliedResource>;

std::vector<RewardGroup> GroupByCurrency(const std::vector<data::MultipliedResource>& rewards) {
  std::vector<RewardGroup> groups;
  for (const data::MultipliedResource& reward : rewards) {
    auto group =
        std::ranges::find(groups, reward.Currency, [](const RewardGroup& each) { return each.front().Currency; });
    if (group == groups.end()) {
      groups.push_back({reward});
    } else {
      group->push_back(reward);
    }
  }
  return groups;
}

const data::MultipliedResource& RewardForSlot(const std::vector<RewardGroup>& groups, std::size_t slot) {
  const RewardGroup& group = groups[slot % groups.size()];
  std::size_t previousSlotsOfGroup = slot / groups.size();
  return group[previousSlotsOfGroup % group.size()];
}

}  // namespace

WheelLayout WheelLayout::Of(const std::vector<data::MultipliedResource>& rewards,
                            const data::MultipliedResource& drawnReward, std::size_t slotCount) {
  std::vector<RewardGroup> groups = GroupByCurrency(rewards);
  std::size_t middleSlot = std::max<std::size_t>(slotCount / 2, 1) - 1;
  WheelLayout layout{.winningSlot = middleSlot};  // unless another slot has the drawn reward
  for (std::size_t i = 0; i < slotCount; ++i) {
    const data::MultipliedResource& reward = layout.slots.emplace_back(RewardForSlot(groups, i));
    bool isDrawnReward = reward.Currency == drawnReward.Currency && reward.Amount == drawnReward.Amount;
    if (isDrawnReward) {
      layout.winningSlot = i;
    }
  }
  layout.slots[layout.winningSlot] = drawnReward;  // also shows its multiplier
  return layout;
}

float AngleAfterSpin(float startAngle, std::size_t slot, std::size_t slotCount, int turns) {
  float slotAngle = FullTurn * static_cast<float>(slot) / static_cast<float>(slotCount);
  float degreesToSlot = WrapAngle(startAngle) - slotAngle;
  if (degreesToSlot <= 0) {
    degreesToSlot += FullTurn;
  }
  return startAngle - degreesToSlot - FullTurn * static_cast<float>(turns);
}

WheelOfFortunePopup::WheelOfFortunePopup() {
  _offerFrame->ClaimClicked.Add(this, &WheelOfFortunePopup::ShowAdAndSpin);
  _offerFrame->RejectClicked.Add(this, [this] {
    if (!_isBusy) {
      Reject();
    }
  });
  _offers->OffersUpdated.Add(this, &WheelOfFortunePopup::OnOffersUpdated);
}

/// Ignores updates during a spin. They are shown after it.
void WheelOfFortunePopup::OnOffersUpdated() {
  if (!_isBusy) {
    RedrawUnlessClaiming();
  }
}

bool WheelOfFortunePopup::TryShowOffer() {
  const data::WheelOfFortuneOfferResponse& offer = Offer();
  if (offer.WheelRewards.empty() || _slots.empty()) {
    LogError("The wheel of fortune has no rewards or no slots");
    return false;
  }
  ShowSlots(offer);
  if (offer.CanClaim) {
    _wheelLook->ApplyItems(offer.StyleType);
    _offerFrame->ShowOffer(offer);
    _offerFrame->SetClaimText("ui.offer.button.spin", {offer.SpinsLeft(), offer.TotalChargesAvailable});
    return true;
  }
  _wheelLook->ApplyItems("Disabled");
  // An overdue countdown would end at once, and reload the offers again and again.
  bool isResetPending = offer.ChargesResetTime && *offer.ChargesResetTime > _time->ServerTimestampSeconds();
  _offerFrame->ShowCountdown(isResetPending ? offer.ChargesResetTime : std::nullopt,
                             [this] { Start(_offers->UpdateOffers()); });
  return true;
}

void WheelOfFortunePopup::ShowSlots(const data::WheelOfFortuneOfferResponse& offer) {
  // The server draws a reward only if the player can spin the wheel.
  const data::MultipliedResource& reward = offer.CanClaim ? offer.Reward : offer.WheelRewards.front();
  WheelLayout layout = WheelLayout::Of(offer.WheelRewards, reward, _slots.size());
  for (std::size_t i = 0; i < _slots.size(); ++i) {
    _slots[i]->SetReward(layout.slots[i]);
  }
  _winningSlot = layout.winningSlot;
}

/// Reloads the offer if it is outdated, for example because the popup was open overnight. Returns true if the player
/// can spin the wheel.
Task<bool> WheelOfFortunePopup::RefreshOffer() {
  ShowLoader(true);
  co_await _offers->UpdateOffersIfStale();
  ShowLoader(false);
  co_return !IsCompleted() && TryUpdateState() && Offer().CanClaim;
}

Task<> WheelOfFortunePopup::ShowAdAndSpin() {
  if (_isBusy) {
    co_return;
  }
  _isBusy = true;
  _offerFrame->SetInteractable(false);
  try {
    co_await TrySpin();
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  _isBusy = false;
  _offerFrame->ShowAndEnableButtons();
  if (!IsCompleted()) {
    TryUpdateState();
  }
}

Task<> WheelOfFortunePopup::TrySpin() {
  constexpr double PrizeDisplaySeconds = 1;
  if (!co_await RefreshOffer()) {
    co_return;
  }
  AdReward adReward;
  if (RequiresAd()) {
    adReward = co_await _ads->ShowRewardedAd();
    if (!adReward || !co_await RefreshOffer()) {
      co_return;
    }
  }
  bool isAdStillRequired = RequiresAd();  // if not, the destructor of `adReward` saves it for the next spin
  bool isPrizeClaimed = co_await SpinAndClaim(isAdStillRequired ? std::move(adReward) : AdReward());
  if (isPrizeClaimed) {
    co_await Delay(PrizeDisplaySeconds);
  }
  co_await _offers->UpdateOffers();  // also after a failure, because the claim may have succeeded
}

Task<bool> WheelOfFortunePopup::SpinAndClaim(AdReward reward) {
  AtomicBool::Guard guard(Handler().IsBeingClaimed);  // delays reloads of the offers
  co_await Spin();
  co_return co_await Handler().ClaimOffer(std::move(reward));
}

Task<> WheelOfFortunePopup::Spin() {
  constexpr float MinSpinSeconds = 4;
  constexpr float MaxSpinSeconds = 6;
  constexpr float TurnsPerSecond = 1;
  float seconds = _random.Number(MinSpinSeconds, MaxSpinSeconds);
  int turns = static_cast<int>(TurnsPerSecond * seconds);
  float startAngle = _wheel->Get(Property::Rotation);
  float endAngle = AngleAfterSpin(startAngle, _winningSlot, _slots.size(), turns);
  float overshoot = 2 / seconds;  // in a long spin, the wheel swings back less
  _nextPinAngle = startAngle;
  _offerFrame->HideButtons();
  _wheelAnimator->Set("Go", true);
  _pointerAnimator->Set("Backwards", 1);  // bends it the other way, because the wheel swings back before it spins
  co_await Play(Rotate(*_wheel, endAngle, seconds, Easing(Ease::InOutBack, overshoot)));
  _wheelAnimator->Set("Go", false);
  _wheel->SetRotation(WrapAngle(endAngle));
  _lastAngle = WrapAngle(endAngle);  // the wheel stands still now, so OnUpdate must not bend the pointer
}

/// Animates the pointer at the top of the wheel. Each pin between two slots bends it, and then it springs back.
void WheelOfFortunePopup::OnUpdate() {
  constexpr float PinStart = 0.75f;  // as a fraction of the slot
  float angle = WrapAngle(_wheel->Get(Property::Rotation));
  if (angle == _lastAngle) {
    BendPointer(/*bendByPin=*/0);  // only springs back
    return;
  }
  float speed = std::remainder(angle - _lastAngle, FullTurn);
  _lastAngle = angle;
  PlayTickAtPin(angle);
  float degreesPerSlot = FullTurn / static_cast<float>(_slots.size());
  float slotFraction = std::fmod(angle, degreesPerSlot) / degreesPerSlot;  // falls from 1 to 0 between two pins
  bool isAtPin = slotFraction > PinStart;
  bool isSpinningForwards = speed < 0;
  if (isSpinningForwards && isAtPin) {
    _pointerAnimator->Set("Backwards", 0);  // the short backwards swing at the start is over
  }
  _pointerAnimator->Set("Speed", speed);
  BendPointer(/*bendByPin=*/slotFraction);
}

void WheelOfFortunePopup::PlayTickAtPin(float angle) {
  constexpr double MinTickIntervalSeconds = 0.05;
  double now = Loop::Current().RealTime.Now();
  float degreesToPin = std::remainder(angle - _nextPinAngle, FullTurn);
  bool hasPassedPin = degreesToPin < 0;
  if (hasPassedPin && now - _lastTickTime > MinTickIntervalSeconds) {
    _sounds->Play(SoundType::ReelTick);
    _nextPinAngle = FindNextPin(angle);
    _lastTickTime = now;
  }
}

/// Returns the angle of the pin that reaches the pointer next. The angle of the wheel decreases while it spins.
float WheelOfFortunePopup::FindNextPin(float angle) const {
  float degreesPerSlot = FullTurn / static_cast<float>(_slots.size());
  float nextPin = std::ceil(angle / degreesPerSlot) - 1;
  return nextPin * degreesPerSlot;
}

void WheelOfFortunePopup::BendPointer(float bendByPin) {
  constexpr float SecondsToSpringBack = 0.15f;
  _bend = std::max(bendByPin, _bend - GetStage().FrameSeconds() / SecondsToSpringBack);
  _pointerAnimator->Set("Position", _bend);
}

}  // namespace client
