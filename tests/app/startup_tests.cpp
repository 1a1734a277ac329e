/*
 * Starts, restarts, resets and closes the client under faults of the service, the storage and the
 * device, and checks what the player sees, what is requested and what is kept. A test typically
 * sets conditions with `ConfigureService`, calls `Start` and lets the driver run the client until
 * a text appears. The folder "client" outlives a `Start`, so starting again plays a returning
 * player, while removing it plays a fresh installation. Accounts are numbered from 100001: seeing
 * Player100001 again shows that the account was kept, and a higher number shows that another one
 * was created. Several tests also count requests in the client's log.
 */
#include "app_test.h"
#include "engine/core/random.h"
#include "engine/device/desktop.h"
#include "engine/device/protected_store.h"
#include "engine/device/store_services.h"
#include "engine/device/system.h"
#include "fake_phone.h"
#include "net/rest/methods/auth_server_methods.h"
#include "runtime/app_runtime_config.h"
#include "runtime/fingerprint.h"
#include "runtime/iplayer_storage_service.h"
#include "services/analytics/anal_service.h"

namespace client {

namespace {

class StartupTest : public AppTest {
 protected:
  static constexpr const char* LobbyText = "Player100001";
};

TEST_F(StartupTest, AReturningGuestIsRecognized) {
  int requestCount = 0;
  int permissionEventCount = 0;  // analytics event, sent once per device
  bool isLoading = true;
  // Optional, so that listening can end before the second start, whose requests must not be
  // counted.
  std::optional<LogListener> log;
  log.emplace([&](LogLevel, std::string_view line) {
    if (line.starts_with("Request ")) {
      EXPECT_NE(app->GetScope().Get<Fingerprint>().GetDeviceId(), "") << line;
    }
    // Turns false for good at the first line that mentions lobby/connectionData. It is updated
    // before the request count, so requests from that line on are ignored.
    isLoading = isLoading && line.find("lobby/connectionData") == std::string_view::npos;
    permissionEventCount += line.find("Log event: UserPermissionForNotifications") != std::string_view::npos;
    // The expected total of 2 stands for one request to each of the two endpoints before the lobby
    // connects.
    requestCount += isLoading && line.starts_with("Request") &&
                    (line.ends_with("getCollections") || line.ends_with("yookassa/shop-items"));
  });
  Start().WaitFor(LobbyText);
  log.reset();
  EXPECT_EQ(requestCount, 2);
  EXPECT_EQ(permissionEventCount, 1);
  Start().WaitFor(LobbyText);
  app->GetScope().Get<device::ProtectedStore>().Set("token", "");  // as if the keyring had lost one of the tokens
  Start().WaitFor("Play as a guest");
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor(LobbyText);
  game = "domino";
  // Stops as soon as the text is visible. The next check needs this early moment, when the loading
  // screen still lies above the lobby.
  Start().WaitUntil([this] { return driver->IsVisible(LobbyText); });
  Node& play = *driver->Find("Play").FindAncestor<Button>();
  EXPECT_FALSE(app->GetStage().GetPointerInput().CanPress(play)) << "the loading screen still covers the button";
  driver->Wait(1);
  EXPECT_TRUE(app->GetStage().GetPointerInput().CanPress(play));
}

/// In all other tests, the client and the service share a thread.
TEST_F(StartupTest, WorksOverTheRealNetwork) {
  server.reset();
  const net::Identity identity = net::MakeIdentity();
  // The certificate is created for this run, so the client can accept the server only if it reads
  // this file.
  WriteFile(folder / "certificate.pem", identity.certificate);
  std::optional<net::Server> realServer(std::in_place, MakeRoutes(), identity);
  app.emplace(MakeScreen(), Options{.service = realServer->Url(""),
                                    .certificateFile = folder / "certificate.pem",
                                    .game = game,
                                    .data = folder / "client"});
  driver.emplace(*app);
  network.AdvanceWith(Loop::Current());  // only for its clock
  // The server answers from other threads, so real time has to pass. Sleeping for one frame time
  // whenever the loop polls its inputs provides that.
  Loop::Current().Input.Add(std::make_shared<Gate>(),
                            [] { std::this_thread::sleep_for(UiDriver::DefaultMinFrameTime); });
  driver->WaitFor("·");
  // Read before the server goes away, because its successor must listen on the port that the
  // client already knows.
  const std::uint16_t port = realServer->Port();
  realServer.reset();
  driver->WaitFor("No connection");
  realServer.emplace(MakeRoutes(), identity, port);
  EXPECT_TRUE(driver->WaitUntil([this] { return !driver->IsVisible("No connection"); }));
  app->GetScope().Get<IApplicationServices>().Reset();  // replaces all connections
  driver->Wait(0.1);
  driver->WaitFor("·");
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Ready!");
  // Ends the client while the server still exists. As a local variable, realServer would otherwise
  // be destroyed before the client, which belongs to the fixture.
  End();
}

TEST_F(StartupTest, ALockedKeyringCausesNoNewAccount) {
  Start().WaitFor(LobbyText);
  End();
  const std::filesystem::path file = folder / "client/quarn/data/secrets.json";
  std::filesystem::rename(file, folder / "keyring");  // as if the secrets were there
  // Plays a keyring that holds one locked item: SearchItems returns the unlocked items first and
  // the locked ones second, and GetAll reports the lock.
  auto& desktop =
      *new device::Desktop({"org.freedesktop.secrets"},  // libsecret keeps its connection open until the end
                           {{"ReadAlias", "(objectpath '/keyring',)"},
                            {"OpenSession", "(<[byte 1]>, objectpath '/session')"},
                            {"SearchItems", "(@ao [], [objectpath '/keyring/1'])"},
                            {"GetAll", "({'Locked': <true>},)"},
                            {"GetSecret", nullptr},
                            {"Unlock", "(@ao [], objectpath '/')"}});  // the player declines
  Start().WaitFor("Open your keyring?");
  // The question must stay open during a long pause, neither giving up nor signing in with a new
  // account.
  driver->Wait(35);
  driver->Tap(driver->Find("Use another account"));
  driver->WaitFor("Play as a guest");
  EXPECT_NE(app->GetScope().Get<Fingerprint>().GetDeviceId(), "") << "each sign-in as a guest would create an account";

  Start().WaitFor("Open your keyring?");
  // Now the secrets are back in the file, and the keyring is unlocked and empty. "Yes" therefore
  // has to look in both places again to reach the old account.
  std::filesystem::rename(folder / "keyring", file);
  desktop.SetResponse("GetAll", "({'Locked': <false>},)");
  desktop.SetResponse("SearchItems", "(@ao [], @ao [])");
  driver->Tap(driver->Find("Yes"));
  driver->WaitFor(LobbyText);
}

TEST_F(StartupTest, AGuestKeepsTheirAccountOnASlowDevice) {
  auto installSlowPhone = [](Scope& scope) {
    scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
    // Without a scripted reply, the device id arrives only when the test delivers it. The reply is
    // removed while the scope is being set up, before the client can ask for it.
    scope.Get<device::FakePhone>().replies.erase("GetDeviceId");
  };
  // The first round creates the account. The second has lost all files but receives the same id,
  // and must find that account again.
  for (int start = 0; start < 2; ++start) {
    // The client has to end before its folder is removed, or it could write files there again.
    End();
    std::filesystem::remove_all(folder / "client");  // only the device id remains
    Start(installSlowPhone).Wait(1);
    app->GetScope().Get<device::NativeBridge>().DeliverMessage("FingerprintCallbackHandler", "OnDeviceIdSuccess", "id");
    driver->WaitFor(LobbyText);
  }
  // This time the files remain and no id is delivered at all.
  Start(installSlowPhone).Wait(4);
  EXPECT_TRUE(driver->IsVisible(LobbyText)) << "players with a session don't need the device id";
}

TEST_F(StartupTest, SucceedsWithoutWritableStorage) {
  maxLogLevel = LogLevel::Exception;
  const std::filesystem::path path = folder / "client";
  // A plain file in place of the folder, so nothing can be created below it.
  WriteFile(path, "no folder");
  Start().WaitFor("Player100001");
  End();
  std::filesystem::remove(path);
  // The link points to itself, so resolving the path fails with a different error than the plain
  // file caused.
  create_symlink(path, path);  // fails like a folder that belongs to another user
  // The first start couldn't store its session, so a second account is the expected outcome here.
  Start().WaitFor("Player100002");
}

/// Data that is needed everywhere loads after signing in. Data for the lobby loads each time the lobby opens.
TEST_F(StartupTest, RequestsEachResourceOnceWhenNeeded) {
  // The numbers are the exact counts of responses with status 200 in each phase. Counting starts
  // from zero again after each phase.
  struct Endpoint {
    const char* path;
    int atTable;  // after a start that returns to a table
    int inLobby;  // after leaving that table
    int signedOut;
    int asOtherPlayer;  // in the lobby, after signing in as another player
  };
  // The paths are searched for within log lines, so a new entry must be written the way the log
  // shows it and must not be part of an unrelated path.
  constexpr Endpoint Endpoints[] = {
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
  // Keep this hub disconnected, because the client reloads much of this after connecting.
  ConfigureService(R"({"opponentDelay":0,"readyTime":300,"faults":[{"path":"/socialSocket","status":503}]})");
  auto start = [this]() -> UiDriver& {
    return Start([](Scope& scope) {
      scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
      scope.Get<device::FakePhone>().replies["authorize"] = {"OnSuccess", "token of vk"};
    });
  };
  // Leaves the first session at a table, so that the next start returns there instead of to the
  // lobby.
  start().WaitFor("·");
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Ready!");
  End();

  std::map<std::string, int> requestCounts;
  // Created after the first session, so that its requests don't count.
  LogListener log([&](LogLevel, std::string_view line) {
    bool isResponse = line.ends_with(" - 200");
    for (const Endpoint& endpoint : Endpoints) {
      requestCounts[endpoint.path] += isResponse && line.find(endpoint.path) != std::string_view::npos;
    }
  });
  // Checks one column of the table, passed as a pointer to a member. It first waits until no count
  // is too low, then gives surplus requests time to show up, and only then compares exactly.
  auto expectCounts = [&](int Endpoint::* count) {
    // The result is ignored on purpose of the checks below: after a timeout, they name each
    // endpoint that falls short.
    driver->WaitUntil([&] {
      return std::ranges::all_of(Endpoints,
                                 [&](const Endpoint& each) { return requestCounts[each.path] >= each.*count; });
    });
    driver->WaitForPictures();  // to notice further requests
    for (const Endpoint& endpoint : Endpoints) {
      EXPECT_EQ(requestCounts[endpoint.path], endpoint.*count) << endpoint.path;
    }
    requestCounts.clear();
  };
  start().WaitFor("Ready!");
  expectCounts(&Endpoint::atTable);
  driver->WaitFor("🚪");
  driver->Tap(driver->Find("🚪"));
  driver->WaitFor("·");
  expectCounts(&Endpoint::inLobby);
  app->GetScope().Get<IApplicationServices>().Logout();
  driver->Wait(0.1);
  driver->WaitFor("VK");
  // All counts expected here are 0, so the first wait ends at once, and only the wait for pictures
  // gives unwanted requests time to appear.
  expectCounts(&Endpoint::signedOut);
  driver->Tap(driver->Find("VK"));
  driver->WaitFor("Player100002");
  expectCounts(&Endpoint::asOtherPlayer);
}

TEST_F(StartupTest, LoggingOutKeepsTheLanguage) {
  Start().WaitFor(LobbyText);
  auto& application = app->GetScope().Get<IApplicationServices>();
  auto& storage = app->GetScope().Get<IPlayerStorageService>();
  storage.SetUsedLegacyAccessToken("old");
  storage.Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, "7");
  storage.Set(&data::PlayerSave::SelectedLanguage, "ru");
  storage.Set(&data::PlayerSave::SoundVolume, 5);
  // "new" covers switching accounts and "" covers logging out. Both must reset the volume, but
  // keep the language and the record of the used legacy token, which prevents its second use.
  for (const std::string token : {"new", ""}) {
    token.empty() ? application.Logout() : application.SwitchAccount(token, token);
    // No frame has run since the call, so the storage must already be changed when the call
    // returns.
    EXPECT_EQ(storage.Token(), token);
    EXPECT_EQ(storage.RefreshToken(), token);
    EXPECT_EQ(storage.UsedLegacyAccessToken(), "old");
    EXPECT_EQ(storage.PlayerSave().UsedLegacyAccessTokenUserId, "7");
    EXPECT_EQ(storage.PlayerSave().SelectedLanguage, "ru");
    EXPECT_EQ(storage.PlayerSave().SoundVolume, 70);
  }
}

TEST_F(StartupTest, AFailingQuitListenerDoesNotBlockTheOthers) {
  maxLogLevel = LogLevel::Exception;
  Start();
  auto& application = app->GetScope().Get<IApplicationServices>();
  auto& owner = app->GetStage().Root();
  std::string eventLog;
  // Fails only after 0.1 seconds, so the exception comes out of a suspended coroutine and not out
  // of the call to the listener.
  application.AddQuitListener(owner, []() -> Task<> {
    co_await Delay(0.1);
    throw std::runtime_error("it fails");
  });
  // This is an ordinary function that returns a task, so the text is added at the moment the
  // listener is called.
  application.AddQuitListener(owner, [&eventLog]() -> Task<> {
    eventLog += "saved";
    return Delay(0);
  });
  application.Quit();
  // Quit returns before this listener has run. It must still get its turn within the next half
  // second, although the other one throws.
  EXPECT_EQ(eventLog, "");
  driver->Wait(0.5);
  EXPECT_EQ(eventLog, "saved");
}

/// The client sends its last events before it exits, but doesn't wait long for a slow server.
TEST_F(StartupTest, ClosingTheWindowSendsTheLastEvents) {
  struct Case {
    const char* conditions;
    int quitRequests;
    int expected;
    double maxSeconds;
  };
  // The delay of 60 seconds is above every limit below, so a client that waited for the answer
  // would fail.
  constexpr const char* SilentServer = R"({"faults":[{"path":"/analytics/batchEvents","delay":60}]})";
  // A single quit request may wait for the events, but for less than 30 seconds. In the last case,
  // a second request must cut the wait short, to less than 2.9 seconds.
  for (auto [conditions, quitRequests, expected, maxSeconds] :
       {Case{R"({"faults":[]})", 1, 1, 30}, {SilentServer, 1, 0, 30}, {SilentServer, 2, 0, 2.9}}) {
    // Removes the fault of the previous case, so that each start runs under normal conditions.
    ConfigureService(R"({"faults":[]})");
    Start().WaitFor(LobbyText);
    ConfigureService(conditions);
    int sentCount = 0;
    LogListener log([&](LogLevel, std::string_view line) {
      sentCount += line.find("batchEvents - 200") != std::string_view::npos;
    });
    // Makes sure that at least one event is waiting to be sent when the window closes.
    app->GetScope().Get<AnalService>().LogRoundEnded(1);
    std::chrono::nanoseconds begin = System::Get().Uptime();
    for (int i = 0; i < quitRequests; ++i) {
      app->OnQuit();
    }
    app->Run();
    EXPECT_LT(std::chrono::duration<double>(System::Get().Uptime() - begin).count(), maxSeconds);
    EXPECT_EQ(sentCount, expected);
  }
}

/// A mouse can send a thousand events per second.
TEST_F(StartupTest, InputDoesNotRaiseTheFrameRate) {
  // Reports a finger movement at each poll and returns at once, so waiting for input never slows
  // the loop. Any limit on the frame rate must then come from the application itself.
  struct BusyScreen : device::Screen {
    void Present() override { screen->Present(); }
    int Width() const override { return screen->Width(); }
    int Height() const override { return screen->Height(); }
    void PollInput(device::InputListener& listener, double) override {
      listener.OnFinger(device::FingerPhase::Move, 0, 0, 0);
    }

    std::unique_ptr<Screen> screen = CreateOffscreen(540, 960);
  };
  // A second application with a data folder of its own, so that it shares no files with the one of
  // the fixture.
  Application busy(
      std::make_unique<BusyScreen>(),
      {.service = server->Url(""), .certificateFile = folder / "certificate.pem", .data = folder / "busy"});
  double start = Loop::Current().RealTime.Now();
  for (int i = 0; i < 12; ++i) {
    busy.RunFrame();
  }
  // Twelve frames in more than 0.15 seconds are over 12.5 milliseconds each on average, which is a
  // rate below 80 frames per second.
  EXPECT_GT(Loop::Current().RealTime.Now() - start, 0.15);
}

/// This works even if only the configuration built into the client is available.
TEST_F(StartupTest, OffersSupportWhenItFails) {
  setenv("PATH", "", 1);  // so that no browser is found
  ConfigureService(R"({"faults":[{"path":"/api/v1/clientConfigs/app","status":500}]})");
  Start().WaitFor("The game won't start");
  driver->Tap(driver->Find("Support"));
  driver->WaitFor("No browser found");
  EXPECT_TRUE(device::GetClipboard().starts_with("http" + server->Url("/support?text=").substr(5)));
  // Reads the built-in profiles directly, since each store's build needs a support link before any
  // configuration has been loaded.
  for (const char* store : {"AndroidGooglePlay", "AndroidPortal", "AndroidRustore", "IosAppStore"}) {
    AppRuntimeConfig config("assets/profiles", std::string(store) + "BuildProfile", Game::Quarn);
    EXPECT_TRUE(config.Profile().SupportChatUrl.starts_with("https://")) << store;
  }
}

TEST_F(StartupTest, EveryFailureCanBeRecoveredFrom) {
  // An empty button means that nothing is tapped: the client either starts despite the fault or
  // has to continue by itself once the conditions are lifted.
  struct Case {
    std::string conditions;
    std::string firstText;
    std::string button;  // works once the fault is over
    std::string nextText;
  };
  const std::string error = "The game won't start";
  const std::string signIn = "Play as a guest";
  // The next text depends on how far the start got. After a failed auth/signIn, trying again leads
  // to the choice of how to sign in, but after most failures of auth/player it leads to the
  // player. A 404 there opens the choice without an error screen.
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
      {R"({"works":{"message":"x"}})", "We're working on the game", "", "Player"},
  };
  for (int number = 0; const Case& each : cases) {
    SCOPED_TRACE(each.conditions);
    // Makes each case a first launch, independent of what the previous one stored.
    std::filesystem::remove_all(folder / "client");
    ConfigureService(each.conditions);
    Start().WaitFor(each.firstText);
    driver->SaveScreenshot("pictures/exit-" + std::to_string(++number) + ".png");
    // Lifts all conditions that the cases can set, so a new kind of condition must be reset here
    // too.
    ConfigureService(R"({"faults":[],"isCaptchaNeeded":false,"outdated":null,"works":null})");
    if (!each.button.empty()) {
      driver->Tap(driver->Find(each.button));
    }
    driver->WaitFor(each.nextText);
    End();
  }
}

TEST_F(StartupTest, ABannedPlayerSeesWhy) {
  Start().WaitFor(LobbyText);
  Control("ban", R"({"playerId":100001,"until":4000000000,"reasonKey":"cheating;rudeness"})");
  // The second reason in the list, so showing only the first one would not be enough.
  Start().WaitFor("rudeness");
  driver->SaveScreenshot("pictures/ban.png");
  // Starts from the text with the player's number and taps the button found under the same parent,
  // which copies something.
  driver->Tap(driver->Find("100001").Parent()->FindInTree<Button>()->GetNode());
  driver->WaitFor("copied");
}

TEST_F(StartupTest, ADeletedAccountCanBeRestored) {
  Start().WaitFor(LobbyText);
  // Calls the service's method directly, so the client's own steps around deleting an account are
  // not involved.
  auto& methods = app->GetScope().Get<AuthServerMethods>();
  auto deleting = methods.DeleteAccount();
  while (!deleting.IsDone()) {
    driver->Wait(0.1);
  }
  app->GetScope().Get<IApplicationServices>().Logout();
  driver->Wait(0.1);
  driver->WaitFor("Play as a guest");
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor("Welcome back!");
  driver->SaveScreenshot("pictures/restored.png");
  driver->Tap(driver->Find("Play"));
  // The name shows that the old account is back; a new one would be Player100002.
  driver->WaitFor(LobbyText);
}

TEST_F(StartupTest, ARejectedTokenIsDiscarded) {
  ConfigureService(R"({"tokenLifetime":30})");  // so that it is refreshed at the next start
  Start().WaitFor(LobbyText);
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/refresh","status":401}]})");
  Start().WaitFor("Play as a guest");
  ConfigureService(R"({"faults":[]})");
  Start().WaitFor(LobbyText);  // a 401 alone does not discard the token
  // Here the service no longer finds the player, which is a stronger sign than a refused refresh.
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/player","status":404}]})");
  Start().WaitFor("Play as a guest");
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor("The game won't start");  // otherwise the same screen would open again and again
  // The key in the body states that this very token is unknown, so the client need not keep it.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/auth/refresh","status":400,"body":"{\"key\":\"refresh_token_not_found\"}"}]})");
  Start().WaitFor("Play as a guest");
}

