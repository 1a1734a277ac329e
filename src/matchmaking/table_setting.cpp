/*
 * Translates between stored room settings and the lists of values that a player can choose from,
 * for both games. GetSettings builds the lists, Choose applies a value by its indices and adjusts
 * whatever no longer fits, and ReplaceUnavailableValues repairs settings that the config no longer
 * offers. The indices passed to Choose must refer to the lists that GetSettings builds from the
 * same config. The remaining functions turn values into localized text and pick a bet that suits
 * the config and the player's chips.
 */
#include "table_setting.h"

#include <algorithm>

#include "data/configs.h"
#include "services/texts/localization_service.h"

namespace client {

namespace {

// Ties seats to deck size: 6 players need 6 * 6 = 36 cards.
constexpr int CardsPerSeat = 6;
constexpr int MinSeatsForAllToThrowIn = 4;  // with fewer, all other players sit next to the defender anyway

// The indices of the settings that GetSettings returns.
enum QuarnSetting { Seats, Deck, QuarnMode, QuarnAccess, ThrowIn };
// These indices follow the order of the list that the domino GetSettings returns. Both must change
// together.
enum DominoSetting { DominoMode, Table, Score, DominoAccess };

bool Contains(const std::vector<int>& numbers, int number) {
  return std::ranges::find(numbers, number) != numbers.end();
}

/// Returns 0 if the list does not contain the value, because every setting must have a chosen value.
template <class List, class T>
int IndexOf(const List& list, const T& value) {
  auto found = std::ranges::find(list, value);
  return found == std::ranges::end(list) ? 0 : static_cast<int>(found - std::ranges::begin(list));
}

TableSetting::Value DeckSizeToValue(int size) { return {std::to_string(size), "ui.table.cards", size}; }

TableSetting::Value ScoreToValue(int score) { return {std::to_string(score), "ui.table.points", score}; }

TableSetting::Value SeatsToValue(int seats) { return {std::to_string(seats), "ui.table.players", seats}; }

// Used where the sign is not simply the number of seats. The number is still passed along with the
// team size.
TableSetting::Value SeatsToValue(int seats, std::string_view symbol, data::TeamSize teamSize) {
  return {std::string(symbol), "ui.table.players", seats, teamSize};
}

TableSetting::Value ToValue(data::QuarnGameMode mode) {
  return mode == data::QuarnGameMode::Transferring
             ? TableSetting::Value{"<sprite name=mode_transition tint>", "ui.table.transferring"}
             : TableSetting::Value{"<sprite name=mode_common tint>", "ui.table.throw_in"};
}

TableSetting::Value ToValue(data::ThrowInMode mode) {
  return mode == data::ThrowInMode::All
             ? TableSetting::Value{"<sprite name=all tint>", "ui.game_mode.hint.throw-in_all"}
             : TableSetting::Value{"<sprite name=neighbours tint>", "ui.game_mode.hint.throw-in_neighbours"};
}

// Keeps the numbers in the order of the config, because Choose uses the index of a value to look
// it up there.
TableSetting MakeNumberSetting(const std::vector<int>& numbers, int chosenNumber, const char* titleKey,
                               TableSetting::Value (*toValue)(int)) {
  TableSetting setting{.TitleKey = titleKey, .ChosenIndex = IndexOf(numbers, chosenNumber)};
  for (int number : numbers) {
    setting.Values.push_back(toValue(number));
  }
  return setting;
}

TableSetting MakeAccessSetting(bool isPrivate) {
  return {.TitleKey = "ui.table.title.access",
          .Values = {{"🔓", "ui.table.public"}, {"🔒", "ui.table.private"}},
          .ChosenIndex = isPrivate ? 1 : 0,
          .IsSegmented = true};
}

// Returns a pointer into the config, not a copy. Callers subtract the start of GameModes from it
// to get the index, and it is valid only as long as the config is.
const data::DominoGameModeClientConfig* FindMode(const data::DominoLobbyConfig& config, data::DominoGameMode mode) {
  auto found = std::ranges::find(config.GameModes, mode, &data::DominoGameModeClientConfig::GameMode);
  return found == config.GameModes.end() ? nullptr : &*found;
}

TableSetting::Value ToValue(data::DominoGameMode mode) {
  switch (mode) {
    case data::DominoGameMode::Classic:
      return {"<sprite name=classic tint>", "ui.domino.mode.classic"};
    case data::DominoGameMode::AllFives:
      return {"<sprite name=all_fives tint>", "ui.domino.mode.all_fives"};
    case data::DominoGameMode::Goat:
      return {"<sprite name=goat tint>", "ui.domino.mode.goat"};
  }
  // A mode outside the cases above gets an empty value.
  return {};
}

/// If the deck has too few cards for all players, selects the smallest deck that has enough.
void EnlargeDeckForSeats(const data::QuarnLobbyConfig& config, data::QuarnSettings& game) {
  // For 5 seats this is 30, so a deck of 24 is replaced by 36 if the config offers 24, 36 and 52.
  int requiredCards = CardsPerSeat * game.Seats;
  if (game.DeckSize >= requiredCards) {
    return;
  }
  // A sorted copy is needed for the binary search. The order in the config has to stay, because
  // indices refer to it.
  std::vector<int> deckSizes = config.DeckSizes;
  std::ranges::sort(deckSizes);
  auto smallestFittingSize = std::ranges::lower_bound(deckSizes, requiredCards);
  // If even the largest deck is too small, the deck stays as it is.
  if (smallestFittingSize != deckSizes.end()) {
    game.DeckSize = *smallestFittingSize;
  }
}

/// If the deck has too few cards for all seats, selects the largest number of seats that it has enough cards for.
void LimitSeatsToDeck(const data::QuarnLobbyConfig& config, data::QuarnSettings& game) {
  // The division rounds down: a deck of 24 cards allows 4 seats, and one of 52 allows 8.
  int maxSeats = game.DeckSize / CardsPerSeat;
  if (game.Seats <= maxSeats) {
    return;
  }
  std::vector<int> seats = config.Seats;
  std::ranges::sort(seats);
  // Finds the first number above the limit, so the one before it is the largest that fits. With
  // seats 2, 3, 5 and 6 and a limit of 4, it finds 5 and selects 3. If all are too large, the
  // seats stay unchanged.
  auto firstTooMany = std::ranges::upper_bound(seats, maxSeats);
  if (firstTooMany != seats.begin()) {
    game.Seats = *std::prev(firstTooMany);
  }
}

/// Changes the deck and the throw-in mode if they don't fit the number of players.
void AdaptDeckAndThrowInToSeats(const data::QuarnLobbyConfig& config, data::QuarnSettings& game) {
  EnlargeDeckForSeats(config, game);
  if (game.Seats < MinSeatsForAllToThrowIn) {
    game.ThrowInMode = data::ThrowInMode::Neighbours;
  }
}

/// Changes the number of players if it doesn't fit the deck or the throw-in mode.
void AdaptSeatsToDeckAndThrowIn(const data::QuarnLobbyConfig& config, data::QuarnSettings& game) {
  // The throw-in mode for all takes priority over the deck here: the seats are raised first, and
  // the deck is enlarged afterwards if needed.
  bool needsMoreSeats = game.ThrowInMode == data::ThrowInMode::All && game.Seats < MinSeatsForAllToThrowIn;
  if (needsMoreSeats) {
    game.Seats = MinSeatsForAllToThrowIn;
  } else {
    LimitSeatsToDeck(config, game);
  }
  // Reducing 6 seats to 3 for a smaller deck, for example, also sets the throw-in mode back to
  // neighbours.
  AdaptDeckAndThrowInToSeats(config, game);  // the new number may need a larger deck or another throw-in mode
}

// Seats alone don't identify a table, because tables with the same number of seats can differ in
// team size.
bool Matches(const data::DominoTableClientConfig& table, const data::DominoSettings& game) {
  return table.TableSeats == game.Seats && table.TeamSize == game.TeamSize;
}

void SetTable(const data::DominoTableClientConfig& table, data::DominoSettings& game) {
  game.Seats = table.TableSeats;
  game.TeamSize = table.TeamSize;
}

}  // namespace

std::vector<TableSetting> GetSettings(const data::QuarnLobbyConfig& config,
                                      const data::RoomSettingsOf<data::QuarnGame>& settings) {
  const data::QuarnSettings& game = settings.SpecificGameSettings;
  std::vector<TableSetting> all{
      MakeNumberSetting(config.Seats, game.Seats, "ui.table.title.players", SeatsToValue),
      MakeNumberSetting(config.DeckSizes, game.DeckSize, "ui.table.title.cards", DeckSizeToValue),
      {.TitleKey = "ui.table.title.mode",
       .Values = {ToValue(data::QuarnGameMode::ThrowIn), ToValue(data::QuarnGameMode::Transferring)},
       .ChosenIndex = game.Mode == data::QuarnGameMode::Transferring ? 1 : 0},
      MakeAccessSetting(settings.IsPrivate),
  };
  // This optional setting comes last, so the indices of the others are the same with or without
  // it.
  if (config.ThrowInModeEnabled) {
    TableSetting::Value allPlayersValue = ToValue(data::ThrowInMode::All);
    bool needsMoreSeats = game.Seats < MinSeatsForAllToThrowIn;
    if (needsMoreSeats) {
      // Show that choosing this value also raises the number of players.
      allPlayersValue.Symbol += " " + std::to_string(MinSeatsForAllToThrowIn);
    }
    all.push_back({.TitleKey = "ui.table.title.throw_in",
                   .Values = {ToValue(data::ThrowInMode::Neighbours), allPlayersValue},
                   .ChosenIndex = game.ThrowInMode == data::ThrowInMode::All ? 1 : 0});
  }
  return all;
}

// The setting that the player has just chosen leads, and the others adapt to it. A new number of
// seats changes the deck, while a new deck changes the seats. An index outside the config's seats
// or decks makes at() throw, and an unknown setting is ignored.
void Choose(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings,
            std::size_t settingIndex, int valueIndex) {
  data::QuarnSettings& game = settings.SpecificGameSettings;
  switch (settingIndex) {
    case Seats:
      game.Seats = config.Seats.at(valueIndex);
      AdaptDeckAndThrowInToSeats(config, game);
      break;
    case Deck:
      game.DeckSize = config.DeckSizes.at(valueIndex);
      AdaptSeatsToDeckAndThrowIn(config, game);
      break;
    case QuarnMode:
      game.Mode = static_cast<data::QuarnGameMode>(valueIndex);  // GetSettings lists the modes in this order
      break;
    case QuarnAccess:
      settings.IsPrivate = valueIndex == 1;
      break;
    case ThrowIn:
      // The cast requires that the enum values match the list in GetSettings, with Neighbours at 0
      // and All at 1.
      game.ThrowInMode = static_cast<data::ThrowInMode>(valueIndex);
      AdaptSeatsToDeckAndThrowIn(config, game);
      break;
    default:
      break;
  }
}

std::vector<TableSetting> GetSettings(const data::DominoLobbyConfig& config,
                                      const data::RoomSettingsOf<data::DominoGame>& settings) {
  const data::DominoSettings& game = settings.SpecificGameSettings;
  const data::DominoGameModeClientConfig* mode = FindMode(config, game.Mode);
  // The tables and scores depend on the mode, so without a known mode there is nothing to offer.
  if (!mode) {
    return {};
  }
  TableSetting modeSetting{.TitleKey = "ui.table.title.mode",
                           .ChosenIndex = static_cast<int>(mode - config.GameModes.data()),
                           .IsSegmented = true};
  for (const data::DominoGameModeClientConfig& modeConfig : config.GameModes) {
    modeSetting.Values.push_back(ToValue(modeConfig.GameMode));
  }
  TableSetting seatsSetting{.TitleKey = "ui.table.title.players"};
  for (const data::DominoTableClientConfig& table : mode->Tables) {
    if (Matches(table, game)) {
      // The size before the value is added is the index that this table is about to get.
      seatsSetting.ChosenIndex = static_cast<int>(seatsSetting.Values.size());
    }
    seatsSetting.Values.push_back(SeatsToValue(table.TableSeats, table.GetSeatsString(mode->GameMode), table.TeamSize));
  }
  return {modeSetting, seatsSetting,
          MakeNumberSetting(mode->TargetScores, game.TargetScore, "ui.table.title.points", ScoreToValue),
          MakeAccessSetting(settings.IsPrivate)};
}

void ReplaceUnavailableValues(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings) {
  // Without seats or decks there is no replacement to take, and front() and the index below would
  // be invalid.
  if (config.Seats.empty() || config.DeckSizes.empty()) {
    return;
  }
  constexpr std::size_t UsualDeckIndex = 1;  // normally the deck with 36 cards
  // The index is limited to the last entry: with only one deck size, min(1, 0) selects index 0.
  int usualDeckSize = config.DeckSizes[std::min(UsualDeckIndex, config.DeckSizes.size() - 1)];
  data::QuarnSettings& game = settings.SpecificGameSettings;
  if (!Contains(config.Seats, game.Seats)) {
    game.Seats = config.Seats.front();
    game.DeckSize = usualDeckSize;  // the old deck was chosen for another number of players
  }
  if (!Contains(config.DeckSizes, game.DeckSize)) {
    game.DeckSize = usualDeckSize;
  }
  // Both values can be offered and still not fit each other, such as 6 seats with 24 cards.
  EnlargeDeckForSeats(config, game);
  if (!config.ThrowInModeEnabled) {
    game.ThrowInMode = data::ThrowInMode::Neighbours;
  }
}

void ReplaceUnavailableValues(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings) {
  if (config.GameModes.empty()) {
    return;
  }
  const data::DominoGameModeClientConfig* mode = FindMode(config, settings.SpecificGameSettings.Mode);
  // A mode that is no longer offered is replaced by the first one. Choosing a mode again that is
  // still offered keeps the table and score if they remain valid.
  int modeIndex = mode ? static_cast<int>(mode - config.GameModes.data()) : 0;
  Choose(config, settings, DominoMode, modeIndex);  // also replaces the table and the score if necessary
}

// Applies the chosen value, then makes sure that the table and the score belong to the mode.
// Access is independent of the mode and returns early. Every other choice runs through both checks
// below, so changing the mode keeps a table or score that the new mode also offers and otherwise
// takes its first one.
void Choose(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings,
            std::size_t settingIndex, int valueIndex) {
  data::DominoSettings& game = settings.SpecificGameSettings;
  if (settingIndex == DominoAccess) {
    settings.IsPrivate = valueIndex == 1;
    return;
  }
  if (settingIndex == DominoMode) {
    game.Mode = config.GameModes.at(valueIndex).GameMode;
  }
  // Must come after the mode is set, because the tables and scores are those of the new mode.
  const data::DominoGameModeClientConfig* mode = FindMode(config, game.Mode);
  if (!mode || mode->Tables.empty() || mode->TargetScores.empty()) {
    return;
  }
  auto isCurrentTable = [&game](const data::DominoTableClientConfig& table) { return Matches(table, game); };
  if (settingIndex == Table) {
    SetTable(mode->Tables.at(valueIndex), game);
  } else if (std::ranges::none_of(mode->Tables, isCurrentTable)) {
    SetTable(mode->Tables.front(), game);
  }
  if (settingIndex == Score) {
    game.TargetScore = mode->TargetScores.at(valueIndex);
  } else if (!Contains(mode->TargetScores, game.TargetScore)) {
    game.TargetScore = mode->TargetScores.front();
  }
}

std::vector<TableSetting::Value> DescribeAll(const data::QuarnSettings& settings) {
  return {SeatsToValue(settings.Seats), DeckSizeToValue(settings.DeckSize), ToValue(settings.Mode),
          ToValue(settings.ThrowInMode)};
}

// Leaves out the number of seats, unlike DescribeAll. Without a config, the throw-in mode is
// included.
std::vector<TableSetting::Value> Describe(const data::QuarnSettings& settings, const data::QuarnLobbyConfig* config) {
  std::vector<TableSetting::Value> values{DeckSizeToValue(settings.DeckSize), ToValue(settings.Mode)};
  if (!config || config->ThrowInModeEnabled) {
    values.push_back(ToValue(settings.ThrowInMode));
  }
  return values;
}

std::vector<TableSetting::Value> Describe(const data::DominoSettings& settings, const data::DominoLobbyConfig*) {
  std::vector<TableSetting::Value> values{ToValue(settings.Mode), ScoreToValue(settings.TargetScore)};
  // An empty seats string means there is no sign to show, so the value is left out.
  if (std::string_view seats = settings.GetSeatsString(); !seats.empty()) {
    values.push_back(SeatsToValue(settings.Seats, seats, settings.TeamSize));
  }
  return values;
}

std::string GetName(const TableSetting::Value& value, const LocalizationService& localization) {
  std::string key = value.NameKey;
  if (value.IsCount()) {
    // The suffix depends on the plural rules of the language, so each counted name needs a
    // translation key per form.
    key += localization.ChoosePluralKey(*value.Number, "_one", "_few", "_many", "_other");
  }
  return localization.GetTranslation(key);
}

std::string ToText(const TableSetting::Value& value, const LocalizationService& localization) {
  // Counted values show both sign and name, other values with a number show just the sign, and
  // values without a number show just the name. The sprite tags of the modes therefore don't get
  // into the text.
  if (value.IsCount()) {
    return value.Symbol + ' ' + GetName(value, localization);
  }
  return value.Number ? value.Symbol : GetName(value, localization);  // symbols such as "1×1" need no name
}

std::string ToText(const std::vector<TableSetting::Value>& values, const LocalizationService& localization) {
  std::string text;
  for (const TableSetting::Value& value : values) {
    // The separator goes before every value but the first, as long as the texts are not empty.
    text += (text.empty() ? "" : " · ") + ToText(value, localization);
  }
  return text;
}

// Keeps the previous bet if it is still offered or there are no bets at all. Otherwise it tries
// the next higher bet, then the highest affordable one, then the default. The searches assume that
// the bets are in ascending order.
int ChooseBet(const data::LobbyConfig& config, int previousBet, std::int64_t chips) {
  const std::vector<data::BetConfig>& bets = config.Bets;
  auto isPreviousBet = [&](const data::BetConfig& bet) { return bet.Bet == previousBet; };
  if (bets.empty() || std::ranges::any_of(bets, isPreviousBet)) {
    return previousBet;
  }
  auto nextHigherBet = std::ranges::find_if(bets, [&](const data::BetConfig& bet) { return bet.Bet > previousBet; });
  // With bets of 100, 200 and 500 and a previous bet of 150, a player with 1000 chips gets 200.
  // With 120 chips, 200 is too much, and the loop below finds 100.
  if (nextHigherBet != bets.end() && nextHigherBet->Bet <= chips) {
    return nextHigherBet->Bet;
  }
  for (const data::BetConfig& bet : bets | std::views::reverse) {
    if (bet.Bet <= chips) {
      return bet.Bet;
    }
  }
  // Reached only when the player can't afford any bet. Clamping keeps a default index outside the
  // list from reading past it: with 3 bets, 7 becomes 2 and -1 becomes 0.
  int defaultIndex = std::clamp(config.DefaultBetIndex, 0, static_cast<int>(bets.size()) - 1);
  return bets[defaultIndex].Bet;
}

}  // namespace client
