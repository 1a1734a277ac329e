#include "room_settings.h"

#include "data/configs.h"
#include "player_storage_service.h"

namespace client {

namespace {

template <class List>
bool IsValidIndex(const List& list, int index) {
  return index >= 0 && index < static_cast<int>(list.size());
}

int ItemAt(const std::vector<int>& list, int index, int fallback) {
  return IsValidIndex(list, index) ? list[index] : fallback;
}

int BetAt(const data::LobbyConfig& config, int betIndex, int fallback) {
  return IsValidIndex(config.Bets, betIndex) ? config.Bets[betIndex].Bet : fallback;
}

int DefaultBet(const data::LobbyConfig& config) {
  constexpr int NoBet = 0;
  return BetAt(config, config.DefaultBetIndex, NoBet);
}

/// Takes the game settings from the members in which older client versions saved them. New players have the index 0
/// there, so they get the first deck size and number of seats instead of the defaults.
data::QuarnSettings MakeGameSettings(const data::RoomSettingsOf<data::QuarnGame>& oldSettings,
                                     const data::QuarnPlayerSave& save, const data::QuarnLobbyConfig& config) {
  const data::QuarnDefaultSettingsConfig& defaults = config.DefaultSettings;
  int deckSize = ItemAt(config.DeckSizes, save.LastSelectedDeckSizeIndex, defaults.DeckSize);
  int seats = ItemAt(config.Seats, save.LastSelectedSeatsIndex, defaults.TableSeats);
  data::QuarnSettings gameSettings;
  gameSettings.DeckSize = oldSettings.DeckSize.value_or(deckSize);
  gameSettings.Seats = oldSettings.Seats.value_or(seats);
  gameSettings.Mode = oldSettings.Mode.value_or(save.LastSelectedQuarnGameMode);
  gameSettings.ThrowInMode = oldSettings.ThrowInMode.value_or(defaults.ThrowInMode);
  return gameSettings;
}

}  // namespace

data::RoomSettingsOf<data::QuarnGame> GetRoomSettings(const data::QuarnLobbyConfig& config,
                                                      QuarnPlayerStorageService& storage) {
  const data::QuarnPlayerSave& save = storage.Value();
  data::RoomSettingsOf<data::QuarnGame> settings;
  if (const auto* lastSettings = storage.SpecificLastRoomSettings()) {
    settings = *lastSettings;
  } else {
    int betIndex = save.LastSelectedBetIndex.value_or(config.DefaultBetIndex);
    settings.Bet = BetAt(config, betIndex, DefaultBet(config));
    settings.IsPrivate = save.LastSelectedRoomPrivacyMode;
  }
  bool hasGameSettings = settings.SpecificGameSettings.Seats != 0;
  if (!hasGameSettings) {
    settings.SpecificGameSettings = MakeGameSettings(settings, save, config);
  }
  if (!config.ThrowInModeEnabled) {
    settings.SpecificGameSettings.ThrowInMode = data::ThrowInMode::Neighbours;
  }
  storage.SetLastRoomSettings(settings);  // from now on, the client reads them from there
  return settings;
}

data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage) {
  if (!storage.Value().TilesColor) {  // no room setting, but its default is in the same configuration
    storage.Set(&data::DominoPlayerSave::TilesColor, config.DefaultSettings.TilesColor);
  }
  if (const auto* lastSettings = storage.SpecificLastRoomSettings()) {
    return *lastSettings;
  }
  const data::DominoDefaultSettingsClientConfig& defaults = config.DefaultSettings;
  data::RoomSettingsOf<data::DominoGame> settings;
  settings.Bet = DefaultBet(config);
  settings.SpecificGameSettings.Seats = defaults.TableSeats;
  settings.SpecificGameSettings.Mode = defaults.GameMode;
  settings.SpecificGameSettings.TargetScore = defaults.TargetScore;
  settings.SpecificGameSettings.TeamSize = defaults.TeamSize;
  storage.SetLastRoomSettings(settings);  // from now on, the client reads them from there
  return settings;
}

}  // namespace client
