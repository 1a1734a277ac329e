#include "lobby_header.h"

#include "data/player_profile_data.h"
#include "services/player_profile_service.h"

namespace client {

LobbyHeader::LobbyHeader() {
  _playerProfileService->ProfileUpdated.Add(this, &LobbyHeader::Refresh);
  Refresh();
}

void LobbyHeader::Refresh() {
  const data::PlayerProfileData& profile = _playerProfileService->PlayerProfile();
  _face->Show(profile.Id);
  _name->SetText(profile.Name);
}

}  // namespace client
