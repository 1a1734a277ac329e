#pragma once

#include <string>
#include <type_traits>

#include "data/player_save.h"

namespace client {

/// The player's save, as far as it is the same in both games. The tokens are not in its file but in the protected store
/// of the device.
class IPlayerStorageService {
 public:
  virtual ~IPlayerStorageService() = default;

  virtual std::string Token() const = 0;  // empty if there is none, as are the others
  virtual std::string RefreshToken() const = 0;
  virtual void SetTokens(const std::string& token, const std::string& refreshToken) = 0;
  virtual std::string UsedLegacyAccessToken() const = 0;
  virtual void SetUsedLegacyAccessToken(const std::string& token) = 0;

  virtual const data::PlayerSave& Saved() const = 0;

  /// storage->Set(&data::PlayerSave::SoundVolume, 40)
  template <class Member>
  void Set(Member data::PlayerSave::* member, std::type_identity_t<Member> value) {
    if (Saved().*member != value) {
      Change().*member = std::move(value);
    }
  }

  // Of the last room settings. Without them there is none, and nothing is changed.
  virtual const data::RoomSettings* LastRoomSettings() const = 0;
  virtual void UpdateBet(int bet) = 0;

  /// Begins a new save. The language stays, and so does what is known of the token of an older client.
  virtual void Clear() = 0;

 protected:
  /// The save, which counts as changed from now on.
  virtual data::PlayerSave& Change() = 0;
};

}  // namespace client
