#include "lobby_header.h"

#include "runtime/isettings_door.h"
#include "services/player/player_profile_service.h"

namespace client {

LobbyHeader::LobbyHeader() {
  Child<Button>("settings")->Clicked.Add(this, [this] { _settingsDoor->OpenSettings(); });
  _playerProfileService->ProfileUpdated.Add(this, &LobbyHeader::Refresh);
  Refresh();
}

void LobbyHeader::Refresh() {
  data::PlayerPublic player = _playerProfileService->GetPlayerPublic();
  _player->SetPlayer(player);
  _player->GetNode().FindBelow("league")->SetOpacity(
      player.LeagueId.empty() ? 0 : 1);  // it is known a moment later than the rest
}

}  // namespace client
