#include "app_test.h"
#include "data/player_save.h"
#include "engine/device/system.h"
#include "lobby/lobby_screen.h"
#include "net/hubs/social_socket_actions.h"
#include "phone.h"
#include "players/collections/recent_collections_queue.h"
#include "runtime/igame_room_actions.h"
#include "services/saves/player_storage_service.h"
#include "services/sign_in/auth_service.h"
#include "social/toasts/table_invite_social_notification_popup.h"

namespace client {

namespace {

class SettingsTest : public AppTest {
 protected:
  /// With a phone, on which several companies know the player.
  void StartOnPhone(const std::string& playerName = "Player100001") {
    Start([](Scope& scope) { scope.Singleton<device::Phone>().As<device::NativeObjects>(); }).WaitFor(playerName);
    phone = &app->GetScope().Get<device::Phone>();
  }

  /// The same player on another device: nothing is known there, but the id of the device is the same.
  void StartElsewhere() {
    End();
    std::filesystem::remove_all(folder / "client");
    StartOnPhone();
  }

  void Tap(std::string_view words) { visitor->Tap(visitor->Find(words)); }

  void OpenSettings(std::string_view page = "") {
    Tap("⚙️");
    if (!page.empty()) {
      Tap(page);
    }
  }

  /// Closes the settings, and gives how many groups of them went to the server.
  int CloseSettings() {
    int sent = 0;
    LogListener log([&](LogLevel, std::string_view line) {
      sent += line.starts_with("Request") && line.find("updateClientSettings") != line.npos;
    });
    app->OnKey(device::Key::Back, false, false);
    visitor->WaitForPictures();
    return sent;
  }

  void Write(std::string_view text) {
    app->OnText(text);
    visitor->Wait(1);
  }

  template <class T>
  T& Get() {
    return app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<T>();
  }

