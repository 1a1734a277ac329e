/*
 * Runs the whole client against a test service and checks that settings, accounts and first-run
 * hints survive failed uploads, restarts and changes of device. A typical test taps texts that are
 * visible on the screen, closes the settings to trigger the upload, and starts again with the
 * local data deleted, so that whatever comes back must have come from the service.
 * ConfigureService injects failures and delays between these steps, and has to be called before
 * the request it should affect. References obtained from a running client must be fetched again
 * after a restart.
 */
#include "app_test.h"
#include "data/player_save.h"
#include "engine/device/system.h"
#include "fake_phone.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "players/collections/recent_collections_queue.h"
#include "runtime/igame_room_actions.h"
#include "services/saves/player_storage_service.h"
#include "services/sign_in/auth_service.h"
#include "social/toasts/table_invite_social_notification_popup.h"

namespace client {

namespace {

// Finds most things by their visible text, so the labels in a test depend on the language that is
// active at that moment.
class SettingsTest : public AppTest {
 protected:
  /// Starts the client on a fake phone, which supports all sign-in methods.
  void StartOnPhone(const std::string& playerName = "Player100001") {
    Start([](Scope& scope) { scope.Singleton<device::FakePhone>().As<device::NativeBridge>(); }).WaitFor(playerName);
    // The phone belongs to the app that has just started, so the pointer is fetched after every
    // start made here, and replies must be set after this call.
    phone = &app->GetScope().Get<device::FakePhone>();
  }

  /// Simulates a new device: the stored data is gone, but the device id is the same.
  void StartOnAnotherDevice() {
    End();
    std::filesystem::remove_all(folder / "client");
    StartOnPhone();
  }

  void Tap(std::string_view text) { driver->Tap(driver->Find(text)); }

  // The page is given by its label, such as "Game" or, after a switch to Russian, "Игра". Without
  // one, the settings stay on the page they open with.
  void OpenSettings(std::string_view page = "") {
    Tap("⚙️");
    if (!page.empty()) {
      Tap(page);
    }
  }

  /// Closes the settings. Returns how many requests the client has sent to save them.
  int CloseSettings() {
    int requestCount = 0;
    // The listener exists only during this call, so requests that were sent before closing aren't
    // counted. Only lines that start with "Request" count, each as one, whether or not the request
    // succeeds.
    LogListener log([&](LogLevel, std::string_view line) {
      requestCount += line.starts_with("Request") && line.find("updateClientSettings") != line.npos;
    });
    app->OnKey(device::Key::Back, false, false);
    driver->WaitForPictures();
    return requestCount;
  }

  // The text goes to the app instead of a certain node, and further calls append to it: "УДАЛИТ"
  // and then "Ь" make "УДАЛИТЬ".
  void TypeText(std::string_view text) {
    app->OnText(text);
    driver->Wait(1);
  }

  // Looks the service up in the scope of the lobby screen, so the lobby must be in the tree when
  // this is called. The reference belongs to the current client and must not be used after a
  // restart.
  template <class T>
  T& Get() {
    return app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<T>();
  }

