#include <thread>

#include "any_move.h"
#include "app_test.h"
#include "competitions/tournaments/city_mode_container.h"
#include "game/cards/release_cards_popup.h"
#include "game/screens/game_screen_footer.h"
#include "game/screens/raise_bet_dialog.h"
#include "game/screens/surrender_dialog.h"
#include "game/table/player_frame_component.h"
#include "lobby/lobby_screen.h"
#include "lobby/settings/delete_account_dialog.h"
#include "lobby/settings/found_another_account_popup.h"
#include "lobby/settings/logout_dialog.h"
#include "lobby/settings/settings_dialog.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/rest_caller.h"
#include "other_player.h"
#include "phone.h"
#include "players/collections/collections_service.h"
#include "profile/dialogs/private_profile_dialog.h"
#include "profile/dialogs/public_profile_dialog.h"
#include "profile/photos/photo_view_screen.h"
#include "room/base_game_screen.h"
#include "room/game_invites_actions.h"
#include "room/game_room_actions.h"
#include "room/last_game_data_keeper.h"
#include "room/room_update_watcher.h"
#include "room/tournament_series_actions.h"
#include "runtime/frame_rate.h"
#include "services/player/player_profile_service.h"
#include "services/saves/player_storage_service.h"
#include "social/gifts/gift_shop_screen.h"
#include "social/gifts/gifts_screen.h"
#include "social/invites/table_invitation_dialog.h"
#include "social/toasts/table_invite_social_notification_popup.h"
#include "ui/framework/configurable_dialog.h"
#include "ui/framework/screens_controller.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/quarn_mobile_input.h"
#include "util/text_helper.h"

namespace client {

namespace {

/// Tells whether it may go dark.
struct LitScreen : device::Screen {
  LitScreen(int width, int height) : screen(Offscreen(width, height)) {}

  void Show() override { screen->Show(); }
  int Age() const override { return screen->Age(); }
  int Width() const override { return screen->Width(); }
  int Height() const override { return screen->Height(); }
  void KeepAwake(bool isAwake) override { isLit = isAwake; }

  std::unique_ptr<Screen> screen;
  bool isLit = false;
};

class RoomAppTest : public AppTest {
 protected:
  RoomAppTest() {
    Change(
        R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"seed":7,"tableChanges":0,"readyTime":300,"turnTime":300})");
  }

  std::unique_ptr<device::Screen> MakeScreen() const override { return std::make_unique<LitScreen>(width, height); }
  bool IsLit() { return static_cast<LitScreen&>(app->GetScreen()).isLit; }

  void Enter() {
    visitor->WaitFor("·");
    while (visitor->Sees("No connection")) {
      Pass(0.1);
    }
    visitor->Tap(visitor->Find("Play"));
    visitor->WaitFor("Ready!");
  }

  /// As no table in the lobby is like this, nobody sits there yet.
  static void ChooseEmptyTable(Stage& stage) {
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.Bet = 500;
    settings.SpecificGameSettings.Seats = 2;
    settings.SpecificGameSettings.DeckSize = 24;
    settings.SpecificGameSettings.ThrowInMode = data::ThrowInMode::All;
    stage.Root().FindBelow<LobbyScreen>()->Home()->Get<QuarnPlayerStorageService>().SetLastRoomSettings(settings);
  }

  void BeginGame() {
    visitor->Tap(visitor->Find("Ready!"));
    WaitForGame();
  }

  Scope* Room() {
    auto* screen = app->GetStage().Root().FindBelow<BaseGameScreen>();
    return screen ? screen->Home().get() : nullptr;
  }

  void WaitForGame() {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    auto isPlaying = [this] {
      const auto* update = Room() ? Room()->Get<RoomDataModel>().RoomUpdateData() : nullptr;
      return update && update->IsInGame() && !visitor->Sees("To the table");
    };
    while (!isPlaying()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end);
      Pass(0.1);
    }
  }

  bool IsOver() { return app->GetStage().Root().FindBelow<BaseGameOverScreen>(); }

  /// Makes some moves. Then the others give up.
  void Play() {
    constexpr int Moves = 20;
    for (int i = 0; i < Moves; ++i) {
      MakeAnyMove(*Room(), _random);
      Pass(0.2);
    }
    Table(R"("opponent":"surrender")");
    for (int i = 0; i < 300 && !IsOver(); ++i) {
      Pass(0.1);
    }
    ASSERT_TRUE(IsOver());
  }

