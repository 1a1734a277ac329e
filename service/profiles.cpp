/*
 * Adds the routes for a player's settings, tutorial steps, devices, analytics events, name and
 * profile. AddProfileRoutes is the way in: it calls the three helpers that create a table each and
 * add the handlers that use it, then adds the remaining routes itself. The handlers keep
 * references to the service and its database, so the service must outlive them. Both profile
 * routes end in GetProfile, which gathers only the requested parts from the accounts, leagues,
 * friendships, gifts and photos, with call.player as the viewer.
 */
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

// Only writing checks this list. Reading any other key gives an empty setting instead of an error.
constexpr std::string_view SettingKeys[] = {"unity_sound", "unity_collections", "unity_appearance",
                                            "unity_game",  "unity_domino_game", "unity_tutorial"};

constexpr std::string_view TutorialSteps[] = {"intro.lobby.play",  "intro.game.ready",    "intro.game.move",
                                              "intro.game.reward", "intro.lobby.leagues", "intro.lobby.complete"};

void AddSettingsRoutes(Service& service) {
  Database& database = service.database;
  // The primary key allows one row for each player and name, which the replacing insert below
  // relies on. SQLite carries out the cascade only while foreign keys are enabled on the
  // connection.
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
      // The map holds one entry for each distinct key, so a key that is asked for twice appears
      // once in the answer.
      data::PlayerClientSettingsResponse& setting = settings[key];  // stays empty if the player has not changed it
      auto found = database.Get<std::string, std::int64_t>(
          "select value, time from settings where player = ? and name = ?", call.player, key);
      if (!found.empty()) {
        auto [value, time] = found.front();
        setting = {value, time};
      }
    }
    return settings;
  });
  service.api.Add("POST /player/updateClientSettings", [&](const Call& call, const json::Raw& value) {
    std::string key = call.Get("key");
    // Refusing unknown keys also limits how many rows a player can fill, as each known key takes
    // one.
    if (std::ranges::find(SettingKeys, key) == std::end(SettingKeys)) {
      throw ApiError(Keys::PlayerClientSettingsUnknownKey);
    }
    // Replaces the whole row, so the time always belongs to the latest value.
    database.Run("insert or replace into settings values (?, ?, ?, ?)", call.player, key, value.text,
                 service.settings.NowMilliseconds());
  });
}

void AddTutorialRoutes(Service& service) {
  Database& database = service.database;
  database.Run(R"(
    create table if not exists steps (
      player integer not null references players on delete cascade,
      step text not null,
      primary key (player, step)) without rowid)");

  service.api.Add("POST /tutorial/completeStep", [&](const Call& call) {
    std::string step = call.Get("step");
    if (std::ranges::find(TutorialSteps, step) == std::end(TutorialSteps)) {
      throw ApiError(Keys::TutorialStepDoesNotExist);
    }
    // The insert, the count and the reward belong together: the reward depends on this very insert
    // being the one that completes the set.
    database.Transaction([&] {
      // An ignored insert changes no rows, so a step that is already stored gives 0 here and is
      // refused before any reward.
      bool isNew = database.Run("insert or ignore into steps values (?, ?)", call.player, step) > 0;
      if (!isNew) {
        throw ApiError(Keys::TutorialStepAlreadyCompleted);
      }
      // Only the number of steps matters, not their order. With five stored, the sixth makes the
      // count 6 and pays; sending it again throws above. Rows of a step that is later taken off
      // the list would still count.
      auto completedCount = database.Find<std::size_t>("select count(*) from steps where player = ?", call.player);
      if (service.settings.IsTutorialPaid && completedCount == std::size(TutorialSteps)) {
        for (const data::ResourceData& reward : service.configs.tutorial.IntroCompleteReward) {
          service.accounts.AdjustBalance(call.player, reward.Currency, reward.Amount,
                                         data::ResourcesUpdateReason::Tutorial);
        }
      }
    });
  });
}

