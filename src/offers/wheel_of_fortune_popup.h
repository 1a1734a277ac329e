#pragma once

#include "engine/core/random.h"
#include "offer_popup.h"
#include "wheel_of_fortune_slot.h"

namespace client {

/// The rewards on the wheel, and the slot of the reward that the server has drawn.
struct WheelLayout {
  std::vector<data::MultipliedResource> slots;
  std::size_t winningSlot = 0;

  /// Alternates between currencies if there are several.
  static WheelLayout Of(const std::vector<data::MultipliedResource>& rewards,
                        const data::MultipliedResource& drawnReward, std::size_t slotCount);
};

/// Returns the angle at which the wheel stops if it spins backwards, at least `turns` times, until `slot` is at the
/// top.
float AngleAfterSpin(float startAngle, std::size_t slot, std::size_t slotCount, int turns);

/// A wheel that always stops at the reward that the server has drawn. Claims the reward when it stops.
class WheelOfFortunePopup : public OfferPopupOf<data::WheelOfFortuneOfferResponse> {
 public:
  WheelOfFortunePopup();

  void OnUpdate() override;

  /// Ignores the back button, so that players don't lose a spin.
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
  Task<bool> SpinAndClaim(AdReward reward);  // returns whether the reward was paid
  Task<> Spin();
  void PlayTickAtPin(float angle);
  void BendPointer(float minBend);

  Inject<SoundsAndVibrations> _sounds;
  Inject<TimeService> _time;
  Child<OfferFrame> _offerFrame{"frame"};
  Child<States> _canClaim{"canClaim"};
  Child<Node> _wheel{"wheel"};
  Child<Animator> _wheelAnimator{"wheelAnimator"};
  Child<Animator> _pointerAnimator{"cursor"};
  Children<WheelOfFortuneSlot> _slots{"slots"};
  Random _random;
  std::size_t _winningSlot = 0;
  float _bend = 0;  // of the pointer, from 0 to 1
  float _lastAngle = 0;
  float _nextPinAngle = 0;  // the angle of the next click
  double _lastTickTime = 0;
  bool _isSpinning = false;  // from the tap until the server has responded, including the ad
};

}  // namespace client
