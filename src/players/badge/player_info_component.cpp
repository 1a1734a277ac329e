/*
 * Keeps a copy of the player on display and distributes their details to the child components that
 * the template contains. Both SetPlayer() overloads and TryUpdatePlayer() build one complete
 * record and end in Show(). Changes to a single detail go straight to the component concerned.
 */
#include "player_info_component.h"

#include "data/player_profile.h"
#include "data/room_update.h"
#include "data/tournaments.h"
#include "engine/scene/stage.h"
#include "runtime/app_runtime_config.h"

namespace client {

/// Cancels a tap on the previous player, because it would open the profile of the new one.
void PlayerInfoComponent::SetPlayer(const data::PlayerPublic& playerPublic, bool openChatByClick) {
  // Must be worked out before `_player` is overwritten. Going from player 7 to player 8 cancels
  // the input, but refreshing player 7 doesn't, nor does setting a player after ClearPlayer().
  bool isOtherPlayer = _player && _player->Id != playerPublic.Id;
  if (isOtherPlayer) {
    GetStage().GetPointerInput().CancelInput(GetNode());
  }
  _openChatByClick = openChatByClick;
  _player = playerPublic;
  Show(*_player);
}

void PlayerInfoComponent::SetPlayer(std::int64_t playerId, const data::PlayerProfileSchema& profile,
                                    bool openChatByClick) {
  data::PlayerPublic player = profile.GetPlayerPublic(playerId);
  // Show() needs the city and tier for the trophy and the status for the style of the name, so all
  // three are taken from the profile.
  player.CityId = profile.CityId;
  player.TrophyTier = profile.TrophyTier;
  player.ProfileStatusId = profile.ProfileStatusId;
  SetPlayer(player, openChatByClick);
}

// Starts from a new record, so a detail that isn't copied here doesn't carry over from the player
// shown before. The choice between chat and profile is kept from the last SetPlayer().
void PlayerInfoComponent::TryUpdatePlayer(const data::RoomUpdatePlayerData& playerData) {
  data::PlayerPublic player;
  player.Id = playerData.Id;
  player.Name = playerData.Name;
  player.AvatarUrl = playerData.AvatarUrl;
  player.HatId = playerData.HatId;
  player.LeagueId = playerData.LeagueId;
  player.CityId = playerData.CityId;
  player.TrophyTier = playerData.TrophyTier;
  player.ProfileStatusId = playerData.ProfileStatusId;
  SetPlayer(player, _openChatByClick);
}

void PlayerInfoComponent::Show(const data::PlayerPublic& player) {
  if (_playerNameComponent) {
    _playerNameComponent->SetData(player);
  }
  if (_avatarComponent) {
    // The owner is set before the photo, so that a placeholder shown by SetAvatar() is already
    // chosen by the new player's id.
    _avatarComponent->SetOwner(player.Id);
    _avatarComponent->SetAvatar(player.AvatarUrl, player.HatId);
  }
  if (_leagueComponent) {
    _leagueComponent->SetLeague(player.LeagueId);
  }
  if (_trophyComponent) {
    _trophyComponent->SetTrophy(player.CityId, player.TrophyTier);
  }
}

void PlayerInfoComponent::ClearPlayer() {
  // From here on, Player() is empty, which makes a tap on the badge in the derived class do
  // nothing.
  _player.reset();
  if (_playerNameComponent) {
    _playerNameComponent->SetData("...", "");
  }
  if (_avatarComponent) {
    _avatarComponent->ClearAvatar();
  }
  if (_leagueComponent) {
    _leagueComponent->ClearLeague();
  }
  if (_trophyComponent) {
    _trophyComponent->ClearTrophy();
  }
}

// Changes only what the league component shows. The stored player keeps the league from the last
// SetPlayer().
void PlayerInfoComponent::UpdateLeague(const std::string& leagueId) {
  if (_leagueComponent) {
    _leagueComponent->UpdateLeague(leagueId);
  }
}

void PlayerInfoComponent::UpdateTrophy(const std::optional<data::Trophy>& trophy) {
  if (_trophyComponent) {
    _trophyComponent->UpdateTrophy(trophy);
  }
}

void PlayerInfoComponent::UpdateProfileStatus(const std::string& statusId) {
  if (_playerNameComponent) {
    _playerNameComponent->UpdateStatus(statusId);
  }
}

void PlayerInfoComponent::UpdateHat() {
  if (_avatarComponent) {
    _avatarComponent->UpdateHat();
  }
}

/// Domino has no cities, and therefore no trophies.
void PlayerInfoComponent::OnEnable() {
  // Show() still passes trophies to the hidden component, but nothing in this class activates it
  // again.
  if (_trophyComponent && _config->Environment().Game == Game::Domino) {
    _trophyComponent->SetActive(false);
  }
}

}  // namespace client
