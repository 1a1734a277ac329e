#include "tournaments_tab.h"

#include "cities/city_tile.h"
#include "cities/tournaments_service.h"
#include "grand_tournament/grand_tournament_service.h"
#include "net/hubs/social_socket_actions.h"
#include "services/analytics/anal_service.h"

namespace client {

TournamentsTab::TournamentsTab() {
  _grandTournament->TileClicked.Add(this, &TournamentsTab::ShowLeaderboard);
  _grandTournamentService->SeasonRotated.Add(this, [this] {
    _updateTournamentsRateLimiter.Reset();
    if (GetNode().IsShown()) {
      core::Start(Initialize());
    }
  });
  _social->NewsMissed.Add(this, [this] {
    _updateTournamentsRateLimiter.Reset();
    if (GetNode().IsShown()) {
      core::Start(Load());
    }
  });
}

void TournamentsTab::OnEnable() {
  Start(Initialize());
  _analService->LogScreenShown("TournamentsTab");
}

Task<> TournamentsTab::Initialize() {
  if (!_updateTournamentsRateLimiter.TryCapturePerformAction()) {
    co_return;
  }
  _content->SetActive(false);
  _loader->SetActive(true);
  co_await Load();
  _loader->SetActive(false);
  _content->SetActive(true);
}

Task<> TournamentsTab::Load() {
  OperationResult result = co_await _tournaments->GetTournaments(Lifetime());
  if (result.Success) {
    _grandTournament->SetData(_tournaments->GrandTournament());
    ShowCities();
  }
}

void TournamentsTab::ShowCities() {
  constexpr float SecondsBetweenTiles = 0.1f;
  _cityTiles->DestroyChildren();
  float delay = 0;
  for (const data::City& city : _tournaments->Cities()) {
    auto& tile = Make<CityTile>(*_cityTiles);
    tile.SetData(city);
    tile.SetAnimationDelay(delay);
    delay += SecondsBetweenTiles;
    tile.OnContinueButtonDown.Add(this, &TournamentsTab::ShowCity);
  }
}

void TournamentsTab::ShowCity(const data::City& city) {
  if (!_cityPanel) {
    _cityPanel = &Make<CityModeContainerWithBetSlider>(GetNode());
    _cityPanel->CloseButtonClicked.Add(this, [this] { ShowPage(nullptr); });
  }
  ShowPage(&*_cityPanel);
  _cityPanel->SetData(city);
}

void TournamentsTab::ShowLeaderboard() {
  if (!_leaderboard) {
    _leaderboard = &Make<GrandTournamentLeaderboard>(GetNode());
    _leaderboard->BackButtonClicked.Add(this, [this] { ShowPage(nullptr); });
  }
  ShowPage(&*_leaderboard);
}

bool TournamentsTab::HandleBackButton() {
  bool isPageOpen = !_cities->IsActive();
  ShowPage(nullptr);
  return isPageOpen;
}

void TournamentsTab::ShowPage(const Component* page) {
  _cities->SetActive(!page);
  if (_cityPanel) {
    _cityPanel->SetActive(&*_cityPanel == page);
  }
  if (_leaderboard) {
    _leaderboard->SetActive(&*_leaderboard == page);
  }
}

}  // namespace client
