#include <fmt/format.h>
#include <gtest/gtest.h>

#include "data/avatars.h"
#include "data/client_settings.h"
#include "data/player_profile_data.h"
#include "engine/core/log.h"
#include "engine/device/folders.h"
#include "engine/device/links.h"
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

struct Table : IGameScreen {
  bool hasFinished = false;
  bool IsSocialNotificationAllowed() const override { return true; }
  bool CanAcceptTableInvite() const override { return hasFinished; }
  void UpdateLeague(const std::string&) override {}
};

/// What a phone would offer. It writes down what it is asked.
struct Phone : Service, device::StoreAnalytics, device::StoreMessages, device::StoreFlags, IGameRoomActions {
  std::string story;
  std::map<std::string, std::string> flags{{"isPredictedAsSpend", "true"}};
  bool isFetchGood = true;
  bool isInMatch = false;
  std::unique_ptr<Table> table = std::make_unique<Table>();

  std::string Take() { return std::exchange(story, {}); }

  void SetUserId(const std::string& id) override { story += "user " + id + "\n"; }
  void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) override {
    story += name;
    for (const Parameter& parameter : parameters) {
      story += " " + parameter.name + "=";
      std::visit([&](const auto& value) { story += fmt::format("{}", value); }, parameter.value);
    }
    story += "\n";
  }
  Task<std::string> GetToken() override { co_return std::string("token"); }
  Task<> RequestPermission() override { co_return; }
  void SetDefaults(const std::map<std::string, bool>&) override {}
  Task<bool> Fetch(double) override { co_return isFetchGood; }
  Task<> Activate() override { co_return; }
  std::map<std::string, std::string> Values() const override { return flags; }
  bool IsInGame() const override { return isInMatch; }
  IGameScreen* GameScreen() const override { return table.get(); }
  Task<bool> Play() override { co_return false; }
  Task<bool> EnterRoom(std::string) override { co_return false; }
  Task<bool> PlayWith(std::int64_t) override { co_return false; }
  Task<bool> TryRestoreGameRoom() override { co_return false; }
  bool HasMissedTable() const override { return false; }
  bool IsInActiveGameplayOrChecking() const override { return isInMatch; }
  bool IsWaitingForServer() const override { return false; }
};

struct Reminders : device::Notifications {
  std::vector<std::pair<int, double>> scheduled;
  bool areAllowed = true;

  Task<bool> AreAllowed() const override { co_return areAllowed; }
  void Schedule(int id, const std::string&, const std::string&, double delay) override {
    scheduled.emplace_back(id, delay);
  }
  void CancelAll() override { scheduled.clear(); }
};

class SettableTime : public TimeService {
 public:
  std::int64_t now = 1'000'000;
  std::int64_t clockShift = 0;
  std::int64_t UptimeMs() const override { return now; }
  std::int64_t DeviceTimestampMs() const override { return now + clockShift; }
};

/// All services above a server that answers as a test tells it to.
class ServicesTest : public RestTest {
 protected:
  ServicesTest() {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    setenv("XDG_RUNTIME_DIR", (folder / "").c_str(), 1);  // where no other client runs
    ChooseHost();
    surroundings.SetTokens("a.eyJleHAiOjk5OTk5OTk5OTl9.b", "refresh");
    player = &scope->Child("player", [this](Scope& test) {
      test.Existing(lifecycle);
      test.Existing(folders);
      test.Singleton<GameplayEvents>();
      test.Singleton<Phone>()
          .As<device::StoreAnalytics>()
          .As<device::StoreMessages>()
          .As<device::StoreFlags>()
          .As<IGameRoomActions>();
      test.Singleton<SettableTime>().As<TimeService>();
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
      test.Singleton<Reminders>().As<device::Notifications>();
      test.Singleton<LocalNotificationsService>();
      test.Singleton<DebugProxySettings>();
    });
    time = &player->Get<SettableTime>();
    phone = &player->Get<Phone>();
  }

  template <class T>
  T& Get() {
    return player->Get<T>();
  }