  device::Phone* phone = nullptr;
};

TEST_F(SettingsTest, HoldAtOnceAndFollowThePlayer) {
  StartOnPhone();
  OpenSettings();
  visitor->SavePicture("pictures/settings.png");
  EXPECT_EQ(CloseSettings(), 0);
  OpenSettings("Game");
  visitor->SavePicture("pictures/settings-game.png");
  for (const char* choice : {"by rank", "among the others", "Two taps"}) {
    Tap(choice);
  }
  using enum data::PlayerInputTapSettings;
  const data::QuarnPlayerSave& save = Get<QuarnPlayerStorageService>().Value();
  EXPECT_EQ(save.PlayerInputTapSettings, DoubleTap);
  for (data::PlayerInputTapSettings next : {None, OneTap}) {
    visitor->Tap(*app->GetStage().Root().FindBelow("tap"));
    EXPECT_EQ(save.PlayerInputTapSettings, next);
  }
  Tap("Two taps");
  EXPECT_EQ(CloseSettings(), 1);
  OpenSettings();
  Tap("🔇");
  Tap("English");
  visitor->SavePicture("pictures/settings-languages.png");
  Tap("Русский");
  visitor->WaitFor("Настройки");
  visitor->SavePicture("pictures/settings-russian.png");
  EXPECT_EQ(save.UnsavedSettings.size(), 2u) << "nobody may end the client now";
  EXPECT_EQ(CloseSettings(), 2);

  StartElsewhere();
  visitor->WaitFor("Играть");
  OpenSettings("Игра");
  visitor->SavePicture("pictures/settings-game-russian.png");
  const data::QuarnPlayerSave& same = Get<QuarnPlayerStorageService>().Value();
  EXPECT_EQ(same.SoundVolume, 0);
  EXPECT_EQ(same.PlayerInputTapSettings, DoubleTap);
  data::PlayerSortSettings sorting{data::TrumpSortingMode::Normal, data::GenericSortMode::ByValue,
                                   data::SequenceSortMode::Ascending};
  EXPECT_EQ(same.PlayerSortSettings, sorting);
}

TEST_F(SettingsTest, OutlastAServerThatRefusesThem) {
  StartOnPhone();
  for (const char* volume : {"🔊", "🔇"}) {
    OpenSettings();
    Tap(volume);
    EXPECT_EQ(CloseSettings(), 1);
    Change(R"({"faults":[{"path":"/api/v1/player/updateClientSettings","status":500}]})");
  }
  for (bool isElsewhere : {false, true}) {
    isElsewhere ? StartElsewhere() : StartOnPhone();
    visitor->Wait(0.5);
    EXPECT_EQ(Get<QuarnPlayerStorageService>().Value().SoundVolume, isElsewhere ? 100 : 0);
  }
  End();
}

TEST_F(SettingsTest, ComeAlsoIfTheyCannotBeHadAtFirst) {
  StartOnPhone();
  OpenSettings();
  Tap("🔇");
  EXPECT_EQ(CloseSettings(), 1);
  auto& recent = Get<RecentCollectionsQueue>();
  const auto smile = recent.Smiles().front();
  recent.PushSmile(smile);
  core::Start(recent.SyncUnsavedRecentCollectionsSettings());
  visitor->WaitForPictures();
  Change(R"({"faults":[{"path":"/api/v1/player/clientSettingsBatch","status":500,"times":2}]})");
  StartElsewhere();
  EXPECT_TRUE(visitor->WaitUntil([this] { return Get<QuarnPlayerStorageService>().Value().SoundVolume == 0; }));
  EXPECT_TRUE(visitor->WaitUntil([this] { return !Get<RecentCollectionsQueue>().Smiles().empty(); }));
  EXPECT_EQ(Get<RecentCollectionsQueue>().Smiles().back()->Id, smile->Id);
}

TEST_F(SettingsTest, OpenAtATableToo) {
  Change(R"({"opponentDelay":0,"opponentWhims":0})");
  StartOnPhone();
  Tap("Play");
  visitor->WaitFor("Ready");
  visitor->Find("👈");
  OpenSettings();
  visitor->SavePicture("pictures/settings-at-a-table.png");
  Tap("by rank");
  EXPECT_EQ(CloseSettings(), 1);
  visitor->Find("Ready");
}

TEST_F(SettingsTest, TheDiscardPileOpensAsItWasLeft) {
  Change(R"({"opponentDelay":0,"opponentWhims":0,"readyTime":300,"turnTime":300,"seed":7})");
  StartOnPhone();
  Tap("Play");
  for (const char* words : {"Ready!", "👀", "Tap again", "👀", "In play"}) {  // at first it says what it sells
    visitor->WaitFor(words);
    Tap(words);
  }
  visitor->WaitFor("These may still come");
  StartElsewhere();
  visitor->WaitFor("👀");
  Tap("👀");
  visitor->WaitFor("These may still come");
}

TEST_F(SettingsTest, LeadToTheRulesAlsoWithoutABrowser) {
  setenv("PATH", "", 1);
  Change(R"({"opponentDelay":100,"readyTime":300})");
  game = "domino";
  StartOnPhone();
  OpenSettings();
  Tap("How to play");
  visitor->WaitFor("No browser found");
  visitor->SavePicture("pictures/settings-no-browser.png");
  const std::string rules = "http" + server->Url("/rules/domino?language=en").substr(5);
  EXPECT_EQ(device::GetClipboard(), rules);

  device::SetClipboard("");
  CloseSettings();
  WaitForNews(Get<SocialSocketActions>());            // after which the lobby takes its settings anew
  Get<DominoPlayerStorageService>().UpdateBet(1000);  // as others wait for company where the lobby has looked
  Tap("Play");
  visitor->WaitFor("Waiting for players");  // which newcomers have the time to use
  visitor->Wait(1);
  visitor->SavePicture("pictures/first-table.png");
  Tap("How to play");
  visitor->WaitFor("No browser found");
  EXPECT_EQ(device::GetClipboard(), rules);
}

TEST_F(SettingsTest, TilesChangeTheirColourAtOnce) {
  game = "domino";
  StartOnPhone();
  OpenSettings("Game");
  visitor->SavePicture("pictures/settings-domino.png");
  auto& storage = Get<DominoPlayerStorageService>();
  std::string other = storage.Value().TilesColor == "black" ? "colorful" : "black";
  EXPECT_EQ(CloseSettings(), 0);
  OpenSettings("Game");
  Tap(other == "black" ? "black" : "colourful");
  EXPECT_EQ(storage.Value().TilesColor, other);
  EXPECT_EQ(CloseSettings(), 1);
  StartElsewhere();
  visitor->Wait(0.5);
  EXPECT_EQ(Get<DominoPlayerStorageService>().Value().TilesColor, other);
}

TEST_F(SettingsTest, AnAccountIsBoundDeletedAndComesBack) {
  StartOnPhone();
  OpenSettings();
  Tap("English");
  Tap("Русский");
  CloseSettings();
  visitor->SavePicture("pictures/lobby-of-a-guest.png");
  Tap("Войти");
  visitor->SavePicture("pictures/settings-account.png");
  phone->replies["authorize"] = {"OnFail", "no"};
  Tap("Подключить ВКонтакте");
  visitor->WaitFor("Войти не получилось");
  phone->replies["authorize"] = {"OnSuccess", "token"};
  Change(R"({"faults":[{"path":"/api/v1/auth/bindWithAccountCheck","status":500,"times":1}]})");
  visitor->Wait(4);
  Tap("Подключить ВКонтакте");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/settings-account-refused.png");
  Tap("Подключить ВКонтакте");
  visitor->WaitFor("Подключено: ВКонтакте");
  visitor->SavePicture("pictures/settings-account-bound.png");
  EXPECT_FALSE(visitor->Sees("Сохраните фишки"));

  Tap("Удалить аккаунт");
  Write("УДАЛИТ");
  visitor->SavePicture("pictures/delete-account.png");
  Tap("Удалить");
  visitor->Find("Удалить аккаунт?");  // the word is not whole yet
  Write("Ь");
  Change(R"({"faults":[{"path":"/api/v1/auth/deleteAccount","status":500,"times":1}]})");
  Tap("Удалить");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/delete-account-refused.png");
  Tap("Удалить аккаунт");
  Write("УДАЛИТЬ");
  Change(R"({"faults":[{"path":"/api/v1/auth/deleteAccount","delay":1,"times":1}]})");
  Tap("Удалить");
  CloseSettings();  // which must not leave the player in the lobby of an account that is gone
  visitor->WaitFor("Играть гостем");
  visitor->SavePicture("pictures/signed-out.png");
  Tap("VK");
  visitor->WaitFor("Ваш аккаунт восстановлен.");
  visitor->SavePicture("pictures/account-restored.png");
  Tap("Играть");
  visitor->WaitFor("Player100001");
}

TEST_F(SettingsTest, WhoHasAnotherAccountIsAsked) {
  StartOnPhone();
  phone->replies["authorize"] = {"OnSuccess", "token"};
  Tap("Sign in");
  Tap("Connect VK");
  visitor->WaitFor("VK is connected");
  CloseSettings();
  Tap("Friends");
  visitor->Tap(*app->GetStage().Root().FindBelow("globalToggle"));
  visitor->WaitFor("How to join in");
  EXPECT_TRUE(visitor->Sees("Your account is connected"));
  auto startOnAnother = [this] {
    End();
    std::filesystem::remove_all(folder / "client");
    Start([](Scope& scope) {
      scope.Singleton<device::Phone>().As<device::NativeObjects>();
      scope.Get<device::Phone>().replies = {{"GetDeviceId", {"OnDeviceIdSuccess", "another"}},
                                            {"GetFingerprint", {"OnFingerprintSuccess", "hardware"}},
                                            {"authorize", {"OnSuccess", "token"}}};
    }).WaitFor("Player100002");
  };
  startOnAnother();
  OpenSettings("Game");
  Tap("by rank");
  Tap("Account");
  Tap("Connect VK");
  visitor->WaitFor("We know you!");
  visitor->SavePicture("pictures/found-account.png");
  Tap("Stay here");
  visitor->Find("Player100002");
  Tap("Connect VK");
  visitor->WaitFor("We know you!");
  Change(R"({"faults":[{"path":"/api/v1/auth/signInFromAnotherAccount","status":500,"times":1}]})");
  Tap("Switch");
  visitor->WaitForPictures();
  visitor->Find("Player100002");
  visitor->Wait(3);
  Tap("Connect VK");
  visitor->WaitFor("We know you!");
  Tap("Player100001");
  visitor->WaitFor("games won");
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/found-account-profile.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.5);

