#include "lobby_header.h"

#include "runtime/isettings_navigator.h"
#include "services/player/player_profile_service.h"

namespace client {

LobbyHeader::LobbyHeader() {
  Child<Button>("settings")->Clicked.Add(this, [this] { _settingsNavigator->OpenSettings(); });
  _playerProfileService->ProfileUpdated.Add(this, &LobbyHeader::Refresh);
  Refresh();
}

void LobbyHeader::Refresh() {
  data::PlayerPublic player = _playerProfileService->GetPlayerPublic();
  _player->SetPlayer(player);
  // The league is loaded slightly later than the rest of the profile. Hide it until then.
  _player->GetNode().FindInTree("league")->SetOpacity(player.LeagueId.empty() ? 0 : 1);
}

}  // namespace client