TEST_F(StartupTest, SignsInWithALegacyToken) {
  std::filesystem::create_directories(folder / "client/quarn/data");
  const std::filesystem::path file = folder / "client/quarn/data/SaveData.json";
  // The second field lets the comparison at the end notice if the client rewrites the file and
  // drops what it doesn't know.
  const std::string save = R"({"AccessToken":"a.legacy.token","Other":1})";
  WriteFile(file, save);
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/signIn","isCut":true}]})");
  Start().WaitFor("The game won't start");  // a lost connection does not use up the token
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/signIn","status":404,"body":"<html>"}]})");
  Start().WaitFor("Play as a guest");  // nor does an error page of a proxy
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/auth/signIn","status":400,"body":"{\"key\":\"legacy_backend_request_timeout\"}"}]})");
  Start().WaitFor("Play as a guest");  // nor does an internal error of the server
  ConfigureService(R"({"faults":[]})");
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor("Player100001");
  // The used token is recorded in the client's own storage, and the legacy file stays as it was.
  EXPECT_EQ(app->GetScope().Get<IPlayerStorageService>().UsedLegacyAccessToken(), "a.legacy.token");
  app->GetScope().Get<IApplicationServices>().Logout();
  driver->Wait(0.1);
  driver->WaitFor("Play as a guest");  // the token is not used twice
  driver->Tap(driver->Find("Play as a guest"));
  // Sending the legacy token again would have brought back Player100001.
  driver->WaitFor("Player100002");
  EXPECT_EQ(ReadFile(file), save);

  // Also removes the record of the used token, so the next start looks at the legacy file afresh.
  std::filesystem::remove_all(folder / "client/quarn/data");
  WriteFile(file, R"({"AccessToken":)");  // counts as no token
  Start().WaitFor("Player100003");
}