  void Answer(const std::string& path, const std::string& body, int status = 200) {
    std::lock_guard lock(mutex);
    answers[path] = [=](const net::HttpRequest&) { return net::Reply{.status = status, .body = body}; };
  }

  /// The bodies that a path has got since the last time.
  std::vector<std::string> Take(const std::string& path) {
    std::lock_guard lock(mutex);
    std::vector<std::string> bodies;
    std::erase_if(heard, [&](const net::HttpRequest& request) {
      bool isIt = request.url.find(path) != std::string::npos;
      if (isIt) {
        bodies.push_back(request.content ? request.content->bytes : request.url);
      }
      return isIt;
    });
    return bodies;
  }

  TemporaryFolder folder;
  device::Folders folders = device::Folders::In(folder);
  ComponentLifecycleService lifecycle;
  Scope* player = nullptr;
  SettableTime* time = nullptr;
  Phone* phone = nullptr;
};

TEST_F(ServicesTest, EverySoundHasItsClip) {
  const json::Enumeration& sounds = json::EnumerationOf<SoundType>();
  for (int i = 0; !sounds.NameOf(i).empty(); ++i) {
    std::string name(sounds.NameOf(i));
    EXPECT_GT(player->Get<sound::Player>().LengthOf(name), 0) << name;
  }
}

TEST_F(ServicesTest, CountsWhatIsWorthCounting) {
  auto& analytics = Get<AnalService>();
  phone->Take();
  analytics.LogDailyBonusClaimed(3);
  analytics.LogDailyBonusClaimed(4);
  analytics.LogSpendVirtualCurrency({data::Currency::Chips, 200});
  analytics.LogGamesPlayed(2);
  analytics.LogGamesPlayed(5);
  analytics.LogUserPermissionForNotifications(true);
  EXPECT_EQ(phone->Take(),
            "daily_bonus_claimed day_num=3\ndaily_bonus_claimed day_num=4\ndaily_bonus_claimed_4\n"
            "spend_virtual_currency_Chips amount=200\nspend_virtual_currency currency=Chips amount=200\n"
            "game_completed games_played=5\nuser_permission_for_notifications has_permission=1\n");

  struct Heard : Service, IAnalyticProvider {
    std::string story;
    void LogLobbyRoomSettingsChanged() override { story += "settings "; }
    void LogChipsLessThanFirstBet() override { story += "first "; }
    void LogChipsLessThanSecondBet() override { story += "second "; }
    void LogOpenContextShop(std::int64_t chips, std::int64_t) override {
      story += "shop" + std::to_string(chips) + " ";
    }
    void LogScreenShown(Text name) override { story += name + ' '; }
    void LogPopupShown(Text) override { story += "popup "; }
    void LogAvatarChange() override { story += "avatar "; }
    void LogOfferTileClicked(Text name) override { story += "tile:" + name + " "; }
    void LogSocketDisconnectedWithError(Text error, Text socket) override { story += socket + ":" + error + " "; }
  };
  auto other = Scope::Create("other", [](Scope& test) { test.Singleton<Heard>(); });
  auto& heard = other->Get<Heard>();
  analytics.AddProvider(heard);
  analytics.LogLobbyRoomSettingsChanged();
  analytics.LogLobbyRoomSettingsChanged();
  loop.Step(3.01);
  analytics.LogLobbyRoomSettingsChanged();
  std::vector<data::BetConfig> bets{{.Bet = 100}, {.Bet = 500}};
  for (int chips : {99, 100, 500}) {
    analytics.LogChipsAndBets(chips, bets);
  }
  analytics.LogChipsAndBets(0, {});
  analytics.LogPopupShown("NotEnoughResourcePopup");
  analytics.LogOfferShown("starter", data::OfferShownSource::FromWidget);
  for (const char* screen : {"LobbyScreen", "GameOverScreen_LobbyRoom", "SettingsDialog", "TableSettingsDialog",
                             "ImageCropper", "BanScreen"}) {
    analytics.LogScreenShown(screen);
  }
  Get<DataPipe<data::PlayerProfileData>>().AcceptData(data::AvatarUpdateResult());
  EXPECT_EQ(std::exchange(heard.story, {}),
            "settings settings first second popup shop0 tile:starter LobbyScreenQuarn "
            "GameOverScreen_Quarn_LobbyRoom QuarnSettingsDialog TableSettingsDialog_Quarn BanScreen avatar ");

  auto fail = [&] { analytics.LogSocketDisconnectedWithError("GameSocketService", "lost"); };
  fail();
  lifecycle.SetFocused(false);
  time->now += 20000;
  fail();
  lifecycle.SetFocused(true);
  time->now += 9999;
  fail();
  time->now += 1;
  fail();
  analytics.DisableSocketDisconnectedEvent();
  fail();
  analytics.EnableSocketDisconnectedEvent();
  fail();
  EXPECT_EQ(heard.story, "GameSocketService:lost GameSocketService:lost ");
  other.reset();
  loop.Step();
  analytics.LogLike();  // which it hears no more
}

