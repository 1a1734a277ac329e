#include "table_setting.h"

#include <algorithm>

#include "data/configs.h"
#include "services/texts/localization_service.h"

namespace client {

namespace {

constexpr int CardsPerSeat = 6;
constexpr int SeatsForAllToThrowIn = 4;

// The places of the settings in what GetSettings gives.
enum QuarnSetting { Seats, Deck, QuarnMode, QuarnAccess, ThrowIn };
enum DominoSetting { DominoMode, Table, Score, DominoAccess };

bool Contains(const std::vector<int>& numbers, int number) {
  return std::ranges::find(numbers, number) != numbers.end();
}

template <class List, class T>
int IndexOf(const List& list, const T& value) {
  auto found = std::ranges::find(list, value);
  return found == std::ranges::end(list) ? 0 : static_cast<int>(found - std::ranges::begin(list));
}

TableSetting::Value Cards(int size) { return {std::to_string(size), "ui.table.cards", size}; }

TableSetting::Value Points(int score) { return {std::to_string(score), "ui.table.points", score}; }

TableSetting::Value Players(int seats) { return {std::to_string(seats), "ui.table.players", seats}; }

TableSetting::Value Players(std::string_view sign, int seats) { return {std::string(sign), "ui.table.players", seats}; }

TableSetting::Value NameOf(data::QuarnGameMode mode) {
  return mode == data::QuarnGameMode::Transferring
             ? TableSetting::Value{"<sprite name=mode_transition tint>", "ui.table.transferring"}
             : TableSetting::Value{"<sprite name=mode_common tint>", "ui.table.throw_in"};
}

TableSetting::Value NameOf(data::ThrowInMode mode) {
  return mode == data::ThrowInMode::All
             ? TableSetting::Value{"<sprite name=all tint>", "ui.game_mode.hint.throw-in_all"}
             : TableSetting::Value{"<sprite name=neighbours tint>", "ui.game_mode.hint.throw-in_neighbours"};
}

TableSetting Numbers(const std::vector<int>& numbers, int chosen, const char* titleKey,
                     TableSetting::Value (*toValue)(int)) {
  TableSetting setting{.TitleKey = titleKey, .Chosen = IndexOf(numbers, chosen)};
  for (int number : numbers) {
    setting.Values.push_back(toValue(number));
  }
  return setting;
}

TableSetting Access(bool isPrivate) {
  return {.TitleKey = "ui.table.title.access",
          .Values = {{"🔓", "ui.table.public"}, {"🔒", "ui.table.private"}},
          .Chosen = isPrivate,
          .IsSwitch = true};
}

const data::DominoGameModeClientConfig* FindMode(const data::DominoLobbyConfig& config, data::DominoGameMode mode) {
  auto found = std::ranges::find(config.GameModes, mode, &data::DominoGameModeClientConfig::GameMode);
  return found == config.GameModes.end() ? nullptr : &*found;
}

TableSetting::Value NameOf(data::DominoGameMode mode) {
  switch (mode) {
    case data::DominoGameMode::Classic:
      return {"<sprite name=classic tint>", "ui.domino.mode.classic"};
    case data::DominoGameMode::AllFives:
      return {"<sprite name=all_fives tint>", "ui.domino.mode.all_fives"};
    case data::DominoGameMode::Goat:
      return {"<sprite name=goat tint>", "ui.domino.mode.goat"};
  }
  return {};
}

/// Takes the next deck that has enough cards for all.
void FitDeck(const data::QuarnLobbyConfig& config, data::QuarnSettings& game) {
  std::vector<int> decks = config.DeckSizes;
  std::ranges::sort(decks);
  auto enough = std::ranges::lower_bound(decks, CardsPerSeat * game.Seats);
  if (game.DeckSize < CardsPerSeat * game.Seats && enough != decks.end()) {
    game.DeckSize = *enough;
  }
}

/// Takes as many players as the deck has cards for, or as throwing in by all needs.
void FitSeats(const data::QuarnLobbyConfig& config, data::QuarnSettings& game) {
  if (game.ThrowInMode == data::ThrowInMode::All && game.Seats < SeatsForAllToThrowIn) {
    game.Seats = SeatsForAllToThrowIn;
    FitDeck(config, game);
    return;
  }
  std::vector<int> seats = config.Seats;
  std::ranges::sort(seats);
  auto tooMany = std::ranges::upper_bound(seats, game.DeckSize / CardsPerSeat);
  if (game.Seats > game.DeckSize / CardsPerSeat && tooMany != seats.begin()) {
    game.Seats = *std::prev(tooMany);
  }
  if (game.Seats < SeatsForAllToThrowIn) {
    game.ThrowInMode = data::ThrowInMode::Neighbours;
  }
}

}  // namespace

std::vector<TableSetting> GetSettings(const data::QuarnLobbyConfig& config,
                                      const data::RoomSettingsOf<data::QuarnGame>& settings) {
  const data::QuarnSettings& game = settings.SpecificGameSettings;
  std::vector<TableSetting> all{
      Numbers(config.Seats, game.Seats, "ui.table.title.players", Players),
      Numbers(config.DeckSizes, game.DeckSize, "ui.table.title.cards", Cards),
      {.TitleKey = "ui.table.title.mode",
       .Values = {NameOf(data::QuarnGameMode::ThrowIn), NameOf(data::QuarnGameMode::Transferring)},
       .Chosen = game.Mode == data::QuarnGameMode::Transferring},
      Access(settings.IsPrivate),
  };
  if (config.ThrowInModeEnabled) {
    TableSetting::Value byAll = NameOf(data::ThrowInMode::All);
    if (game.Seats < SeatsForAllToThrowIn) {
      byAll.Sign += " " + std::to_string(SeatsForAllToThrowIn);  // as others will come to the table then
    }
    all.push_back({.TitleKey = "ui.table.title.throw_in",
                   .Values = {NameOf(data::ThrowInMode::Neighbours), byAll},
                   .Chosen = game.ThrowInMode == data::ThrowInMode::All});
  }
  return all;
}

void Choose(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings, std::size_t setting,
            int value) {
  data::QuarnSettings& game = settings.SpecificGameSettings;
  switch (setting) {
    case Seats:
      game.Seats = config.Seats.at(value);
      if (game.Seats < SeatsForAllToThrowIn) {
        game.ThrowInMode = data::ThrowInMode::Neighbours;
      }
      FitDeck(config, game);
      break;
    case Deck:
      game.DeckSize = config.DeckSizes.at(value);
      FitSeats(config, game);
      break;
    case QuarnMode:
      game.Mode = static_cast<data::QuarnGameMode>(value);
      break;
    case QuarnAccess:
      settings.IsPrivate = value;
      break;
    case ThrowIn:
      game.ThrowInMode = static_cast<data::ThrowInMode>(value);
      FitSeats(config, game);
      break;
    default:
      break;
  }
}

std::vector<TableSetting> GetSettings(const data::DominoLobbyConfig& config,
                                      const data::RoomSettingsOf<data::DominoGame>& settings) {
  const data::DominoSettings& game = settings.SpecificGameSettings;
  const data::DominoGameModeClientConfig* mode = FindMode(config, game.Mode);
  if (!mode) {
    return {};
  }
  TableSetting modes{
      .TitleKey = "ui.table.title.mode", .Chosen = static_cast<int>(mode - config.GameModes.data()), .IsSwitch = true};
  for (const data::DominoGameModeClientConfig& other : config.GameModes) {
    modes.Values.push_back(NameOf(other.GameMode));
  }
  TableSetting tables{.TitleKey = "ui.table.title.players"};
  for (const data::DominoTableClientConfig& table : mode->Tables) {
    if (table.TableSeats == game.Seats && table.TeamSize == game.TeamSize) {
      tables.Chosen = static_cast<int>(tables.Values.size());
    }
    tables.Values.push_back(Players(table.GetSeatsString(mode->GameMode), table.TableSeats));
  }
  return {modes, tables, Numbers(mode->TargetScores, game.TargetScore, "ui.table.title.points", Points),
          Access(settings.IsPrivate)};
}

void Correct(const data::QuarnLobbyConfig& config, data::RoomSettingsOf<data::QuarnGame>& settings) {
  if (config.Seats.empty() || config.DeckSizes.empty()) {
    return;
  }
  data::QuarnSettings& game = settings.SpecificGameSettings;
  if (!Contains(config.Seats, game.Seats)) {
    game.Seats = config.Seats.front();
    game.DeckSize = 0;  // which was for others
  }
  if (!Contains(config.DeckSizes, game.DeckSize)) {
    game.DeckSize = config.DeckSizes.at(config.DeckSizes.size() > 1 ? 1 : 0);  // rather more cards than few
  }
  FitDeck(config, game);
  if (!config.ThrowInModeEnabled) {
    game.ThrowInMode = data::ThrowInMode::Neighbours;
  }
}

void Correct(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings) {
  if (config.GameModes.empty()) {
    return;
  }
  const data::DominoGameModeClientConfig* mode = FindMode(config, settings.SpecificGameSettings.Mode);
  Choose(config, settings, DominoMode, mode ? static_cast<int>(mode - config.GameModes.data()) : 0);
}

void Choose(const data::DominoLobbyConfig& config, data::RoomSettingsOf<data::DominoGame>& settings,
            std::size_t setting, int value) {
  data::DominoSettings& game = settings.SpecificGameSettings;
  if (setting == DominoAccess) {
    settings.IsPrivate = value;
    return;
  }
  if (setting == DominoMode) {
    game.Mode = config.GameModes.at(value).GameMode;
  }
  const data::DominoGameModeClientConfig* mode = FindMode(config, game.Mode);
  if (!mode || mode->Tables.empty() || mode->TargetScores.empty()) {
    return;
  }
  auto isSame = [&](const data::DominoTableClientConfig& table) {
    return table.TableSeats == game.Seats && table.TeamSize == game.TeamSize;
  };
  if (setting == Table || std::ranges::none_of(mode->Tables, isSame)) {
    const data::DominoTableClientConfig& table = mode->Tables.at(setting == Table ? value : 0);
    game.Seats = table.TableSeats;
    game.TeamSize = table.TeamSize;
  }
  if (setting == Score || !Contains(mode->TargetScores, game.TargetScore)) {
    game.TargetScore = mode->TargetScores.at(setting == Score ? value : 0);
  }
}

std::vector<TableSetting::Value> DescribeAll(const data::QuarnSettings& settings) {
  return {Players(settings.Seats), Cards(settings.DeckSize), NameOf(settings.Mode), NameOf(settings.ThrowInMode)};
}

std::vector<TableSetting::Value> Describe(const data::QuarnSettings& settings, const data::QuarnLobbyConfig* config) {
  std::vector<TableSetting::Value> values{Cards(settings.DeckSize), NameOf(settings.Mode)};
  if (!config || config->ThrowInModeEnabled) {
    values.push_back(NameOf(settings.ThrowInMode));
  }
  return values;
}

std::vector<TableSetting::Value> Describe(const data::DominoSettings& settings, const data::DominoLobbyConfig*) {
  std::vector<TableSetting::Value> values{NameOf(settings.Mode), Points(settings.TargetScore)};
  if (std::string_view seats = settings.GetSeatsString(); !seats.empty()) {
    values.push_back(Players(seats, settings.Seats));
  }
  return values;
}

std::string GetName(const TableSetting::Value& value, const LocalizationService& localization) {
  std::string key = value.NameKey;
  if (value.IsCount()) {
    key += localization.ChoosePluralKey(*value.Number, "_one", "_few", "_many", "_other");
  }
  return localization.GetTranslation(key);
}

std::string ToText(const TableSetting::Value& value, const LocalizationService& localization) {
  if (value.IsCount()) {
    return value.Sign + ' ' + GetName(value, localization);
  }
  return value.Number ? value.Sign : GetName(value, localization);
}

std::string ToText(const std::vector<TableSetting::Value>& values, const LocalizationService& localization) {
  std::string text;
  for (const TableSetting::Value& value : values) {
    text += (text.empty() ? "" : " · ") + ToText(value, localization);
  }
  return text;
}

int ChooseBet(const data::LobbyConfig& config, int lastBet, std::int64_t chips) {
  const std::vector<data::BetConfig>& bets = config.Bets;
  auto isOffered = [&](const data::BetConfig& bet) { return bet.Bet == lastBet; };
  if (bets.empty() || std::ranges::any_of(bets, isOffered)) {
    return lastBet;
  }
  auto higher = std::ranges::find_if(bets, [&](const data::BetConfig& bet) { return bet.Bet >= lastBet; });
  if (higher != bets.end() && higher->Bet <= chips) {
    return higher->Bet;
  }
  for (std::size_t i = bets.size(); i-- > 0;) {
    if (bets[i].Bet <= chips) {
      return bets[i].Bet;
    }
  }
  std::size_t index = static_cast<std::size_t>(std::max(config.DefaultBetIndex, 0));
  return bets[std::min(index, bets.size() - 1)].Bet;
}

}  // namespace client