/// A guest can reach their account only from this device.
TEST_F(StartupTest, AnOutageLosesNoAccount) {
  std::filesystem::create_directories(folder / "client/quarn/data");
  // A legacy token is used only once, so from here on only the kept session leads back to
  // Player100001.
  WriteFile(folder / "client/quarn/data/SaveData.json", R"({"AccessToken":"a.legacy.token"})");
  Start().WaitFor(LobbyText);
  ConfigureService(R"({"faults":[{"path":"/api/v1/","status":401}]})");
  // Cuts the connection as well, so the client has to reconnect while its requests are being
  // rejected.
  Control("hub", R"({"hub":"/","method":"drop"})");
  driver->Wait(150);
  EXPECT_FALSE(driver->IsVisible("Terms of use")) << "rejected requests must not sign the player out";
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/","status":401}]})");
  Start().WaitFor("Play as a guest");
  ConfigureService(R"({"tokenLifetime":30,"faults":[]})");
  // The choice must not have erased the session: continuing as a guest returns to the old account
  // and doesn't create one.
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor("Player100001");
  // Only the first five refreshes are refused, so the old session can still be renewed after the
  // player taps the button.
  ConfigureService(R"({"tokenLifetime":900,"faults":[{"path":"/api/v1/auth/refresh","status":401,"times":5}]})");
  Start().WaitFor("Play as a guest");
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor("Player100001");
}

