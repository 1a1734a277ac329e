#pragma once

#include "engine/core/random.h"
#include "offer_popup.h"
#include "wheel_of_fortune_slot.h"

namespace client {

/// The reward in each slot of the wheel, and the slot that wins. The server has already drawn the reward.
struct WheelLayout {
  std::vector<data::MultipliedResource> slots;
  std::size_t winningSlot = 0;

  /// Distributes the rewards over the slots. If there are several currencies, they alternate. Needs at least one reward
  /// and one slot.
  static WheelLayout Of(const std::vector<data::MultipliedResource>& rewards,
                        const data::MultipliedResource& drawnReward, std::size_t slotCount);
};

/// Returns the angle at which the wheel stops. It makes at least `turns` full turns, until `slot` is at the top. The
/// angle decreases while the wheel spins.
float AngleAfterSpin(float startAngle, std::size_t slot, std::size_t slotCount, int turns);

/// The popup with a wheel of fortune, which the player spins for a reward. The server draws the reward in advance, so
/// the wheel always stops at this reward. The popup then claims it.
class WheelOfFortunePopup : public OfferPopupOf<data::WheelOfFortuneOfferResponse> {
 public:
  WheelOfFortunePopup();

  void OnUpdate() override;

  /// Blocks the back button, so that players don't lose a spin.
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::Block; }

 private:
  bool TryShowOffer() override;
  void SetInteractable(bool isInteractable) override { _offerFrame->SetInteractable(isInteractable); }
  void ShowLoader(bool isShown) override { _offerFrame->ShowLoader(isShown); }
  void ShowSlots(const data::WheelOfFortuneOfferResponse& offer);
  void OnOffersUpdated();
  Task<bool> RefreshOffer();
  Task<> ShowAdAndSpin();
  Task<> TrySpin();
  Task<bool> SpinAndClaim(AdReward reward);  // returns true if the player gets the reward
  Task<> Spin();
  void PlayTickAtPin(float angle);
  float FindNextPin(float angle) const;
  void BendPointer(float bendByPin);

  Inject<SoundsAndVibrations> _sounds;
  Inject<TimeService> _time;
  Child<OfferFrame> _offerFrame{"frame"};
  Child<States> _wheelLook{"canClaim"};
  Child<Node> _wheel{"wheel"};
  Child<Animator> _wheelAnimator{"wheelAnimator"};
  Child<Animator> _pointerAnimator{"cursor"};
  Children<WheelOfFortuneSlot> _slots{"slots"};
  Random _random;
  std::size_t _winningSlot = 0;
  float _bend = 0;  // how far the pointer is bent, from 0 to 1
  float _lastAngle = 0;
  float _nextPinAngle = 0;  // the angle at which the pointer clicks next
  double _lastTickTime = 0;
  bool _isBusy = false;  // from the player's tap until the next spin is possible
};

}  // namespace client