TEST_F(ServicesTest, EventsGoInBatchesAndSurviveTheServersAbsence) {
  auto& events = Get<TarselAnalProvider>();
  const std::string path = "/analytics/batchEvents";
  auto sent = [&](std::size_t count) {
    std::vector<std::string> bodies;
    RunUntil([&] { return !(bodies = Take(path)).empty(); }, count ? 5 : 0.1);
    return bodies.empty() ? 0 : json::FromText<data::UserEventsBatch>(bodies.back(), json::Plain)->Events.size();
  };
  Answer(path, "{}", 500);
  events.LogScreenShown("LobbyScreenQuarn");
  events.LogScreenShown("Elsewhere");
  events.LogOpenShop(150, 3);
  EXPECT_EQ(sent(0), 0);
  time->now += 10000;
  EXPECT_EQ(sent(2), 2);
  for (int i = 0; i < 1001; ++i) {
    events.LogRoundEnded(i);
  }
  EXPECT_EQ(sent(0), 0);              // the failure was just now
  EXPECT_EQ(surroundings.story, "");  // which no player has to know
  Answer(path, R"({"acceptedEventsCount":25})");
  time->now += 3000;
  std::vector<std::string> bodies;
  for (std::size_t count = 0; count < 40;) {
    ASSERT_TRUE(RunUntil([&] { return !(bodies = Take(path)).empty(); }));
    auto batch = json::FromText<data::UserEventsBatch>(bodies[0], json::Plain).value.Events;
    EXPECT_EQ(batch.size(), 25);
    EXPECT_EQ(batch[0].Payload, R"({"roundNumber":)" + std::to_string(count * 25 + 1) + "}");
    ++count;
  }
  EXPECT_EQ(sent(0), 0);

  // Who closes the client does not wait, and takes nothing with him.
  Answer(path, "{}", 500);
  for (int i = 0; i < 60; ++i) {
    events.LogRoundEnded(i);
  }
  EXPECT_EQ(sent(25), 25);
  RunUntil([] { return false; }, 0.1);  // until the failure has come
  Answer(path, R"({"acceptedEventsCount":25})");
  for (const auto& listener : surroundings.quitListeners) {
    Await(listener());
  }
  EXPECT_EQ(Take(path).size(), 3);
}

TEST_F(ServicesTest, ThePayloadsOfTheShopBeginWithTheirOwnLetter) {
  std::string story;
  LogListener log([&](LogLevel, std::string_view line) { story += line; });
  Get<TarselAnalProvider>().LogOpenShop(150, 3);
  EXPECT_NE(story.find(R"({"\u0421hipsValue":150,"TicketsValue":3})"), std::string::npos) << story;
}