  /// What the service does at the table of this player.
  void Table(const std::string& action) {
    std::int64_t player = Room()->Get<PlayerProfileService>().PlayerProfile().Id;
    Control("table", R"({"playerId":)" + std::to_string(player) + R"(,"game":")" +
                         std::string(game == "quarn" ? "Quarn" : "Domino") + "\"," + action + "}");
  }

  void Pass(double seconds) { visitor->Wait(seconds); }

  void GoBack() { app->OnKey(device::Key::Back, false, false); }

  /// Opens all that a player can open over a table, one over the other.
  std::vector<Ref<ViewBase>> OpenAllOverTheTable() {
    auto& room = Room()->Get<IUIController>();
    auto& ui = Room()->Get<GameRoomActions>().Home()->Get<IUIController>();  // what it opens does not end with the room
    std::vector<Ref<ViewBase>> views = {room.PushScreen<SurrenderDialog>(),    room.PushScreen<TableInvitationDialog>(),
                                        ui.PushScreen<PrivateProfileDialog>(), ui.PushScreen<PublicProfileDialog>(),
                                        ui.PushScreen<PhotoViewScreen>(),      ui.PushScreen<GiftsScreen>(),
                                        ui.PushScreen<GiftShopScreen>(),       ui.PushScreen<ConfigurableDialog>(),
                                        ui.PushScreen<SettingsDialog>(),       ui.PushScreen<LogoutDialog>(),
                                        ui.PushScreen<DeleteAccountDialog>()};
    views.emplace_back(ui.EnqueuePopup<FoundAnotherAccountPopup>(data::PlayerPublic()));
    return views;
  }

  /// The names of those that are still there.
  static std::string WhatIsLeft(const std::vector<Ref<ViewBase>>& views) {
    std::string names;
    for (const Ref<ViewBase>& view : views) {
      names += view ? std::string(view->ClassName()) + " " : "";
    }
    return names;
  }

  void LoseLine(const std::string& how) {
    Control("hub", R"({"hub":"/)" + game + R"(/gameSocket","method":")" + how + "\"}");
  }

 private:
  Random _random{7};
};

TEST_F(RoomAppTest, PlaysAndLeaves) {
  for (const char* each : {"quarn", "domino"}) {
    game = each;
    Start();
    Enter();
    visitor->SavePicture("pictures/room-ready-" + game + ".png");
    BeginGame();
    visitor->SavePicture("pictures/room-play-" + game + ".png");
    const int& framesNeeded = app->GetScope().Get<FrameRate>().needed;
    EXPECT_GT(framesNeeded, 0);  // as others may move at any moment
    EXPECT_TRUE(IsLit());
    app->OnPause(true);
    Pass(0.1);
    EXPECT_FALSE(IsLit()) << "as nobody sees it";
    app->OnPause(false);
    Play();
    visitor->SavePicture("pictures/room-results-" + game + ".png");
    app->OnPause(false);  // as a window tells also when it is no longer maximised
    Pass(1);
    EXPECT_TRUE(IsOver());
    visitor->WaitFor("Ready!");
    visitor->WaitFor("🚪");
    visitor->Tap(visitor->Find("🚪"));
    visitor->WaitFor("·");
    EXPECT_EQ(framesNeeded, 0);
    EXPECT_FALSE(IsLit());

    // Whatever a server calls a room, only the card game has cities to return to.
    auto& lobby = *app->GetStage().Root().FindBelow<LobbyScreen>();
    lobby.Home()->Get<GameRoomActions>().ReturnedFromTournament.Raise();
    EXPECT_EQ(lobby.Tabs().IsAnyTabOpen(), game == "quarn");
  }
}

TEST_F(RoomAppTest, NothingJumpsWhenTheLastPlayerComes) {
  Change(R"({"opponentDelay":2,"readyTime":3000})");
  Start().WaitFor("·");
  ChooseEmptyTable(app->GetStage());
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Waiting for players");
  auto place = [this] { return visitor->Find("Waiting for players").ToStage()({}).y; };
  for (float before = place(); visitor->Sees("Waiting for players"); Pass(1 / 60.0)) {
    EXPECT_EQ(place(), before);
  }
  EXPECT_TRUE(IsLit());
  app->Step(601);
  EXPECT_FALSE(IsLit()) << "though he has left his computer at the table";
  app->OnKey(device::Key::Enter, true, false);
  app->Step(0);
  EXPECT_TRUE(IsLit());
}

/// The player comes back there at each start.
TEST_F(RoomAppTest, TheBalanceGrowsWhenThePrizeIsSeen) {
  Start();
  Enter();
  const std::int64_t& chips = Room()->Get<PlayerProfileService>().PlayerProfile().Wallet.Chips;
  const std::int64_t before = chips;
  BeginGame();
  for (int i = 0; i < 300 && chips == before; ++i) {
    Pass(0.1);  // until the stake is paid
  }
  const Text& shown = *app->GetStage().Root().FindBelow<PlayerChipsWidget>();
  const std::string duringTheGame = ToSeparatedString(chips);
  EXPECT_EQ(shown.GetText(), duringTheGame);
  Table(R"("opponent":"surrender")");
  Node& footer = app->GetStage().Root().FindBelow<GameScreenFooter>()->GetNode();
  const Node& prize = *footer.FindBelow("revenue")->FindBelow("container");
  for (int i = 0; i < 600 && !prize.IsShown(); ++i) {
    EXPECT_EQ(shown.GetText(), duringTheGame);
    visitor->Wait(0.05);
  }
  for (int i = 0; i < 300 && shown.GetText() == duringTheGame; ++i) {
    Pass(0.1);
  }
  EXPECT_GT(chips, before);
  EXPECT_EQ(shown.GetText(), ToSeparatedString(chips));

  // Its coins fly once, and not also for whoever comes to that place next.
  Node& revenue = *footer.FindBelow("revenue");
  const Particles& coins = *revenue.FindBelow<Particles>();
  EXPECT_TRUE(coins.IsPlaying());
  Pass(3);
  revenue.SetActive(false);
  revenue.SetActive(true);
  Pass(0.1);
  EXPECT_FALSE(coins.IsPlaying());
}