  device::FakePhone* phone = nullptr;
};

TEST_F(SettingsTest, ApplyImmediatelyAndSyncAcrossDevices) {
  StartOnPhone();
  OpenSettings();
  driver->SaveScreenshot("pictures/settings.png");
  EXPECT_EQ(CloseSettings(), 0);
  OpenSettings("Game");
  driver->SaveScreenshot("pictures/settings-game.png");
  for (const char* choice : {"By rank", "Mixed in", "Two taps"}) {
    Tap(choice);
  }
  using enum data::PlayerInputTapSettings;
  const data::QuarnPlayerSave& save = Get<QuarnPlayerStorageService>().Value();
  EXPECT_EQ(save.PlayerInputTapSettings, DoubleTap);
  // Tapping the node instead of a choice moves on to the next choice and wraps around: from
  // DoubleTap to None, then to OneTap.
  for (data::PlayerInputTapSettings expected : {None, OneTap}) {
    driver->Tap(*app->GetStage().Root().FindInTree("tap"));
    EXPECT_EQ(save.PlayerInputTapSettings, expected);
  }
  Tap("Two taps");
  // Six taps were made on the Game page, but closing sends their result as one request.
  EXPECT_EQ(CloseSettings(), 1);
  OpenSettings();
  Tap("🔇");
  Tap("English");
  driver->SaveScreenshot("pictures/settings-languages.png");
  Tap("Русский");
  driver->WaitFor("Настройки");
  driver->SaveScreenshot("pictures/settings-russian.png");
  EXPECT_EQ(save.UnsavedSettings.size(), 2u) << "both changes must be stored until they are uploaded";
  EXPECT_EQ(CloseSettings(), 2);

  StartOnAnotherDevice();
  driver->WaitFor("Играть");
  OpenSettings("Игра");
  driver->SaveScreenshot("pictures/settings-game-russian.png");
  const data::QuarnPlayerSave& restoredSave = Get<QuarnPlayerStorageService>().Value();
  EXPECT_EQ(restoredSave.SoundVolume, 0);
  EXPECT_EQ(restoredSave.PlayerInputTapSettings, DoubleTap);
  data::PlayerSortSettings sorting{data::TrumpSortingMode::Normal, data::GenericSortMode::ByValue,
                                   data::SequenceSortMode::Ascending};
  EXPECT_EQ(restoredSave.PlayerSortSettings, sorting);
}

TEST_F(SettingsTest, SurviveAFailedUpload) {
  StartOnPhone();
  // The volume 100 is uploaded in the first round, before any fault exists. The fault set at the
  // end of that round makes the upload of 0 fail in the second, and it stays active because it has
  // no "times".
  for (const char* volume : {"🔊", "🔇"}) {
    OpenSettings();
    Tap(volume);
    EXPECT_EQ(CloseSettings(), 1);
    ConfigureService(R"({"faults":[{"path":"/api/v1/player/updateClientSettings","status":500}]})");
  }
  // The order matters: the same device must come first, because starting on another one deletes
  // the local data that holds the unsaved 0. The other device only gets the last value that the
  // service accepted, which is 100.
  for (bool isAnotherDevice : {false, true}) {
    isAnotherDevice ? StartOnAnotherDevice() : StartOnPhone();
    driver->Wait(0.5);
    EXPECT_EQ(Get<QuarnPlayerStorageService>().Value().SoundVolume, isAnotherDevice ? 100 : 0);
  }
  End();
}

TEST_F(SettingsTest, LoadAfterInitialFailures) {
  StartOnPhone();
  OpenSettings();
  Tap("🔇");
  EXPECT_EQ(CloseSettings(), 1);
  auto& recent = Get<RecentCollectionsQueue>();
  const auto smile = recent.Smiles().front();
  recent.PushSmile(smile);
  core::Start(recent.SyncUnsavedRecentCollectionsSettings());
  driver->WaitForPictures();
  // Only the first two loads fail. The settings and the smiles must then arrive through retries,
  // which is why both are polled below instead of checked at once.
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/clientSettingsBatch","status":500,"times":2}]})");
  StartOnAnotherDevice();
  EXPECT_TRUE(driver->WaitUntil([this] { return Get<QuarnPlayerStorageService>().Value().SoundVolume == 0; }));
  EXPECT_TRUE(driver->WaitUntil([this] { return !Get<RecentCollectionsQueue>().Smiles().empty(); }));
  EXPECT_EQ(Get<RecentCollectionsQueue>().Smiles().back()->Id, smile->Id);
}

TEST_F(SettingsTest, OpenAtATableToo) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0})");
  StartOnPhone();
  Tap("Play");
  driver->WaitFor("Ready");
  driver->Find("👈");
  OpenSettings();
  driver->SaveScreenshot("pictures/settings-at-a-table.png");
  Tap("By rank");
  EXPECT_EQ(CloseSettings(), 1);
  driver->Find("Ready");
}

