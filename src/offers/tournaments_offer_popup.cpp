/*
 * Shows either the advert for tournaments or the player's unfinished series, depending on whether
 * the offer has an `ActiveSeries`. The play button and the series' continue button both go through
 * `Accept`, which starts the claim. Closing the popup in any other way, before the offer is
 * completed, counts as a rejection.
 */
#include "tournaments_offer_popup.h"

#include "competitions/tournaments_tab.h"
#include "util/text_helper.h"

namespace client {

TournamentsOfferPopup::TournamentsOfferPopup() {
  Child<Button>("play")->Clicked.Add(this, &TournamentsOfferPopup::OpenTournaments);
  // This only accepts the offer. `_city` itself continues the series, which also closes this popup.
  _city->OnContinueButtonDown.Add(this, &TournamentsOfferPopup::Accept);
}

void TournamentsOfferPopup::Close() {
  if (!IsCompleted() && !_isAccepted) {
    ReportRejection();
  }
  OfferPopupOf::Close();
}

void TournamentsOfferPopup::ShowOffer() {
  const data::TournamentsOfferResponse& offer = Offer();
  _offerPanel->SetActive(!offer.ActiveSeries);
  _seriesPanel->SetActive(offer.ActiveSeries.has_value());
  _greatestRewardChipsCount->SetText(GetSpriteTag("resource_chips") + " " +
                                     ToSeparatedString(offer.GreatestRewardChipsCount));
  if (offer.ActiveSeries) {
    ShowSeries(*offer.ActiveSeries);
  }
}

void TournamentsOfferPopup::ShowSeries(const data::City& city) {
  const data::SeriesProgress series = city.SeriesProgress.value_or(data::SeriesProgress());
  bool isStagePassed = series.SeriesStageStatus == data::SeriesStageStatus::Passed;
  int wins = isStagePassed ? series.SeriesStage : series.SeriesStage - 1;  // the first stage has the number 1
  // In stage 3 of 5, a player who has not passed the stage has 2 wins and 3 left. Once it is
  // passed, that becomes 3 wins and 2 left.
  int winsLeft = city.CityProgress.SeriesStagesCount - wins;
  _winsRemainSubtitle->SetText("ui.series_continuation.caption.wins_left", {winsLeft});
  _city->SetData(city);
}

void TournamentsOfferPopup::Accept() {
  _isAccepted = true;
  Start(Handler().ClaimOffer());
}

void TournamentsOfferPopup::OpenTournaments() {
  // Must come before `Close`, which would report a rejection if `_isAccepted` were still false.
  Accept();
  _lobby->Open<TournamentsTab>();
  Close();
}

}  // namespace client