TEST_F(RoomAppTest, NothingThatAServerSaysOfARoomEndsTheClient) {
  game = "domino";
  Start();
  Enter();
  BeginGame();
  Change(R"({"faults":[{"path":"/game/","status":200,"body":"{}"}]})");
  Start();
  WaitForGame();
  Pass(3);
  visitor->SavePicture("pictures/room-no-seats.png");

  const auto* now = Room()->Get<RoomDataModel>().RoomUpdateData();
  auto update = dynamic_cast<const data::LobbyRoomUpdateData<data::DominoGame>&>(*now);
  update.SequentialNumber += 10;  // so that the table is made anew
  for (auto& player : update.Players) {
    player.GameData->HandSize = 1'000'000'000;
  }
  Room()->Get<RoomUpdateWatcher<data::LobbyRoom<data::DominoGame>>>().EnqueueRoomUpdate(update);
  Pass(1);
  EXPECT_TRUE(Room());
}

TEST_F(RoomAppTest, WhoMissesHisTurnsIsToldSo) {
  game = "domino";
  Start();
  Enter();
  Change(R"({"turnTime":1})");
  BeginGame();
  visitor->WaitFor("You ran out of time");
  Pass(1);
  visitor->SavePicture("pictures/room-timeout.png");
}

TEST_F(RoomAppTest, WhoHasPlayedAndIsLinkedTalksToAll) {
  Start([](Scope& scope) {
    scope.Singleton<device::Phone>().As<device::NativeObjects>();
    scope.Get<device::Phone>().replies["authorize"] = {"OnSuccess", "token of vk"};
  });
  Enter();
  constexpr int GamesToPlay = 3;
  for (int i = 0; i < GamesToPlay; ++i) {
    visitor->WaitFor("Ready!");
    BeginGame();
    Table(R"("opponent":"surrender")");
    for (int j = 0; j < 300 && !IsOver(); ++j) {
      Pass(0.1);
    }
  }
  visitor->WaitFor("Ready!");
  visitor->WaitFor("🚪");
  visitor->Tap(visitor->Find("🚪"));
  visitor->WaitFor("·");
  visitor->Tap(visitor->Find("Friends"));
  visitor->Tap(visitor->Find("Global"));
  visitor->WaitFor("How to join in");
  visitor->SavePicture("pictures/global-chat-link.png");
  visitor->Tap(visitor->Find("Connect"));
  visitor->WaitFor("Connect VK");
  visitor->Tap(visitor->Find("Connect VK"));
  visitor->WaitFor("VK is connected");
  app->OnKey(device::Key::Back, false, false);
  visitor->WaitFor("I agree");
  visitor->Wait(0.5);
  visitor->Tap(visitor->Find("I agree"));
  auto* field = app->GetStage().Find<QuarnMobileInput>();
  visitor->Tap(*field);
  app->OnText("Hello everybody");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/global-chat-writing.png");
  app->OnKey(device::Key::Enter, true, false);
  visitor->WaitForPictures();
  EXPECT_EQ(field->GetText(), "");
  visitor->Find("Hello everybody");
  visitor->SavePicture("pictures/global-chat-written.png");
}

TEST_F(RoomAppTest, PlayersTalkAndGive) {
  Start();
  Enter();
  BeginGame();
  auto frameOf = [this](bool isSelf) {
    std::optional<std::int64_t> self = Room()->Get<RoomDataModel>().SelfPlayerId();
    PlayerFrameComponent* found = nullptr;
    app->GetStage().Root().ForEachBelow<PlayerFrameComponent>([&](PlayerFrameComponent& frame) {
      found = frame.PlayerId() && (frame.PlayerId() == self) == isSelf ? &frame : found;
    });
    return found;
  };
  Table(R"("opponent":"smile")");
  visitor->Tap(visitor->Find("Good luck!"));
  Pass(1.5);
  EXPECT_TRUE(frameOf(true)->IsPhraseBubbleActive());
  EXPECT_TRUE(frameOf(false)->IsSmileActive());
  visitor->SavePicture("pictures/room-talk.png");

  visitor->Tap(visitor->Find("😄"));
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/room-smiles.png");
  visitor->Tap(visitor->Find("Phrases"));
  visitor->Tap(visitor->Find("✨"));
  visitor->WaitForPictures();
  visitor->SavePicture("pictures/room-phrases.png");
  Pass(3);  // until the first phrase has gone
  visitor->Tap(visitor->Find("Sorry!"));
  Pass(1);
  EXPECT_TRUE(frameOf(true)->IsPhraseBubbleActive());
  EXPECT_EQ(Room()->Get<RecentCollectionsQueue>().Phrases().back()->Id, "phrase-sorry");

  const std::int64_t self = *Room()->Get<RoomDataModel>().SelfPlayerId();
  Control("hub", R"({"hub":"/quarn/gameSocket","method":"Game_Gift","arguments":[{"fromPlayerId":)" +
                     std::to_string(self) + R"(,"toPlayerId":)" + std::to_string(*frameOf(false)->PlayerId()) +
                     R"(,"giftId":"rose","imageUrl":"","tileType":"Violet"}]})");
  Pass(1);
  visitor->SavePicture("pictures/room-gift-1.png");
  EXPECT_GT(visitor->Find("🎀").ToStage()(Point()).x, 0) << "it hangs out of the screen";
  Pass(2);
  visitor->SavePicture("pictures/room-gift-2.png");
  EXPECT_TRUE(visitor->Sees("🎀"));
  Pass(8);
  EXPECT_FALSE(visitor->Sees("🎀"));

  Change(R"({"faults":[{"path":"/collections/smile-angry.json","status":503}]})");
  frameOf(false)->ShowSmile("smile-angry");
  Pass(1);
  frameOf(false)->ShowSmile("smile-sad");
  Pass(1);
  auto* film = app->GetStage().Find<LottiePlayerQuarn>();
  EXPECT_TRUE(film && film->IsPlaying()) << "whatever can't be loaded";
  Pass(5);
  Change(R"({"faults":[{"path":"/collections/","delay":1.5}]})");
  for (const char* smile : {"smile-cat", "smile-dog", "smile-fox"}) {
    frameOf(false)->ShowSmile(smile);
    Pass(1);
  }
  EXPECT_TRUE(frameOf(false)->IsSmileActive()) << "however fast others follow on a slow line";
}