TEST_F(ServicesTest, ConfigurationsAreFetchedOnce) {
  auto& keeper = Get<QuarnConfigsKeeper>();
  auto& storage = Get<QuarnPlayerStorageService>();
  EXPECT_FALSE(Await(keeper.LoadAppConfig()));
  Answer("/clientConfigs/app", R"({"legalDocuments":{"pl":{"supportLink":"a"},"de":{"supportLink":"b"}}})");
  EXPECT_TRUE(Await(keeper.LoadAppConfig()));
  EXPECT_TRUE(Await(keeper.LoadAppConfig()));
  EXPECT_EQ(Take("/clientConfigs/app").size(), 2);
  EXPECT_EQ(keeper.GetLegalDocumentsConfig()->SupportLink, "a");

  int loaded = 0;
  keeper.LobbyConfigLoaded.Add(&keeper, [&] { ++loaded; });
  const std::string lobby = "/quarn/clientConfigs/lobby";
  const std::string rest = R"("tableSeats":[2,3],"deckSizes":[24,36],"defaultBetIndex":1,)"
                           R"("defaultSettings":{"tableSeats":3,"deckSize":36,"throwInMode":"All"}})";
  Answer(lobby, R"({"betsConfig":[{"bet":100},{"bet":500}],)" + rest);
  EXPECT_TRUE(Await(keeper.LoadLobbyConfig()));
  EXPECT_EQ(storage.SpecificLastRoomSettings()->Bet, 500);
  EXPECT_EQ(storage.SpecificLastRoomSettings()->SpecificGameSettings.Seats, 2);
  EXPECT_EQ(storage.SpecificLastRoomSettings()->SpecificGameSettings.ThrowInMode, data::ThrowInMode::Neighbours);
  Answer(lobby, R"({"betsConfig":[{"bet":7}],)" + rest);
  Await(keeper.UpdateLobbyConfig());
  EXPECT_EQ(keeper.LobbyConfig()->Bets[0].Bet, 7);
  EXPECT_EQ(storage.SpecificLastRoomSettings()->Bet, 500);
  Answer(lobby, "", 500);
  Await(keeper.UpdateLobbyConfig());
  EXPECT_EQ(keeper.LobbyConfig()->Bets[0].Bet, 7);
  EXPECT_EQ(loaded, 2);
}

TEST_F(ServicesTest, TheTimeOfTheServerOutlastsAClockThatIsSet) {
  constexpr std::int64_t Server = 5000;
  constexpr std::int64_t Hour = 3600;
  EXPECT_TRUE(time->IsNeededToSyncServerTime());
  time->SetServerTimestamp(Server);
  EXPECT_FALSE(time->IsNeededToSyncServerTime());
  time->clockShift = -Hour / 2 * 1000;
  time->now += 60'000;
  EXPECT_EQ(time->ServerTimestampSeconds(), Server + 60);
  EXPECT_TRUE(time->IsNeededToSyncServerTime());
  time->SetServerTimestamp(Server);
  time->now += Hour * 1000 - 1;
  EXPECT_FALSE(time->IsNeededToSyncServerTime());
  time->now += 1;
  EXPECT_TRUE(time->IsNeededToSyncServerTime());
}

