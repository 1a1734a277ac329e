#include "league_rating_offer_popup.h"

#include "competitions/leagues/league_reel_popup_model.h"
#include "engine/scene/motion.h"
#include "util/text_helper.h"

namespace client {

void LeagueRatingOfferPopup::ShowOffer() {
  const data::LeagueRatingOfferResponse& offer = Offer();
  _availableRating = offer.AvailableRating;
  _offerFrame->ShowOffer(offer);
  _leaguePointsReward->ShowShortReward(
      data::MakeMultipliedResource(offer.AvailableRating, data::Currency::LeaguePoints, offer.Multiplier),
      /*canBeGold=*/false);
  _multiplierBadge->SetActive(offer.Multiplier.has_value());
}

Task<> LeagueRatingOfferPopup::OnClaimed() {
  constexpr double CloseDelaySeconds = 0.5;
  co_await PlayReceivingAnimation();
  co_await Delay(CloseDelaySeconds);
  Close();
}

/// Counts the points down to 0 while another popup, the league reel, adds them to the player's score. Skips this
/// animation if the reel doesn't appear in time.
Task<> LeagueRatingOfferPopup::PlayReceivingAnimation() {
  constexpr double MaxWaitSeconds = 5;
  double deadline = Loop::Current().RealTime.Now() + MaxWaitSeconds;
  while (!_reelModel->IsReelAnimationStarted()) {
    if (Loop::Current().RealTime.Now() > deadline) {
      co_return;
    }
    co_await NextFrame();
  }
  _pointsAnimator->Set("IsReceiving", true);
  auto showPointsLeft = [this](float pointsLeft) {
    _leaguePoints->SetText(ToSeparatedString(static_cast<std::int64_t>(pointsLeft)));
  };
  co_await Play(AnimateValue(static_cast<float>(_availableRating), 0, _receivingSeconds, showPointsLeft, Ease::Linear));
  _pointsAnimator->Set("IsReceiving", false);
}

}  // namespace client
