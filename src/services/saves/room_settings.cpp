#include "room_settings.h"

#include "data/configs.h"
#include "player_storage_service.h"

namespace client {

namespace {

template <class List>
bool IsValidIndex(const List& list, int index) {
  return index >= 0 && index < static_cast<int>(list.size());
}

int DefaultBet(const data::LobbyConfig& config) {
  return IsValidIndex(config.Bets, config.DefaultBetIndex) ? config.Bets[config.DefaultBetIndex].Bet : 0;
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
    settings.Bet = IsValidIndex(config.Bets, betIndex) ? config.Bets[betIndex].Bet : DefaultBet(config);
    settings.IsPrivate = save.LastSelectedRoomPrivacyMode;
  }
  data::QuarnSettings& gameSettings = settings.SpecificGameSettings;
  if (gameSettings.Seats == 0) {  // old saves store these elsewhere, new ones start with the first options
    int deckSizeIndex = save.LastSelectedDeckSizeIndex;
    int seatsIndex = save.LastSelectedSeatsIndex;
    gameSettings.DeckSize =
        settings.DeckSize.value_or(IsValidIndex(config.DeckSizes, deckSizeIndex) ? config.DeckSizes[deckSizeIndex]
                                                                                 : config.DefaultSettings.DeckSize);
    gameSettings.Seats = settings.Seats.value_or(
        IsValidIndex(config.Seats, seatsIndex) ? config.Seats[seatsIndex] : config.DefaultSettings.TableSeats);
    gameSettings.Mode = settings.Mode.value_or(save.LastSelectedQuarnGameMode);
    gameSettings.ThrowInMode = settings.ThrowInMode.value_or(config.DefaultSettings.ThrowInMode);
  }
  if (!config.ThrowInModeEnabled) {
    gameSettings.ThrowInMode = data::ThrowInMode::Neighbours;
  }
  storage.SetLastRoomSettings(settings);
  return settings;
}

data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage) {
  if (!storage.Value().TilesColor) {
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
  storage.SetLastRoomSettings(settings);
  return settings;
}

}  // namespace client
