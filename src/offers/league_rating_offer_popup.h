#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class LeagueReelPopupModel;

/// The popup that offers league points for watching an ad. When the player claims them, they are counted down to 0
/// while LeagueReelPopup adds them to the player's score.
class LeagueRatingOfferPopup : public FramedOfferPopup<data::LeagueRatingOfferResponse> {
 private:
  void ShowOffer() override;
  Task<> OnClaimed() override;
  bool ShouldReportRejection() const override { return true; }
  Task<> PlayReceivingAnimation();

  Inject<LeagueReelPopupModel> _reelModel;
  Child<Animator> _pointsAnimator{"reel"};
  Child<ResourceRewardComponent> _leaguePointsReward{"leaguePointsReward"};
  Child<Text> _leaguePoints{"leaguePoints"};
  Child<Node> _multiplierBadge{"x2"};
  Setting<float> _receivingSeconds{"receivingSeconds", 2.75f};
  std::int64_t _availableRating = 0;
};

}  // namespace client
