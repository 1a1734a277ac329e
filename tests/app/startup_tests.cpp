#include <random>
#include <thread>

#include "app_test.h"
#include "engine/core/random.h"
#include "engine/device/protected_store.h"
#include "engine/device/store_services.h"
#include "engine/device/system.h"
#include "net/rest/methods/auth_server_methods.h"
#include "phone.h"
#include "runtime/app_runtime_config.h"
#include "runtime/iplayer_storage_service.h"
#include "services/analytics/anal_service.h"

namespace client {

namespace {

class StartupTest : public AppTest {
 protected:
  static constexpr const char* Lobby = "Player100001";
};

TEST_F(StartupTest, AGuestComesBack) {
  int questions = 0;
  int permissions = 0;  // that are counted, which the server hears once a device
  bool isLoading = true;
  std::optional<LogListener> log;
  log.emplace([&](LogLevel, std::string_view line) {
    isLoading = isLoading && line.find("lobby/connectionData") == std::string_view::npos;
    permissions += line.find("Log event: UserPermissionForNotifications") != std::string_view::npos;
    questions += isLoading && line.starts_with("Request") &&
                 (line.ends_with("getCollections") || line.ends_with("yookassa/shop-items"));
  });
  Start().WaitFor(Lobby);
  log.reset();
  EXPECT_EQ(questions, 2);
  EXPECT_EQ(permissions, 1);
  Start().WaitFor(Lobby);
  app->GetScope().Get<device::ProtectedStore>().Set("token", "");  // as if a keyring had failed at one of both
  Start().WaitFor("Play as a guest");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor(Lobby);
  game = "domino";
  Start().WaitUntil([this] { return visitor->Sees(Lobby); });
  Node& play = *visitor->Find("Play").FindAbove<Button>();
  EXPECT_FALSE(app->GetStage().GetPointers().Reaches(play)) << "one still sees the loading screen there";
  visitor->Wait(1);
  EXPECT_TRUE(app->GetStage().GetPointers().Reaches(play));
}

/// As on a full disk.
TEST_F(StartupTest, WhereNothingCanBeKeptOnePlaysAllTheSame) {
  WriteFile(folder / "client", "no folder");
  Start().WaitFor(Lobby);
}

/// What a player needs everywhere comes with the sign-in, and what only the lobby shows each time with the lobby.
TEST_F(StartupTest, EachThingIsAskedForOnceWhenItIsNeeded) {
  struct Question {
    const char* path;
    int atTable;  // where the player comes back after a start
    int inLobby;  // after the table
    int signedOut;
    int asAnother;  // in the lobby
  };
  constexpr Question Questions[] = {
      {"player/clientSettingsBatch?keys=…&keys=", 1, 0, 0, 1},
      {"auth/bindings", 1, 0, 0, 1},
      {"clientConfigs/localNotifications", 1, 0, 0, 1},
      {"clientConfigs/profile", 1, 0, 0, 1},
      {"collections/getCollections", 1, 0, 0, 1},
      {"offers/lobby", 1, 1, 0, 1},
      {"quarn/clientConfigs/lobby", 1, 1, 0, 2},
      {"leagues/getSeasonStatistics", 0, 1, 0, 1},
      {"tournaments/getTrophies", 0, 1, 0, 1},
      {"tableInvites/getUnreadInvitesCount", 0, 1, 0, 1},
      {"chats/getUnreadChatsCount", 0, 1, 0, 1},
      {"social/mails", 0, 1, 0, 1},
  };
  // When this hub is there, much is asked for again, as news may have been missed.
  Change(R"({"opponentDelay":0,"readyTime":300,"faults":[{"path":"/socialSocket","status":503}]})");
  auto start = [this]() -> Visitor& {
    return Start([](Scope& scope) {
      scope.Singleton<device::Phone>().As<device::NativeObjects>();
      scope.Get<device::Phone>().replies["authorize"] = {"OnSuccess", "token of vk"};
    });
  };
  start().WaitFor("·");
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Ready!");
  End();

  std::map<std::string, int> asked;
  LogListener log([&](LogLevel, std::string_view line) {
    bool isAnswer = line.ends_with(" - 200");
    for (const Question& question : Questions) {
      asked[question.path] += isAnswer && line.find(question.path) != std::string_view::npos;
    }
  });
  auto expect = [&](int Question::* count) {
    visitor->WaitUntil([&] {
      return std::ranges::all_of(Questions, [&](const Question& each) { return asked[each.path] >= each.*count; });
    });
    visitor->WaitForPictures();  // in which more would come
    for (const Question& question : Questions) {
      EXPECT_EQ(asked[question.path], question.*count) << question.path;
    }
    asked.clear();
  };
  start().WaitFor("Ready!");
  expect(&Question::atTable);
  visitor->WaitFor("🚪");
  visitor->Tap(visitor->Find("🚪"));
  visitor->WaitFor("·");
  expect(&Question::inLobby);
  app->GetScope().Get<IApplicationServices>().Logout();
  visitor->Wait(0.1);
  visitor->WaitFor("VK");
  expect(&Question::signedOut);
  visitor->Tap(visitor->Find("VK"));
  visitor->WaitFor("Player100002");
  expect(&Question::asAnother);
}

TEST_F(StartupTest, WhoLeavesAnAccountKeepsTheLanguage) {
  Start().WaitFor(Lobby);
  auto& application = app->GetScope().Get<IApplicationServices>();
  auto& storage = app->GetScope().Get<IPlayerStorageService>();
  storage.SetUsedLegacyAccessToken("old");
  storage.Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, "7");
  storage.Set(&data::PlayerSave::SelectedLanguage, "ru");
  storage.Set(&data::PlayerSave::SoundVolume, 5);
  for (const std::string token : {"new", ""}) {
    token.empty() ? application.Logout() : application.SwitchAccount(token, token);
    EXPECT_EQ(storage.Token(), token);
    EXPECT_EQ(storage.RefreshToken(), token);
    EXPECT_EQ(storage.UsedLegacyAccessToken(), "old");
    EXPECT_EQ(storage.Saved().UsedLegacyAccessTokenUserId, "7");
    EXPECT_EQ(storage.Saved().SelectedLanguage, "ru");
    EXPECT_EQ(storage.Saved().SoundVolume, 70);
  }
}

TEST_F(StartupTest, OneWhoFailsDoesNotKeepTheOthersFromTheEnd) {
  Start();
  auto& application = app->GetScope().Get<IApplicationServices>();
  auto& owner = app->GetStage().Root();
  std::string story;
  application.AddQuitListener(owner, []() -> Task<> {
    co_await Delay(0.1);
    throw std::runtime_error("it fails");
  });
  application.AddQuitListener(owner, [&story]() -> Task<> {
    story += "saved";
    return Delay(0);
  });
  application.Quit();
  EXPECT_EQ(story, "");
  visitor->Wait(0.5);
  EXPECT_EQ(story, "saved");
}

/// What has happened just before still reaches the server, but the player does not wait for a slow one.
TEST_F(StartupTest, ClosingTheWindowSendsTheLastEvents) {
  using Clock = std::chrono::steady_clock;
  struct Case {
    const char* situation;
    int requests;
    int sent;
    double most;  // seconds
  };
  constexpr const char* Silent = R"({"faults":[{"path":"/analytics/batchEvents","delay":60}]})";
  for (auto [situation, requests, expected, most] :
       {Case{R"({"faults":[]})", 1, 1, 30}, {Silent, 1, 0, 30}, {Silent, 2, 0, 2.9}}) {
    Change(R"({"faults":[]})");
    Start().WaitFor(Lobby);
    Change(situation);
    int sent = 0;
    LogListener log(
        [&](LogLevel, std::string_view line) { sent += line.find("batchEvents - 200") != std::string_view::npos; });
    app->GetScope().Get<AnalService>().LogRoundEnded(1);
    auto begin = Clock::now();
    for (int i = 0; i < requests; ++i) {
      app->OnQuit();
    }
    app->Run();
    EXPECT_LT(std::chrono::duration<double>(Clock::now() - begin).count(), most);
    EXPECT_EQ(sent, expected);
  }
}

/// A mouse moves a thousand times a second.
TEST_F(StartupTest, WhatThePlayerDoesBringsNoMoreFramesThanTheScreenShows) {
  struct BusyScreen : device::Screen {
    void Show() override { screen->Show(); }
    int Width() const override { return screen->Width(); }
    int Height() const override { return screen->Height(); }
    void TakeInput(device::InputListener& listener, double) override {
      listener.OnFinger(device::FingerPhase::Move, 0, 0, 0);
    }

    std::unique_ptr<Screen> screen = Offscreen(540, 960);
  };
  Application busy(std::make_unique<BusyScreen>(),
                   {.service = server->Url(""), .certificate = folder / "certificate.pem", .data = folder / "busy"});
  double start = Loop::Current().RealTime.Now();
  for (int i = 0; i < 12; ++i) {
    busy.RunFrame();
  }
  EXPECT_GT(Loop::Current().RealTime.Now() - start, 0.15);
}

/// Also when nothing is known yet but what the client was built with.
TEST_F(StartupTest, WhoCantStartFindsHelp) {
  setenv("PATH", "", 1);  // so that there is no browser
  Change(R"({"faults":[{"path":"/api/v1/clientConfigs/app","status":500}]})");
  Start().WaitFor("We can't start");
  visitor->Tap(visitor->Find("Support"));
  visitor->WaitFor("No browser found");
  EXPECT_TRUE(device::GetClipboard().starts_with("http" + server->Url("/support?text=").substr(5)));
  for (const char* store : {"AndroidGooglePlay", "AndroidPortal", "AndroidRustore", "IosAppStore"}) {
    AppRuntimeConfig config("assets/profiles", std::string(store) + "BuildProfile", Game::Quarn);
    EXPECT_TRUE(config.Profile().SupportChatUrl.starts_with("https://")) << store;
  }
}

TEST_F(StartupTest, EveryExitLeadsToAScreenFromWhichThePlayerCanGoOn) {
  struct Case {
    std::string situation;
    std::string seen;
    std::string pressed;  // when all is well again
    std::string then;
  };
  const std::string error = "We can't start";
  const std::string signIn = "Play as a guest";
  const Case cases[] = {
      {R"({"faults":[{"path":"/api/v1/clientConfigs/app","status":500}]})", error, "Try again", "Player"},
      {R"({"faults":[{"path":"/api/v1/clientConfigs/features","status":500}]})", error, "Try again", "Player"},
      {R"({"faults":[{"path":"/api/v1/auth/signIn","status":502,"body":"<html>"}]})", error, "Try again", signIn},
      {R"({"faults":[{"path":"/api","status":503}]})", error, "Try again", "Player"},
      {R"({"faults":[{"path":"/api/v1/time","delay":2}]})", "Player", "", ""},
      {R"({"faults":[{"path":"/api/v1/tutorial","delay":9}]})", "Player", "", ""},
      {R"({"faults":[{"path":"/api/v1/auth/player","status":404}]})", signIn, signIn, "Player"},
      {R"({"faults":[{"path":"/api/v1/auth/player","status":500}]})", error, "Try again", "Player"},
      {R"({"faults":[{"path":"/api/v1/auth/player","status":403}]})", error, "Try again", "Player"},
      {R"({"faults":[{"path":"/api/v1/auth/player","isCut":true}]})", error, "Try again", "Player"},
      {R"({"outdated":{"status":"HardUpdate","title":"New cards"}})", "New cards", "", ""},
      {R"({"outdated":{"status":"SoftUpdate","title":"New cards"}})", "New cards", "", "Player"},
      {R"({"works":{"message":"x"}})", "We are working on the game", "", "Player"},
  };
  for (int number = 0; const Case& each : cases) {
    SCOPED_TRACE(each.situation);
    std::filesystem::remove_all(folder / "client");
    Change(each.situation);
    Start().WaitFor(each.seen);
    visitor->SavePicture("pictures/exit-" + std::to_string(++number) + ".png");
    Change(R"({"faults":[],"isCaptchaNeeded":false,"outdated":null,"works":null})");
    if (!each.pressed.empty()) {
      visitor->Tap(visitor->Find(each.pressed));
    }
    visitor->WaitFor(each.then);
    End();
  }
}

TEST_F(StartupTest, ABannedPlayerSeesWhy) {
  Start().WaitFor(Lobby);
  Control("ban", R"({"playerId":100001,"until":4000000000,"reasonKey":"cheating;rudeness"})");
  Start().WaitFor("rudeness");
  visitor->SavePicture("pictures/ban.png");
  visitor->Tap(visitor->Find("100001").Parent()->FindBelow<Button>()->GetNode());
  visitor->WaitFor("copied");
}

TEST_F(StartupTest, ADeletedAccountComesBack) {
  Start().WaitFor(Lobby);
  auto& methods = app->GetScope().Get<AuthServerMethods>();
  auto deleting = methods.DeleteAccount();
  while (!deleting.IsDone()) {
    visitor->Wait(0.1);
  }
  app->GetScope().Get<IApplicationServices>().Logout();
  visitor->Wait(0.1);
  visitor->WaitFor("Play as a guest");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Welcome back!");
  visitor->SavePicture("pictures/restored.png");
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor(Lobby);
}

TEST_F(StartupTest, ATokenThatIsRefusedIsForgotten) {
  Change(R"({"tokenLifetime":30})");  // so that it is renewed at the next start
  Start().WaitFor(Lobby);
  Change(R"({"faults":[{"path":"/api/v1/auth/refresh","status":401}]})");
  Start().WaitFor("Play as a guest");
  Change(R"({"faults":[]})");
  Start().WaitFor(Lobby);  // there was no reason
  Change(R"({"faults":[{"path":"/api/v1/auth/player","status":404}]})");
  Start().WaitFor("Play as a guest");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("We can't start");  // as the same screen would come again and again
  Change(R"({"faults":[{"path":"/api/v1/auth/refresh","status":400,"body":"{\"key\":\"refresh_token_not_found\"}"}]})");
  Start().WaitFor("Play as a guest");
}

