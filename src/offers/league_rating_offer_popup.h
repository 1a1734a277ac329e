#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class LeagueReelPopupModel;

/// League points for an ad. They run out of here while the reel of the league takes them in.
class LeagueRatingOfferPopup : public FramedOfferPopup<data::LeagueRatingOfferResponse> {
 private:
  bool Present() override;
  Task<> OnClaimed() override;
  bool IsRejectionTold() const override { return true; }
  Task<> PlayReceivingAnimation();

  Inject<LeagueReelPopupModel> _reelModel;
  Child<Animator> _reel{"reel"};
  Child<ResourceRewardComponent> _leaguePointsReward{"leaguePointsReward"};
  Child<Text> _leaguePoints{"leaguePoints"};
  Child<Node> _x2{"x2"};
  Setting<float> _receivingSeconds{"receivingSeconds", 2.75f};
  std::int64_t _availableRating = 0;
};

}  // namespace client
