#pragma once

#include <filesystem>

#include "client.h"
#include "room_settings.h"
#include "runtime/iplayer_storage_service.h"
#include "util/json_storage.h"

namespace device {
struct Folders;
class ProtectedStore;
}  // namespace device

namespace client {

/// Stores the player's data in save.json, and the sign-in tokens in the protected store.
template <class Record, class Game>
class PlayerStorageService : public JsonStorageOf<Record>, public IPlayerStorageService {
 public:
  using JsonStorageOf<Record>::Set;
  using IPlayerStorageService::Set;

  std::filesystem::path FileName() const override;

  std::string Token() const override { return GetSecret("token"); }
  std::string RefreshToken() const override { return GetSecret("refreshToken"); }
  void SetTokens(const std::string& token, const std::string& refreshToken) override;
  std::string UsedLegacyAccessToken() const override { return GetSecret("usedLegacyAccessToken"); }
  void SetUsedLegacyAccessToken(const std::string& token) override { SetSecret("usedLegacyAccessToken", token); }

  const data::PlayerSave& PlayerSave() const override { return this->StorageValue; }
  const data::RoomSettings* LastRoomSettings() const override { return SpecificLastRoomSettings(); }
  void UpdateBet(int bet) override;
  void Clear() override;

  /// Returns the settings of the player's last game. Returns null until the lobby configuration has loaded for the
  /// first time.
  const data::RoomSettingsOf<Game>* SpecificLastRoomSettings() const {
    return this->StorageValue.LastRoomSettings ? &*this->StorageValue.LastRoomSettings : nullptr;
  }
  void SetLastRoomSettings(data::RoomSettingsOf<Game> settings);

 protected:
  Record GetDefaultValue() const override { return data::MakeNewSave<Record>(); }
  data::PlayerSave& EditPlayerSave() override;

 private:
  std::string GetSecret(const char* name) const;
  void SetSecret(const char* name, const std::string& value);

  Inject<device::Folders> _folders;
  Inject<device::ProtectedStore> _secrets;
};

class QuarnPlayerStorageService : public PlayerStorageService<data::QuarnPlayerSave, data::QuarnGame> {};

class DominoPlayerStorageService : public PlayerStorageService<data::DominoPlayerSave, data::DominoGame> {
 public:
  /// Unlike in the card game, the choice of a private table applies only until the client restarts.
  void Load() override;

  /// Returns the settings that the player last chose for this game mode. If there are none, derives them from the
  /// settings of the last game or from the lobby configuration.
  data::DominoModeSpecificSettings GetModeSpecificSettings(data::DominoGameMode mode,
                                                           const data::DominoLobbyConfig& config);
  void SetModeSpecificSettings(const data::DominoModeSpecificSettings& settings);
};

}  // namespace client