TEST_F(StartupTest, AnOlderClientsTokenSignsIn) {
  std::filesystem::create_directories(folder / "client/quarn/data");
  const std::filesystem::path file = folder / "client/quarn/data/SaveData.json";
  const std::string save = R"({"AccessToken":"a.legacy.token","Other":1})";
  WriteFile(file, save);
  Change(R"({"faults":[{"path":"/api/v1/auth/signIn","isCut":true}]})");
  Start().WaitFor("We can't start");  // a broken connection does not use it up
  Change(R"({"faults":[{"path":"/api/v1/auth/signIn","status":404,"body":"<html>"}]})");
  Start().WaitFor("Play as a guest");  // nor does a proxy without a server
  Change(
      R"({"faults":[{"path":"/api/v1/auth/signIn","status":400,"body":"{\"key\":\"legacy_backend_request_timeout\"}"}]})");
  Start().WaitFor("Play as a guest");  // nor do troubles of the server's own
  Change(R"({"faults":[]})");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Player100001");
  EXPECT_EQ(app->GetScope().Get<IPlayerStorageService>().UsedLegacyAccessToken(), "a.legacy.token");
  app->GetScope().Get<IApplicationServices>().Logout();
  visitor->Wait(0.1);
  visitor->WaitFor("Play as a guest");  // it is not used again
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Player100002");
  EXPECT_EQ(ReadFile(file), save);

  std::filesystem::remove_all(folder / "client/quarn/data");
  WriteFile(file, R"({"AccessToken":)");  // as if there were none
  Start().WaitFor("Player100003");
}

