/*
 * Checks that room settings stay compatible with what a lobby offers. A test fills a settings
 * object, lets a function adjust it in place for a lobby configuration, and compares the fields
 * afterwards. Both Quarn tests use the same lobby, so their expected values depend on its lists.
 * The other tests cover modes with separate tables, plural forms and the choice of a bet.
 */
#include <gtest/gtest.h>

#include "engine/device/folders.h"
#include "engine/device/preferences.h"
#include "matchmaking/table_setting.h"
#include "runtime/app_runtime_config.h"
#include "services/texts/localization_service.h"
#include "temporary_folder.h"

namespace client {

namespace {

// The first test passes positions in these lists, so inserting a value shifts its cases: seat
// index 4 means 6 players, and deck index 0 means 24 cards.
data::QuarnLobbyConfig QuarnLobby() {
  data::QuarnLobbyConfig config;
  config.Seats = {2, 3, 4, 5, 6};
  config.DeckSizes = {24, 36, 52};
  config.ThrowInModeEnabled = true;
  return config;
}

TEST(TableSettings, IncompatibleSettingsAreAdjusted) {
  using enum data::ThrowInMode;
  struct Case {
    int seats;
    int deck;
    data::ThrowInMode throwIn;
    std::size_t settingIndex;  // seats, deck, mode, access, throwing in
    // A position in the values of the setting, not the value itself.
    int value;
    std::string expected;
  };
  const Case cases[] = {
      {2, 24, Neighbours, 0, 4, "6 36 0"},  // more players need more cards
      {6, 52, Neighbours, 1, 0, "4 24 0"},  // fewer cards need fewer players
      {4, 36, All, 0, 1, "3 36 0"},         // with three players, only neighbours throw in
      {2, 24, Neighbours, 4, 1, "4 24 1"},  // so this needs at least four players
      {5, 36, All, 1, 0, "4 24 1"},        {6, 36, Neighbours, 4, 1, "6 36 1"},
  };
  for (const Case& each : cases) {
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.SpecificGameSettings.Seats = each.seats;
    settings.SpecificGameSettings.DeckSize = each.deck;
    settings.SpecificGameSettings.ThrowInMode = each.throwIn;
    // The chosen value wins and the other settings give way. With five players, choosing 24 cards
    // lowers the seats to 4.
    Choose(QuarnLobby(), settings, each.settingIndex, each.value);
    const data::QuarnSettings& game = settings.SpecificGameSettings;
    EXPECT_EQ(std::to_string(game.Seats) + " " + std::to_string(game.DeckSize) + " " +
                  std::to_string(static_cast<int>(game.ThrowInMode)),
              each.expected);
  }
}

TEST(TableSettings, EachDominoModeHasItsOwnTables) {
  data::DominoLobbyConfig config;
  config.GameModes = {{data::DominoGameMode::Classic, {{2, data::TeamSize::Solo}, {4, data::TeamSize::Duo}}, {50, 100}},
                      {data::DominoGameMode::Goat, {{4, data::TeamSize::Solo}}, {100, 125}}};
  data::RoomSettingsOf<data::DominoGame> settings;
  settings.SpecificGameSettings.Seats = 2;
  settings.SpecificGameSettings.TargetScore = 50;
  EXPECT_EQ(GetSettings(config, settings)[1].Values[1].Symbol, "2×2");
  // The second mode has neither a table for two nor the score 50, so both fall back to its first
  // entries.
  Choose(config, settings, 0, 1);
  EXPECT_EQ(settings.SpecificGameSettings.Seats, 4);
  EXPECT_EQ(settings.SpecificGameSettings.TargetScore, 100);
  // This raises the score to 125. The first mode does not offer 125 and seats four players only in
  // pairs, so both settings return to index 0.
  Choose(config, settings, 2, 1);
  Choose(config, settings, 0, 0);
  std::vector<TableSetting> all = GetSettings(config, settings);
  EXPECT_EQ(all[1].ChosenIndex, 0);
  EXPECT_EQ(all[2].ChosenIndex, 0);
  settings.SpecificGameSettings.Mode = data::DominoGameMode::AllFives;  // no longer offered
  EXPECT_TRUE(GetSettings(config, settings).empty());
  ReplaceUnavailableValues(data::DominoLobbyConfig(), settings);  // an empty configuration changes nothing
  EXPECT_EQ(settings.SpecificGameSettings.Mode, data::DominoGameMode::AllFives);
}

TEST(TableSettings, OneOnOneIsNotPluralized) {
  TemporaryFolder folder;
  device::Folders folders = device::Folders::CreateIn(folder);
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Domino};
  Loop loop;
  // Locals are destroyed in reverse order, so the scope ends before the loop, the configuration
  // and the folders.
  Scope::Holder scope = Scope::Create("test", [&](Scope& test) {
    test.Existing(folders);
    test.Singleton<device::Preferences>(folders.data);
    test.Existing(config);
    test.Singleton<LocalizationService>(std::filesystem::path("assets/terms/terms.csv"));
  });
  auto& localization = scope->Get<LocalizationService>();
  localization.SetLanguage("ru");
  const TableSetting::Value two{"2", "ui.table.players", 2};
  const TableSetting::Value oneAgainstOne{"1×1", "ui.table.players", 2};
  // Equality ignores the symbol, but the texts below depend on it.
  EXPECT_TRUE(two == oneAgainstOne);
  EXPECT_EQ(GetName(two, localization) + ", " + GetName(oneAgainstOne, localization), "игрока, игроки");
  EXPECT_EQ(ToText({two, oneAgainstOne}, localization), "2 игрока · 1×1");
}

TEST(TableSettings, UnavailableValuesAreReplaced) {
  struct Case {
    int seats;
    int deck;
    std::string expected;
  };
  // Nothing is chosen here, so an offered seat count is kept and the deck adapts: 5 players with
  // 24 cards get 36. A seat count outside the list, such as 7, becomes the first one, 2.
  for (const Case& each : {Case{7, 24, "2 36"}, {6, 40, "6 36"}, {4, 24, "4 24"}, {5, 24, "5 36"}}) {
    data::RoomSettingsOf<data::QuarnGame> settings;
    data::QuarnSettings& game = settings.SpecificGameSettings;
    game.Seats = each.seats;
    game.DeckSize = each.deck;
    ReplaceUnavailableValues(QuarnLobby(), settings);
    EXPECT_EQ(std::to_string(game.Seats) + " " + std::to_string(game.DeckSize), each.expected);
    ReplaceUnavailableValues(data::QuarnLobbyConfig(), settings);  // an empty configuration changes nothing
    EXPECT_EQ(std::to_string(game.Seats) + " " + std::to_string(game.DeckSize), each.expected);
  }
}

TEST(TableSettings, AnUnavailableBetIsReplaced) {
  data::LobbyConfig config{.Bets = {{.Bet = 10}, {.Bet = 50}, {.Bet = 100}}, .DefaultBetIndex = 1};
  struct Case {
    int lastBet;
    int chips;
    int expectedBet;
  };
  // A last bet that is still offered is kept, even if the chips do not cover it. Otherwise the
  // highest bet within the chips is taken, so 80 chips give 50. With 5 chips no bet fits, and the
  // default at index 1 is used.
  for (const Case& each :
       {Case{50, 20, 50}, Case{70, 120, 100}, Case{70, 80, 50}, Case{70, 5, 50}, Case{500, 999, 100}}) {
    EXPECT_EQ(ChooseBet(config, each.lastBet, each.chips), each.expectedBet) << each.lastBet << " with " << each.chips;
  }
  EXPECT_EQ(ChooseBet({}, 70, 1000), 70);
}

}  // namespace

}  // namespace client