TEST_F(RoomAppTest, TwoPlayersSeeWhatTheOtherDoes) {
  Change(R"({"opponentDelay":1000})");  // so that nobody else comes
  Start().WaitFor("·");
  OtherPlayer other(*app, folder / "other");
  Visitor second(*app, other.GetStage());
  second.WaitFor("·");
  ChooseEmptyTable(app->GetStage());
  ChooseEmptyTable(other.GetStage());
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Waiting for players");
  second.Tap(second.Find("Play"));
  visitor->WaitFor("Ready!");
  auto place = [this] { return visitor->Find("Stake").ToStage()({}).y; };
  float before = place();
  visitor->Tap(visitor->Find("Play for"));
  second.WaitFor("I'm in");
  EXPECT_EQ(place(), before);
  second.Tap(second.Find("I'm in"));
  visitor->WaitFor("🏳️");  // as both are in, the game begins
  Pass(3);

  auto opponent = [&]() -> PlayerFrameComponent& {
    return *other.GetStage().Root().FindBelow("top")->FindBelow<PlayerFrameComponent>();
  };
  visitor->Tap(visitor->Find("Good luck!"));
  visitor->Tap(*app->GetStage().Root().FindBelow("SmileReactionPreview"));
  Pass(1);
  EXPECT_TRUE(opponent().IsPhraseBubbleActive());
  EXPECT_TRUE(opponent().IsSmileActive());

  auto isOffline = [&] { return opponent().GetNode().FindBelow("serverConnection")->IsShown(); };
  const std::int64_t self = *Room()->Get<RoomDataModel>().SelfPlayerId();
  Change(R"({"faults":[{"path":"/quarn/gameSocket","status":503}]})");
  Control("hub", R"({"hub":"/quarn/gameSocket","method":"drop","playerId":)" + std::to_string(self) + "}");
  Pass(3);
  EXPECT_TRUE(isOffline());
  Change(R"({"faults":[]})");
  Pass(8);
  EXPECT_FALSE(isOffline());

  second.Tap(second.Find("🏳️"));
  second.Tap(second.Find("Give up"));
  second.WaitFor("Defeat");
  EXPECT_TRUE(visitor->Sees("Victory!"));
}

TEST_F(RoomAppTest, WhatOpensOverTheTableMindsTheGame) {
  Change(R"({"turnTime":30})");
  Start();
  Enter();
  BeginGame();
  visitor->WaitFor("👀");
  visitor->Tap(visitor->Find("👀"));
  visitor->WaitFor("Tap again");  // as the first time it says what it sells
  visitor->Tap(visitor->Find("👀"));
  visitor->WaitFor("Discarded");
  auto views = OpenAllOverTheTable();
  views.emplace_back(
      Room()->Get<IUIController>().GetActiveOrEnqueuedPopup<ReleaseCardsPopup>(PopupsQueueType::InGameDialogs));
  ASSERT_TRUE(views.back());
  Change(R"({"works":{"message":"x"}})");
  visitor->WaitFor("🛠️");
  visitor->SavePicture("pictures/room-works.png");
  visitor->WaitFor("Your time is running out");
  Pass(1);  // until they have closed
  EXPECT_EQ(WhatIsLeft(views), "");
  visitor->SavePicture("pictures/room-hurry.png");
  visitor->Tap(visitor->Find("👀"));  // which is paid for until the end of the game
  visitor->WaitFor("Discarded");

  views = OpenAllOverTheTable();
  Table(R"("kick":"PlayerExitRoom")");
  visitor->WaitFor("·");
  Pass(0.5);
  EXPECT_EQ(WhatIsLeft(views), "");
}

TEST_F(RoomAppTest, NothingOfOneTableLiesOverTheNext) {
  Start().WaitFor("·");
  std::string next = app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<TablesPool>().At(1)->Id;
  Enter();
  auto views = OpenAllOverTheTable();
  Task<bool> isThere = Room()->Get<GameRoomActionsOf<data::QuarnGame>>().ExitFromCurrentAndEnterRoom(next, {});
  Pass(0.2);
  Table(R"("kick":"PlayerIsAfk")");  // who is leaving anyway
  while (!isThere.IsDone()) {
    Pass(0.1);
  }
  EXPECT_TRUE(isThere.Result());
  Pass(0.5);
  EXPECT_EQ(WhatIsLeft(views), "");
  EXPECT_FALSE(visitor->Sees("Time is up"));
}