TEST_F(ServicesTest, SettingsFollowThePlayer) {
  auto& settings = Get<QuarnClientSettingsService>();
  Answer("/player/clientSettingsBatch",
         R"({"unity_game":{"data":"{\"handTrumpCardsPos\":\"Left\",\"handSorting\":\"ByValue\"}"},)"
         R"("unity_sound":{"data":"<broken>"},"unity_tutorial":{"data":"{}"},"unity_appearance":{"data":""},)"
         R"("unity_collections":{"data":"{\"recentSmiles\":[\"a\"]}"}})");
  Await(settings.LoadAndApplySettings(
      {"unity_game", "unity_sound", "unity_tutorial", "unity_appearance", "unity_collections"}));
  data::PlayerSortSettings sorting{data::TrumpSortingMode::Left, data::GenericSortMode::ByValue,
                                   data::SequenceSortMode::Descending};
  EXPECT_EQ(Get<QuarnPlayerStorageService>().Value().PlayerSortSettings, sorting);
  EXPECT_EQ(surroundings.Saved().RecentSmiles, std::vector<std::string>{"a"});

  Answer("/player/updateClientSettings", "");
  Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 40);
  Await(settings.SaveSettings<data::SoundClientSettings>());
  EXPECT_EQ(Take("/player/updateClientSettings?key=unity_sound")[0], R"({"soundVolume":40,"Key":"unity_sound"})");

  // Who chooses while they are loaded keeps the choice, and nothing is asked again.
  const std::string settingsPath = "/player/clientSettingsBatch";
  answers[settingsPath] = [](const net::HttpRequest&) {
    return net::Reply{.body = R"({"unity_sound":{"data":"{\"soundVolume\":40}"}})", .delay = 0.3};
  };
  Take(settingsPath);
  auto loading = settings.LoadAndApplySettings({"unity_sound"});
  Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 20);
  Await(settings.SaveSettings<data::SoundClientSettings>());
  EXPECT_FALSE(loading.IsDone());
  Await(loading);
  EXPECT_EQ(surroundings.Saved().SoundVolume, 20);
  EXPECT_EQ(Take(settingsPath).size(), 1u);

  // So does one whose client ends before the settings are closed.
  Take("/player/updateClientSettings");
  Get<IPlayerStorageService>().Set(&data::PlayerSave::SoundVolume, 30);
  settings.Keep("unity_sound");
  EXPECT_EQ(Take("/player/updateClientSettings").size(), 0u);
  Await(settings.LoadAndApplySettings({"unity_sound", "unity_game"}));
  EXPECT_EQ(surroundings.Saved().SoundVolume, 30);
  EXPECT_EQ(Take("/player/updateClientSettings")[0], R"({"soundVolume":30,"Key":"unity_sound"})");

  // Who taps meanwhile does not hear that the server can't tell them at first.
  surroundings.Take();
  Take(settingsPath);
  answers[settingsPath] = [isAsked = false](const net::HttpRequest&) mutable {
    return std::exchange(isAsked, true) ? net::Reply{.body = "{}"} : net::Reply{.status = 500};
  };
  Await(settings.LoadAndApplySettings({"unity_sound"}));
  EXPECT_EQ(Take(settingsPath).size(), 2u);
  EXPECT_EQ(surroundings.Take(), "");
}

