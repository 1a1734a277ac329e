#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class LeagueReelPopupModel;

/// Offers league points for watching an ad. After the claim, counts them down while the league reel adds them up.
class LeagueRatingOfferPopup : public FramedOfferPopup<data::LeagueRatingOfferResponse> {
 private:
  bool TryShowOffer() override;
  Task<> OnClaimed() override;
  bool ShouldReportRejection() const override { return true; }
  Task<> PlayReceivingAnimation();

  Inject<LeagueReelPopupModel> _reelModel;
  Child<Animator> _reelAnimator{"reel"};
  Child<ResourceRewardComponent> _leaguePointsReward{"leaguePointsReward"};
  Child<Text> _leaguePoints{"leaguePoints"};
  Child<Node> _multiplierBadge{"x2"};
  Setting<float> _receivingSeconds{"receivingSeconds", 2.75f};
  std::int64_t _availableRating = 0;
};

}  // namespace client
