#include "lobby_header.h"

#include "services/player/player_profile_service.h"

namespace client {

LobbyHeader::LobbyHeader() {
  _playerProfileService->ProfileUpdated.Add(this, &LobbyHeader::Refresh);
  Refresh();
}

void LobbyHeader::Refresh() { _player->SetPlayer(_playerProfileService->GetPlayerPublic()); }

}  // namespace client
