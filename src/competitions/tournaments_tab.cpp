#include "tournaments_tab.h"

#include "cities/tournaments_service.h"
#include "grand_tournament/grand_tournament_service.h"
#include "services/analytics/anal_service.h"

namespace client {

TournamentsTab::TournamentsTab() {
  _grandTournament->TileClicked.Add(this, [this] { ShowLeaderboard(true); });
  _leaderboard->BackButtonClicked.Add(this, [this] { ShowLeaderboard(false); });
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
  }
  _loader->SetActive(false);
  _content->SetActive(true);
}

bool TournamentsTab::HandleBackButton() {
  bool isOpen = _leaderboard->IsActive();
  ShowLeaderboard(false);
  return isOpen;
}

void TournamentsTab::ShowLeaderboard(bool isShown) {
  _leaderboard->SetActive(isShown);
  _cities->SetActive(!isShown);
}

}  // namespace client