TEST_F(SettingsTest, TheDiscardPileRemembersItsView) {
  ConfigureService(R"({"opponentDelay":0,"opponentWhims":0,"readyTime":300,"turnTime":300,"seed":7})");
  StartOnPhone();
  Tap("Play");
  for (const char* text : {"Ready!", "👀", "Tap again", "👀", "In play"}) {  // the first tap shows a hint
    driver->WaitFor(text);
    Tap(text);
  }
  driver->WaitFor("These may still turn up");
  StartOnAnotherDevice();
  driver->WaitFor("👀");
  // One tap is enough now. The hint doesn't come back and the chosen view does, although the local
  // data was deleted, so the service must remember both.
  Tap("👀");
  driver->WaitFor("These may still turn up");
}

TEST_F(SettingsTest, CopyTheLinkToTheRulesWithoutABrowser) {
  // With an empty PATH no browser can be found, and the client copies the link to the clipboard
  // instead.
  setenv("PATH", "", 1);
  ConfigureService(R"({"opponentDelay":100,"readyTime":300})");
  game = "domino";
  StartOnPhone();
  OpenSettings();
  Tap("How to play");
  driver->WaitFor("No browser found");
  driver->SaveScreenshot("pictures/settings-no-browser.png");
  // An address that starts with "https" loses these five characters and starts with "http"
  // instead.
  const std::string rules = "http" + server->Url("/rules/domino?language=en").substr(5);
  EXPECT_EQ(device::GetClipboard(), rules);

  // Emptied so that the last check can't pass on the link that was copied above.
  device::SetClipboard("");
  CloseSettings();
  WaitForResync(Get<SocialSocketActions>());          // this also reloads the lobby's settings
  Get<DominoPlayerStorageService>().UpdateBet(1000);  // other players are already waiting at the previous bet
  Tap("Play");
  driver->WaitFor("Waiting for players");  // a good time for newcomers to read the rules
  driver->Wait(1);
  driver->SaveScreenshot("pictures/first-table.png");
  Tap("How to play");
  driver->WaitFor("No browser found");
  EXPECT_EQ(device::GetClipboard(), rules);
}

TEST_F(SettingsTest, TilesChangeTheirColourImmediately) {
  game = "domino";
  StartOnPhone();
  OpenSettings("Game");
  driver->SaveScreenshot("pictures/settings-domino.png");
  auto& storage = Get<DominoPlayerStorageService>();
  // Picks whichever colour isn't in use, so the test works with either default: "black" leads to
  // "colorful", whose label is "Colourful".
  std::string newColor = storage.Value().TilesColor == "black" ? "colorful" : "black";
  EXPECT_EQ(CloseSettings(), 0);
  OpenSettings("Game");
  Tap(newColor == "black" ? "Black" : "Colourful");
  EXPECT_EQ(storage.Value().TilesColor, newColor);
  EXPECT_EQ(CloseSettings(), 1);
  StartOnAnotherDevice();
  driver->Wait(0.5);
  EXPECT_EQ(Get<DominoPlayerStorageService>().Value().TilesColor, newColor);
}

/// The default colour comes with the lobby's settings. A setting that is saved before must not replace it.
TEST_F(SettingsTest, TilesKeepTheirDefaultColour) {
  game = "domino";
  // The lobby's settings can't be loaded until this fault is lifted, so the client doesn't know
  // the default yet.
  ConfigureService(R"({"faults":[{"path":"/api/v1/domino/clientConfigs/lobby","status":500}]})");
  StartOnPhone();
  OpenSettings("Game");
  EXPECT_TRUE(app->GetStage().Root().FindInTree("black")->Find<Toggle>()->IsOn()) << "tiles are black until then";
  // Changes something other than the colour, so that a save takes place while the default is
  // unknown.
  driver->Tap(*app->GetStage().Root().FindInTree("tableNotifications"));
  EXPECT_EQ(CloseSettings(), 1);
  ConfigureService(R"({"faults":[]})");
  driver->Wait(3);
  StartOnAnotherDevice();
  driver->Wait(0.5);
  EXPECT_EQ(Get<DominoPlayerStorageService>().Value().TilesColor, "black");
}

