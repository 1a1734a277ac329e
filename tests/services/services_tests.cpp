/*
 * Runs the client's services together against a test server and a fake phone, and checks what they
 * send, store and schedule. A fixture builds a child scope with the real services on top of fakes
 * for the store, the notifications and the clock. The tests set server responses by path, drive
 * the services, and then read the recorded requests and the logs of the fakes. Time-dependent code
 * sees a clock that moves just when a test changes it, while network replies arrive as the loop
 * runs.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "data/avatars.h"
#include "data/client_settings.h"
#include "data/player_profile_data.h"
#include "engine/core/log.h"
#include "engine/device/deep_links.h"
#include "engine/device/folders.h"
#include "engine/device/notifications.h"
#include "engine/device/preferences.h"
#include "engine/device/protected_store.h"
#include "engine/sound/player.h"
#include "net/rest/rest_test.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/crash_reports.h"
#include "runtime/gameplay_events.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"
#include "runtime/tarsel_device_info.h"
#include "services/analytics/anal_service.h"
#include "services/analytics/crash_reports_sender.h"
#include "services/analytics/firebase_anal_provider.h"
#include "services/analytics/tarsel_anal_provider.h"
#include "services/configs/configs_keeper.h"
#include "services/configs/debug_proxy_settings.h"
#include "services/configs/remote_config.h"
#include "services/notifications/local_notifications_service.h"
#include "services/notifications/push_notifications_service.h"
#include "services/player/player_profile_service.h"
#include "services/saves/client_settings_service.h"
#include "services/saves/player_storage_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "services/texts/localization_service.h"
#include "temporary_folder.h"

namespace client {

namespace {

// Answers with fixed values, except that CanAcceptTableInvite follows hasFinished, by which a test
// marks the match as over.
struct FakeGameScreen : IGameScreen {
  bool hasFinished = false;
  bool IsSocialNotificationAllowed() const override { return true; }
  bool CanAcceptTableInvite() const override { return hasFinished; }
  void UpdateLeague(const std::string&) override {}
};

/// Fakes the store services of a phone and records their calls.
struct FakeStoreServices : Service,
                           device::StoreAnalytics,
                           device::PushMessaging,
                           device::StoreFlags,
                           IGameRoomActions {
  // Holds one line for each user id or event that was logged. The other calls leave no trace here.
  std::string eventLog;
  std::map<std::string, std::string> flags{{"isPredictedAsSpend", "true"}};
  bool canFetch = true;
  bool isInMatch = false;
  std::unique_ptr<FakeGameScreen> gameScreen = std::make_unique<FakeGameScreen>();

  // Empties the log as it returns it, so that the next check sees just what was logged since.
  std::string Take() { return std::exchange(eventLog, {}); }

  void SetUserId(const std::string& id) override { eventLog += "user " + id + "\n"; }
  // Writes the name and then " name=value" for each parameter, such as "daily_bonus_claimed
  // day_num=3". The tests compare these lines literally, so the format must not change.
  void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) override {
    eventLog += name;
    for (const Parameter& parameter : parameters) {
      eventLog += " " + parameter.name + "=";
      std::visit([&](const auto& value) { eventLog += fmt::format("{}", value); }, parameter.value);
    }
    eventLog += "\n";
  }
  Task<std::string> GetToken() override { co_return std::string("token"); }
  Task<> RequestPermission() override { co_return; }
  void SetDefaults(const std::map<std::string, bool>&) override {}
  Task<bool> Fetch(double) override { co_return canFetch; }
  Task<> Activate() override { co_return; }
  std::map<std::string, std::string> Values() const override { return flags; }
  // The same field answers IsInActiveGameplayOrChecking, so the two interfaces cannot disagree
  // about a running match.
  bool IsInGame() const override { return isInMatch; }
  IGameScreen* GameScreen() const override { return gameScreen.get(); }
  Task<OperationResult> Play() override { co_return {}; }
  Task<OperationResult> EnterRoom(std::string) override { co_return {}; }
  Task<OperationResult> PlayWith(std::int64_t) override { co_return {}; }
  Task<OperationResult> TryRestoreGameRoom() override { co_return {}; }
  bool IsInActiveGameplayOrChecking() const override { return isInMatch; }
};

struct FakeNotifications : device::Notifications {
  std::vector<std::pair<int, double>> scheduled;
  bool areAllowed = true;

  Task<bool> AreAllowed() const override { co_return areAllowed; }
  // Keeps the id and the delay but drops the texts. As CancelAll empties the list, its size is the
  // number of reminders that are still pending.
  void Schedule(int id, const std::string&, const std::string&, double delay) override {
    scheduled.emplace_back(id, delay);
  }
  void CancelAll() override { scheduled.clear(); }
};

// Uptime and device clock are separate: nowMs moves both, while clockShiftMs moves just the device
// clock. A test can thus turn the device clock back while the uptime goes on.
class FakeTimeService : public TimeService {
 public:
  std::int64_t nowMs = 1'000'000;
  std::int64_t clockShiftMs = 0;
  std::int64_t UptimeMs() const override { return nowMs; }
  std::int64_t DeviceTimestampMs() const override { return nowMs + clockShiftMs; }
};

/// Creates all services on top of a server whose responses are set by the tests.
class ServicesTest : public RestTest {
 protected:
  ServicesTest() {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);  // a folder that no other client uses
    ChooseHost();
    services.SetTokens("a.eyJleHAiOjk5OTk5OTk5OTl9.b", "refresh");
    // The child scope can use what its parent provides, such as the connection to the server.
    // Objects passed to Existing belong to the fixture, not to the scope.
    playerScope = &scope->CreateChild("player", [this](Scope& test) {
      test.Existing(lifecycle);
      test.Existing(folders);
      test.Singleton<GameplayEvents>();
      // One object stands behind all four interfaces, so a test can change its fields and read its
      // log no matter which interface a service uses.
      test.Singleton<FakeStoreServices>()
          .As<device::StoreAnalytics>()
          .As<device::PushMessaging>()
          .As<device::StoreFlags>()
          .As<IGameRoomActions>();
      test.Singleton<FakeTimeService>().As<TimeService>();
      test.Singleton<device::Preferences>(folders.data);
      test.Singleton<device::ProtectedStore>(folders.data);
      test.Singleton<sound::Player>(std::filesystem::path("made/sounds"));
      test.Singleton<SoundsAndVibrations>();
      test.Singleton<LocalizationService>(std::filesystem::path("assets/terms/terms.csv"));
      test.Singleton<DataPipe<data::PlayerProfileData>>();
      test.Singleton<PlayerProfileService>();
      test.Singleton<FirebaseAnalProvider>();
      test.Singleton<AnalService>();
      test.Singleton<TarselAnalProvider>();
      test.Singleton<QuarnPlayerStorageService>();
      test.Singleton<TarselDeviceInfo>(std::string("UA"));
      test.Singleton<QuarnConfigsKeeper>().As<ConfigsKeeper>();
      test.Singleton<QuarnClientSettingsService>();
      test.Singleton<PushNotificationsService>();
      test.Singleton<RemoteConfig>();
      test.Singleton<FakeNotifications>().As<device::Notifications>();
      test.Singleton<LocalNotificationsService>();
      test.Singleton<DebugProxySettings>();
    });
    // The scope owns both fakes. These pointers are just shortcuts, valid as long as the scope
    // lives.
    time = &playerScope->Get<FakeTimeService>();
    storeServices = &playerScope->Get<FakeStoreServices>();
  }

  template <class T>
  T& Get() {
    return playerScope->Get<T>();
  }

  void SetResponse(const std::string& path, const std::string& body, int status = 200) {
    // The handler outlives this call, so it copies the body and the status. It keeps answering
    // until another handler replaces it for the same path.
    handlers[path] = [=](const net::HttpRequest&) { return net::Reply{.status = status, .body = body}; };
  }

  /// Removes all received requests to a path. Returns their bodies or, if they have none, their URLs.
  std::vector<std::string> TakeRequests(const std::string& path) {
    std::vector<std::string> bodies;
    std::erase_if(receivedRequests, [&](const net::HttpRequest& request) {
      // The path may be anywhere in the URL, so a short path also takes the requests to longer
      // ones: "/notifications/settings/firebase" also matches its "/add". Add a slash or a query
      // to narrow it down.
      bool isMatch = request.url.find(path) != std::string::npos;
      if (isMatch) {
        bodies.push_back(request.content ? request.content->bytes : request.url);
      }
      return isMatch;
    });
    return bodies;
  }

  // Must be declared before folders, which is created inside it, because members are initialized
  // in the order of their declaration.
  TemporaryFolder folder;
  device::Folders folders = device::Folders::CreateIn(folder);
  ComponentLifecycleService lifecycle;
  Scope* playerScope = nullptr;
  FakeTimeService* time = nullptr;
  FakeStoreServices* storeServices = nullptr;
};

TEST_F(ServicesTest, EverySoundHasItsClip) {
  const json::Enumeration& sounds = json::EnumerationOf<SoundType>();
  // The enumeration is walked from 0 until a number has no name, so a new sound is checked without
  // a change here.
  for (int i = 0; !sounds.NameOf(i).empty(); ++i) {
    std::string name(sounds.NameOf(i));
    EXPECT_GT(playerScope->Get<sound::Player>().GetClipSeconds(name), 0) << name;
  }
}

TEST_F(ServicesTest, AnalyticsLogsRelevantEvents) {
  auto& analytics = Get<AnalService>();
  // Drops whatever was logged while the services were created.
  storeServices->Take();
  analytics.LogDailyBonusClaimed(3);
  analytics.LogDailyBonusClaimed(4);
  analytics.LogSpendVirtualCurrency({data::Currency::Chips, 200});
  analytics.LogGamesPlayed(2);
  analytics.LogGamesPlayed(5);
  analytics.LogUserPermissionForNotifications(true);
  // Day 4 adds an event of its own, spending is logged both with and without the currency in the
  // name, and 2 played games log nothing while 5 do. The permission arrives as 1, not as true.
  EXPECT_EQ(storeServices->Take(),
            "daily_bonus_claimed day_num=3\ndaily_bonus_claimed day_num=4\ndaily_bonus_claimed_4\n"
            "spend_virtual_currency_Chips amount=200\nspend_virtual_currency currency=Chips amount=200\n"
            "game_completed games_played=5\nuser_permission_for_notifications has_permission=1\n");

  struct FakeAnalyticProvider : Service, IAnalyticProvider {
    std::string eventLog;
    void LogLobbyRoomSettingsChanged() override { eventLog += "settings "; }
    void LogChipsLessThanFirstBet() override { eventLog += "first "; }
    void LogChipsLessThanSecondBet() override { eventLog += "second "; }
    void LogOpenContextShop(std::int64_t chips, std::int64_t) override {
      eventLog += "shop" + std::to_string(chips) + " ";
    }
    void LogScreenShown(Text name) override { eventLog += name + ' '; }
    void LogPopupShown(Text) override { eventLog += "popup "; }
    void LogAvatarChange() override { eventLog += "avatar "; }
    void LogOfferTileClicked(Text name) override { eventLog += "tile:" + name + " "; }
    void LogSocketDisconnectedWithError(Text error, Text socket) override { eventLog += socket + ":" + error + " "; }
  };
  // The provider gets its own scope so that it can be destroyed later while the analytics service
  // lives on.
  auto other = Scope::Create("other", [](Scope& test) { test.Singleton<FakeAnalyticProvider>(); });
  auto& provider = other->Get<FakeAnalyticProvider>();
  analytics.AddProvider(provider);
  analytics.LogLobbyRoomSettingsChanged();
  analytics.LogLobbyRoomSettingsChanged();
  // Three calls leave two "settings" entries: the second call follows the first at once and is
  // swallowed, but after 3.01 seconds a call counts again.
  loop.Step(3.01);
  analytics.LogLobbyRoomSettingsChanged();
  std::vector<data::BetConfig> bets{{.Bet = 100}, {.Bet = 500}};
  // With bets of 100 and 500, 99 chips are below the first bet, 100 chips are below just the
  // second, and 500 chips log nothing. An empty list of bets logs nothing either.
  for (int chips : {99, 100, 500}) {
    analytics.LogChipsAndBets(chips, bets);
  }
  analytics.LogChipsAndBets(0, {});
  analytics.LogPopupShown("NotEnoughResourcePopup");
  analytics.LogOfferShown("starter", data::OfferShownSource::FromWidget);
  // The game's name is put into the screen names, but at different places: LobbyScreenQuarn,
  // QuarnSettingsDialog, TableSettingsDialog_Quarn. BanScreen stays as it is, and ImageCropper is
  // not logged at all.
  for (const char* screen : {"LobbyScreen", "GameOverScreen_LobbyRoom", "SettingsDialog", "TableSettingsDialog",
                             "ImageCropper", "BanScreen"}) {
    analytics.LogScreenShown(screen);
  }
  // Nobody calls the analytics service here: it notices the new avatar through the data pipe.
  Get<DataPipe<data::PlayerProfileData>>().AcceptData(data::AvatarUpdateResult());
  EXPECT_EQ(std::exchange(provider.eventLog, {}),
            "settings settings first second popup shop0 tile:starter LobbyScreenQuarn "
            "GameOverScreen_Quarn_LobbyRoom QuarnSettingsDialog TableSettingsDialog_Quarn BanScreen avatar ");

  auto logDisconnect = [&] { analytics.LogSocketDisconnectedWithError("GameSocketService", "lost"); };
  logDisconnect();
  lifecycle.SetFocused(false);
  time->nowMs += 20000;
  logDisconnect();
  lifecycle.SetFocused(true);
  // The clock stops 9999 ms after the focus came back and then moves to exactly 10000 ms, to try
  // both sides of a ten-second limit. Six calls leave two entries in total.
  time->nowMs += 9999;
  logDisconnect();
  time->nowMs += 1;
  logDisconnect();
  analytics.DisableSocketDisconnectedEvent();
  logDisconnect();
  analytics.EnableSocketDisconnectedEvent();
  logDisconnect();
  EXPECT_EQ(provider.eventLog, "GameSocketService:lost GameSocketService:lost ");
  other.reset();
  loop.Step();
  analytics.LogLike();  // the destroyed provider must not receive this
}

TEST_F(ServicesTest, EventsAreBatchedAndSurviveAnOutage) {
  auto& events = Get<TarselAnalProvider>();
  const std::string path = "/analytics/batchEvents";
  // Returns the size of the last batch that arrived, or 0 if none did. A count of 0 means that no
  // request is expected, so it waits just 0.1 seconds instead of up to 5.
  auto waitForEventCount = [&](std::size_t count) {
    std::vector<std::string> bodies;
    RunUntil([&] { return !(bodies = TakeRequests(path)).empty(); }, count ? 5 : 0.1);
    return bodies.empty() ? 0 : json::FromText<data::UserEventsBatch>(bodies.back(), json::Plain)->Events.size();
  };
  SetResponse(path, "{}", 500);
  events.LogScreenShown("LobbyScreenQuarn");
  events.LogScreenShown("Elsewhere");
  // Three calls make two events, as one of the two screens is not reported.
  events.LogOpenShop(150, 3);
  EXPECT_EQ(waitForEventCount(0), 0);
  // Events are held back until the clock has moved on; without this step, nothing is sent.
  time->nowMs += 10000;
  EXPECT_EQ(waitForEventCount(2), 2);
  // The queue keeps the newest 1000 events. The 2 events of the failed batch and these 1001 make
  // 1003, so the oldest three are dropped, among them round 0.
  for (int i = 0; i < 1001; ++i) {
    events.LogRoundEnded(i);
  }
  EXPECT_EQ(waitForEventCount(0), 0);  // waits before it tries again
  EXPECT_EQ(services.eventLog, "");    // the player is not notified
  SetResponse(path, R"({"acceptedEventsCount":25})");
  time->nowMs += 3000;
  time->clockShiftMs = -600'000;  // the events don't wait until the old time is reached again
  std::vector<std::string> bodies;
  // 40 batches of 25 events empty the queue of 1000. They follow each other without a further
  // change of the clock.
  for (std::size_t count = 0; count < 40;) {
    // Must be an ASSERT, because the next line reads bodies[0], which does not exist if no request
    // came.
    ASSERT_TRUE(RunUntil([&] { return !(bodies = TakeRequests(path)).empty(); }));
    auto batch = json::FromText<data::UserEventsBatch>(bodies[0], json::Plain).value.Events;
    EXPECT_EQ(batch.size(), 25);
    // The order is kept, and round 0 is gone: batch 0 starts with round 1, batch 1 with round 26.
    EXPECT_EQ(batch[0].Payload, R"({"roundNumber":)" + std::to_string(count * 25 + 1) + "}");
    ++count;
  }
  EXPECT_EQ(waitForEventCount(0), 0);

  // Closing the client sends the remaining events without waiting for the next retry.
  SetResponse(path, "{}", 500);
  for (int i = 0; i < 60; ++i) {
    events.LogRoundEnded(i);
  }
  // The server refuses this batch, so its 25 events stay in the queue and all 60 are still unsent
  // when the client closes.
  EXPECT_EQ(waitForEventCount(25), 25);
  RunUntil([] { return false; }, 0.1);  // until the error has arrived
  SetResponse(path, R"({"acceptedEventsCount":25})");
  // Each listener returns a task that must be awaited, or the requests would not be complete when
  // they are counted. The 60 events need three of them: 25 + 25 + 10.
  for (const auto& listener : services.quitListeners) {
    Await(listener());
  }
  EXPECT_EQ(TakeRequests(path).size(), 3);
}

TEST_F(ServicesTest, ShopEventsKeepTheCyrillicLetterInTheirKey) {
  std::string logText;
  // The event is read from the log, so the listener must exist before the event is logged.
  LogListener log([&](LogLevel, std::string_view line) { logText += line; });
  Get<TarselAnalProvider>().LogOpenShop(150, 3);
  EXPECT_NE(logText.find(R"({"\u0421hipsValue":150,"TicketsValue":3})"), std::string::npos) << logText;
}

TEST_F(ServicesTest, ConfigurationsAreFetchedOnce) {
  auto& keeper = Get<QuarnConfigsKeeper>();
  auto& storage = Get<QuarnPlayerStorageService>();
  // No response is set yet, so this load fails. A failure is not remembered, and the next call
  // asks the server again.
  EXPECT_FALSE(Await(keeper.LoadAppConfig()));
  SetResponse("/clientConfigs/app", R"({"legalDocuments":{"pl":{"supportLink":"a"},"de":{"supportLink":"b"}}})");
  EXPECT_TRUE(Await(keeper.LoadAppConfig()));
  EXPECT_TRUE(Await(keeper.LoadAppConfig()));
  // Three loads make two requests: the failed one and the first successful one. The third is
  // answered from memory.
  EXPECT_EQ(TakeRequests("/clientConfigs/app").size(), 2);
  EXPECT_EQ(keeper.GetLegalDocumentsConfig()->SupportLink, "a");

  int loadCount = 0;
  keeper.LobbyConfigLoaded.Add(&keeper, [&] { ++loadCount; });
  const std::string lobby = "/quarn/clientConfigs/lobby";
  // The common end of the lobby responses, including the closing brace, so that just the bets
  // differ between them.
  const std::string rest = R"("tableSeats":[2,3],"deckSizes":[24,36],"defaultBetIndex":1,)"
                           R"("defaultSettings":{"tableSeats":3,"deckSize":36,"throwInMode":"All"}})";
  SetResponse(lobby, R"({"betsConfig":[{"bet":100},{"bet":500}],)" + rest);
  EXPECT_TRUE(Await(keeper.UpdateLobbyConfig()));
  // defaultBetIndex 1 picks the second bet, 500. The seats and the throw-in mode are not those of
  // defaultSettings, which has 3 and All.
  EXPECT_EQ(storage.SpecificLastRoomSettings()->Bet, 500);
  EXPECT_EQ(storage.SpecificLastRoomSettings()->SpecificGameSettings.Seats, 2);
  EXPECT_EQ(storage.SpecificLastRoomSettings()->SpecificGameSettings.ThrowInMode, data::ThrowInMode::Neighbours);
  SetResponse(lobby, R"({"betsConfig":[{"bet":7}],)" + rest);
  Await(keeper.UpdateLobbyConfig());
  EXPECT_EQ(keeper.LobbyConfig()->Bets[0].Bet, 7);
  // The new configuration replaces the old one, but the player's saved room settings stay, even
  // though 500 is no longer among the bets.
  EXPECT_EQ(storage.SpecificLastRoomSettings()->Bet, 500);
  SetResponse(lobby, "", 500);
  // A failed update keeps the last good configuration and does not raise LobbyConfigLoaded, so the
  // count stays at 2.
  Await(keeper.UpdateLobbyConfig());
  EXPECT_EQ(keeper.LobbyConfig()->Bets[0].Bet, 7);
  EXPECT_EQ(loadCount, 2);
}

TEST_F(ServicesTest, ServerTimeSurvivesChangesOfTheDeviceClock) {
  constexpr std::int64_t ServerTime = 5000;
  constexpr std::int64_t Hour = 3600;
  EXPECT_TRUE(time->IsNeededToSyncServerTime());
  time->SetServerTimestamp(ServerTime);
  EXPECT_FALSE(time->IsNeededToSyncServerTime());
  // Turns the device clock back by half an hour. The server time is counted by the uptime, so a
  // minute later it is 5060, but the jump of the clock still calls for a new sync.
  time->clockShiftMs = -Hour / 2 * 1000;
  time->nowMs += 60'000;
  EXPECT_EQ(time->ServerTimestampSeconds(), ServerTime + 60);
  EXPECT_TRUE(time->IsNeededToSyncServerTime());
  time->SetServerTimestamp(ServerTime);
  // A sync is good for one hour: after 3,599,999 ms it still holds, and one millisecond later it
  // has expired.
  time->nowMs += Hour * 1000 - 1;
  EXPECT_FALSE(time->IsNeededToSyncServerTime());
  time->nowMs += 1;
  EXPECT_TRUE(time->IsNeededToSyncServerTime());
}

TEST_F(ServicesTest, SettingsSyncAcrossDevices) {
  auto& settings = Get<QuarnClientSettingsService>();
  // The data of each key is JSON text inside JSON. A broken, an empty and a blank entry must not
  // keep the game settings and the recent smiles from being applied.
  SetResponse("/player/clientSettingsBatch",
              R"({"unity_game":{"data":"{\"handTrumpCardsPos\":\"Left\",\"handSorting\":\"ByValue\"}"},)"
              R"("unity_sound":{"data":"<broken>"},"unity_tutorial":{"data":"{}"},"unity_appearance":{"data":""},)"
              R"("unity_collections":{"data":"{\"recentSmiles\":[\"a\"]}"}})");
  Await(settings.LoadAndApplySettings(
      {"unity_game", "unity_sound", "unity_tutorial", "unity_appearance", "unity_collections"}));
  // The response sets just the first two fields. Descending is what the third one holds without
  // it.
  data::PlayerSortSettings sorting{data::TrumpSortingMode::Left, data::GenericSortMode::ByValue,
                                   data::SequenceSortMode::Descending};
  EXPECT_EQ(Get<QuarnPlayerStorageService>().Value().PlayerSortSettings, sorting);
  EXPECT_EQ(services.PlayerSave().RecentSmiles, std::vector<std::string>{"a"});

  SetResponse("/player/updateClientSettings", "");
  Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 40);
  Await(settings.SaveSettings<data::SoundClientSettings>());
  EXPECT_EQ(TakeRequests("/player/updateClientSettings?key=unity_sound")[0],
            R"({"soundVolume":40,"Key":"unity_sound"})");

  // If the player changes a setting while the settings load, the change is kept, and nothing is loaded again.
  const std::string settingsPath = "/player/clientSettingsBatch";
  // The delay keeps the load open while the player changes the volume and saves it. The server's
  // 40 then arrives last and must not overwrite the 20.
  handlers[settingsPath] = [](const net::HttpRequest&) {
    return net::Reply{.body = R"({"unity_sound":{"data":"{\"soundVolume\":40}"}})", .delay = 0.3};
  };
  TakeRequests(settingsPath);
  auto loading = settings.LoadAndApplySettings({"unity_sound"});
  Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 20);
  Await(settings.SaveSettings<data::SoundClientSettings>());
  // Makes sure that the save ended before the load did; otherwise the two would not have
  // overlapped.
  EXPECT_FALSE(loading.IsDone());
  Await(loading);
  EXPECT_EQ(services.PlayerSave().SoundVolume, 20);
  EXPECT_EQ(TakeRequests(settingsPath).size(), 1u);

  // The change is also kept if the client exits before the player closes the settings.
  TakeRequests("/player/updateClientSettings");
  Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 30);
  // Marking alone sends nothing. The next load sends the change and keeps the 30, although the
  // handler set above still answers with 40.
  settings.MarkUnsaved("unity_sound");
  EXPECT_EQ(TakeRequests("/player/updateClientSettings").size(), 0u);
  Await(settings.LoadAndApplySettings({"unity_sound", "unity_game"}));
  EXPECT_EQ(services.PlayerSave().SoundVolume, 30);
  EXPECT_EQ(TakeRequests("/player/updateClientSettings")[0], R"({"soundVolume":30,"Key":"unity_sound"})");

  // If only the first attempt fails, no error is shown, even if the player is active.
  services.Take();
  TakeRequests(settingsPath);
  handlers[settingsPath] = [isAsked = false](const net::HttpRequest&) mutable {
    // std::exchange returns the old value, so the first request gets status 500 and later ones get
    // an empty object. The lambda must be mutable to remember this.
    return std::exchange(isAsked, true) ? net::Reply{.body = "{}"} : net::Reply{.status = 500};
  };
  Await(settings.LoadAndApplySettings({"unity_sound"}));
  EXPECT_EQ(TakeRequests(settingsPath).size(), 2u);
  EXPECT_EQ(services.Take(), "");
}

TEST_F(ServicesTest, APushOpensItsTarget) {
  auto& push = Get<PushNotificationsService>();
  // The payload is JSON text under the key "notificationData", and its ids are strings.
  auto open = [&](const std::string& data, bool isOpened = true) {
    storeServices->Received.Raise({.isOpened = isOpened, .data = {{"notificationData", data}}});
  };
  using Target = PushNotificationTarget;
  open(R"({"NotificationTypeId":"NewMessage","FromPlayerId":"42"})");
  // This push was received but not opened, so it must not replace the chat that the player did
  // open.
  open(R"({"NotificationTypeId":"RoomReady","RoomId":"r"})", false);
  EXPECT_EQ(push.ProcessStartupNotification(), (PushNotificationProcessResult{Target::Chat, 42, ""}));
  // The startup notification is handed out once; after that, the result is empty.
  EXPECT_EQ(push.ProcessStartupNotification(), PushNotificationProcessResult());

  std::vector<PushNotificationProcessResult> received;
  // From here on, opened pushes go to the listener. Of the seven below, the first three have a
  // target, one more gives an empty result, and three are dropped without an exception.
  push.PushNotificationReceived.Add(&push, [&](const auto& result) { received.push_back(result); });
  for (const char* data :
       {R"({"NotificationTypeId":"RoomInvite","RoomId":"r"})", R"({"NotificationTypeId":"RoomReady","RoomId":"r"})",
        R"({"NotificationTypeId":"FriendInvite","FromPlayerId":"1"})", R"({"NotificationTypeId":"Other"})",
        R"({"NotificationTypeId":"NewGift","FromPlayerId":"4x"})", "[]", R"({"NotificationTypeId":7})"}) {
    open(data);
  }
  EXPECT_EQ(received,
            (std::vector<PushNotificationProcessResult>{
                {Target::GameTableByInvite, 0, "r"}, {Target::GameTable, {}, "r"}, {Target::Chats, {}, ""}, {}}));
}

TEST_F(ServicesTest, ThePushTokenIsRegistered) {
  const std::string devices = "/notifications/settings/firebase";
  // The phone's token is "token" in all cases. A device unknown to the server is added and gets id
  // 5, an outdated token is updated, and a matching one needs no call. If the token belongs to
  // another device, here 9, that id is adopted.
  struct Case {
    int savedDeviceId;
    std::string deviceList;
    int expectedDeviceId;
    std::string calledPath;
  };
  for (const Case& each : {Case{0, "[]", 5, "/add"}, Case{7, R"([{"deviceId":7,"fcmToken":"old"}])", 7, "/updateToken"},
                           Case{7, R"([{"deviceId":7,"fcmToken":"token"}])", 7, ""},
                           Case{7, R"([{"deviceId":9,"fcmToken":"token"}])", 9, ""}, Case{7, "[]", 5, "/add"}}) {
    services.EditPlayerSave().DeviceId = each.savedDeviceId;
    SetResponse(devices, each.deviceList);
    SetResponse(devices + "/add", R"({"deviceId":5})");
    SetResponse(devices + "/updateToken", "");
    Await(Get<PushNotificationsService>().SendTokenToServer());
    EXPECT_EQ(services.PlayerSave().DeviceId, each.expectedDeviceId);
    // The slash leaves out the request for the device list, so this counts calls to /add and
    // /updateToken. The bool compares as 0 or 1, so a needed call must come exactly once.
    EXPECT_EQ(TakeRequests(devices + "/").size(), !each.calledPath.empty()) << each.deviceList;
    // Removes the request for the list too, so that the next case starts with none.
    TakeRequests(devices);
  }
}

TEST_F(ServicesTest, FlagsAreFalseUntilLoaded) {
  auto& flags = Get<RemoteConfig>();
  EXPECT_TRUE(RunUntil([&] { return flags.PredictedAsSpend(); }));
  // The store has no value for this flag, so it is false even after loading.
  EXPECT_FALSE(flags.PredictedAsChurn());
  storeServices->canFetch = false;
  // The first RemoteConfig has already loaded its flags, so the failure needs a new one. canFetch
  // must be false before it is created.
  Scope& other = playerScope->CreateChild("other", [](Scope& test) { test.Singleton<RemoteConfig>(); });
  loop.Step();
  EXPECT_FALSE(other.Get<RemoteConfig>().PredictedAsSpend());
}

TEST_F(ServicesTest, RemindsThePlayerWhoIsAway) {
  auto& reminders = Get<FakeNotifications>();
  // Of these three entries, just the one at 120 seconds can be shown: the texts of the first do
  // not exist, and the second has no notifications.
  const std::string schedule =
      R"({"schedule":[{"delayInSeconds":60,"notifications":[{"titleKey":"missing","bodyKey":"missing"}]},)"
      R"({"delayInSeconds":90,"notifications":[]},{"delayInSeconds":120,"notifications":[)"
      R"({"titleKey":"localnotifications.title.active_match","bodyKey":"localnotifications.text.active_match"}]}]})";
  bool hasFailed = false;
  handlers["/clientConfigs/localNotifications"] = [&](const net::HttpRequest&) {
    // The first request fails and the second succeeds, so the schedule arrives just if the load is
    // tried again.
    return std::exchange(hasFailed, true) ? net::Reply{.body = schedule} : net::Reply{.status = 500};
  };
  Get<GameplayEvents>().SignedIn.Raise();
  EXPECT_TRUE(RunUntil([&] { return Get<ConfigsKeeper>().LocalNotificationsConfig(); }));
  lifecycle.SetFocused(false);
  ASSERT_EQ(reminders.scheduled.size(), 1);
  EXPECT_EQ(reminders.scheduled[0].second, 120);
  lifecycle.SetFocused(true);
  EXPECT_TRUE(reminders.scheduled.empty());
  // A running match adds one reminder to the scheduled one, which makes two.
  storeServices->isInMatch = true;
  lifecycle.SetFocused(false);
  EXPECT_EQ(reminders.scheduled.size(), 2);
  lifecycle.SetFocused(true);
  auto other = Scope::Create("other", [](Scope& test) { test.Singleton<device::DeepLinks>(); });
  other->Get<device::DeepLinks>();
  std::filesystem::path clients = folder / "quarn-links";
  // A second name in the folder looks like another running client. The folder is below
  // XDG_RUNTIME_DIR, which the fixture has set to its own temporary folder.
  std::filesystem::create_symlink(clients / std::to_string(getpid()), clients / "second");
  lifecycle.SetFocused(false);
  EXPECT_EQ(reminders.scheduled.size(), 1) << "the player has switched to another running client";
  lifecycle.SetFocused(true);
  // Quitting counts as leaving even with the focus, and the second client, which is still listed,
  // does not suppress the match reminder here.
  lifecycle.AppQuit.Raise();  // the player closes the window while it has the focus
  EXPECT_EQ(reminders.scheduled.size(), 2);
  other.reset();
  for (bool isFocused : {false, true}) {
    // Losing the focus and then quitting schedules twice, but the second time replaces the first:
    // there are 2 reminders, not 4.
    lifecycle.SetFocused(isFocused);
    lifecycle.AppQuit.Raise();
    EXPECT_EQ(reminders.scheduled.size(), 2) << "the game goes on without the client";
  }
  storeServices->gameScreen->hasFinished = true;
  lifecycle.SetFocused(false);
  EXPECT_EQ(reminders.scheduled.size(), 1) << "nobody is waiting for the player any more";

  auto& service = Get<LocalNotificationsService>();
  storeServices->Take();
  for (bool isAllowed : {false, false, true}) {
    reminders.areAllowed = isAllowed;
    Await(service.SendUserPermissionEventIfNeeded());
  }
  // An event is sent for the first answer and then when the answer changes, so false, false, true
  // gives two events.
  EXPECT_EQ(storeServices->Take(),
            "user_permission_for_notifications has_permission=0\nuser_permission_for_notifications has_permission=1\n");
}

TEST_F(ServicesTest, CrashReportsAreSentOrQueued) {
  // Must exist before the errors are logged, as it collects them into reports.
  CrashReports reports({.SampleRate = 1.1f}, folders.data / "reports");
  LogError("first");
  LogError("second");
  int requestCount = 0;
  const std::array statuses{503, 413, 204};  // unavailable, too large, accepted
  // at() throws on a fourth request instead of reading past the array.
  handlers["/reports"] = [&](const net::HttpRequest&) { return net::Reply{.status = statuses.at(requestCount++)}; };
  scope->CreateChild("reports", [&](Scope& test) {
    test.Existing(reports);
    test.Singleton<CrashReportsSender>(server.Url("/reports"));
  });
  EXPECT_TRUE(RunUntil([&] { return requestCount > 0; }));
  // Status 503 leaves the report in the queue, so both are still unsent.
  EXPECT_EQ(reports.GetUnsentReports().size(), 2u);
  auto haveAllBeenSent = [&] {
    // Each check moves the loop on by five seconds, so that the wait before the next attempt
    // passes.
    loop.Step(5);
    return reports.GetUnsentReports().empty();
  };
  EXPECT_TRUE(RunUntil(haveAllBeenSent, /*seconds=*/1000));
  std::vector<std::string> sentReports = TakeRequests("/reports");
  ASSERT_EQ(sentReports.size(), 3u);
  // The first report is sent again after 503. Status 413 then removes it, since repeating it would
  // not help, and the second one gets its turn.
  EXPECT_EQ(sentReports[0], sentReports[1]);
  EXPECT_NE(sentReports[2].find("second"), std::string::npos);
}

TEST_F(ServicesTest, TheProxyPasswordIsNotStoredInPreferences) {
  DebugProxy proxy{ProxyType::Socks, "https://proxy", "Ann", "secret"};
  Get<DebugProxySettings>().SaveSettings(proxy);
  // The password is part of this comparison, so it must come back with the other settings even
  // though the preferences do not hold it.
  EXPECT_EQ(Get<DebugProxySettings>().GetSettings(), proxy);
  EXPECT_FALSE(Get<device::Preferences>().Has("ovt_debug_proxy_password"));
}

}  // namespace

}  // namespace client