TEST_F(RoomAppTest, BackClosesFirstWhatLiesInFront) {
  Change(R"({"opponentDelay":2})");
  Start();
  Enter();
  Change(R"({"opponentDelay":1000})");
  Table(R"("opponent":"raise")");
  visitor->WaitFor("I'm in");
  visitor->SavePicture("pictures/room-raise.png");
  GoBack();
  WaitForGame();  // as who closes the question does not want to play for more
  EXPECT_EQ(Room()->Get<RoomDataModel>().RoomUpdateData()->Bet, 500);
  visitor->Tap(visitor->Find("😄"));
  Pass(0.5);
  EXPECT_TRUE(visitor->Sees("✨"));
  GoBack();
  Pass(0.5);
  EXPECT_FALSE(visitor->Sees("✨"));
}

TEST_F(RoomAppTest, WhoGetsChipsMayPlayForMore) {
  Change(R"({"opponentDelay":2})");
  Start();
  Enter();
  Change(R"({"opponentDelay":1000})");
  auto setChips = [this](std::int64_t chips) {
    Room()->Get<PlayerProfileService>().UpdatePlayerProfile(
        [chips](data::PlayerProfileData& player) { player.Wallet.Chips = chips; });
  };
  setChips(500);
  Table(R"("opponent":"raise")");
  visitor->WaitFor("I'm in");
  const auto& accept =
      *app->GetStage().Root().FindBelow<RaiseBetDialog>()->GetNode().FindBelow("accept")->Find<Button>();
  EXPECT_FALSE(accept.IsInteractable());
  setChips(1000);
  EXPECT_TRUE(accept.IsInteractable());
}

TEST_F(RoomAppTest, WhoHasNoRoomIsInTheLobby) {
  using Rooms = GameRoomActionsOf<data::QuarnGame>;
  const std::function<Task<bool>(Rooms & rooms)> ways[] = {
      [](Rooms& rooms) { return rooms.ExitRoom(); },
      [](Rooms& rooms) { return rooms.ExitFromCurrentAndEnterRoom("gone", {}); },
  };
  Start();
  for (const auto& way : ways) {
    SCOPED_TRACE(&way - ways);
    Enter();
    // The server does not let the player go, and the room is lost meanwhile.
    Change(R"({"faults":[{"path":"/game/","status":500,"delay":2},{"path":"/quarn/gameSocket","status":503},
                         {"path":"/api/v1/lobby/connectionData","body":"null"}]})");
    Task<bool> isThere = way(Room()->Get<Rooms>());
    Pass(0.7);
    LoseLine("drop");
    while (!isThere.IsDone()) {
      Pass(0.1);
    }
    EXPECT_FALSE(isThere.Result());
    visitor->WaitFor("·");
    Change(R"({"faults":[]})");
  }
  Enter();
  Change(R"({"faults":[{"path":"/game/","status":400,"body":"{\"key\":\"room_does_not_exist\"}"}]})");
  Task<bool> isLeft = Room()->Get<Rooms>().ExitRoom();
  visitor->WaitFor("·");
  EXPECT_TRUE(isLeft.Result());

  Change(R"({"faults":[]})");
  Enter();
  Change(R"({"faults":[{"path":"/game/","isCut":true}]})");  // he is out, but no answer says so
  core::Start(Room()->Get<Rooms>().ExitRoom());
  visitor->WaitFor("·");
  EXPECT_FALSE(Room());
}

/// The server says that the player has a seat, but not where.
TEST_F(RoomAppTest, WhoIsNotToldWhereHeSitsAsks) {
  Start().WaitFor("·");
  Pass(1);
  Change(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"body":"{}"},
                       {"path":"/api/v1/lobby/connectionData","body":"null"}]})");
  visitor->Tap(visitor->Find("Play"));
  Pass(2);
  EXPECT_FALSE(Room());  // as there is none
  visitor->WaitFor("·");
  Change(R"({"faults":[{"path":"/api/v1/lobby/connectionData","times":2,"body":"{}"}]})");
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Ready!");
}

TEST_F(RoomAppTest, FollowsATableToAnotherServer) {
  Start();
  Enter();
  auto& model = Room()->Get<RoomDataModel>();
  const data::RoomConnectionData now = *model.RoomConnectionData();
  data::RoomConnectionData before = now;
  before.ServerUrl = "https://localhost:1";
  before.SocketUrl = before.ServerUrl + "/quarn/gameSocket";
  model.UpdateRoomConnectionData(before);
  auto& hub = Room()->Get<GameSocketService>();
  hub.SetUrl(before.SocketUrl);
  for (int i = 0; i < 100 && !hub.IsConnected(); ++i) {
    Pass(0.1);
  }
  EXPECT_TRUE(hub.IsConnected());
  EXPECT_EQ(model.RoomConnectionData()->ServerUrl, now.ServerUrl);
}

/// It lets the player in, but knows nothing of the room.
TEST_F(RoomAppTest, AQuietHubIsNotWaitedForWithoutEnd) {
  const std::string quiet = server->Url("/domino/lobbySocket");
  Start().WaitFor("·");
  Pass(1);
  Change(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"body":"{\"roomId\":\"x\",\"socketUrl\":\")" +
         quiet + R"(\"}"}]})");
  visitor->Tap(visitor->Find("Play"));
  Pass(3);
  ASSERT_TRUE(Room());
  visitor->WaitFor("This table is gone");  // as the lobby knows of none
  EXPECT_FALSE(Room());

  Enter();
  auto& model = Room()->Get<RoomDataModel>();
  data::RoomConnectionData before = *model.RoomConnectionData();
  before.SocketUrl = quiet;
  model.UpdateRoomConnectionData(before);
  Room()->Get<GameSocketService>().SetUrl(quiet);
  Pass(10);
  EXPECT_TRUE(model.RoomUpdateData());
}

