#include "room_settings.h"

#include "data/configs.h"
#include "player_storage_service.h"

namespace client {

namespace {

template <class List>
bool Has(const List& list, int index) {
  return index >= 0 && index < static_cast<int>(list.size());
}

int DefaultBet(const data::LobbyConfig& config) {
  return Has(config.Bets, config.DefaultBetIndex) ? config.Bets[config.DefaultBetIndex].Bet : 0;
}

}  // namespace

data::RoomSettingsOf<data::QuarnGame> GetRoomSettings(const data::QuarnLobbyConfig& config,
                                                      QuarnPlayerStorageService& storage) {
  const data::QuarnPlayerSave& save = storage.Value();
  data::RoomSettingsOf<data::QuarnGame> settings;
  if (const auto* last = storage.SpecificLastRoomSettings()) {
    settings = *last;
  } else {
    int bet = save.LastSelectedBetIndex.value_or(config.DefaultBetIndex);
    settings.Bet = Has(config.Bets, bet) ? config.Bets[bet].Bet : DefaultBet(config);
    settings.IsPrivate = save.LastSelectedRoomPrivacyMode;
  }
  data::QuarnSettings& game = settings.SpecificGameSettings;
  if (game.Seats == 0) {  // an old save has them elsewhere, and a new one begins with the first of them
    int deck = save.LastSelectedDeckSizeIndex;
    int seats = save.LastSelectedSeatsIndex;
    game.DeckSize = settings.DeckSize.value_or(Has(config.DeckSizes, deck) ? config.DeckSizes[deck]
                                                                           : config.DefaultSettings.DeckSize);
    game.Seats =
        settings.Seats.value_or(Has(config.Seats, seats) ? config.Seats[seats] : config.DefaultSettings.TableSeats);
    game.Mode = settings.Mode.value_or(save.LastSelectedQuarnGameMode);
    game.ThrowInMode = settings.ThrowInMode.value_or(config.DefaultSettings.ThrowInMode);
  }
  if (!config.ThrowInModeEnabled) {
    game.ThrowInMode = data::ThrowInMode::Neighbours;
  }
  storage.SetLastRoomSettings(settings);
  return settings;
}

data::RoomSettingsOf<data::DominoGame> GetRoomSettings(const data::DominoLobbyConfig& config,
                                                       DominoPlayerStorageService& storage) {
  if (!storage.Value().TilesColor) {
    storage.Set(&data::DominoPlayerSave::TilesColor, config.DefaultSettings.TilesColor);
  }
  if (const auto* last = storage.SpecificLastRoomSettings()) {
    return *last;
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
