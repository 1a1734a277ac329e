/*
 * Shows the local player's standing in the tournament and the statuses on offer. The constructor
 * connects the buttons and draws the player, who is drawn again on each ProfileUpdated. SetData
 * supplies everything that comes from the tournament, and can be called repeatedly.
 */
#include "grand_tournament_tile.h"

#include "grand_tournament_hint_popup.h"
#include "services/player/player_profile_service.h"

namespace client {

GrandTournamentTile::GrandTournamentTile() {
  _tile->Clicked.Add(this, [this] { TileClicked.Raise(); });
  _hintButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<GrandTournamentHintPopup>(); });
  _profile->ProfileUpdated.Add(this, &GrandTournamentTile::ShowPlayer);
  ShowPlayer();
}

void GrandTournamentTile::ShowPlayer() { _player->SetPlayer(_profile->GetPlayerPublic()); }

void GrandTournamentTile::SetData(const std::optional<data::GrandTournamentResponse>& grandTournament) {
  SetActive(grandTournament.has_value());
  if (!grandTournament) {
    return;
  }
  _look->ApplyItems(grandTournament->GroupId);  // gold, silver or bronze
  _status->SetStatus(grandTournament->ProfileStatusId);
  _place->SetData(grandTournament->Place, grandTournament->GroupId);
  _timer->SetFinishDate(grandTournament->EndDate);
  // Removes the stands of an earlier call, which would otherwise remain beside the new ones.
  _statuses->DestroyChildren();
  for (const std::string& status : grandTournament->AvailableProfileStatusIds) {
    Make<GrandTournamentStatusStand>(*_statuses).SetStatus(status);
  }
  _statusesScroll->JumpTo(0);
}

}  // namespace client
