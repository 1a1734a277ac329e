#include "lobby_header.h"

#include "runtime/isettings_door.h"
#include "services/player/player_profile_service.h"

namespace client {

LobbyHeader::LobbyHeader() {
  Child<Button>("settings")->Clicked.Add(this, [this] { _settingsDoor->OpenSettings(); });
  _playerProfileService->ProfileUpdated.Add(this, &LobbyHeader::Refresh);
  Refresh();
}

void LobbyHeader::Refresh() { _player->SetPlayer(_playerProfileService->GetPlayerPublic()); }

}  // namespace client