void AddDeviceRoutes(Service& service) {
  Database& database = service.database;
  // In SQLite, autoincrement never gives the id of a deleted row to a new one, so an old device id
  // cannot come to mean another device.
  database.Run(R"(
    create table if not exists devices (
      id integer primary key autoincrement,
      player integer not null references players on delete cascade,
      token text not null))");

  service.api.Add("GET /notifications/settings/firebase", [&](const Call& call) {
    std::vector<data::FirebaseDeviceSettings> devices;
    for (auto& [id, token] :
         database.Get<int, std::string>("select id, token from devices where player = ?", call.player)) {
      // The table has no column for being enabled, so each stored device is reported as enabled.
      devices.push_back({.DeviceId = id, .PlayerId = call.player, .FCMToken = std::move(token), .IsEnabled = true});
    }
    return devices;
  });
  service.api.Add("POST /notifications/settings/firebase/add", [&](const Call& call) {
    std::string token = call.Get("fcmToken");
    database.Run("insert into devices (player, token) values (?, ?)", call.player, token);
    // LastId has to be read before anything else is inserted, because it is how the client learns
    // the id that updateToken expects.
    return data::FirebaseDeviceSettings{
        .DeviceId = static_cast<int>(database.LastId()), .PlayerId = call.player, .FCMToken = token, .IsEnabled = true};
  });
  service.api.Add("POST /notifications/settings/firebase/updateToken", [&](const Call& call) {
    // Matching the player too means that somebody else's device id changes no rows and is answered
    // like one that does not exist.
    if (!database.Run("update devices set token = ? where id = ? and player = ?", call.Get("fcmToken"),
                      call.GetNumber("deviceId"), call.player)) {
      throw ApiError(Keys::PlayerNotificationSettingsNotFound);
    }
  });
}

/// Counts the valid analytics events and returns the invalid ones.
data::UserEventsResult CheckEvents(const Call&, const data::UserEventsBatch& batch) {
  data::UserEventsResult result;
  // Each event is copied because the batch is const and an invalid event gets an error key before
  // it goes back. The valid ones are only counted, not stored.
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

/// Returns the photos of a player, newest first, each with its number of likes and whether `viewer` likes it.
std::vector<data::ProfilePhoto> GetPhotos(Service& service, std::int64_t player, std::int64_t viewer) {
  // The placeholders are filled in the order of the text: the viewer comes first, for the likes,
  // and the owner of the photos second. Both are plain integers, so the compiler would not notice
  // a swap.
  auto rows = service.database.Get<int, std::string, int, bool>(
      "select id, picture, (select count(*) from likes where photo = id), "
      "exists (select 1 from likes where photo = id and likes.player = ?) "
      "from photos where player = ? order by id desc",
      viewer, player);
  std::vector<data::ProfilePhoto> photos;
  for (const auto& [id, picture, likeCount, isLiked] : rows) {
    // The database holds only the last part of the address, so picturesUrl can change without
    // touching the rows.
    photos.push_back({id, service.accounts.picturesUrl + picture, likeCount, isLiked});
  }
  return photos;
}

/// Returns the player's place on the leaderboard, or 0 if they are not on it.
int FindPlace(const data::Leaderboard& leaderboard, std::int64_t player) {
  // Places run on across the subgroups, in the order they are listed: after a first subgroup of 3,
  // the second member of the next one has place 5.
  int place = 0;
  for (const data::Subgroup& group : leaderboard.Subgroups) {
    for (const data::LeaderboardPlayer& member : group.Members) {
      ++place;
      if (member.PlayerId == player) {
        return place;
      }
    }
  }
  return 0;
}

/// Returns a player's league and place. Bots can be in many parties, so the viewer's takes precedence.
data::PlayerLeagueAndPlace GetLeaguePlace(Service& service, std::int64_t player, std::int64_t viewer) {
  data::PlayerLeagueAndPlace leaguePlace = service.leagues.GetPlace(player);
  if (!Accounts::IsBot(player)) {
    return leaguePlace;
  }
  // For a bot, the place that the viewer sees in their own party replaces the general one, so that
  // the profile agrees with the viewer's leaderboard.
  std::optional<data::PartyDataResponse> viewersParty = service.leagues.GetParty(viewer).Data;
  if (viewersParty && viewersParty->Leaderboard) {
    int place = FindPlace(*viewersParty->Leaderboard, player);
    // If the bot is not in the viewer's party, the result of GetPlace stays as it is.
    if (place > 0) {
      leaguePlace.IsInParty = true;
      leaguePlace.Place = place;
    }
  }
  return leaguePlace;
}

/// Returns the requested parts of a profile. In the query, a comma follows each part, as in "scope=stats,name,".
data::PlayerProfileSchema GetProfile(Service& service, const Call& call, std::int64_t id) {
  // The comma in front lets the first part match like the others: "stats,name," becomes
  // ",stats,name,", where ",name," is found. Searching with both commas keeps a part from matching
  // inside a longer word, but a last part without its comma is not found.
  std::string scopes = ',' + call.Get("scope");
  auto isRequested = [&](const char* scope) {
    return scopes.find(',' + std::string(scope) + ',') != std::string::npos;
  };
  data::PlayerProfileSchema profile;
  data::PlayerPublic publicInfo = service.accounts.GetPublicInfo(id);
  if (isRequested("name")) {
    profile.Name = publicInfo.Name;
  }
  if (isRequested("hatid")) {
    profile.HatId = publicInfo.HatId;
  }
  if (isRequested("profilestatus")) {
    profile.ProfileStatusId = publicInfo.ProfileStatusId;
  }
  if (isRequested("mainavatarurl")) {
    profile.AvatarUrl = publicInfo.AvatarUrl;
    profile.AvatarPhotoId = service.database.Find<int>("select id from photos where player = ? and is_avatar", id);
  }
  if (isRequested("stats")) {
    auto [won, lost, drawn] =
        service.database.Get<int, int, int>("select won, lost, drawn from players where id = ?", id).front();
    profile.Stats = {.GamesTotal = won + lost + drawn, .GamesWon = won, .GamesDraw = drawn, .GamesLost = lost};
  }
  if (isRequested("tournamenttrophy")) {
    profile.CityId = publicInfo.CityId;  // where the player has won the trophy
    profile.TrophyTier = publicInfo.TrophyTier;
  }
  if (isRequested("grandtournamentplace")) {
    profile.GrandTournamentPlace = service.grandTournament.GetPlace(id);
  }
  if (isRequested("leaguedata")) {
    profile.LeagueData = GetLeaguePlace(service, id, call.player);
  }
  // Nobody has a friendship with themselves, so these fields keep their defaults in one's own
  // profile.
  if (isRequested("friendship") && id != call.player) {
    data::FriendshipStatusResponse friendship = service.friendships.GetStatus(call.player, id);
    profile.FriendStatus = friendship.Status;
    profile.FriendshipRequestCooldown = friendship.Cooldown;
  }
  if (isRequested("gifts")) {
    constexpr int MaxGifts = 30;
    profile.Gifts = service.gifts.GetAll(id, MaxGifts, std::numeric_limits<std::int64_t>::max()).Gifts;
  }
  // This part brings more than the photos: the VIP state and the photo limits come with it.
  if (isRequested("avatars")) {
    profile.IsVip = service.vips.IsVip(id);
    profile.PhotosProfileLimit = service.configs.photos;
    profile.PhotoLikesVisible = true;
    profile.Photos = GetPhotos(service, id, call.player);
  }
  return profile;
}

}  // namespace

