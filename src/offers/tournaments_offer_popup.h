#pragma once

#include "competitions/tournaments/city_mode_container.h"
#include "competitions/tournaments/tournaments_offer_gallery.h"
#include "offer_popup.h"

namespace client {

class ILobbyTabs;

/// The popup that advertises tournaments. If the player has an unfinished tournament series, it lets them continue the
/// series instead.
class TournamentsOfferPopup : public OfferPopupOf<data::TournamentsOfferResponse> {
 public:
  TournamentsOfferPopup();

  void Close() override;

 private:
  void ShowOffer() override;
  void Reject() override { Close(); }  // which also reports the rejection
  void ShowSeries(const data::City& city);
  void Accept();
  void OpenTournaments();

  InjectLazy<ILobbyTabs> _lobby;
  Child<Node> _offerPanel{"offer"};
  Child<TournamentsOfferGallery> _gallery{"gallery"};
  Child<Text> _greatestRewardChipsCount{"greatestRewardChipsCount"};
  Child<Node> _seriesPanel{"series"};
  Child<LocalizedText> _winsRemainSubtitle{"winsRemainSubtitle"};
  Child<CityModeContainer> _city{"cityMode"};
  bool _isAccepted = false;
};

}  // namespace client