TEST_F(StartupTest, IgnoresAnInvalidLegacyToken) {
  std::filesystem::create_directories(folder / "client/quarn/data");
  WriteFile(folder / "client/quarn/data/SaveData.json", R"({"AccessToken":"old"})");
  // This key is about the token itself, unlike the outages in SignsInWithALegacyToken, so the
  // token is given up for good.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/auth/signIn","status":400,"body":"{\"key\":\"auth_provider_invalid_token\"}"}]})");
  Start().WaitFor("Play as a guest");
  ConfigureService(R"({"faults":[]})");
  Start().WaitFor("Play as a guest");  // no longer a first launch
  driver->Tap(driver->Find("Play as a guest"));
  driver->WaitFor(LobbyText);
}

// Counts its initializations to show that a reset doesn't repeat them. IsInitialized becomes true
// with the first call, so callers can tell that nothing is left to do.
struct FakeGameAnalytics : Service, device::GameAnalytics {
  void Initialize(const std::string&, const std::string&) override { ++initializeCount; }
  bool IsInitialized() const override { return initializeCount > 0; }
  int initializeCount = 0;
};

TEST_F(StartupTest, CanBeResetAtAnyMoment) {
  Start().WaitFor(LobbyText);  // after an interrupted first start, the client would ask how to sign in
  Start([](Scope& scope) { scope.Singleton<FakeGameAnalytics>().As<device::GameAnalytics>(); });
  int liveScopeCount = 0;
  // Resets after 1, 2, 4, 7, 11, 17, 26, 40, 61, 92 and 139 frames. The growing gaps hit early
  // loading steps closely and later ones more coarsely.
  for (int frames = 1; frames < 200; frames = frames * 3 / 2 + 1) {
    for (int i = 0; i < frames; ++i) {
      driver->Wait(1 / 60.0);
    }
    app->GetScope().Get<IApplicationServices>().Reset();
  }
  driver->WaitFor(LobbyText);
  driver->WaitForPictures();
  driver->Wait(1);
  // Taken only after the lobby has settled, because scopes that are still loading would distort
  // the comparison.
  liveScopeCount = Scope::LiveCount();
  app->GetScope().Get<IApplicationServices>().Reset();
  // The old lobby shows the same text, so without these frames the next wait could succeed before
  // the reset has happened.
  driver->Wait(0.1);
  driver->WaitFor(LobbyText);
  // Scopes may still come and go while pictures load, so the count gets up to ten more chances to
  // match.
  for (int i = 0; i < 10 && Scope::LiveCount() != liveScopeCount; ++i) {
    driver->WaitForPictures();
  }
  EXPECT_EQ(Scope::LiveCount(), liveScopeCount);
  EXPECT_EQ(app->GetScope().Get<FakeGameAnalytics>().initializeCount, 1);
}

