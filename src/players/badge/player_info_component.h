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

/// A player, as one sees players everywhere. Its template has the parts that there is room for.
class PlayerInfoComponent : public Component {
 public:
  /// `openChatByClick` is for badges that can be tapped: others than oneself are then talked to.
  void SetPlayer(const data::PlayerPublic& playerPublic, bool openChatByClick = false);
  void SetPlayer(std::int64_t playerId, const data::PlayerProfileSchema& profile, bool openChatByClick = false);

  /// A player at a table.
  void TryUpdatePlayer(const data::RoomUpdatePlayerData& playerData);

  void ClearPlayer();

  // What has changed for the player that is shown.
  void UpdateLeague(const std::string& leagueId);
  void UpdateTrophy(const std::optional<data::Trophy>& trophy);
  void UpdateProfileStatus(const std::string& statusId);
  void UpdateHat();

  void OnEnable() override;

 protected:
  /// None if nobody is shown.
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