/// As it knows nothing of the room. Only the lobby knows whether there is one.
TEST_F(RoomAppTest, AHubThatSendsThePlayerAwayAtOnceIsNotAskedWithoutEnd) {
  Start();
  Enter();
  auto& hub = Room()->Get<GameSocketService>();
  hub.SetUrl(server->Url("/domino/lobbySocket"));
  for (bool isThere : {true, false}) {
    for (int i = 0; i < 100 && Room(); ++i) {
      if (hub.IsConnected()) {
        Control("hub", R"({"hub":"/domino/lobbySocket","text":"{\"type\":7}\u001e"})");
      }
      Pass(0.1);
    }
    EXPECT_EQ(Room() != nullptr, isThere);
    if (isThere) {
      Table(R"("kick":"PlayerExitRoom")");  // which nobody hears
    }
  }
}

TEST_F(RoomAppTest, AStartDoesNotWaitForATableThatIsGone) {
  Start();
  Enter();
  End();
  Change(R"({"faults":[{"path":"/game/","status":502},{"path":"/quarn/gameSocket","status":503}]})");
  Start().WaitFor("No connection");
  visitor->SavePicture("pictures/room-table-dead.png");
  Control("table", R"({"playerId":100001,"game":"Quarn","kick":"TimeToConnectExceeded"})");
  visitor->WaitFor("·");
}

TEST_F(RoomAppTest, AResultIsSeenAlsoAfterABreak) {
  for (const char* each : {"quarn", "domino"}) {
    game = each;
    Change(R"({"roomPause":0})");
    Start();
    Enter();
    BeginGame();
    Change(R"({"roomPause":1,"faults":[{"path":"/)" + game + R"(/gameSocket","status":503}]})");
    LoseLine("drop");
    Pass(0.5);
    const auto& screen = *app->GetStage().Root().FindBelow<BaseGameScreen>();
    EXPECT_FALSE(screen.CanAcceptTableInvite()) << "the others wait for him";
    Table(R"("opponent":"surrender")");
    Change(R"({"faults":[]})");
    for (int i = 0; i < 80 && !IsOver(); ++i) {
      Pass(0.1);
    }
    EXPECT_TRUE(IsOver());
    EXPECT_TRUE(screen.CanAcceptTableInvite());
    visitor->SavePicture("pictures/room-results-late-" + game + ".png");

    // Who leaves now sees nothing of what would come next.
    visitor->WaitFor("🚪");
    std::string opened;
    auto& screens = Room()->Get<ScreensController>();
    screens.ScreenOpened.Add(&screens, [&](ScreenBase* screen) { opened += screen->ClassName(); });
    Change(R"({"roomPause":0})");
    Table(R"("seconds":20)");  // the next game is to begin
    Pass(0.3);
    EXPECT_TRUE(IsOver());
    GoBack();
    visitor->WaitFor("·");
    EXPECT_EQ(opened, "WaitingScreenLobbyScreen");
    screens.ScreenOpened.Remove(&screens);
  }
}

TEST_F(RoomAppTest, WhoHasMissedAGameGetsReadyForTheNext) {
  for (const char* each : {"quarn", "domino"}) {
    SCOPED_TRACE(each);
    game = each;
    Change(R"({"roomPause":0})");
    Start();
    Enter();
    Change(R"({"roomPause":1})");
    LoseLine("hush");  // so that the client does not hear that all are ready
    visitor->Tap(visitor->Find("Ready!"));
    Pass(0.5);
    LoseLine("drop");
    Table(R"("opponent":"surrender")");
    for (int i = 0; i < 80 && !IsOver(); ++i) {
      Pass(0.1);
    }
    EXPECT_TRUE(IsOver());
    visitor->WaitFor("Ready!");
  }
}

/// Neither one that is not known nor a game that is over at once.
TEST_F(RoomAppTest, NoOddStateOfTheRoomTakesReadyAway) {
  Start();
  Enter();
  auto& presented = Room()->Get<PresentedRoomDataModelOf<data::QuarnGame>>();
  auto update = dynamic_cast<const data::LobbyRoomUpdateData<data::QuarnGame>&>(*presented.RoomUpdateData());
  for (auto state : {data::LobbyRoomState(7), data::LobbyRoomState::Gameplay, data::LobbyRoomState::Checking}) {
    update.RoomState = state;
    presented.SetRoomUpdateData(std::make_shared<const decltype(update)>(update));
  }
  Pass(0.5);
  EXPECT_TRUE(visitor->Sees("Ready!"));
}

/// Be it for "Waiting for players", or for the friends to invite, whose list goes as nobody is wanted any more.
TEST_F(RoomAppTest, ATapForWhatHasJustGoneDoesNotSayReady) {
  Start();
  Enter();
  auto& presented = Room()->Get<PresentedRoomDataModelOf<data::QuarnGame>>();
  auto tell = [&](data::LobbyRoomState state) {
    auto update = dynamic_cast<const data::LobbyRoomUpdateData<data::QuarnGame>&>(*presented.RoomUpdateData());
    update.RoomState = state;
    presented.SetRoomUpdateData(std::make_shared<const decltype(update)>(update));
    Pass(0.1);
  };
  auto tapReady = [this] {
    const Node& ready = *app->GetStage().Root().FindBelow("ready");
    Point place = ready.ToStage()(ready.Area().Centre());
    app->GetStage().GetPointers().Press(place);
    app->GetStage().GetPointers().Release(place);
    Pass(1);
    EXPECT_TRUE(visitor->Sees("Ready!"));
  };
  tell(data::LobbyRoomState::Waiting);
  Pass(0.5);
  tell(data::LobbyRoomState::Checking);
  tapReady();

  tell(data::LobbyRoomState::Waiting);
  visitor->Tap(visitor->Find("Invite friends"));
  Pass(0.5);
  tell(data::LobbyRoomState::Checking);
  Ref<TableInvitationDialog> friends = app->GetStage().Root().FindBelow<TableInvitationDialog>();
  while (!friends->IsLeaving()) {
    Pass(0.02);
  }
  Pass(0.1);
  tapReady();
}