TEST_F(ServicesTest, APushLeadsToItsPlace) {
  auto& push = Get<PushNotificationsService>();
  auto open = [&](const std::string& data, bool isOpened = true) {
    phone->Received.Raise({.isOpened = isOpened, .data = {{"notificationData", data}}});
  };
  using Target = PushNotificationTarget;
  open(R"({"NotificationTypeId":"NewMessage","FromPlayerId":"42"})");
  open(R"({"NotificationTypeId":"RoomReady","RoomId":"r"})", false);
  EXPECT_EQ(push.ProcessStartupNotification(), (PushNotificationProcessResult{Target::Chat, 42, ""}));
  EXPECT_EQ(push.ProcessStartupNotification(), PushNotificationProcessResult());

  std::vector<PushNotificationProcessResult> received;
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

TEST_F(ServicesTest, TheServerLearnsWhereToPush) {
  const std::string devices = "/notifications/settings/firebase";
  struct Case {
    int saved;
    std::string list;
    int then;
    std::string called;
  };
  for (const Case& each : {Case{0, "[]", 5, "/add"}, Case{7, R"([{"deviceId":7,"fcmToken":"old"}])", 7, "/updateToken"},
                           Case{7, R"([{"deviceId":7,"fcmToken":"token"}])", 7, ""},
                           Case{7, R"([{"deviceId":9,"fcmToken":"token"}])", 9, ""}, Case{7, "[]", 5, "/add"}}) {
    surroundings.Change().DeviceId = each.saved;
    Answer(devices, each.list);
    Answer(devices + "/add", R"({"deviceId":5})");
    Answer(devices + "/updateToken", "");
    Await(Get<PushNotificationsService>().SendTokenToServer());
    EXPECT_EQ(surroundings.Saved().DeviceId, each.then);
    EXPECT_EQ(Take(devices + "/").size(), !each.called.empty()) << each.list;
    Take(devices);
  }
}

TEST_F(ServicesTest, FlagsAreFalseUntilTheyHaveCome) {
  auto& flags = Get<RemoteConfig>();
  EXPECT_TRUE(RunUntil([&] { return flags.PredictedAsSpend(); }));
  EXPECT_FALSE(flags.PredictedAsChurn());
  phone->isFetchGood = false;
  Scope& other = player->Child("other", [](Scope& test) { test.Singleton<RemoteConfig>(); });
  loop.Step();
  EXPECT_FALSE(other.Get<RemoteConfig>().PredictedAsSpend());
}

TEST_F(ServicesTest, RemindsThePlayerWhoIsAway) {
  auto& reminders = Get<Reminders>();
  Answer(
      "/clientConfigs/localNotifications",
      R"({"schedule":[{"delayInSeconds":60,"notifications":[{"titleKey":"missing","bodyKey":"missing"}]},)"
      R"({"delayInSeconds":90,"notifications":[]},{"delayInSeconds":120,"notifications":[)"
      R"({"titleKey":"localnotifications.title.active_match","bodyKey":"localnotifications.text.active_match"}]}]})");
  Await(Get<ConfigsKeeper>().LoadLocalNotificationsConfig());
  lifecycle.SetFocused(false);
  ASSERT_EQ(reminders.scheduled.size(), 1);
  EXPECT_EQ(reminders.scheduled[0].second, 120);
  lifecycle.SetFocused(true);
  EXPECT_TRUE(reminders.scheduled.empty());
  phone->isInMatch = true;
  lifecycle.SetFocused(false);
  EXPECT_EQ(reminders.scheduled.size(), 2);
  lifecycle.SetFocused(true);
  auto other = Scope::Create("other", [](Scope& test) { test.Singleton<device::Links>(); });
  other->Get<device::Links>();
  std::filesystem::path clients = folder / "quarn-links";
  std::filesystem::create_symlink(clients / std::to_string(getpid()), clients / "second");
  lifecycle.SetFocused(false);
  EXPECT_EQ(reminders.scheduled.size(), 1) << "as he turns to the window of a second player";
  lifecycle.SetFocused(true);
  lifecycle.AppQuit.Raise();  // by a click, without turning away first
  EXPECT_EQ(reminders.scheduled.size(), 2);
  other.reset();
  phone->table->hasFinished = true;
  lifecycle.SetFocused(false);
  EXPECT_EQ(reminders.scheduled.size(), 1) << "as nobody waits for him";

  auto& service = Get<LocalNotificationsService>();
  phone->Take();
  for (bool isAllowed : {true, true, false}) {
    reminders.areAllowed = isAllowed;
    Await(service.SendUserPermissionEventIfNeeded());
  }
  EXPECT_EQ(phone->Take(),
            "user_permission_for_notifications has_permission=1\nuser_permission_for_notifications has_permission=0\n");
}

TEST_F(ServicesTest, ReportsGoToTheirPlaceOrWait) {
  CrashReports reports({.SampleRate = 1.1f}, folders.data / "reports");
  LogError("first");
  LogError("second");
  std::atomic<int> asked = 0;
  answers["/reports"] = [&](const net::HttpRequest&) { return net::Reply{.status = asked++ ? 204 : 503}; };
  scope->Child("reports", [&](Scope& test) {
    test.Existing(reports);
    test.Singleton<CrashReportsSender>(server.Url("/reports"));
  });
  EXPECT_TRUE(RunUntil([&] { return asked > 0; }));
  EXPECT_EQ(reports.Waiting().size(), 2u);
  EXPECT_TRUE(RunUntil([&] {
    loop.Step(5);
    return reports.Waiting().empty();
  }));
  std::vector<std::string> sent = Take("/reports");
  ASSERT_EQ(sent.size(), 3u);
  EXPECT_EQ(sent[0], sent[1]);
  EXPECT_NE(sent[2].find("second"), std::string::npos);
}

TEST_F(ServicesTest, AProxysPasswordIsNoPreference) {
  DebugProxy proxy{ProxyType::Socks, "https://proxy", "Ann", "secret"};
  Get<DebugProxySettings>().SaveSettings(proxy);
  EXPECT_EQ(Get<DebugProxySettings>().GetSettings(), proxy);
  EXPECT_FALSE(Get<device::Preferences>().Has("ovt_debug_proxy_password"));
}

}  // namespace

}  // namespace client
