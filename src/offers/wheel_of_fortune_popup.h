#pragma once

#include "engine/core/random.h"
#include "offer_popup.h"
#include "wheel_of_fortune_slot.h"

namespace client {

/// What stands on each slot of the wheel, and the slot with the reward that the server has drawn.
struct WheelLayout {
  std::vector<data::MultipliedResource> slots;
  std::size_t winner = 0;

  /// Currencies take turns, as far as there are several.
  static WheelLayout Of(const std::vector<data::MultipliedResource>& rewards, const data::MultipliedResource& reward,
                        std::size_t count);
};

/// The angle at which a wheel ends that turns backwards, at least so many times around, until a slot is at the top.
float AngleAfterSpin(float from, std::size_t slot, std::size_t count, int turns);

/// A wheel that stops at what the server has drawn. The player takes it when it has stopped.
class WheelOfFortunePopup : public OfferPopupOf<data::WheelOfFortuneOfferResponse> {
 public:
  WheelOfFortunePopup();

  void OnUpdate() override;

  /// Has no effect, so that a wheel that turns is not lost.
  HandleBackButtonResult HandleBackButton() override { return HandleBackButtonResult::Block; }

 private:
  bool Present() override;
  void SetInteractable(bool isInteractable) override { _offerFrame->SetInteractable(isInteractable); }
  void ShowLoader(bool isShown) override { _offerFrame->ShowLoader(isShown); }
  void OnOffersUpdated();
  Task<bool> ShowNewest();
  Task<> ShowAdAndSpin();
  Task<bool> SpinAndClaim(AdReward reward);  // whether it was paid
  Task<> Spin();
  void Bend(float push);

  Inject<SoundsAndVibrations> _sounds;
  Inject<TimeService> _time;
  Child<OfferFrame> _offerFrame{"frame"};
  Child<States> _canClaim{"canClaim"};
  Child<Node> _wheel{"wheel"};
  Child<Animator> _wheelAnimator{"wheelAnimator"};
  Child<Animator> _cursor{"cursor"};
  Children<WheelOfFortuneSlot> _slots{"slots"};
  Random _random;
  std::size_t _winner = 0;
  float _bend = 0;  // of the pointer, up to 1
  float _lastAngle = 0;
  float _nextPin = 0;  // the angle at which it clicks next
  double _tickTime = 0;
  bool _isSpinning = false;  // from the ad to the answer of the server
};

}  // namespace client
