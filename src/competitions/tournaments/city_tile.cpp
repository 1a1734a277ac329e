/*
 * Shows a city as a tile that raises OnContinueButtonDown wherever it is clicked, on the tile
 * itself or on its continue button. The base class picks SetupSeries or SetupBets, which switch
 * the label and amount between the selected bet and the lowest one.
 */
#include "city_tile.h"

namespace client {

CityTile::CityTile() {
  _tile->Clicked.Add(this, [this] { OnContinueButtonDown.Raise(City()); });
}

void CityTile::OnEnable() {
  constexpr const char* Idle = "LobbyCityIdle";
  // Reset whenever the tile is enabled, so that the delay applies again.
  _animator->Set(Idle, 0);
  Play().Wait(_animationDelay).Then([this] { _animator->Set(Idle, 1); });
}

void CityTile::SetupSeries(const data::SeriesProgress& progress) {
  CityInformationContainer::SetupSeries(progress);
  _continueIcon->SetActive(true);
  _betLabel->SetText("ui.tournaments.text.city_bet");
}

void CityTile::SetupBets() {
  CityInformationContainer::SetupBets();
  _continueIcon->SetActive(false);
  _betLabel->SetText("ui.tournaments.text.minimum_bet");
  const std::vector<data::TournamentBet>& bets = City().AvailableBets;
  auto lowest = std::ranges::min_element(bets, {}, &data::TournamentBet::Bet);
  // If the city has no bets, min_element returns end(), which must not be dereferenced.
  ShowBet(lowest == bets.end() ? 0 : lowest->Bet);
}

}  // namespace client
