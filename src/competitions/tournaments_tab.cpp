/*
 * Loads the tournaments and switches between the list of cities, a city's page and the
 * leaderboard. All loads go through _refresher, which calls GetTournaments and then Show, and Show
 * reads the results from the service. Loads start when the tab is enabled, if the rate limiter
 * allows it, and also on a new season, a resync or an outdated city page. ShowPage is the one
 * place that decides which of the three views is active.
 */
#include "tournaments_tab.h"

#include "grand_tournament/grand_tournament_service.h"
#include "net/hubs/social_socket_actions.h"
#include "tournaments/city_tile.h"
#include "tournaments/tournaments_service.h"

namespace client {

TournamentsTab::TournamentsTab()
    : _refresher([this] { return _tournaments->GetTournaments(); }, [this](const auto&) { Show(); }) {
  _grandTournament->TileClicked.Add(this, &TournamentsTab::ShowLeaderboard);
  _grandTournamentService->SeasonRotated.Add(this, [this] {
    // Also done while the tab is hidden, so that the next OnEnable reloads without waiting for the
    // limiter.
    _updateTournamentsRateLimiter.Reset();
    if (GetNode().IsShown()) {
      ReloadBehindLoader();
    }
  });
  _social->ResyncNeeded.Add(this, [this] {
    _updateTournamentsRateLimiter.Reset();
    if (GetNode().IsShown()) {
      // Keeps the content visible during the load, unlike ReloadBehindLoader.
      Start(_refresher.Refresh());
    }
  });
}

void TournamentsTab::OnEnable() {
  if (_updateTournamentsRateLimiter.CanPerformAction()) {
    ReloadBehindLoader();
  }
}

void TournamentsTab::ReloadBehindLoader() {
  _content->SetActive(false);
  _loader->SetActive(true);
  Start(_refresher.Refresh());
}

void TournamentsTab::Show() {
  // The interval starts when data is shown, whatever triggered the load, so opening the tab soon
  // after a resync doesn't load again.
  _updateTournamentsRateLimiter.ForceCapturePerformAction();
  _grandTournament->SetData(_tournaments->GrandTournament());
  UpdateOpenPageIfSeriesStarted();
  ShowCities();
  _loader->SetActive(false);
  _content->SetActive(true);
}

/// Updates the tiles of the cities. Reuses existing tiles, because the player may be touching one.
void TournamentsTab::ShowCities() {
  constexpr float TileDelaySeconds = 0.1f;
  const std::vector<data::City>& cities = _tournaments->Cities();
  // With 6 tiles and 5 cities, all tiles are destroyed and 5 are made. With 5 tiles and 6 cities,
  // 5 are updated and one is added.
  bool wasCityRemoved = _cityTiles->Children().size() > cities.size();
  if (wasCityRemoved) {
    _cityTiles->DestroyChildren();
  }
  std::vector<Node*> shownTiles = _cityTiles->Children();
  for (std::size_t i = 0; i < cities.size(); ++i) {
    if (i < shownTiles.size()) {
      shownTiles[i]->Find<CityTile>()->SetData(cities[i]);
      continue;
    }
    auto& tile = Make<CityTile>(*_cityTiles);
    tile.SetAnimationDelay(TileDelaySeconds * static_cast<float>(i));
    tile.SetData(cities[i]);
    // Added only when a tile is made. Adding it to reused tiles too would register the handler
    // again with every refresh.
    tile.OnContinueButtonDown.Add(this, &TournamentsTab::ShowCity);
  }
}

/// If a series has started in the city whose page is open, updates the page, so that it no longer asks for a bet.
void TournamentsTab::UpdateOpenPageIfSeriesStarted() {
  // A page that already shows a series is left alone, even if the new data has other progress.
  if (!_cityPanel || !_cityPanel->IsActive() || _cityPanel->City().SeriesProgress) {
    return;
  }
  const std::vector<data::City>& cities = _tournaments->Cities();
  auto city = std::ranges::find(cities, _cityPanel->City().CityId, &data::City::CityId);
  if (city != cities.end() && city->SeriesProgress) {
    _cityPanel->SetData(*city);
  }
}

void TournamentsTab::ShowCity(const data::City& city) {
  if (!_cityPanel) {
    _cityPanel = &Make<CityModeContainerWithBetSlider>(GetNode());
    _cityPanel->CloseButtonClicked.Add(this, [this] { ClosePage(); });
    // Registered once, together with the panel's creation, because later calls reuse the panel.
    _refresher.RefreshOn(_cityPanel->CityOutdated);
  }
  ShowPage(&*_cityPanel);
  _cityPanel->SetData(city);
}

void TournamentsTab::ShowLeaderboard() {
  if (!_leaderboard) {
    _leaderboard = &Make<GrandTournamentLeaderboard>(GetNode());
    _leaderboard->BackButtonClicked.Add(this, [this] { ClosePage(); });
  }
  ShowPage(&*_leaderboard);
}

bool TournamentsTab::HandleBackButton() {
  // Must be read before ClosePage, which activates the list again.
  bool isPageOpen = !_cities->IsActive();
  ClosePage();
  return isPageOpen;
}

void TournamentsTab::ShowPage(const Component* page) {
  _cities->SetActive(!page);
  if (_cityPanel) {
    // If `page` is null, neither comparison matches, so both pages are hidden.
    _cityPanel->SetActive(&*_cityPanel == page);
  }
  if (_leaderboard) {
    _leaderboard->SetActive(&*_leaderboard == page);
  }
}

}  // namespace client