TEST_F(RoomAppTest, EveryRemovalEndsInTheLobby) {
  struct Case {
    const char* reason;
    std::function<void()> before;
    const char* then;  // to be seen in the lobby
  };
  const Case cases[] = {
      {"PlayerIsAfk", [] {}, "Time is up"},
      {"PlayerIsBankrupt",
       [this] {
         BeginGame();
         Play();
       },
       "Not enough chips"},
      {"TechnicalWorksStarted", [this] { BeginGame(); }, "·"},
      {"TimeToConnectExceeded", [this] { LoseLine("drop"); }, "·"},
      {"PlayerExitRoom", [this] { visitor->Press(visitor->Find("🚪")); }, "·"},
  };
  Start();
  for (const Case& each : cases) {
    SCOPED_TRACE(each.reason);
    Enter();
    each.before();
    Table(R"("kick":")" + std::string(each.reason) + '"');
    visitor->Release();
    visitor->WaitFor(each.then);
    visitor->SavePicture(std::string("pictures/room-kick-") + each.reason + ".png");
    if (visitor->Sees("OK")) {
      visitor->Tap(visitor->Find("OK"));
    }
  }
}

TEST_F(RoomAppTest, WhoseTableIsGoneCanAcceptAnInvitation) {
  Start();
  Enter();
  BeginGame();
  Change(R"({"faults":[{"path":"/quarn/gameSocket","status":503}]})");
  LoseLine("drop");
  data::TableInviteDataOf<data::QuarnGame> invite;
  invite.RoomId = "1";
  Room()->Get<SocialSocketActionsOf<data::QuarnGame>>().TableInviteReceived.Raise(invite);
  visitor->WaitFor("Come and play with me!");
  Table(R"("kick":"PlayerExitRoom")");
  visitor->WaitFor("Collections");
  auto* toast = app->GetStage().Root().FindBelow<TableInviteSocialNotificationPopup>();
  ASSERT_TRUE(toast);
  EXPECT_TRUE(toast->GetNode().FindBelow("accept")->Find<Button>()->IsInteractable());
}

TEST_F(RoomAppTest, LeavesTheGameWhenItsPlayerMayNotGoOn) {
  Start();
  Enter();
  BeginGame();
  Control("ban", R"({"playerId":100001,"until":4000000000,"reasonKey":"rudeness"})");
  visitor->WaitFor("rudeness");
  visitor->SavePicture("pictures/room-ban.png");
  EXPECT_FALSE(Room() || IsLit());
  Control("ban", R"({"playerId":100001,"until":1})");
  Start();
  WaitForGame();
  app->GetScope().Get<IApplicationServices>().Logout();
  visitor->Wait(0.1);
  EXPECT_FALSE(Room() || IsLit());
  visitor->WaitFor("Play as a guest");
  visitor->Tap(visitor->Find("Play as a guest"));
  WaitForGame();  // the device is known, and the game still goes on
}

TEST_F(RoomAppTest, FindsBackToTheTable) {
  Start();
  Enter();
  BeginGame();
  for (const char* how : {"drop", "close", "hush"}) {
    SCOPED_TRACE(how);
    LoseLine(how);
    visitor->Wait(8);
    WaitForGame();
  }
  Start();  // as after a crash
  WaitForGame();
  LoseLine("AnotherClientConnected");
  visitor->WaitFor("You play elsewhere");
  visitor->Tap(visitor->Find("Play here"));
  WaitForGame();
  Play();
}

/// After two starts that have failed the table may be the cause, or its server is not found for a moment. But the
/// player has a stake there.
TEST_F(RoomAppTest, WhoIsNotLedBackToTheTableIsTold) {
  auto accept = [this] {
    visitor->WaitFor("Your game goes on");
    EXPECT_FALSE(Room());
    Pass(3);  // until the toast about that has gone
    visitor->SavePicture("pictures/room-offered.png");
    visitor->Tap(*app->GetStage().Root().FindBelow<ConfigurableDialog>()->GetNode().FindBelow<ColoredButton>());
  };
  auto startCarefully = [this] {
    End();
    WriteFile(folder / "client" / game / "data" / "unfinished-starts", "2");
    Start();
  };
  Start();
  Enter();
  BeginGame();
  Change(R"({"faults":[{"path":"/game/","status":404}]})");
  Start();
  accept();
  visitor->WaitFor("The service does not answer");
  Change(R"({"faults":[],"outdated":{"status":"SoftUpdate","title":"New cards"}})");
  startCarefully();
  visitor->WaitFor("New cards");
  Pass(6);  // until it can be closed
  EXPECT_FALSE(visitor->Sees("Your game goes on"));
  GoBack();
  accept();
  WaitForGame();
  Change(R"({"outdated":null})");
  startCarefully();
  visitor->WaitFor("Your game goes on");
  Control("table", R"({"playerId":100001,"game":"Quarn","kick":"PlayerExitRoom"})");
  accept();
  visitor->WaitFor("This table is gone");
}

