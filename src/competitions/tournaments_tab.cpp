#include "tournaments_tab.h"

#include "cities/tournaments_service.h"
#include "grand_tournament/grand_tournament_service.h"
#include "services/analytics/anal_service.h"

namespace client {

TournamentsTab::TournamentsTab() {
  _grandTournament->TileClicked.Add(this, [this] { ShowPage(&_leaderboard->GetNode()); });
  _leaderboard->BackButtonClicked.Add(this, [this] { ShowPage(nullptr); });
  _cityPanel->CloseButtonClicked.Add(this, [this] { ShowPage(nullptr); });
  _grandTournamentService->SeasonRotated.Add(this, [this] {
    _updateTournamentsRateLimiter.Reset();
    if (GetNode().IsShown()) {
      core::Start(Initialize());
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
  OperationResult result = co_await _tournaments->GetTournaments(Lifetime());
  if (result.Success) {
    _grandTournament->SetData(_tournaments->GrandTournament());
    ShowCities();
  }
  _loader->SetActive(false);
  _content->SetActive(true);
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
    tile.OnContinueButtonDown.Add(this, [this](const data::City& chosen) {
      ShowPage(&_cityPanel->GetNode());
      _cityPanel->SetData(chosen);
    });
  }
}

bool TournamentsTab::HandleBackButton() {
  bool isPageOpen = !_cities->IsActive();
  ShowPage(nullptr);
  return isPageOpen;
}

void TournamentsTab::ShowPage(Node* page) {
  _cities->SetActive(!page);
  for (Node* each : {&_cityPanel->GetNode(), &_leaderboard->GetNode()}) {
    each->SetActive(each == page);
  }
}

}  // namespace client
