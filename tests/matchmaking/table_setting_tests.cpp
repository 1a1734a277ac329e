#include <gtest/gtest.h>

#include "engine/device/folders.h"
#include "engine/device/preferences.h"
#include "matchmaking/table_setting.h"
#include "runtime/app_runtime_config.h"
#include "services/texts/localization_service.h"
#include "temporary_folder.h"

namespace client {

namespace {

data::QuarnLobbyConfig QuarnLobby() {
  data::QuarnLobbyConfig config;
  config.Seats = {2, 3, 4, 5, 6};
  config.DeckSizes = {24, 36, 52};
  config.ThrowInModeEnabled = true;
  return config;
}

TEST(TableSettings, WhatDoesNotGoTogetherFollows) {
  using enum data::ThrowInMode;
  struct Case {
    int seats;
    int deck;
    data::ThrowInMode throwIn;
    std::size_t setting;  // seats, deck, mode, access, throwing in
    int value;
    std::string then;
  };
  const Case cases[] = {
      {2, 24, Neighbours, 0, 4, "6 36 0"},  // more players need more cards
      {6, 52, Neighbours, 1, 0, "4 24 0"},  // fewer cards are for fewer players
      {4, 36, All, 0, 1, "3 36 0"},         // all may throw in from four on
      {2, 24, Neighbours, 4, 1, "4 24 1"},  // and so there are four then
      {5, 36, All, 1, 0, "4 24 1"},        {6, 36, Neighbours, 4, 1, "6 36 1"},
  };
  for (const Case& each : cases) {
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.SpecificGameSettings.Seats = each.seats;
    settings.SpecificGameSettings.DeckSize = each.deck;
    settings.SpecificGameSettings.ThrowInMode = each.throwIn;
    Choose(QuarnLobby(), settings, each.setting, each.value);
    const data::QuarnSettings& game = settings.SpecificGameSettings;
    EXPECT_EQ(std::to_string(game.Seats) + " " + std::to_string(game.DeckSize) + " " +
                  std::to_string(static_cast<int>(game.ThrowInMode)),
              each.then);
  }
}

TEST(TableSettings, AModeOfDominoBringsItsOwnTables) {
  data::DominoLobbyConfig config;
  config.GameModes = {{data::DominoGameMode::Classic, {{2, data::TeamSize::Solo}, {4, data::TeamSize::Duo}}, {50, 100}},
                      {data::DominoGameMode::Goat, {{4, data::TeamSize::Solo}}, {100, 125}}};
  data::RoomSettingsOf<data::DominoGame> settings;
  settings.SpecificGameSettings.Seats = 2;
  settings.SpecificGameSettings.TargetScore = 50;
  EXPECT_EQ(GetSettings(config, settings)[1].Values[1].Sign, "2×2");
  Choose(config, settings, 0, 1);
  EXPECT_EQ(settings.SpecificGameSettings.Seats, 4);
  EXPECT_EQ(settings.SpecificGameSettings.TargetScore, 100);
  Choose(config, settings, 2, 1);
  Choose(config, settings, 0, 0);
  std::vector<TableSetting> all = GetSettings(config, settings);
  EXPECT_EQ(all[1].Chosen, 0);
  EXPECT_EQ(all[2].Chosen, 0);
  settings.SpecificGameSettings.Mode = data::DominoGameMode::AllFives;  // which is no longer offered
  EXPECT_TRUE(GetSettings(config, settings).empty());
  Correct(data::DominoLobbyConfig(), settings);  // a lobby that offers nothing changes nothing
  EXPECT_EQ(settings.SpecificGameSettings.Mode, data::DominoGameMode::AllFives);
}

TEST(TableSettings, OneAgainstOneIsNoNumberOfPlayers) {
  TemporaryFolder folder;
  device::Folders folders = device::Folders::In(folder);
  AppRuntimeConfig config{"assets/profiles", "LocalBuildProfile", Game::Domino};
  Loop loop;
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
  EXPECT_TRUE(two == oneAgainstOne);
  EXPECT_EQ(GetName(two, localization) + ", " + GetName(oneAgainstOne, localization), "игрока, игроки");
  EXPECT_EQ(ToText({two, oneAgainstOne}, localization), "2 игрока · 1×1");
}

TEST(TableSettings, WhatIsNoLongerOfferedIsReplaced) {
  struct Case {
    int seats;
    int deck;
    std::string then;
  };
  for (const Case& each : {Case{7, 24, "2 36"}, {6, 40, "6 36"}, {4, 24, "4 24"}, {5, 24, "5 36"}}) {
    data::RoomSettingsOf<data::QuarnGame> settings;
    data::QuarnSettings& game = settings.SpecificGameSettings;
    game.Seats = each.seats;
    game.DeckSize = each.deck;
    Correct(QuarnLobby(), settings);
    EXPECT_EQ(std::to_string(game.Seats) + " " + std::to_string(game.DeckSize), each.then);
    Correct(data::QuarnLobbyConfig(), settings);  // a lobby that offers nothing changes nothing
    EXPECT_EQ(std::to_string(game.Seats) + " " + std::to_string(game.DeckSize), each.then);
  }
}

TEST(TableSettings, AStakeThatIsGoneIsReplaced) {
  data::LobbyConfig config{.Bets = {{.Bet = 10}, {.Bet = 50}, {.Bet = 100}}, .DefaultBetIndex = 1};
  struct Case {
    int last;
    int chips;
    int then;
  };
  for (const Case& each :
       {Case{50, 20, 50}, Case{70, 120, 100}, Case{70, 80, 50}, Case{70, 5, 50}, Case{500, 999, 100}}) {
    EXPECT_EQ(ChooseBet(config, each.last, each.chips), each.then) << each.last << " with " << each.chips;
  }
  EXPECT_EQ(ChooseBet({}, 70, 1000), 70);
}

}  // namespace

}  // namespace client
