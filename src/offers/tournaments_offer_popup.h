#pragma once

#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/tournaments_offer_gallery.h"
#include "offer_popup.h"

namespace client {

class ILobbyTabs;

/// Tells of the tournaments in the cities or, if the player is in the middle of a series, leads on with that.
class TournamentsOfferPopup : public OfferPopupOf<data::TournamentsOfferResponse> {
 public:
  TournamentsOfferPopup();

  void Close() override;

 private:
  bool Present() override;
  void Reject() override { Close(); }
  void ShowSeries(const data::City& city);
  void Play();

  InjectLater<ILobbyTabs> _lobby;
  Child<Node> _offer{"offer"};
  Child<TournamentsOfferGallery> _gallery{"gallery"};
  Child<Text> _greatestRewardChipsCount{"greatestRewardChipsCount"};
  Child<Node> _series{"series"};
  Child<LocalizedText> _winsRemainSubtitle{"winsRemainSubtitle"};
  Child<CityModeContainer> _city{"cityMode"};
  bool _isTaken = false;
};

}  // namespace client