/// Whose account only this device leads to.
TEST_F(StartupTest, AnOutageTakesNobodysAccount) {
  std::filesystem::create_directories(folder / "client/quarn/data");
  WriteFile(folder / "client/quarn/data/SaveData.json", R"({"AccessToken":"a.legacy.token"})");
  Start().WaitFor(Lobby);
  Change(R"({"faults":[{"path":"/api/v1/","status":401}]})");
  Control("hub", R"({"hub":"/","method":"drop"})");
  visitor->Wait(150);
  EXPECT_FALSE(visitor->Sees("Terms of use")) << "signed out by refusals";
  Change(R"({"faults":[{"path":"/api/v1/auth/","status":401}]})");
  Start().WaitFor("Play as a guest");
  Change(R"({"tokenLifetime":30,"faults":[]})");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Player100001");
  Change(R"({"tokenLifetime":900,"faults":[{"path":"/api/v1/auth/refresh","status":401,"times":5}]})");
  Start().WaitFor("Play as a guest");
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor("Player100001");
}

TEST_F(StartupTest, AnOlderClientsTokenThatLeadsToNobodyHindersNobody) {
  std::filesystem::create_directories(folder / "client/quarn/data");
  WriteFile(folder / "client/quarn/data/SaveData.json", R"({"AccessToken":"old"})");
  Change(
      R"({"faults":[{"path":"/api/v1/auth/signIn","status":400,"body":"{\"key\":\"auth_provider_invalid_token\"}"}]})");
  Start().WaitFor("Play as a guest");
  Change(R"({"faults":[]})");
  Start().WaitFor("Play as a guest");  // it is no first launch any more
  visitor->Tap(visitor->Find("Play as a guest"));
  visitor->WaitFor(Lobby);
}

