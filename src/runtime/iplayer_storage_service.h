#pragma once

#include <string>
#include <type_traits>

#include "data/player_save.h"

namespace client {

/// The player's saved settings that both games have in common. Also provides the access tokens, which are stored in the
/// device's protected store instead of the save file.
class IPlayerStorageService {
 public:
  virtual ~IPlayerStorageService() = default;

  virtual std::string Token() const = 0;  // empty if missing, like the other tokens
  virtual std::string RefreshToken() const = 0;
  virtual void SetTokens(const std::string& token, const std::string& refreshToken) = 0;
  virtual std::string UsedLegacyAccessToken() const = 0;
  virtual void SetUsedLegacyAccessToken(const std::string& token) = 0;

  virtual const data::PlayerSave& PlayerSave() const = 0;

  /// Changes a setting, for example: storage->Set(&data::PlayerSave::SoundVolume, 40)
  template <class Member>
  void Set(Member data::PlayerSave::* member, std::type_identity_t<Member> value) {
    if (PlayerSave().*member != value) {
      EditPlayerSave().*member = std::move(value);
    }
  }

  /// Returns null until the lobby configuration has loaded for the first time.
  virtual const data::RoomSettings* LastRoomSettings() const = 0;

  /// Changes the bet in LastRoomSettings. Does nothing if that is null.
  virtual void UpdateBet(int bet) = 0;

  /// Resets all settings except the language and the user id of the legacy access token.
  virtual void Clear() = 0;

 protected:
  /// Returns the settings for editing, and marks them as changed.
  virtual data::PlayerSave& EditPlayerSave() = 0;
};

}  // namespace client
