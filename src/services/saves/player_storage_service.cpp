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
  if (LastRoomSettings() && LastRoomSettings()->Bet != bet) {
    this->StorageValue.LastRoomSettings->Bet = bet;
    this->OnChanged();
  }
}

template <class Record, class Game>
void PlayerStorageService<Record, Game>::Clear() {
  std::string legacyUser = Saved().UsedLegacyAccessTokenUserId;
  std::optional<std::string> language = Saved().SelectedLanguage;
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
data::PlayerSave& PlayerStorageService<Record, Game>::Change() {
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

template class PlayerStorageService<data::QuarnPlayerSave, data::QuarnGame>;
template class PlayerStorageService<data::DominoPlayerSave, data::DominoGame>;

void DominoPlayerStorageService::Load() {
  PlayerStorageService::Load();
  if (StorageValue.LastRoomSettings) {
    StorageValue.LastRoomSettings->IsPrivate = false;
  }
}

data::DominoModeSpecificSettings DominoPlayerStorageService::GetModeSpecificSettings(
    data::DominoGameMode mode, const data::DominoLobbyConfig& config) {
  auto known = std::ranges::find(StorageValue.ModeSettings, mode, &data::DominoModeSpecificSettings::Mode);
  if (known != StorageValue.ModeSettings.end()) {
    return *known;
  }
  data::DominoModeSpecificSettings settings{.Mode = mode};
  auto tables = std::ranges::find(config.GameModes, mode, &data::DominoGameModeClientConfig::GameMode);
  if (const data::RoomSettingsOf<data::DominoGame>* last = SpecificLastRoomSettings()) {
    settings.TeamSize = last->SpecificGameSettings.TeamSize;
    settings.Seats = last->SpecificGameSettings.Seats;
  } else if (config.DefaultSettings.GameMode == mode) {
    settings.TeamSize = config.DefaultSettings.TeamSize;
    settings.Seats = config.DefaultSettings.TableSeats;
  } else if (tables != config.GameModes.end() && !tables->Tables.empty()) {
    settings.TeamSize = tables->Tables[0].TeamSize;
    settings.Seats = tables->Tables[0].TableSeats;
  } else {
    return settings;  // there is no such table, so nothing is worth keeping
  }
  SetModeSpecificSettings(settings);
  return settings;
}

void DominoPlayerStorageService::SetModeSpecificSettings(const data::DominoModeSpecificSettings& settings) {
  std::vector<data::DominoModeSpecificSettings> all = StorageValue.ModeSettings;
  std::erase_if(all, [&](const auto& other) { return other.Mode == settings.Mode; });
  all.push_back(settings);
  Set(&data::DominoPlayerSave::ModeSettings, std::move(all));
}

}  // namespace client