TEST_F(SettingsTest, AnAccountIsBoundDeletedAndRestored) {
  StartOnPhone();
  OpenSettings();
  Tap("English");
  Tap("Русский");
  CloseSettings();
  driver->SaveScreenshot("pictures/lobby-of-a-guest.png");
  Tap("Войти");
  driver->SaveScreenshot("pictures/settings-account.png");
  phone->replies["authorize"] = {"OnFail", "no"};
  Tap("Подключить ВКонтакте");
  driver->WaitFor("Вход не завершён");
  phone->replies["authorize"] = {"OnSuccess", "token"};
  // Only the first attempt to bind is refused. The second tap below gets through with the same
  // token.
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/bindWithAccountCheck","status":500,"times":1}]})");
  driver->Wait(4);
  Tap("Подключить ВКонтакте");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/settings-account-refused.png");
  Tap("Подключить ВКонтакте");
  driver->WaitFor("Подключено: ВКонтакте");
  driver->SaveScreenshot("pictures/settings-account-bound.png");
  EXPECT_FALSE(driver->IsVisible("Ваши фишки на любом устройстве"));

  Tap("Удалить аккаунт");
  TypeText("УДАЛИТ");
  driver->SaveScreenshot("pictures/delete-account.png");
  Tap("Удалить");
  driver->Find("Удалить аккаунт?");  // the word is incomplete
  TypeText("Ь");
  // The first deletion fails and the dialog is gone afterwards, so the word has to be typed again
  // in full.
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/deleteAccount","status":500,"times":1}]})");
  Tap("Удалить");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/delete-account-refused.png");
  Tap("Удалить аккаунт");
  TypeText("УДАЛИТЬ");
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/deleteAccount","delay":1,"times":1}]})");
  Tap("Удалить");
  CloseSettings();  // must not leave the player in the lobby of a deleted account
  driver->WaitFor("Играть гостем");
  driver->SaveScreenshot("pictures/signed-out.png");
  Tap("VK");
  driver->WaitFor("Ваш аккаунт восстановлен.");
  driver->SaveScreenshot("pictures/account-restored.png");
  Tap("Играть");
  driver->WaitFor("Player100001");
}

