/*
 * Keeps the player's record in memory as StorageValue, and passes the sign-in tokens to the
 * protected store instead of the record. Changes go either through Set or straight into
 * StorageValue together with a call to OnChanged, so that they count as unsaved. The Domino
 * service builds on this: it adjusts the record after loading, and keeps a list of settings for
 * each game mode that it fills on demand.
 */
#include "player_storage_service.h"

#include <algorithm>

#include "data/configs.h"
#include "engine/device/folders.h"
#include "engine/device/protected_store.h"

namespace client {

template <class Record, class Game>
std::filesystem::path PlayerStorageService<Record, Game>::FileName() const {
  return _folders->data / "save.json";
}

template <class Record, class Game>
void PlayerStorageService<Record, Game>::SetTokens(const std::string& token, const std::string& refreshToken) {
  SetSecret("token", token);
  SetSecret("refreshToken", refreshToken);
}

template <class Record, class Game>
void PlayerStorageService<Record, Game>::UpdateBet(int bet) {
  // Without saved room settings there is no bet to update, and an equal bet is skipped so that it
  // doesn't count as a change.
  if (LastRoomSettings() && LastRoomSettings()->Bet != bet) {
    this->StorageValue.LastRoomSettings->Bet = bet;
    this->OnChanged();
  }
}

/// Keeps the legacy user, because otherwise the next start would sign in with the token of an older client again.
template <class Record, class Game>
void PlayerStorageService<Record, Game>::Clear() {
  // These must be copies taken before the base class clears the record, because PlayerSave()
  // returns a reference to that same record.
  std::string legacyUser = PlayerSave().UsedLegacyAccessTokenUserId;
  std::optional<std::string> language = PlayerSave().SelectedLanguage;
  JsonStorageOf<Record>::Clear();
  Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, legacyUser);
  Set(&data::PlayerSave::SelectedLanguage, language);
}

template <class Record, class Game>
void PlayerStorageService<Record, Game>::SetLastRoomSettings(data::RoomSettingsOf<Game> settings) {
  this->StorageValue.LastRoomSettings = std::move(settings);
  this->OnChanged();
}

template <class Record, class Game>
data::PlayerSave& PlayerStorageService<Record, Game>::EditPlayerSave() {
  // Reports the change before the caller makes it. The caller must therefore edit the record right
  // away: a change made later through a kept reference would not be reported again.
  this->OnChanged();
  return this->StorageValue;
}

template <class Record, class Game>
std::string PlayerStorageService<Record, Game>::GetSecret(const char* name) const {
  return _secrets->Get(name);
}

template <class Record, class Game>
void PlayerStorageService<Record, Game>::SetSecret(const char* name, const std::string& value) {
  _secrets->Set(name, value);
}

// The template's members are defined in this source file, so each combination that other files use
// must be instantiated here, or linking fails.
template class PlayerStorageService<data::QuarnPlayerSave, data::QuarnGame>;
template class PlayerStorageService<data::DominoPlayerSave, data::DominoGame>;

void DominoPlayerStorageService::Load() {
  PlayerStorageService::Load();
  // Must run after the base class has loaded the record. It changes only the value in memory and
  // doesn't call OnChanged, which is enough because each load repeats it.
  if (StorageValue.LastRoomSettings) {
    StorageValue.LastRoomSettings->IsPrivate = false;
  }
}

namespace {

/// Returns the first table for this game mode. Returns null if there is none.
const data::DominoTableClientConfig* FindFirstTable(data::DominoGameMode mode, const data::DominoLobbyConfig& config) {
  auto modeConfig = std::ranges::find(config.GameModes, mode, &data::DominoGameModeClientConfig::GameMode);
  // The end check comes first, because the iterator can't be dereferenced there. The returned
  // pointer points into the configuration, so it is valid only as long as that is.
  return modeConfig == config.GameModes.end() || modeConfig->Tables.empty() ? nullptr : &modeConfig->Tables[0];
}

}  // namespace

data::DominoModeSpecificSettings DominoPlayerStorageService::GetModeSpecificSettings(
    data::DominoGameMode mode, const data::DominoLobbyConfig& config) {
  auto savedSettings = std::ranges::find(StorageValue.ModeSettings, mode, &data::DominoModeSpecificSettings::Mode);
  if (savedSettings != StorageValue.ModeSettings.end()) {
    return *savedSettings;
  }
  data::DominoModeSpecificSettings settings{.Mode = mode};
  // Prefers the table size of the last game, even if that had another mode. If this mode has no such table, the caller
  // chooses another.
  if (const data::RoomSettingsOf<data::DominoGame>* lastSettings = SpecificLastRoomSettings()) {
    settings.TeamSize = lastSettings->SpecificGameSettings.TeamSize;
    settings.Seats = lastSettings->SpecificGameSettings.Seats;
  } else if (config.DefaultSettings.GameMode == mode) {
    settings.TeamSize = config.DefaultSettings.TeamSize;
    settings.Seats = config.DefaultSettings.TableSeats;
  } else if (const data::DominoTableClientConfig* table = FindFirstTable(mode, config)) {
    settings.TeamSize = table->TeamSize;
    settings.Seats = table->TableSeats;
  } else {
    return settings;  // the lobby has no table for this mode, so there is nothing to save
  }
  // Once saved, the values no longer follow the last game. For example, if that game had TeamSize
  // 2 and Seats 4, the first call for a mode stores 2 and 4, and a later game with 1 and 2 doesn't
  // change them.
  SetModeSpecificSettings(settings);
  return settings;
}

void DominoPlayerStorageService::SetModeSpecificSettings(const data::DominoModeSpecificSettings& settings) {
  std::vector<data::DominoModeSpecificSettings> modeSettings = StorageValue.ModeSettings;
  // Removing the old entry keeps at most one per mode, which matters because
  // GetModeSpecificSettings takes the first match.
  std::erase_if(modeSettings, [&](const auto& other) { return other.Mode == settings.Mode; });
  modeSettings.push_back(settings);
  Set(&data::DominoPlayerSave::ModeSettings, std::move(modeSettings));
}

}  // namespace client
