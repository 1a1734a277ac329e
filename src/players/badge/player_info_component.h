#pragma once

#include "avatar_component.h"
#include "data/player.h"
#include "league_component.h"
#include "player_name_component.h"
#include "trophy_component.h"

namespace data {
struct PlayerProfileSchema;
struct RoomUpdatePlayerData;
}  // namespace data

namespace data {
struct Trophy;
}  // namespace data

namespace client {

class AppRuntimeConfig;

/// Shows a player's name, avatar, league and trophy. Templates may omit any of these.
class PlayerInfoComponent : public Component {
 public:
  /// If `openChatByClick` is true, a tap on another player opens the chat with them instead of their profile.
  void SetPlayer(const data::PlayerPublic& playerPublic, bool openChatByClick = false);
  void SetPlayer(std::int64_t playerId, const data::PlayerProfileSchema& profile, bool openChatByClick = false);

  void TryUpdatePlayer(const data::RoomUpdatePlayerData& playerData);

  void ClearPlayer();

  // These methods update individual details of the player who is currently shown.
  void UpdateLeague(const std::string& leagueId);
  void UpdateTrophy(const std::optional<data::Trophy>& trophy);
  void UpdateProfileStatus(const std::string& statusId);
  void UpdateHat();

  void OnEnable() override;

 protected:
  /// Empty if no player is shown.
  const std::optional<data::PlayerPublic>& Player() const { return _player; }
  bool OpenChatByClick() const { return _openChatByClick; }

 private:
  void Show(const data::PlayerPublic& player);

  Inject<AppRuntimeConfig> _config;
  OptionalChild<PlayerNameComponent> _playerNameComponent{"name"};
  OptionalChild<AvatarComponent> _avatarComponent{"avatar"};
  OptionalChild<LeagueComponent> _leagueComponent{"league"};
  OptionalChild<TrophyComponent> _trophyComponent{"trophy"};
  std::optional<data::PlayerPublic> _player;
  bool _openChatByClick = false;
};

}  // namespace client