void AddProfileRoutes(Service& service) {
  AddSettingsRoutes(service);
  AddTutorialRoutes(service);
  AddDeviceRoutes(service);
  // The limit is 1,048,576 bytes for a batch.
  service.api.AddAtRoot("POST /analytics/batchEvents", {.maxBodyBytes = 1 << 20}, CheckEvents);
  Database& database = service.database;

  service.api.Add("GET /auth/player", [&](const Call& call) {
    data::CurrentPlayer player = service.accounts.GetPlayer(call.player);
    // Reads the table that AddTutorialRoutes has created above.
    for (auto& [step] : database.Get<std::string>("select step from steps where player = ?", call.player)) {
      player.CompletedTutorialSteps.push_back(std::move(step));
    }
    return player;
  });
  service.api.Add("GET /player/profile", [&](const Call& call) { return GetProfile(service, call, call.player); });
  // The id in the path says whose profile it is, while call.player remains the viewer and decides
  // the friendship and the likes.
  service.api.Add("GET /player/profile/{}", [&](const Call& call) {
    return GetProfile(service, call, Call::ParseNumber(call.pathParameters[0]));
  });
  service.api.Add("POST /player/changeName", {.callsPerMinute = 20}, [&](const Call& call) {
    std::string name = call.Get("name");
    // An empty string means that the name is valid; anything else is the key of the error for the
    // client.
    std::string error = service.configs.ValidatePlayerName(name);
    if (!error.empty()) {
      throw ApiError(error);
    }
    database.Run("update players set name = ? where id = ?", name, call.player);
  });
}

}  // namespace service