  // Nobody begins a game meanwhile that would be lost.
  data::TableInviteDataOf<data::QuarnGame> invite;
  invite.RoomId = "1";
  invite.FromPlayerId = 42;
  invite.RoomSettings.Bet = 100;
  Get<SocialSocketActionsOf<data::QuarnGame>>().TableInviteReceived.Raise(invite);
  visitor->WaitFor("Come and play with me!");
  visitor->Wait(1);
  const Node& accept =
      *app->GetStage().Root().FindBelow<TableInviteSocialNotificationPopup>()->GetNode().FindBelow("accept");
  Change(R"({"faults":[{"path":"/api/v1/auth/signInFromAnotherAccount","delay":2,"times":1}]})");
  int tables = 0;
  LogListener log([&](LogLevel, std::string_view line) { tables += line.find("enter room") != line.npos; });
  Tap("Switch");
  visitor->Tap(accept);
  Task<bool> way = Get<IGameRoomActions>().Play();  // as a push can do
  EXPECT_TRUE(way.IsDone() && !way.Result());
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/found-account-switching.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->WaitFor("Player100001");
  EXPECT_EQ(tables, 0);

  // Each of them keeps what he has chosen.
  auto sorting = [this] { return Get<QuarnPlayerStorageService>().Value().PlayerSortSettings->GenericSortMode; };
  EXPECT_EQ(sorting(), data::GenericSortMode::BySuit);
  startOnAnother();
  visitor->Wait(0.5);
  EXPECT_EQ(sorting(), data::GenericSortMode::ByValue);
}

TEST_F(SettingsTest, NewPlayersAreShownWhereToBegin) {
  Change(R"({"isTutorialPaid":true})");
  Start().WaitFor("first tables");
  visitor->SavePicture("pictures/first-chips.png");
  visitor->Wait(0.5);
  DoubleClick(visitor->Find("Collect"), {-200, 20});  // over a table of others
  visitor->Wait(3);
  visitor->SavePicture("pictures/first-lobby.png");
  visitor->Find("👈");
  Start().WaitFor("·");
  visitor->Wait(3);
  EXPECT_FALSE(visitor->Sees("👈"));
  EXPECT_FALSE(visitor->Sees("first tables"));
}

TEST_F(SettingsTest, TheServerMayOfferNoLanguages) {
  Change(R"({"faults":[{"path":"/api/v1/clientConfigs/app","body":"{\"accountRemovalDelayDays\":3}"}]})");
  Start().WaitFor("·");
  OpenSettings();
  visitor->SavePicture("pictures/settings-without-languages.png");
  EXPECT_FALSE(visitor->Sees("Language"));
  EXPECT_EQ(CloseSettings(), 0);
}

}  // namespace

}  // namespace client