/// Switching accounts at any moment causes exactly one restart and no leaks.
TEST_F(StartupTest, AResetLeavesNothingBehind) {
  ConfigureService(R"({"tableChanges":0})");
  Start().WaitFor("·");
  // Copied, because logging out below empties the tokens in the storage.
  const std::string token = app->GetScope().Get<IPlayerStorageService>().Token();
  const std::string refreshToken = app->GetScope().Get<IPlayerStorageService>().RefreshToken();
  // Switches to the account that is already signed in, which restarts the client and leads to the
  // same lobby, so that the counts are comparable.
  auto signInAgain = [&] {
    app->GetScope().Get<IApplicationServices>().SwitchAccount(token, refreshToken);
    driver->Wait(0.1);
    driver->WaitFor("·");
  };
  // Advances in frames of 16 milliseconds and rounds up: wait(100) runs 7 frames, or 112
  // milliseconds, and wait(0) runs none.
  auto wait = [&](int milliseconds) {
    for (; milliseconds > 0; milliseconds -= 16) {
      driver->Wait(0.016);
    }
  };
  auto countLiveObjects = [] { return std::pair(Scope::LiveCount(), Loop::Current().UnfinishedCoroutines().size()); };
  std::pair<int, std::size_t> expected;
  std::pair<int, std::size_t> previous;
  // Repeats until two sessions in a row leave equal counts, at least two and at most eight times.
  // The first round has only zeros to compare with, so it can't end the loop in a meaningful way.
  for (int i = 0; i < 8 && (i < 2 || expected != previous); ++i) {  // the first sessions may differ
    previous = expected;
    signInAgain();
    wait(6000);
    expected = countLiveObjects();
  }
  // Without a steady baseline, the comparison at the end would mean nothing, so the test stops
  // here.
  ASSERT_EQ(expected, previous);

  const std::uint64_t seed = System::Get().RandomNumber();
  // Shows the seed with each failure, so that the same sequence of pauses and actions can be
  // repeated.
  SCOPED_TRACE(seed);
  Random random(seed);
  for (int i = 0; i < 12; ++i) {
    wait(random.Integer(0, 1000));
    auto& application = app->GetScope().Get<IApplicationServices>();
    // The client may be in the lobby, loading or signed out by the earlier actions, and each
    // action has to work in any of these states.
    int action = random.Integer(0, 3);
    action == 0   ? application.Reset()
    : action == 1 ? application.Logout()
                  : application.SwitchAccount(token, refreshToken);
  }
  // Returns to the state in which the baseline was counted, whatever the last action was.
  signInAgain();
  // There may be fewer objects than expected if something was still loading both times.
  auto hasLeaks = [&] {
    // Compares the two counts separately. Comparing the pairs with > would look at the coroutines
    // only if the scope counts were equal, and so miss leaked coroutines when there are fewer
    // scopes.
    return countLiveObjects().first > expected.first || countLiveObjects().second > expected.second;
  };
  // Gives unfinished work up to 100 × 112 milliseconds, about 11 seconds, to end; only what
  // remains after that counts as a leak.
  for (int i = 0; i < 100 && hasLeaks(); ++i) {
    wait(100);
  }
  EXPECT_FALSE(hasLeaks()) << testing::PrintToString(countLiveObjects()) << " instead of "
                           << testing::PrintToString(expected);
}

}  // namespace

}  // namespace client