// Binds one VK token to the first player and then offers it to a second one, so the client has to
// ask which account to keep.
TEST_F(SettingsTest, AskBeforeSwitchingToAnotherAccount) {
  StartOnPhone();
  phone->replies["authorize"] = {"OnSuccess", "token"};
  Tap("Sign in");
  Tap("Connect VK");
  driver->WaitFor("VK is connected");
  CloseSettings();
  Tap("Friends");
  driver->Tap(*app->GetStage().Root().FindInTree("globalToggle"));
  driver->WaitFor("How to join in");
  EXPECT_TRUE(driver->IsVisible("Your account is connected"));
  auto startAsSecondPlayer = [this] {
    End();
    std::filesystem::remove_all(folder / "client");
    // The replies are set during the start, because the device id is needed before the sign-in.
    // The other id creates a second player, while "token" is the same as the first player's.
    Start([](Scope& scope) {
      scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
      scope.Get<device::FakePhone>().replies = {{"GetDeviceId", {"OnDeviceIdSuccess", "another"}},
                                                {"GetFingerprint", {"OnFingerprintSuccess", "hardware"}},
                                                {"authorize", {"OnSuccess", "token"}}};
    }).WaitFor("Player100002");
  };
  startAsSecondPlayer();
  OpenSettings("Game");
  Tap("By rank");
  Tap("Account");
  Tap("Connect VK");
  driver->WaitFor("We've met before!");
  driver->SaveScreenshot("pictures/found-account.png");
  Tap("Stay here");
  driver->Find("Player100002");
  Tap("Connect VK");
  driver->WaitFor("We've met before!");
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/signInFromAnotherAccount","status":500,"times":1}]})");
  Tap("Switch");
  driver->WaitForPictures();
  driver->Find("Player100002");
  driver->Wait(3);
  Tap("Connect VK");
  driver->WaitFor("We've met before!");
  Tap("Player100001");
  driver->WaitFor("games won");
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/found-account-profile.png");
  // Returns from the profile to the question, which is answered further below.
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.5);

  // The player must not be able to start a game now, because switching accounts would abandon it.
  data::TableInviteDataOf<data::QuarnGame> invite;
  invite.RoomId = "1";
  invite.FromPlayerId = 42;
  invite.RoomSettings.Bet = 100;
  Get<SocialSocketActionsOf<data::QuarnGame>>().TableInviteReceived.Raise(invite);
  driver->WaitFor("Come and play with me!");
  driver->Wait(1);
  const Node& accept =
      *app->GetStage().Root().FindInTree<TableInviteSocialNotificationPopup>()->GetNode().FindInTree("accept");
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/signInFromAnotherAccount","delay":2,"times":1}]})");
  int enteredRoomCount = 0;
  LogListener log([&](LogLevel, std::string_view line) { enteredRoomCount += line.find("enter room") != line.npos; });
  Tap("Switch");
  driver->Tap(accept);
  // Play must refuse at once: the task is already done and unsuccessful, although the switch is
  // still pending.
  Task<OperationResult> playTask = Get<IGameRoomActions>().Play();  // as a push notification can
  EXPECT_TRUE(playTask.IsDone() && !playTask.Result().Success);
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/found-account-switching.png");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);  // until the account has been switched, because the name is already visible
  driver->WaitFor("Player100001");
  EXPECT_EQ(enteredRoomCount, 0);

  // Each account keeps its own settings.
  auto getSortMode = [this] { return Get<QuarnPlayerStorageService>().Value().PlayerSortSettings->GenericSortMode; };
  // The first player didn't touch the sorting, so BySuit is the default. ByValue below is the
  // choice of the second player.
  EXPECT_EQ(getSortMode(), data::GenericSortMode::BySuit);
  startAsSecondPlayer();
  driver->Wait(0.5);
  EXPECT_EQ(getSortMode(), data::GenericSortMode::ByValue);
}

TEST_F(SettingsTest, NewPlayersAreShownWhereToBegin) {
  ConfigureService(R"({"isTutorialPaid":true})");
  Start().WaitFor("first games");
  driver->SaveScreenshot("pictures/first-chips.png");
  driver->Wait(0.5);
  DoubleClick(driver->Find("Collect"), {-200, 20});  // next to the button, over a table in the lobby
  driver->Wait(3);
  driver->SaveScreenshot("pictures/first-lobby.png");
  driver->Find("👈");
  // The second start keeps the local data, and neither hint may appear again.
  Start().WaitFor("·");
  driver->Wait(3);
  EXPECT_FALSE(driver->IsVisible("👈"));
  EXPECT_FALSE(driver->IsVisible("first games"));
}

TEST_F(SettingsTest, HideTheLanguagesIfTheServerOffersNone) {
  // Replaces the whole response with one that has no list of languages.
  ConfigureService(R"({"faults":[{"path":"/api/v1/clientConfigs/app","body":"{\"accountRemovalDelayDays\":3}"}]})");
  Start().WaitFor("·");
  OpenSettings();
  driver->SaveScreenshot("pictures/settings-without-languages.png");
  EXPECT_FALSE(driver->IsVisible("Language"));
  EXPECT_EQ(CloseSettings(), 0);
}

}  // namespace

}  // namespace client