struct Analytics : Service, device::GameAnalytics {
  void Initialize(const std::string&, const std::string&) override { ++starts; }
  bool IsInitialized() const override { return starts > 0; }
  int starts = 0;
};

TEST_F(StartupTest, ItMayBeginAnewAtAnyMoment) {
  Start().WaitFor(Lobby);  // who is not signed in yet when the first start ends is asked how to
  Start([](Scope& scope) { scope.Singleton<Analytics>().As<device::GameAnalytics>(); });
  int living = 0;
  for (int frames = 1; frames < 200; frames = frames * 3 / 2 + 1) {
    for (int i = 0; i < frames; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      visitor->Wait(1 / 60.0);
    }
    app->GetScope().Get<IApplicationServices>().Reset();
  }
  visitor->WaitFor(Lobby);
  visitor->WaitForPictures();
  visitor->Wait(1);
  living = Scope::Living();
  app->GetScope().Get<IApplicationServices>().Reset();
  visitor->Wait(0.1);
  visitor->WaitFor(Lobby);
  for (int i = 0; i < 10 && Scope::Living() != living; ++i) {
    visitor->WaitForPictures();
  }
  EXPECT_EQ(Scope::Living(), living);
  EXPECT_EQ(app->GetScope().Get<Analytics>().starts, 1);
}

