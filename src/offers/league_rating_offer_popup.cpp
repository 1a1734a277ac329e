#include "league_rating_offer_popup.h"

#include "competitions/leagues/league_reel_popup_model.h"
#include "engine/scene/motion.h"
#include "util/text_helper.h"

namespace client {

bool LeagueRatingOfferPopup::Present() {
  const data::LeagueRatingOfferResponse& offer = Offer();
  _availableRating = offer.AvailableRating;
  _offerFrame->ShowOffer(offer);
  _leaguePointsReward->ShowShortReward(
      data::MakeMultipliedResource(offer.AvailableRating, data::Currency::LeaguePoints, offer.Multiplier), false);
  _x2->SetActive(offer.Multiplier.has_value());
  return true;
}

Task<> LeagueRatingOfferPopup::OnClaimed() {
  constexpr double SecondsToLeave = 0.5;
  co_await PlayReceivingAnimation();
  co_await Delay(SecondsToLeave);
  Close();
}

/// The reel comes with the points, if it does.
Task<> LeagueRatingOfferPopup::PlayReceivingAnimation() {
  constexpr double LongestWait = 5;
  double end = Loop::Current().RealTime.Now() + LongestWait;
  while (!_reelModel->IsReelAnimationStarted()) {
    if (Loop::Current().RealTime.Now() > end) {
      co_return;
    }
    co_await NextFrame();
  }
  _reel->Set("IsReceiving", true);
  co_await Component::Play(Count(
      static_cast<float>(_availableRating), 0, _receivingSeconds,
      [this](float left) { _leaguePoints->SetText(ToSeparatedString(static_cast<std::int64_t>(left))); },
      Ease::Linear));
  _reel->Set("IsReceiving", false);
}

}  // namespace client
