#include <algorithm>
#include <limits>

#include "data/analytics.h"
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
      if (service.situation.IsTutorialPaid && database.Find<std::size_t>("select count(*) from steps where player = ?",
                                                                         call.player) == std::size(TutorialSteps)) {
        for (const data::ResourceData& reward : service.configs.tutorial.IntroCompleteReward) {
          service.accounts.Pay(call.player, reward.Currency, reward.Amount, data::ResourcesUpdateReason::Tutorial);
        }
      }
    });
  });
}

void AddDevices(Service& service) {
  Database& database = service.database;
  database.Run(R"(
    create table if not exists devices (
      id integer primary key autoincrement,
      player integer not null references players on delete cascade,
      token text not null))");

  service.api.Add("GET /notifications/settings/firebase", [&](const Call& call) {
    std::vector<data::FirebaseDeviceSettings> devices;
    for (auto& [id, token] :
         database.Get<int, std::string>("select id, token from devices where player = ?", call.player)) {
      devices.push_back({id, call.player, std::move(token), true});
    }
    return devices;
  });
  service.api.Add("POST /notifications/settings/firebase/add", [&](const Call& call) {
    std::string token = call.Get("fcmToken");
    database.Run("insert into devices (player, token) values (?, ?)", call.player, token);
    return data::FirebaseDeviceSettings{static_cast<int>(database.LastId()), call.player, token, true};
  });
  service.api.Add("POST /notifications/settings/firebase/updateToken", [&](const Call& call) {
    if (!database.Run("update devices set token = ? where id = ? and player = ?", call.Get("fcmToken"),
                      call.GetNumber("deviceId"), call.player)) {
      throw Refusal(Keys::PlayerNotificationSettingsNotFound);
    }
  });
}

/// Counts what the client tells of itself, and gives back what makes no sense.
data::UserEventsResult CheckEvents(const Call&, const data::UserEventsBatch& batch) {
  data::UserEventsResult result;
  for (data::UserEvent event : batch.Events) {
    if (event.Type.empty() || event.TimestampMilliseconds <= 0) {
      event.ErrorKey = "bad_event";
      result.Errors.push_back(event);
    } else {
      ++result.AcceptedEventsCount;
    }
  }
  return result;
}

/// The photos of a player, the newest first, and whether `viewer` likes them.
std::vector<data::ProfilePhoto> GetPhotos(Service& service, std::int64_t player, std::int64_t viewer) {
  std::vector<data::ProfilePhoto> photos;
  for (auto [id, picture, likes, isLiked] : service.database.Get<int, std::string, int, int>(
           "select id, picture, (select count(*) from likes where photo = id), "
           "exists (select 1 from likes where photo = id and likes.player = ?) "
           "from photos where player = ? order by id desc",
           viewer, player)) {
    photos.push_back({id, service.accounts.pictures + picture, likes, isLiked != 0});
  }
  return photos;
}

/// Who is made up competes in many parties at once, and has the place that the viewer sees in his own.
data::PlayerLeagueAndPlace GetLeaguePlace(Service& service, std::int64_t player, std::int64_t viewer) {
  data::PlayerLeagueAndPlace found = service.leagues.GetPlace(player);
  data::PartyDataResponse party;
  if (Accounts::IsMadeUp(player)) {
    party = service.leagues.GetParty(viewer).Data.value_or(party);
  }
  const data::Leaderboard standings = party.Leaderboard.value_or(data::Leaderboard());
  int place = 0;
  for (const data::Subgroup& group : standings.Subgroups) {
    for (const data::LeaderboardPlayer& member : group.Members) {
      ++place;
      if (member.PlayerId == player) {
        found.IsInParty = true;
        found.Place = place;
      }
    }
  }
  return found;
}

/// The parts of a profile that the call asks for, like scope=stats,name,
data::PlayerProfileSchema GetProfile(Service& service, const Call& call, std::int64_t id) {
  std::string scopes = ',' + call.Get("scope");
  auto wants = [&](const char* scope) { return scopes.find(',' + std::string(scope) + ',') != std::string::npos; };
  data::PlayerProfileSchema profile;
  data::PlayerPublic card = service.accounts.GetCard(id);
  if (wants("name")) {
    profile.Name = card.Name;
  }
  if (wants("hatid")) {
    profile.HatId = card.HatId;
  }
  if (wants("profilestatus")) {
    profile.ProfileStatusId = card.ProfileStatusId;
  }
  if (wants("mainavatarurl")) {
    profile.AvatarUrl = card.AvatarUrl;
    profile.AvatarPhotoId = service.database.Find<int>("select id from photos where player = ? and is_avatar", id);
  }
  if (wants("stats")) {
    auto [won, lost, drawn] =
        service.database.Get<int, int, int>("select won, lost, drawn from players where id = ?", id).front();
    profile.Stats = {.GamesTotal = won + lost + drawn, .GamesWon = won, .GamesDraw = drawn, .GamesLost = lost};
  }
  if (wants("tournamenttrophy")) {
    profile.CityId = card.CityId;
    profile.TrophyTier = card.TrophyTier;
  }
  if (wants("grandtournamentplace")) {
    profile.GrandTournamentPlace = service.grandTournament.GetPlace(id);
  }
  if (wants("leaguedata")) {
    profile.LeagueData = GetLeaguePlace(service, id, call.player);
  }
  if (wants("friendship") && id != call.player) {
    data::FriendshipStatusResponse friendship = service.friendships.Find(call.player, id);
    profile.FriendStatus = friendship.Status;
    profile.FriendshipRequestCooldown = friendship.Cooldown;
  }
  if (wants("gifts")) {
    constexpr int Shown = 30;
    profile.Gifts = service.gifts.GetAll(id, Shown, std::numeric_limits<std::int64_t>::max()).Gifts;
  }
  if (wants("avatars")) {
    profile.IsVip = service.vips.IsVip(id);
    profile.PhotosProfileLimit = service.configs.photos;
    profile.PhotoLikesVisible = true;
    profile.Photos = GetPhotos(service, id, call.player);
  }
  return profile;
}

}  // namespace

void AddProfiles(Service& service) {
  AddSettings(service);
  AddTutorial(service);
  AddDevices(service);
  service.api.AddBeside("POST /analytics/batchEvents", {.size = 1 << 20}, CheckEvents);
  Database& database = service.database;

  service.api.Add("GET /auth/player", [&](const Call& call) {
    data::CurrentPlayer player = service.accounts.GetPlayer(call.player);
    for (auto& [step] : database.Get<std::string>("select step from steps where player = ?", call.player)) {
      player.CompletedTutorialSteps.push_back(std::move(step));
    }
    return player;
  });
  service.api.Add("GET /player/profile", [&](const Call& call) { return GetProfile(service, call, call.player); });
  service.api.Add("GET /player/profile/{}",
                  [&](const Call& call) { return GetProfile(service, call, Call::Number(call.places[0])); });
  service.api.Add("POST /player/changeName", {.aMinute = 20}, [&](const Call& call) {
    std::string name = call.Get("name");
    if (std::string error = service.configs.FindFaultWith(name); !error.empty()) {
      throw Refusal(error);
    }
    database.Run("update players set name = ? where id = ?", name, call.player);
  });
}

}  // namespace service