/// After a player has left an account, at whatever moment, there is one new start and nothing else.
TEST_F(StartupTest, NothingIsLeftOfAnotherStart) {
  Change(R"({"tableChanges":0})");
  Start().WaitFor("·");
  const std::string token = app->GetScope().Get<IPlayerStorageService>().Token();
  const std::string refreshToken = app->GetScope().Get<IPlayerStorageService>().RefreshToken();
  auto comeBack = [&] {
    app->GetScope().Get<IApplicationServices>().SwitchAccount(token, refreshToken);
    visitor->Wait(0.1);
    visitor->WaitFor("·");
  };
  auto wait = [&](int milliseconds) {
    for (; milliseconds > 0; milliseconds -= 16) {
      std::this_thread::sleep_for(std::chrono::milliseconds(4));
      visitor->Wait(0.016);
    }
  };
  auto count = [] { return std::pair(Scope::Living(), Loop::Current().Unfinished().size()); };
  std::pair<int, std::size_t> expected;
  std::pair<int, std::size_t> before;
  for (int i = 0; i < 8 && (i < 2 || expected != before); ++i) {  // on a busy machine much is still being loaded
    before = expected;
    comeBack();
    wait(6000);
    expected = count();
  }
  ASSERT_EQ(expected, before);

  const std::uint64_t seed = std::random_device()();
  SCOPED_TRACE(seed);
  Random random(seed);
  for (int i = 0; i < 12; ++i) {
    wait(random.Integer(0, 1000));
    auto& application = app->GetScope().Get<IApplicationServices>();
    int way = random.Integer(0, 3);
    way == 0 ? application.Reset() : way == 1 ? application.Logout() : application.SwitchAccount(token, refreshToken);
  }
  comeBack();
  // There may be less, if something was being loaded both times.
  auto isMore = [&] { return count().first > expected.first || count().second > expected.second; };
  for (int i = 0; i < 100 && isMore(); ++i) {
    wait(100);
  }
  EXPECT_FALSE(isMore()) << testing::PrintToString(count()) << " in place of " << testing::PrintToString(expected);
}

}  // namespace

}  // namespace client