TEST_F(RoomAppTest, AGameGoesOnWhileAllElseFails) {
  Start();
  Enter();
  BeginGame();
  Change(R"({"faults":[{"path":"/api/v1/","status":401}]})");
  Control("hub", R"({"hub":"/socialSocket","method":"drop"})");
  for (int seconds = 0; seconds < 120; seconds += 5) {
    Pass(5);
    ASSERT_TRUE(Room());
    EXPECT_FALSE(visitor->Sees("No connection"));
  }
}

/// Whatever fails there. But the player has a stake at the table.
TEST_F(RoomAppTest, AStartWaitsForATableForAMinute) {
  Change(R"({"turnTime":1000})");
  Start();
  Enter();
  BeginGame();
  data::RoomConnectionData quiet = *Room()->Get<RoomDataModel>().RoomConnectionData();
  quiet.SocketUrl = server->Url("/domino/lobbySocket");
  const data::RoomConnectionData moving{.RoomId = "x", .RoomStatus = data::RoomStatus::Rebalancing};
  const std::string where = "/api/v1/lobby/connectionData";
  for (const service::Fault& fault : {service::Fault{.Path = "/game/", .Status = 502},
                                      {.Path = "/quarn/gameSocket", .Status = 503},
                                      {.Path = where, .Status = 503},
                                      {.Path = where, .Body = AsBody(moving)},
                                      {.Path = where, .Body = AsBody(quiet)}}) {
    const std::string situation = R"({"faults":[)" + AsBody(fault) + "]}";
    SCOPED_TRACE(situation);
    Change(situation);
    Start();
    Pass(55);
    EXPECT_FALSE(visitor->Sees("·"));
    Pass(15);
    EXPECT_TRUE(visitor->Sees("·"));
    EXPECT_FALSE(Room());
    Change(R"({"faults":[]})");
    visitor->WaitFor("Your game goes on");
  }
  Change(R"({"faults":[{"path":"/game/","status":502}]})");
  auto accept = [this] {
    visitor->Tap(*app->GetStage().Root().FindBelow<ConfigurableDialog>()->GetNode().FindBelow<ColoredButton>());
    Pass(2);
    EXPECT_FALSE(visitor->Sees("Your game goes on"));
  };
  accept();
  Pass(50);
  visitor->WaitFor("Your game goes on");
  Pass(1);
  accept();
  Control("table", R"({"playerId":100001,"game":"Quarn","kick":"PlayerExitRoom"})");
  visitor->WaitFor("This table is gone");
}

/// Nor does one who is in the lobby, or between two tables of a series.
TEST_F(RoomAppTest, NobodyWaitsForATableWithoutEnd) {
  Start().WaitFor("·");
  Pass(1);
  Change(R"({"faults":[{"path":"/quarn/gameSocket","status":503},{"path":"/api/v1/lobby/","status":503}]})");
  visitor->Tap(visitor->Find("Play"));
  Pass(50);
  visitor->WaitFor("The service does not answer");
  visitor->SavePicture("pictures/room-missed.png");
  EXPECT_FALSE(Room());

  Change(R"({"faults":[]})");
  visitor->Tap(visitor->Find("Tournaments"));
  visitor->WaitFor("Prague");
  visitor->Tap(visitor->Find("Prague"));
  visitor->WaitFor("They play here");
  visitor->Tap(*app->GetStage().Root().FindBelow<CityModeContainerWithBetSlider>()->GetNode().FindBelow("continue"));
  visitor->WaitFor("Spin");
  visitor->Tap(visitor->Find("Spin"));
  visitor->WaitFor("Ready!");
  Change(R"({"faults":[{"path":"/game/","status":500}]})");  // so that the player can't leave
  core::Start(Room()->Get<TournamentSeriesActions>().ContinueTournament());
  Pass(70);
  EXPECT_FALSE(Room());
  EXPECT_TRUE(visitor->Sees("Go on"));
}

TEST_F(RoomAppTest, InvitesPlayers) {
  using enum PlayerInvitationState;
  constexpr std::int64_t Self = 100001, Friend = 5, Distant = 5000000000;
  Start();
  Enter();
  auto& invites = Room()->Get<GameInvitesActions>();
  EXPECT_EQ(invites.GetPlayerInvitationState(Self), Accepted) << "who sits here";
  EXPECT_EQ(invites.GetPlayerInvitationState(Friend), None);
  Task<bool> sending = invites.SendInvite(Friend);
  while (!sending.IsDone()) {
    Pass(0.1);
  }
  EXPECT_EQ(invites.GetPlayerInvitationState(Friend), sending.Result() ? Pending : None);
  Control("hub", R"({"hub":"/social","method":"Social_TableInviteRejected","arguments":[5000000000]})");
  Pass(0.5);
  EXPECT_EQ(invites.GetPlayerInvitationState(Distant), Rejected);

  BeginGame();
  auto& lastGame = Room()->Get<LastGameDataKeeper>();
  EXPECT_EQ(lastGame.LastRoomBet, 500);
  EXPECT_FALSE(lastGame.GameEnded());
  Play();
  EXPECT_TRUE(lastGame.GameEnded());
}

}  // namespace

}  // namespace client
