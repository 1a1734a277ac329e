#include <algorithm>

#include "data/client_settings.h"
#include "data/player_profile.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr std::string_view Settings[] = {"unity_sound", "unity_collections", "unity_appearance",
                                         "unity_game",  "unity_domino_game", "unity_tutorial"};

constexpr std::string_view TutorialSteps[] = {"intro.lobby.play",  "intro.game.ready",    "intro.game.move",
                                              "intro.game.reward", "intro.lobby.leagues", "intro.lobby.complete"};

void AddSettings(Service& service) {
  Database& database = service.database;
  database.Run(R"(
    create table if not exists settings (
      player integer not null references players on delete cascade,
      name text not null,
      value text not null,
      time integer not null,
      primary key (player, name)) without rowid)");

  service.api.Add("GET /player/clientSettingsBatch", [&](const Call& call) {
    std::map<std::string, data::PlayerClientSettingsResponse> settings;
    for (const std::string& key : call.GetAll("keys")) {
      auto& value = settings[key];
      auto found = database.Get<std::string, std::int64_t>(
          "select value, time from settings where player = ? and name = ?", call.player, key);
      if (!found.empty()) {
        value = {std::get<0>(found.front()), std::get<1>(found.front())};
      }
    }
    return settings;
  });
  service.api.Add("POST /player/updateClientSettings", [&](const Call& call, const json::Raw& value) {
    std::string key = call.Get("key");
    if (std::ranges::find(Settings, key) == std::end(Settings)) {
      throw Refusal(Keys::PlayerClientSettingsUnknownKey);
    }
    database.Run("insert or replace into settings values (?, ?, ?, ?)", call.player, key, value.text,
                 service.situation.Milliseconds());
  });
}

void AddTutorial(Service& service) {
  Database& database = service.database;
  database.Run(R"(
    create table if not exists steps (
      player integer not null references players on delete cascade,
      step text not null,
      primary key (player, step)) without rowid)");

  service.api.Add("POST /tutorial/completeStep", [&](const Call& call) {
    std::string step = call.Get("step");
    if (std::ranges::find(TutorialSteps, step) == std::end(TutorialSteps)) {
      throw Refusal(Keys::TutorialStepDoesNotExist);
    }
    database.AtOnce([&] {
      if (!database.Run("insert or ignore into steps values (?, ?)", call.player, step)) {
        throw Refusal(Keys::TutorialStepAlreadyCompleted);
      }
      if (database.Find<std::size_t>("select count(*) from steps where player = ?", call.player) ==
          std::size(TutorialSteps)) {
        for (const data::ResourceData& reward : service.configs.tutorial.IntroCompleteReward) {
          service.accounts.Pay(call.player, reward.Currency, reward.Amount, data::ResourcesUpdateReason::Tutorial);
        }
      }
    });
  });
}

}  // namespace

void AddProfiles(Service& service) {
  AddSettings(service);
  AddTutorial(service);
  Database& database = service.database;

  service.api.Add("GET /auth/player", [&](const Call& call) {
    data::CurrentPlayer player = service.accounts.GetPlayer(call.player);
    for (auto& [step] : database.Get<std::string>("select step from steps where player = ?", call.player)) {
      player.CompletedTutorialSteps.push_back(std::move(step));
    }
    return player;
  });
  service.api.Add("POST /player/changeName", {.aMinute = 20}, [&](const Call& call) {
    std::string name = call.Get("name");
    if (std::string error = service.configs.FindFaultWith(name); !error.empty()) {
      throw Refusal(error);
    }
    database.Run("update players set name = ? where id = ?", name, call.player);
  });
}

}  // namespace service
