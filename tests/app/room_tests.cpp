/*
 * Takes the client through the life of a table: joining, betting, playing, seeing the results,
 * leaving, and returning after lost connections, restarts or server errors. The tests steer a
 * local service, where ConfigureService sets conditions such as delays and faults, while Control,
 * ControlTable and BreakConnection trigger single events. Then they let time pass with Wait and
 * inspect the stage, the services in the room's scope or the visible text. EnterRoom needs the
 * lobby, BeginGame needs the ready button, and whatever uses Room() needs an open table.
 */
#include "app_test.h"
#include "competitions/tournaments/city_mode_container.h"
#include "fake_phone.h"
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
#include "players/collections/collections_service.h"
#include "profile/dialogs/private_profile_dialog.h"
#include "profile/dialogs/public_profile_dialog.h"
#include "profile/photos/photo_view_screen.h"
#include "random_move.h"
#include "room/base_game_screen.h"
#include "room/game_invites_actions.h"
#include "room/game_room_actions.h"
#include "room/last_game_data_keeper.h"
#include "room/room_update_watcher.h"
#include "room/tournament_series_actions.h"
#include "runtime/frame_rate.h"
#include "services/player/player_profile_service.h"
#include "services/saves/player_storage_service.h"
#include "social/friends/social_service.h"
#include "social/gifts/gift_shop_screen.h"
#include "social/gifts/gifts_screen.h"
#include "social/invites/table_invitation_dialog.h"
#include "social/toasts/table_invite_social_notification_popup.h"
#include "ui/framework/configurable_dialog.h"
#include "ui/framework/screens_controller.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/lottie_player_quarn.h"
#include "ui/widgets/quarn_mobile_input.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

namespace {

/// Records whether the client keeps the screen on.
struct KeepAwakeScreen : device::Screen {
  // Drawing is passed on to an ordinary offscreen screen, because only the calls of KeepAwake
  // matter here.
  KeepAwakeScreen(int width, int height) : screen(CreateOffscreen(width, height)) {}

  void Present() override { screen->Present(); }
  int BufferAge() const override { return screen->BufferAge(); }
  int Width() const override { return screen->Width(); }
  int Height() const override { return screen->Height(); }
  void KeepAwake(bool isAwake) override { isKeptAwake = isAwake; }

  std::unique_ptr<Screen> screen;
  // The client's latest request, not a history. It is false until the client first asks.
  bool isKeptAwake = false;
};

class RoomAppTest : public AppTest {
 protected:
  // By default opponents act at once and turns are long, so that a test sees mainly the changes it
  // causes itself. Tests that need a slow opponent or a short turn override the setting.
  RoomAppTest() {
    ConfigureService(
        R"({"opponentDelay":0,"opponentWhims":0,"roomPause":0,"seed":7,"tableChanges":0,"readyTime":300,"turnTime":300})");
  }

  std::unique_ptr<device::Screen> MakeScreen() const override {
    return std::make_unique<KeepAwakeScreen>(width, height);
  }
  // The cast is valid because MakeScreen supplies this type of screen.
  bool IsScreenKeptAwake() { return static_cast<KeepAwakeScreen&>(app->GetScreen()).isKeptAwake; }

  /// Starts the client. Waits for its first resync, which would otherwise reload data while a test changes it.
  void StartAndResync() {
    Start().WaitFor("·");
    // The socket actions come from the lobby's scope, so the lobby has to be open before this
    // line.
    WaitForResync(app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<SocialSocketActions>());
  }

  void EnterRoom() {
    driver->WaitFor("·");
    // The lobby can already be visible while the client is still offline, so Play has to wait for
    // the notice to go.
    while (driver->IsVisible("No connection")) {
      Wait(0.1);
    }
    driver->Tap(driver->Find("Play"));
    driver->WaitFor("Ready!");
  }

  /// Selects rules that no table in the lobby has, so that the player gets a new one.
  static void ChooseEmptyTable(Stage& stage) {
    data::RoomSettingsOf<data::QuarnGame> settings;
    settings.Bet = 500;
    settings.SpecificGameSettings.Seats = 2;
    settings.SpecificGameSettings.DeckSize = 24;
    settings.SpecificGameSettings.ThrowInMode = data::ThrowInMode::All;
    // Play uses the stored settings, so this has to happen in the lobby before the tap. The stage
    // is a parameter because a second client can need the same table.
    stage.Root().FindInTree<LobbyScreen>()->GetScope()->Get<QuarnPlayerStorageService>().SetLastRoomSettings(settings);
  }

  void BeginGame() {
    driver->Tap(driver->Find("Ready!"));
    WaitForGame();
  }

  Scope* Room() {
    // Null while no game screen is in the tree, which the tests take as the sign that the player
    // is at no table. Call it again after a change of rooms rather than keeping the pointer.
    auto* screen = app->GetStage().Root().FindInTree<BaseGameScreen>();
    return screen ? screen->GetScope().get() : nullptr;
  }

  void WaitForGame() {
    // A game that never starts fails the test after 60 seconds instead of hanging it.
    auto end = System::Get().Uptime() + std::chrono::seconds(60);
    // The data can say that the game is running while the joining view still covers the table, so
    // both are checked.
    auto isPlaying = [this] {
      const auto* update = Room() ? Room()->Get<RoomDataModel>().RoomUpdateData() : nullptr;
      return update && update->IsInGame() && !driver->IsVisible("Joining the table");
    };
    while (!isPlaying()) {
      ASSERT_LT(System::Get().Uptime(), end);
      Wait(0.1);
    }
  }

  bool IsOver() { return app->GetStage().Root().FindInTree<BaseGameOverScreen>(); }

  /// Makes some moves, then lets the opponents surrender.
  void Play() {
    constexpr int MoveCount = 20;
    // Some of the 20 attempts may come to nothing, because it is not the player's turn or the
    // server rejects the move. That does no harm, as the surrender ends the game from whatever
    // position they lead to.
    for (int i = 0; i < MoveCount; ++i) {
      MakeRandomMove(*Room(), _random);
      Wait(0.2);
    }
    ControlTable(R"("opponent":"surrender")");
    // Allows 300 waits of 0.1 seconds, about half a minute, for the results to open.
    for (int i = 0; i < 300 && !IsOver(); ++i) {
      Wait(0.1);
    }
    ASSERT_TRUE(IsOver());
  }

  /// Makes the service change something at the player's table.
  void ControlTable(const std::string& action) {
    // Reads the id from the room's scope, so a table has to be open. Tests that need this after
    // the room has closed call Control with a fixed id instead. The action is a JSON member
    // without braces, such as "opponent":"surrender", to which the player and the game are added.
    std::int64_t playerId = Room()->Get<PlayerProfileService>().PlayerProfile().Id;
    Control("table", R"({"playerId":)" + std::to_string(playerId) + R"(,"game":")" +
                         std::string(game == "quarn" ? "Quarn" : "Domino") + "\"," + action + "}");
  }

  void Wait(double seconds) { driver->Wait(seconds); }

  void GoBack() { app->OnKey(device::Key::Back, false, false); }

  /// Opens all views that a player can open over a table, on top of each other.
  std::vector<WeakRef<ViewBase>> OpenAllOverlays() {
    auto& room = Room()->Get<IUIController>();
    auto& ui = Room()->Get<GameRoomActions>().GetScope()->Get<IUIController>();  // its views outlive the room
    // Weak references don't keep the views alive, so a test can later ask which of them still
    // exist.
    std::vector<WeakRef<ViewBase>> views = {
        room.PushScreen<SurrenderDialog>(),    room.PushScreen<TableInvitationDialog>(),
        ui.PushScreen<PrivateProfileDialog>(), ui.PushScreen<PublicProfileDialog>(),
        ui.PushScreen<PhotoViewScreen>(),      ui.PushScreen<GiftsScreen>(),
        ui.PushScreen<GiftShopScreen>(),       ui.PushScreen<ConfigurableDialog>(),
        ui.PushScreen<SettingsDialog>(),       ui.PushScreen<LogoutDialog>(),
        ui.PushScreen<DeleteAccountDialog>()};
    views.emplace_back(ui.EnqueuePopup<FoundAnotherAccountPopup>(data::PlayerPublic()));
    return views;
  }

  // A destroyed view leaves its reference empty and adds nothing, so an empty result means that
  // all have gone. Otherwise the class names in the failure message tell which views remained.
  static std::string ListOpenViews(const std::vector<WeakRef<ViewBase>>& views) {
    std::string names;
    for (const WeakRef<ViewBase>& view : views) {
      names += view ? std::string(view->ClassName()) + " " : "";
    }
    return names;
  }

  // Affects only the hub of the current game, for example /quarn/gameSocket, and leaves the social
  // connection alone. The client may reconnect at once, so a test that needs it to stay offline
  // sets a fault for that path first.
  void BreakConnection(const std::string& method) {
    Control("hub", R"({"hub":"/)" + game + R"(/gameSocket","method":")" + method + "\"}");
  }

 private:
  // The fixed seed makes the choice of moves repeatable as long as the same moves are on offer.
  Random _random{7};
};

TEST_F(RoomAppTest, PlaysAndLeaves) {
  for (const char* each : {"quarn", "domino"}) {
    // Set before the client starts, so that the client, ControlTable and the names of the
    // screenshots agree on the game.
    game = each;
    Start();
    EnterRoom();
    driver->SaveScreenshot("pictures/room-ready-" + game + ".png");
    BeginGame();
    driver->SaveScreenshot("pictures/room-play-" + game + ".png");
    // A reference, because the same counter is checked again in the lobby, where each request must
    // have been withdrawn.
    const int& framesNeeded = app->GetScope().Get<FrameRate>().fullRateRequests;
    EXPECT_GT(framesNeeded, 0);  // others may move at any moment
    EXPECT_TRUE(IsScreenKeptAwake());
    app->OnPause(true);
    Wait(0.1);
    EXPECT_FALSE(IsScreenKeptAwake()) << "the client is in the background";
    app->OnPause(false);
    Play();
    driver->SaveScreenshot("pictures/room-results-" + game + ".png");
    app->OnPause(false);  // a window also reports this when it is no longer maximised
    Wait(1);
    // The repeated resume must not have closed the results.
    EXPECT_TRUE(IsOver());
    driver->WaitFor("Ready!");
    driver->WaitFor("🚪");
    driver->Tap(driver->Find("🚪"));
    driver->WaitFor("·");
    EXPECT_EQ(framesNeeded, 0);
    EXPECT_FALSE(IsScreenKeptAwake());

    // Only the card game has cities, whatever type of room the server reports.
    auto& lobby = *app->GetStage().Root().FindInTree<LobbyScreen>();
    lobby.GetScope()->Get<RoomTransitions>().ReturnedFromTournament.Raise();
    EXPECT_EQ(lobby.Tabs().IsAnyTabOpen(), game == "quarn");
  }
}

TEST_F(RoomAppTest, NothingJumpsWhenTheLastPlayerJoins) {
  // The delay leaves some time to watch the label before the opponent joins. The readyTime is far
  // above the 601 that are skipped below, so the table is still there afterwards.
  ConfigureService(R"({"opponentDelay":2,"readyTime":3000})");
  Start().WaitFor("·");
  ChooseEmptyTable(app->GetStage());
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Waiting for players");
  auto getLabelY = [this] { return driver->Find("Waiting for players").ToStage()({}).y; };
  // Advances by a sixtieth of a second, so that even a shift that lasts a single frame is noticed.
  // The position is compared with the first one, not the previous one, so a slow drift fails too.
  for (float before = getLabelY(); driver->IsVisible("Waiting for players"); Wait(1 / 60.0)) {
    EXPECT_EQ(getLabelY(), before);
  }
  EXPECT_TRUE(IsScreenKeptAwake());
  // Ten minutes are 600 seconds, so a single step of 601 just exceeds the limit.
  app->Step(601);
  EXPECT_FALSE(IsScreenKeptAwake()) << "the player has been inactive for ten minutes";
  app->OnKey(device::Key::Enter, true, false);
  // A step of zero length lets the client handle the key without any time passing.
  app->Step(0);
  EXPECT_TRUE(IsScreenKeptAwake());
}

/// After the first click, the free seat under the pointer is another one.
TEST_F(RoomAppTest, ADoubleClickChangesTheSeatOnce) {
  ConfigureService(R"({"opponentDelay":1000})");  // so that no bot joins
  Start().WaitFor("·");
  ChooseEmptyTable(app->GetStage());
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Waiting for players");
  auto findSeat = [this] {
    // Reads the latest update on each call, since a change of seats arrives as a new one.
    auto& room = Room()->Get<RoomDataModel>();
    return room.RoomUpdateData()->GetPlayerRoomDataById(room.SelfPlayerId())->SeatIndex;
  };
  const std::optional<int> before = findSeat();
  DoubleClick(*app->GetStage().Root().FindInTree("top")->FindInTree("changeSeat"));
  Wait(1);
  // The table has two seats, so a second change would bring the player back to the first seat. A
  // different seat therefore proves that an odd number of changes took place, not two.
  EXPECT_NE(findSeat(), before);
}

TEST_F(RoomAppTest, StrangersWaitWhileThePlayerLooksForAFriend) {
  // Contains the closing brace of the whole object, so its users add only the beginning: "{" +
  // oneFailure is complete. The fault applies once, so one request for the invitations fails and
  // the next succeeds.
  const std::string oneFailure = R"("faults":[{"path":"/game/{}/getPlayerInvites","status":503,"times":1}]})";
  ConfigureService(R"({"opponentDelay":4,)" + oneFailure);  // so that nobody joins before
  Start().WaitFor("·");
  Wait(1);
  // The bot asks for friendship first, so that there is a request to accept and later a friend to
  // invite.
  Control("acquaintance", R"({"from":5,"playerId":100001,"what":"ask"})");
  Scope& lobby = *app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope();
  core::Start(lobby.Get<SocialService>().AcceptFriendship({.Id = 5, .Name = "Friend"}));
  ChooseEmptyTable(app->GetStage());
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Invite friends");
  driver->Tap(driver->Find("Invite friends"));
  Wait(1);
  ConfigureService("{" + oneFailure);
  // A minute is far longer than the opponents' delay of 4, so a dialog that is still open shows
  // that no stranger has taken the free seat. The single failure must not have closed it either.
  Wait(60);
  EXPECT_TRUE(app->GetStage().Root().FindInTree<TableInvitationDialog>());

  // Now each request for the invitations fails, not just one. The invitation sent below must stay
  // pending although the client can't confirm it.
  ConfigureService(R"({"opponentDelay":1000,"faults":[{"path":"/game/{}/getPlayerInvites","status":503}]})");
  driver->Tap(driver->Find("Invite"));
  Wait(20);
  EXPECT_EQ(Room()->Get<GameInvitesActions>().GetPlayerInvitationState(5), PlayerInvitationState::Pending);
}

TEST_F(RoomAppTest, TheBalanceUpdatesOnceThePrizeIsShown) {
  Start();
  EnterRoom();
  // A reference into the profile, so it follows each later payment, while the copy below keeps the
  // amount from before the bet.
  const std::int64_t& chips = Room()->Get<PlayerProfileService>().PlayerProfile().Wallet.Chips;
  const std::int64_t before = chips;
  BeginGame();
  for (int i = 0; i < 300 && chips == before; ++i) {
    Wait(0.1);  // until the bet is paid
  }
  const Text& balanceText = *app->GetStage().Root().FindInTree<PlayerChipsWidget>();
  // Kept as text, because the widget has to go on showing this amount even if the profile already
  // includes the prize.
  const std::string balanceDuringGame = ToSeparatedString(chips);
  EXPECT_EQ(balanceText.GetText(), balanceDuringGame);
  ControlTable(R"("opponent":"surrender")");
  Node& footer = app->GetStage().Root().FindInTree<GameScreenFooter>()->GetNode();
  const Node& prize = *footer.FindInTree("revenue")->FindInTree("container");
  std::string previousBalance = balanceDuringGame;  // because the prize appears a frame after the results
  for (int i = 0; i < 600 && !prize.IsShown(); ++i) {
    // The exchange returns the text from the round before, so each text is checked one round late.
    // If the balance changes in the same round in which the prize appears, the loop ends before
    // that text is compared. A change any earlier fails.
    EXPECT_EQ(std::exchange(previousBalance, balanceText.GetText()), balanceDuringGame);
    driver->Wait(0.05);
  }
  for (int i = 0; i < 300 && balanceText.GetText() == balanceDuringGame; ++i) {
    Wait(0.1);
  }
  // The profile now holds more than before the bet, so the prize was larger than the stake.
  EXPECT_GT(chips, before);
  EXPECT_EQ(balanceText.GetText(), ToSeparatedString(chips));

  // The coins fly only once, not again when the view is reused.
  Node& revenue = *footer.FindInTree("revenue");
  const Particles& coins = *revenue.FindInTree<Particles>();
  EXPECT_TRUE(coins.IsPlaying());
  // The first flight gets 3 seconds to end. Hiding and showing the node then imitates the reuse of
  // the view, which must not start the coins again.
  Wait(3);
  revenue.SetActive(false);
  revenue.SetActive(true);
  Wait(0.1);
  EXPECT_FALSE(coins.IsPlaying());
}

/// Players who are out may join another table, and receive their winnings from the first one there.
TEST_F(RoomAppTest, ChipsFromOtherTablesAppearDuringAGame) {
  Start();
  EnterRoom();
  BeginGame();
  Wait(3);  // until the bet is paid
  const Text& balanceText = *app->GetStage().Root().FindInTree<PlayerChipsWidget>();
  Control("pay", R"({"playerId":100001,"amount":70})");
  Wait(5);
  // Compared with the profile and not with a fixed sum, so the test need not know the size of the
  // bet.
  EXPECT_EQ(balanceText.GetText(), ToSeparatedString(Room()->Get<PlayerProfileService>().PlayerProfile().Wallet.Chips));
}

/// Such a crash would repeat at each start, because the player returns to the table.
TEST_F(RoomAppTest, InvalidRoomUpdatesDoNotCrashTheClient) {
  game = "domino";
  Start();
  EnterRoom();
  BeginGame();
  // The empty object is valid JSON with a successful status, so the client accepts the response
  // and has to cope with the fields that it lacks.
  ConfigureService(R"({"faults":[{"path":"/game/","status":200,"body":"{}"}]})");
  Start();
  WaitForGame();
  Wait(3);
  driver->SaveScreenshot("pictures/room-no-seats.png");

  const auto* currentUpdate = Room()->Get<RoomDataModel>().RoomUpdateData();
  // Copies the update as its concrete type, so that the fields of the game can be changed without
  // touching the one in the model. The cast throws if the room holds another type.
  auto update = dynamic_cast<const data::LobbyRoomUpdateData<data::DominoGame>&>(*currentUpdate);
  update.SequentialNumber += 10;  // forces the table to be rebuilt
  for (auto& player : update.Players) {
    // Creating a view for each of a billion tiles would exhaust the memory, so the client must not
    // take this number at its word.
    player.GameData->HandSize = 1'000'000'000;
  }
  Room()->Get<RoomUpdateWatcher<data::LobbyRoom<data::DominoGame>>>().EnqueueRoomUpdate(update);
  Wait(1);
  EXPECT_TRUE(Room());
}

TEST_F(RoomAppTest, NotifiesThePlayerOfMissedTurns) {
  game = "domino";
  Start();
  EnterRoom();
  // Changed before the game begins, so that the very first turn is already short.
  ConfigureService(R"({"turnTime":1})");
  BeginGame();
  driver->WaitFor("You ran out of time");
  Wait(1);
  driver->SaveScreenshot("pictures/room-timeout.png");
}

TEST_F(RoomAppTest, GamesAndALinkedAccountUnlockTheGlobalChat) {
  Start([](Scope& scope) {
    scope.Singleton<device::FakePhone>().As<device::NativeBridge>();
    // Answers the request to authorise with a success and a token, so the account can be linked
    // without a real sign-in.
    scope.Get<device::FakePhone>().replies["authorize"] = {"OnSuccess", "token of vk"};
  });
  EnterRoom();
  constexpr int GamesToPlay = 3;
  for (int i = 0; i < GamesToPlay; ++i) {
    driver->WaitFor("Ready!");
    BeginGame();
    // How the games end does not matter here, only that they are finished, so the quickest end
    // will do.
    ControlTable(R"("opponent":"surrender")");
    for (int j = 0; j < 300 && !IsOver(); ++j) {
      Wait(0.1);
    }
  }
  driver->WaitFor("Ready!");
  driver->WaitFor("🚪");
  driver->Tap(driver->Find("🚪"));
  driver->WaitFor("·");
  driver->Tap(driver->Find("Friends"));
  driver->Tap(driver->Find("Global"));
  driver->WaitFor("How to join in");
  driver->SaveScreenshot("pictures/global-chat-link.png");
  driver->Tap(driver->Find("Connect"));
  driver->WaitFor("Connect VK");
  driver->Tap(driver->Find("Connect VK"));
  driver->WaitFor("VK is connected");
  app->OnKey(device::Key::Back, false, false);
  driver->WaitFor("I agree");
  driver->Wait(0.5);
  driver->Tap(driver->Find("I agree"));
  auto* field = app->GetStage().Find<QuarnMobileInput>();
  driver->Tap(*field);
  app->OnText("Hello everybody");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/global-chat-writing.png");
  app->OnKey(device::Key::Enter, true, false);
  driver->WaitForPictures();
  // An empty field means that the text has been sent. The next line then makes sure that it
  // appears in the chat.
  EXPECT_EQ(field->GetText(), "");
  driver->Find("Hello everybody");
  driver->SaveScreenshot("pictures/global-chat-written.png");
}

TEST_F(RoomAppTest, PlayersSendReactionsAndGifts) {
  Start();
  EnterRoom();
  BeginGame();
  // Finds the player's own frame for true and an opponent's for false. Frames without a player id,
  // as on free seats, are skipped. If several frames match, the last one in the tree wins, which
  // makes no difference with one opponent.
  auto frameOf = [this](bool isSelf) {
    std::optional<std::int64_t> self = Room()->Get<RoomDataModel>().SelfPlayerId();
    PlayerFrameComponent* found = nullptr;
    app->GetStage().Root().ForEachInTree<PlayerFrameComponent>([&](PlayerFrameComponent& frame) {
      found = frame.PlayerId() && (frame.PlayerId() == self) == isSelf ? &frame : found;
    });
    return found;
  };
  ControlTable(R"("opponent":"smile")");
  driver->Tap(driver->Find("Good luck!"));
  Wait(1.5);
  EXPECT_TRUE(frameOf(true)->IsPhraseBubbleActive());
  EXPECT_TRUE(frameOf(false)->IsSmileActive());
  driver->SaveScreenshot("pictures/room-talk.png");

  driver->Tap(driver->Find("😄"));
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/room-smiles.png");
  driver->Tap(driver->Find("Phrases"));
  driver->Tap(driver->Find("✨"));
  driver->WaitForPictures();
  driver->SaveScreenshot("pictures/room-phrases.png");
  // The check below looks for an active bubble and could otherwise be satisfied by the first
  // phrase.
  Wait(3);  // until the first phrase has disappeared
  driver->Tap(driver->Find("Sorry!"));
  Wait(1);
  EXPECT_TRUE(frameOf(true)->IsPhraseBubbleActive());
  EXPECT_EQ(Room()->Get<RecentCollectionsQueue>().Phrases().back()->Id, "phrase-sorry");

  const std::int64_t self = *Room()->Get<RoomDataModel>().SelfPlayerId();
  // Sent through the hub, so that the gift goes from the player to the opponent without a visit to
  // the shop.
  Control("hub", R"({"hub":"/quarn/gameSocket","method":"Game_Gift","arguments":[{"fromPlayerId":)" +
                     std::to_string(self) + R"(,"toPlayerId":)" + std::to_string(*frameOf(false)->PlayerId()) +
                     R"(,"giftId":"rose","imageUrl":"","tileType":"Violet"}]})");
  Wait(1);
  driver->SaveScreenshot("pictures/room-gift-1.png");
  EXPECT_GT(driver->Find("🎀").ToStage()(Point()).x, 0) << "the gift must not extend beyond the screen";
  Wait(2);
  driver->SaveScreenshot("pictures/room-gift-2.png");
  EXPECT_TRUE(driver->IsVisible("🎀"));
  // The gift is still visible about 3 seconds after it was sent, and must have gone after about
  // 11.
  Wait(8);
  EXPECT_FALSE(driver->IsVisible("🎀"));

  ConfigureService(R"({"faults":[{"path":"/collections/smile-angry.json","status":503}]})");
  frameOf(false)->ShowSmile("smile-angry");
  Wait(1);
  frameOf(false)->ShowSmile("smile-sad");
  Wait(1);
  auto* film = app->GetStage().Find<LottiePlayerQuarn>();
  EXPECT_TRUE(film && film->IsPlaying()) << "a smile that can't be loaded must not block the next one";
  // Lets the earlier smiles end, so that none of them can satisfy the last check.
  Wait(5);
  // Each film takes 1.5 seconds to load, but the smiles follow each other after 1 second, so the
  // next one comes before the previous one is ready. If a new smile cancelled the one that is
  // loading, the first two would never appear.
  ConfigureService(R"({"faults":[{"path":"/collections/","delay":1.5}]})");
  for (const char* smile : {"smile-cat", "smile-dog", "smile-fox"}) {
    frameOf(false)->ShowSmile(smile);
    Wait(1);
  }
  EXPECT_TRUE(frameOf(false)->IsSmileActive())
      << "a smile must appear on a slow connection, even if others follow quickly";
}

TEST_F(RoomAppTest, TwoPlayersSeeEachOthersActions) {
  ConfigureService(R"({"opponentDelay":1000})");  // so that no bot joins
  Start().WaitFor("·");
  // The second client has a folder of its own, so it doesn't share the first one's saved data. It
  // also has its own stage, which needs its own driver.
  OtherPlayer other(*app, folder / "other");
  UiDriver otherDriver(*app, other.GetStage());
  otherDriver.WaitFor("·");
  ChooseEmptyTable(app->GetStage());
  // The same unusual rules lead both players to the same table.
  ChooseEmptyTable(other.GetStage());
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Waiting for players");
  otherDriver.Tap(otherDriver.Find("Play"));
  driver->WaitFor("Ready!");
  auto getLabelY = [this] { return driver->Find("Stake").ToStage()({}).y; };
  // Measured before the tap and compared once the other player has seen it, since the stake must
  // not move when the first player gets ready.
  float before = getLabelY();
  driver->Tap(driver->Find("Play for"));
  otherDriver.WaitFor("I'm in");
  EXPECT_EQ(getLabelY(), before);
  otherDriver.Tap(otherDriver.Find("I'm in"));
  driver->WaitFor("🏳️");  // both players have accepted, so the game starts
  Wait(3);

  // The frame at the top of the other client's table belongs to the first player, so this shows
  // what the opponent sees of that player.
  auto opponent = [&]() -> PlayerFrameComponent& {
    return *other.GetStage().Root().FindInTree("top")->FindInTree<PlayerFrameComponent>();
  };
  driver->Tap(driver->Find("Good luck!"));
  driver->Tap(*app->GetStage().Root().FindInTree("SmileReactionPreview"));
  Wait(1);
  EXPECT_TRUE(opponent().IsPhraseBubbleActive());
  EXPECT_TRUE(opponent().IsSmileActive());

  auto isOffline = [&] { return opponent().GetNode().FindInTree("serverConnection")->IsShown(); };
  const std::int64_t self = *Room()->Get<RoomDataModel>().SelfPlayerId();
  // Set before the connection is dropped, as the client could otherwise reconnect before the
  // check.
  ConfigureService(R"({"faults":[{"path":"/quarn/gameSocket","status":503}]})");
  // The player id limits this to one connection. The other client has to stay connected to see its
  // opponent go offline.
  Control("hub", R"({"hub":"/quarn/gameSocket","method":"drop","playerId":)" + std::to_string(self) + "}");
  Wait(3);
  EXPECT_TRUE(isOffline());
  ConfigureService(R"({"faults":[]})");
  // The client needs some time to try again after the fault has ended.
  Wait(8);
  EXPECT_FALSE(isOffline());

  otherDriver.Tap(otherDriver.Find("🏳️"));
  otherDriver.Tap(otherDriver.Find("Give up"));
  otherDriver.WaitFor("Defeat");
  EXPECT_TRUE(driver->IsVisible("Victory!"));
}

TEST_F(RoomAppTest, OverlaysCloseWhenTimeRunsOut) {
  // Long enough to open all the views, but short enough for the warning to come while the test
  // waits for it.
  ConfigureService(R"({"turnTime":30})");
  Start();
  EnterRoom();
  BeginGame();
  driver->WaitFor("👀");
  driver->Tap(driver->Find("👀"));
  driver->WaitFor("Tap again");  // the first tap only shows what it would buy
  driver->Tap(driver->Find("👀"));
  driver->WaitFor("Out of play");
  auto views = OpenAllOverlays();
  // The taps above have already opened this popup, so it is looked up instead of being opened. The
  // assertion below matters, because an empty reference would count as a closed view and the test
  // would prove nothing.
  views.emplace_back(
      Room()->Get<IUIController>().GetActiveOrEnqueuedPopup<ReleaseCardsPopup>(PopupsQueueType::InGameDialogs));
  ASSERT_TRUE(views.back());
  ConfigureService(R"({"works":{"message":"x"}})");
  driver->WaitFor("🛠️");
  driver->SaveScreenshot("pictures/room-works.png");
  driver->WaitFor("Your time is running out");
  Wait(1);  // until the views have closed
  EXPECT_EQ(ListOpenViews(views), "");
  driver->SaveScreenshot("pictures/room-hurry.png");
  driver->Tap(driver->Find("👀"));  // paid for until the end of the game
  driver->WaitFor("Out of play");

  // The views are opened again to see that leaving the table closes them as well, including those
  // that don't belong to the room.
  views = OpenAllOverlays();
  ControlTable(R"("kick":"PlayerExitRoom")");
  driver->WaitFor("·");
  Wait(0.5);
  EXPECT_EQ(ListOpenViews(views), "");
}

TEST_F(RoomAppTest, NothingCoversTheResults) {
  Start();
  EnterRoom();
  BeginGame();
  auto views = OpenAllOverlays();
  ControlTable(R"("opponent":"surrender")");
  driver->WaitFor("Victory!");
  // Checked without a further wait, so the views must be gone by the time the result is visible.
  EXPECT_EQ(ListOpenViews(views), "");
}

TEST_F(RoomAppTest, OverlaysCloseWhenTheTableChanges) {
  Start().WaitFor("·");
  // Copied while the lobby is open, so the id stays valid after the lobby has closed.
  std::string nextRoomId = app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<TablesPool>().At(1)->Id;
  EnterRoom();
  auto views = OpenAllOverlays();
  Task<OperationResult> enterTask =
      Room()->Get<GameRoomActionsOf<data::QuarnGame>>().ExitFromCurrentAndEnterRoom(nextRoomId, {});
  Wait(0.2);
  // Arrives in the middle of the change to the other table. The client must not take it for the
  // end of the visit, so the usual "Time's up" must not appear.
  ControlTable(R"("kick":"PlayerIsAfk")");  // the player is leaving anyway
  while (!enterTask.IsDone()) {
    Wait(0.1);
  }
  EXPECT_TRUE(enterTask.Result().Success);
  Wait(0.5);
  EXPECT_EQ(ListOpenViews(views), "");
  EXPECT_FALSE(driver->IsVisible("Time's up"));
}

TEST_F(RoomAppTest, BackClosesTheTopmostViewFirst) {
  ConfigureService(R"({"opponentDelay":2})");
  Start();
  EnterRoom();
  // An opponent has joined by now. The long delay keeps it from acting by itself, so only the
  // raise ordered below takes place.
  ConfigureService(R"({"opponentDelay":1000})");
  ControlTable(R"("opponent":"raise")");
  driver->WaitFor("I'm in");
  driver->SaveScreenshot("pictures/room-raise.png");
  GoBack();
  WaitForGame();  // closing the dialog rejects the higher bet
  // The bet is still the one from before the raise.
  EXPECT_EQ(Room()->Get<RoomDataModel>().RoomUpdateData()->Bet, 500);
  driver->Tap(driver->Find("😄"));
  Wait(0.5);
  EXPECT_TRUE(driver->IsVisible("✨"));
  GoBack();
  Wait(0.5);
  EXPECT_FALSE(driver->IsVisible("✨"));
}

TEST_F(RoomAppTest, ARaiseCanBeAcceptedOnceAffordable) {
  ConfigureService(R"({"opponentDelay":2})");
  StartAndResync();
  EnterRoom();
  ConfigureService(R"({"opponentDelay":1000})");
  auto setChips = [this](std::int64_t chips) {
    // Changes the profile that the client holds, so the open dialog has to react without any
    // answer from the server.
    Room()->Get<PlayerProfileService>().UpdatePlayerProfile(
        [chips](data::PlayerProfileData& player) { player.Wallet.Chips = chips; });
  };
  setChips(500);
  ControlTable(R"("opponent":"raise")");
  driver->WaitFor("I'm in");
  const auto& accept =
      *app->GetStage().Root().FindInTree<RaiseBetDialog>()->GetNode().FindInTree("accept")->Find<Button>();
  // With 500 chips the player can pay the current bet of 500 but not a higher one. With 1000 the
  // raised bet is affordable, and the same button must become usable while the dialog stays open.
  EXPECT_FALSE(accept.IsInteractable());
  setChips(1000);
  EXPECT_TRUE(accept.IsInteractable());
}

TEST_F(RoomAppTest, ReturnsToTheLobbyWhenTheRoomIsLost) {
  using Rooms = GameRoomActionsOf<data::QuarnGame>;
  // Both ways to leave a table go through the same failure. The second would lead to another room,
  // but the player never gets there, because the exit itself is rejected.
  const std::function<Task<OperationResult>(Rooms & rooms)> exitActions[] = {
      [](Rooms& rooms) { return rooms.ExitRoom(); },
      [](Rooms& rooms) { return rooms.ExitFromCurrentAndEnterRoom("gone", {}); },
  };
  Start();
  for (const auto& exitAction : exitActions) {
    // The difference of the pointers is the index of the action, so a failure message shows 0 or
    // 1.
    SCOPED_TRACE(&exitAction - exitActions);
    EnterRoom();
    // The server rejects the exit, and the connection to the room is lost in the meantime.
    ConfigureService(R"({"faults":[{"path":"/game/","status":500,"delay":2},{"path":"/quarn/gameSocket","status":503},
                         {"path":"/api/v1/lobby/connectionData","body":"null"}]})");
    Task<OperationResult> exitTask = exitAction(Room()->Get<Rooms>());
    // Shorter than the delay of 2 in the fault, so the connection drops while the request to leave
    // is still unanswered.
    Wait(0.7);
    BreakConnection("drop");
    while (!exitTask.IsDone()) {
      Wait(0.1);
    }
    EXPECT_FALSE(exitTask.Result().Success);
    driver->WaitFor("·");
    // Without this, the next round could not enter a room.
    ConfigureService(R"({"faults":[]})");
  }
  EnterRoom();
  // This error says that the room is gone, which is what the player wanted, so the exit counts as
  // a success in spite of the status 400.
  ConfigureService(R"({"faults":[{"path":"/game/","status":400,"body":"{\"key\":\"room_does_not_exist\"}"}]})");
  Task<OperationResult> exitTask = Room()->Get<Rooms>().ExitRoom();
  driver->WaitFor("·");
  EXPECT_TRUE(exitTask.Result().Success);

  ConfigureService(R"({"faults":[]})");
  EnterRoom();
  // The player has left, but the response is lost, and the first query for the room fails.
  ConfigureService(
      R"({"faults":[{"path":"/game/","isCut":true},{"path":"/api/v1/lobby/connectionData","status":503,"times":1}]})");
  core::Start(Room()->Get<Rooms>().ExitRoom());
  driver->WaitFor("·");
  EXPECT_FALSE(Room());
}

/// The server has a seat for the player, but does not say at which table.
TEST_F(RoomAppTest, RequestsTheConnectionDataThatIsMissing) {
  Start().WaitFor("·");
  Wait(1);
  // The response to Play is empty and so are the queries after it, so the client can't find a
  // table and has to come back to the lobby.
  ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"body":"{}"},
                       {"path":"/api/v1/lobby/connectionData","body":"null"}]})");
  driver->Tap(driver->Find("Play"));
  Wait(2);
  EXPECT_FALSE(Room());  // there is no table
  driver->WaitFor("·");
  // Only the first two queries return nothing, and the table must open all the same.
  ConfigureService(R"({"faults":[{"path":"/api/v1/lobby/connectionData","times":2,"body":"{}"}]})");
  driver->Tap(driver->Find("Play"));
  driver->WaitFor("Ready!");
}

TEST_F(RoomAppTest, FollowsATableToAnotherServer) {
  Start();
  EnterRoom();
  auto& model = Room()->Get<RoomDataModel>();
  // Both are copies, because the model is about to be given the outdated addresses.
  const data::RoomConnectionData currentConnection = *model.RoomConnectionData();
  data::RoomConnectionData oldConnection = currentConnection;
  oldConnection.ServerUrl = "https://localhost:1";
  oldConnection.SocketUrl = oldConnection.ServerUrl + "/quarn/gameSocket";
  model.UpdateRoomConnectionData(oldConnection);
  auto& hub = Room()->Get<GameSocketService>();
  // The hub gets the outdated address as well, otherwise it would stay connected to the right one.
  hub.SetUrl(oldConnection.SocketUrl);
  for (int i = 0; i < 100 && !hub.IsConnected(); ++i) {
    Wait(0.1);
  }
  EXPECT_TRUE(hub.IsConnected());
  // The client no longer held the right address, so it must have asked the lobby for it.
  EXPECT_EQ(model.RoomConnectionData()->ServerUrl, currentConnection.ServerUrl);

  // The table moves while the client returns to it, so the old server no longer knows it.
  oldConnection.ServerUrl = server->Url("/old");
  // The outdated address is returned only once, so the client finds the table if it asks again.
  const service::Fault outdated{.Path = "/api/v1/lobby/connectionData", .Times = 1, .Body = ToJsonBody(oldConnection)};
  ConfigureService(R"({"faults":[)" + ToJsonBody(outdated) + "]}");
  Start();
  EXPECT_TRUE(driver->WaitUntil([this] { return Room(); }));
}

TEST_F(RoomAppTest, ExplainsWhyThePlayerCannotLeave) {
  Start();
  EnterRoom();
  ConfigureService(R"({"faults":[{"path":"/game/","way":60}]})");
  driver->Tap(driver->Find("🚪"));
  driver->WaitFor("The server isn't responding");
  EXPECT_TRUE(Room());
  Wait(3);  // until the toast has disappeared

  // A proxy rejects the request, without an error key.
  ConfigureService(R"({"faults":[{"path":"/game/","status":403}]})");
  driver->Tap(driver->Find("🚪"));
  driver->WaitFor("Something went wrong");
  EXPECT_TRUE(Room());
}

/// Even while another toast is open.
TEST_F(RoomAppTest, ReportsAFailureOnce) {
  int toastCount = 0;
  // Counts log lines instead of views, so a toast is noticed even if it closes before the test
  // looks. Each match adds 1.
  LogListener log([&](LogLevel, std::string_view line) { toastCount += line == "Push popup: ActionResultPopup"; });
  auto tapAndCountToasts = [&](const char* button) {
    toastCount = 0;
    driver->Tap(driver->Find(button));
    // Enqueued right after the tap, so that the failure is reported while this toast is open. It
    // is logged too, so two lines in the log mean one report and the result is 1.
    app->GetStage().FindAll<ScreenBase>().at(0)->GetScope()->Get<IUIController>().EnqueueResultPopup(
        {.Success = true, .Key = ResultKeys::IdCopied});
    driver->WaitFor("The server isn't responding");
    return toastCount - 1;  // without the one from this test
  };
  Start();
  EnterRoom();
  ConfigureService(R"({"faults":[{"path":"/game/","status":500}]})");
  EXPECT_EQ(tapAndCountToasts("🚪"), 1);
  ConfigureService(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","status":500}]})");
  ControlTable(R"("kick":"PlayerExitRoom")");
  driver->WaitFor("·");
  Wait(5);  // until the toast has disappeared
  EXPECT_EQ(tapAndCountToasts("Play"), 1);

  // The exception below is intended, so its log level is accepted from here on.
  maxLogLevel = LogLevel::Exception;
  auto& transitions = app->GetStage().Root().FindInTree<LobbyScreen>()->GetScope()->Get<RoomTransitions>();
  // Nobody awaits this task, so the transition itself has to turn the exception into a toast.
  core::Start(transitions.Run([]() -> Task<OperationResult> { throw std::runtime_error("The table has no legs"); }));
  driver->WaitFor("Something went wrong");
}

/// The hub accepts the connection, but does not know the room.
TEST_F(RoomAppTest, GivesUpOnASilentHub) {
  const std::string silentHubUrl = server->Url("/domino/lobbySocket");
  Start().WaitFor("·");
  Wait(1);
  // The lobby sends the client to a room that doesn't exist, at a hub that has nothing to say
  // about it.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"body":"{\"roomId\":\"x\",\"socketUrl\":\")" +
      silentHubUrl + R"(\"}"}]})");
  driver->Tap(driver->Find("Play"));
  Wait(3);
  // The table opens before any update has arrived. Only when none comes does the client ask the
  // lobby and leave.
  ASSERT_TRUE(Room());
  driver->WaitFor("This table is gone");  // the lobby does not know the room either
  EXPECT_FALSE(Room());

  EnterRoom();
  auto& model = Room()->Get<RoomDataModel>();
  data::RoomConnectionData silentConnection = *model.RoomConnectionData();
  silentConnection.SocketUrl = silentHubUrl;
  model.UpdateRoomConnectionData(silentConnection);
  Room()->Get<GameSocketService>().SetUrl(silentHubUrl);
  Wait(10);
  // This table exists, unlike the first one, so the same silence must not make the client give it
  // up.
  EXPECT_TRUE(model.RoomUpdateData());
}

/// The hub does not know the room, so the client asks the lobby whether the room still exists.
TEST_F(RoomAppTest, GivesUpOnAHubThatKeepsDisconnecting) {
  Start();
  EnterRoom();
  auto& hub = Room()->Get<GameSocketService>();
  hub.SetUrl(server->Url("/domino/lobbySocket"));
  // In the first round the room still exists, so the client must stay in spite of the broken
  // connections. The kick at the end of that round takes the player off the table, so in the
  // second round the client must leave.
  for (bool hasRoom : {true, false}) {
    // The hub comes from the room's scope, so the loop has to stop using it as soon as the room
    // has closed.
    for (int i = 0; i < 100 && Room(); ++i) {
      if (hub.IsConnected()) {
        // Repeated whenever the hub is connected again, so that no connection lasts.
        Control("hub", R"({"hub":"/domino/lobbySocket","text":"{\"type\":7}\u001e"})");
      }
      Wait(0.1);
    }
    EXPECT_EQ(Room() != nullptr, hasRoom);
    if (hasRoom) {
      ControlTable(R"("kick":"PlayerExitRoom")");  // the client is not notified
    }
  }
}

TEST_F(RoomAppTest, StartupDoesNotWaitForATableThatIsGone) {
  Start();
  EnterRoom();
  End();
  // Both the requests and the socket of the game fail, so the client can't return to the table and
  // can't learn there that it is gone.
  ConfigureService(R"({"faults":[{"path":"/game/","status":502},{"path":"/quarn/gameSocket","status":503}]})");
  Start().WaitFor("No connection");
  driver->SaveScreenshot("pictures/room-table-dead.png");
  // No room is open, so ControlTable could not look up the player.
  Control("table", R"({"playerId":100001,"game":"Quarn","kick":"TimeToConnectExceeded"})");
  driver->WaitFor("·");
}

TEST_F(RoomAppTest, ShowsTheResultAfterReconnecting) {
  for (const char* each : {"quarn", "domino"}) {
    game = each;
    ConfigureService(R"({"roomPause":0})");
    Start();
    EnterRoom();
    BeginGame();
    // Keeps the client offline while the game ends, so it can only learn the result after
    // reconnecting. The pause holds the table at that result for long enough.
    ConfigureService(R"({"roomPause":1,"faults":[{"path":"/)" + game + R"(/gameSocket","status":503}]})");
    BreakConnection("drop");
    Wait(0.5);
    const auto& screen = *app->GetStage().Root().FindInTree<BaseGameScreen>();
    EXPECT_FALSE(screen.CanAcceptTableInvite()) << "the other players are waiting for this one";
    ControlTable(R"("opponent":"surrender")");
    ConfigureService(R"({"faults":[]})");
    // About 8 seconds for the client to reconnect and show the result.
    for (int i = 0; i < 80 && !IsOver(); ++i) {
      Wait(0.1);
    }
    EXPECT_TRUE(IsOver());
    EXPECT_TRUE(screen.CanAcceptTableInvite());
    driver->SaveScreenshot("pictures/room-results-late-" + game + ".png");

    // If the player leaves now, no screen of the next game may open.
    driver->WaitFor("🚪");
    std::string openedScreens;
    auto& screens = Room()->Get<ScreensController>();
    // Collects the names in the order of opening, so a screen that is visible only for a moment
    // leaves a trace too.
    screens.ScreenOpened.Add(&screens, [&](ScreenBase* screen) { openedScreens += screen->ClassName(); });
    ConfigureService(R"({"roomPause":0})");
    ControlTable(R"("seconds":20)");  // the next game is due
    Wait(0.3);
    // The results must stay open although the next game could begin.
    EXPECT_TRUE(IsOver());
    GoBack();
    driver->WaitFor("·");
    // Just the waiting screen and then the lobby. Any screen of the next game would add its name
    // here.
    EXPECT_EQ(openedScreens, "WaitingScreenLobbyScreen");
    // The handler writes to a string that ends with this round, so it has to be removed first.
    screens.ScreenOpened.Remove(&screens);
  }
}

TEST_F(RoomAppTest, CanGetReadyAfterAMissedGame) {
  for (const char* each : {"quarn", "domino"}) {
    SCOPED_TRACE(each);
    game = each;
    ConfigureService(R"({"roomPause":0})");
    Start();
    EnterRoom();
    ConfigureService(R"({"roomPause":1})");
    BreakConnection("hush");  // so that the client doesn't learn that everybody is ready
    driver->Tap(driver->Find("Ready!"));
    Wait(0.5);
    // The client has not seen the game begin. When it reconnects, it jumps from the unready table
    // to the results, and must show both them and a new ready button.
    BreakConnection("drop");
    ControlTable(R"("opponent":"surrender")");
    for (int i = 0; i < 80 && !IsOver(); ++i) {
      Wait(0.1);
    }
    EXPECT_TRUE(IsOver());
    driver->WaitFor("Ready!");
  }
}

/// A game that ends immediately must not hide the button either.
TEST_F(RoomAppTest, UnknownRoomStatesKeepTheReadyButton) {
  Start();
  EnterRoom();
  auto& presented = Room()->Get<PresentedRoomDataModelOf<data::QuarnGame>>();
  auto update = dynamic_cast<const data::LobbyRoomUpdateData<data::QuarnGame>&>(*presented.RoomUpdateData());
  // First a state that the client doesn't know, then a game followed directly by the next round of
  // getting ready, with no results in between.
  for (auto state : {data::LobbyRoomState(7), data::LobbyRoomState::Gameplay, data::LobbyRoomState::Checking}) {
    update.RoomState = state;
    // Publishes a separate copy for each state, so that the next change to the local update
    // doesn't alter what the table already shows.
    presented.SetRoomUpdateData(std::make_shared<const decltype(update)>(update));
  }
  Wait(0.5);
  EXPECT_TRUE(driver->IsVisible("Ready!"));
}

/// Covers both "Waiting for players" and the list of friends to invite, which closes once the table is full.
TEST_F(RoomAppTest, ATapOnAClosingViewDoesNotPressReady) {
  Start();
  EnterRoom();
  auto& presented = Room()->Get<PresentedRoomDataModelOf<data::QuarnGame>>();
  auto setRoomState = [&](data::LobbyRoomState state) {
    // Starts from the update that is currently presented, so that nothing but the state changes.
    auto update = dynamic_cast<const data::LobbyRoomUpdateData<data::QuarnGame>&>(*presented.RoomUpdateData());
    update.RoomState = state;
    presented.SetRoomUpdateData(std::make_shared<const decltype(update)>(update));
    Wait(0.1);
  };
  // Presses at the position of the button instead of tapping the button itself, so the input goes
  // to whatever lies on top there, such as a view that is closing. If the press got through, the
  // button would disappear.
  auto tapReady = [this] {
    const Node& ready = *app->GetStage().Root().FindInTree("ready");
    Point position = ready.ToStage()(ready.Area().Centre());
    app->GetStage().GetPointerInput().Press(position);
    app->GetStage().GetPointerInput().Release(position);
    Wait(1);
    EXPECT_TRUE(driver->IsVisible("Ready!"));
  };
  setRoomState(data::LobbyRoomState::Waiting);
  Wait(0.5);
  // The tap follows only 0.1 seconds later, when the waiting view may not have closed completely.
  setRoomState(data::LobbyRoomState::Checking);
  tapReady();

  setRoomState(data::LobbyRoomState::Waiting);
  driver->Tap(driver->Find("Invite friends"));
  Wait(0.5);
  setRoomState(data::LobbyRoomState::Checking);
  // A weak reference, because the dialog is about to close and must not be kept alive by the test.
  WeakRef<TableInvitationDialog> invitationDialog = app->GetStage().Root().FindInTree<TableInvitationDialog>();
  // Waits for the dialog to start closing. The tap comes 0.1 seconds after that, while it may
  // still cover the button.
  while (!invitationDialog->IsClosing()) {
    Wait(0.02);
  }
  Wait(0.1);
  tapReady();
}

TEST_F(RoomAppTest, EveryKickEndsInTheLobby) {
  // Each case brings the table into a certain situation before the player is removed for the given
  // reason.
  struct Case {
    const char* reason;
    std::function<void()> prepare;
    const char* expectedText;  // shown in the lobby
  };
  const Case cases[] = {
      {"PlayerIsAfk", [] {}, "Time's up"},
      {"PlayerIsBankrupt",
       [this] {
         BeginGame();
         Play();
       },
       "Not enough chips"},
      {"TechnicalWorksStarted", [this] { BeginGame(); }, "·"},
      {"TimeToConnectExceeded", [this] { BreakConnection("drop"); }, "·"},
      {"PlayerExitRoom", [this] { driver->Press(driver->Find("🚪")); }, "·"},
  };
  Start();
  for (const Case& each : cases) {
    SCOPED_TRACE(each.reason);
    EnterRoom();
    each.prepare();
    ControlTable(R"("kick":")" + std::string(each.reason) + '"');
    // Ends the press from the last case, in which the player is holding the exit button when the
    // kick arrives. The other cases hold nothing.
    driver->Release();
    driver->WaitFor(each.expectedText);
    driver->SaveScreenshot(std::string("pictures/room-kick-") + each.reason + ".png");
    // Some reasons are explained in a dialog, which would be in the way when the next case enters
    // a room.
    if (driver->IsVisible("OK")) {
      driver->Tap(driver->Find("OK"));
    }
  }
}

TEST_F(RoomAppTest, AnInvitationCanBeAcceptedOnceTheTableIsGone) {
  Start();
  EnterRoom();
  BeginGame();
  // With the socket failing, the client stays offline in the middle of a game, a situation in
  // which the invitation can't be accepted yet.
  ConfigureService(R"({"faults":[{"path":"/quarn/gameSocket","status":503}]})");
  BreakConnection("drop");
  data::TableInviteDataOf<data::QuarnGame> invite;
  invite.RoomId = "1";
  // Raised in the client itself, so no other player has to send the invitation.
  Room()->Get<SocialSocketActionsOf<data::QuarnGame>>().TableInviteReceived.Raise(invite);
  driver->WaitFor("Come and play with me!");
  ControlTable(R"("kick":"PlayerExitRoom")");
  driver->WaitFor("Collections");
  auto* toast = app->GetStage().Root().FindInTree<TableInviteSocialNotificationPopup>();
  // The toast was opened at the table and must survive the return to the lobby, where its button
  // becomes usable.
  ASSERT_TRUE(toast);
  EXPECT_TRUE(toast->GetNode().FindInTree("accept")->Find<Button>()->IsInteractable());
}

TEST_F(RoomAppTest, AnInvitationCanBeAcceptedOnceTheGameIsOver) {
  Start();
  EnterRoom();
  BeginGame();
  data::TableInviteDataOf<data::QuarnGame> invite;
  invite.RoomId = "1";
  Room()->Get<SocialSocketActionsOf<data::QuarnGame>>().TableInviteReceived.Raise(invite);
  driver->WaitFor("Come and play with me!");
  ControlTable(R"("opponent":"surrender")");
  // The button becomes usable only when the client has learnt of the end of the game, so this
  // polls. It looks up the toast each time instead of relying on an old pointer.
  EXPECT_TRUE(driver->WaitUntil([this] {
    auto* toast = app->GetStage().Root().FindInTree<TableInviteSocialNotificationPopup>();
    return toast && toast->GetNode().FindInTree("accept")->Find<Button>()->IsInteractable();
  }));
}

TEST_F(RoomAppTest, LeavesTheGameOnBanOrLogout) {
  Start();
  EnterRoom();
  BeginGame();
  Control("ban", R"({"playerId":100001,"until":4000000000,"reasonKey":"rudeness"})");
  driver->WaitFor("rudeness");
  driver->SaveScreenshot("pictures/room-ban.png");
  // One check for two things: neither the room nor the request to keep the screen on may remain.
  EXPECT_FALSE(Room() || IsScreenKeptAwake());
  // Replaces the ban with one that has already ended, so that the player can start again.
  Control("ban", R"({"playerId":100001,"until":1})");
  Start();
  WaitForGame();
  app->GetScope().Get<IApplicationServices>().Logout();
  driver->Wait(0.1);
  EXPECT_FALSE(Room() || IsScreenKeptAwake());
  driver->WaitFor("Play as a guest");
  driver->Tap(driver->Find("Play as a guest"));
  WaitForGame();  // the device id is known, and the game is still running
}

TEST_F(RoomAppTest, ReconnectsToTheTable) {
  Start();
  EnterRoom();
  BeginGame();
  for (const char* method : {"drop", "close", "hush"}) {
    SCOPED_TRACE(method);
    BreakConnection(method);
    // The table stays open while the connection is lost, so WaitForGame alone could return before
    // the client has even noticed. The 8 seconds leave time for the loss and for the recovery.
    driver->Wait(8);
    WaitForGame();
  }
  Start();  // simulates a crash
  WaitForGame();
  BreakConnection("AnotherClientConnected");
  driver->WaitFor("You're playing elsewhere");
  driver->Tap(driver->Find("Play here"));
  WaitForGame();
  // Seeing the table is not enough. Playing to the end shows that the moves and the result get
  // through on the regained connection.
  Play();
}

/// After two failed starts, or if the game server can't be found, the client asks before it rejoins the table. It
/// doesn't just give up the table, because the player has a bet there.
TEST_F(RoomAppTest, OffersToRejoinTheTable) {
  // Expects the offer while no room is open, and accepts it with the coloured button of the
  // dialog.
  auto accept = [this] {
    driver->WaitFor("Your game is still on");
    EXPECT_FALSE(Room());
    Wait(3);  // until the toast has closed
    driver->SaveScreenshot("pictures/room-offered.png");
    driver->Tap(*app->GetStage().Root().FindInTree<ConfigurableDialog>()->GetNode().FindInTree<ColoredButton>());
  };
  auto startInSafeMode = [this] {
    End();
    // Written after the old client has ended and before the new one starts, so that the new one
    // finds two unfinished starts.
    WriteFile(folder / "client" / game / "data" / "unfinished-starts", "2");
    Start();
  };
  Start();
  EnterRoom();
  BeginGame();
  // The room still exists, but its server answers as if it were unknown. The client then offers
  // the table, and accepting reports that the server can't be reached.
  ConfigureService(R"({"faults":[{"path":"/game/","status":404}]})");
  Start();
  accept();
  driver->WaitFor("The server isn't responding");
  ConfigureService(R"({"faults":[],"outdated":{"status":"SoftUpdate","title":"New cards"}})");
  startInSafeMode();
  driver->WaitFor("New cards");
  Wait(6);  // until it can be closed
  // The offer must wait behind the notice about the update, and appears once that has been closed.
  EXPECT_FALSE(driver->IsVisible("Your game is still on"));
  GoBack();
  accept();
  WaitForGame();
  ConfigureService(R"({"outdated":null})");
  startInSafeMode();
  driver->WaitFor("Your game is still on");
  // The player loses the seat while the offer is open, so accepting it comes too late and has to
  // say so.
  Control("table", R"({"playerId":100001,"game":"Quarn","kick":"PlayerExitRoom"})");
  accept();
  driver->WaitFor("This table is gone");
}

TEST_F(RoomAppTest, AGameContinuesWhileEverythingElseFails) {
  Start();
  EnterRoom();
  BeginGame();
  // The path covers the general requests but not those to the table, which begin with /game/. The
  // social connection is dropped as well, so the game has to get by without either.
  ConfigureService(R"({"faults":[{"path":"/api/v1/","status":401}]})");
  Control("hub", R"({"hub":"/socialSocket","method":"drop"})");
  // Looks every 5 seconds for two minutes, 24 times in all, so that a notice which appears only
  // later is found too.
  for (int seconds = 0; seconds < 120; seconds += 5) {
    Wait(5);
    ASSERT_TRUE(Room());
    EXPECT_FALSE(driver->IsVisible("No connection"));
  }
}

/// After a minute, the lobby opens. It still offers to rejoin, because the player has a bet at the table.
TEST_F(RoomAppTest, StartupWaitsAMinuteForATable) {
  // The five rounds below take 70 seconds each, 350 in all. That is more than the usual turn of
  // 300, so a longer one keeps the player from running out of time.
  ConfigureService(R"({"turnTime":1000})");
  Start();
  EnterRoom();
  BeginGame();
  data::RoomConnectionData silentConnection = *Room()->Get<RoomDataModel>().RoomConnectionData();
  silentConnection.SocketUrl = server->Url("/domino/lobbySocket");
  const data::RoomConnectionData rebalancingConnection{.RoomId = "x", .RoomStatus = data::RoomStatus::Rebalancing};
  const std::string connectionDataPath = "/api/v1/lobby/connectionData";
  // Each fault stops the return at another point: the requests to the table, its socket, the query
  // for its address, a table that is being moved, and a hub that stays silent. The limit of a
  // minute has to hold for each of them.
  for (const service::Fault& fault : {service::Fault{.Path = "/game/", .Status = 502},
                                      {.Path = "/quarn/gameSocket", .Status = 503},
                                      {.Path = connectionDataPath, .Status = 503},
                                      {.Path = connectionDataPath, .Body = ToJsonBody(rebalancingConnection)},
                                      {.Path = connectionDataPath, .Body = ToJsonBody(silentConnection)}}) {
    const std::string conditions = R"({"faults":[)" + ToJsonBody(fault) + "]}";
    SCOPED_TRACE(conditions);
    ConfigureService(conditions);
    Start();
    // The lobby must be closed after 55 seconds and open after 70, which puts the limit between
    // the two.
    Wait(55);
    EXPECT_FALSE(driver->IsVisible("·"));
    Wait(15);
    EXPECT_TRUE(driver->IsVisible("·"));
    EXPECT_FALSE(Room());
    ConfigureService(R"({"faults":[]})");
    driver->WaitFor("Your game is still on");
  }
  // From here on the requests to the table fail, so the first acceptance can't succeed. The offer
  // has to come back afterwards, as the player would otherwise lose the way to the table.
  ConfigureService(R"({"faults":[{"path":"/game/","status":502}]})");
  auto accept = [this] {
    driver->Tap(*app->GetStage().Root().FindInTree<ConfigurableDialog>()->GetNode().FindInTree<ColoredButton>());
    Wait(2);
    // Makes sure that the old offer has closed, so that the next wait can only find a new one.
    EXPECT_FALSE(driver->IsVisible("Your game is still on"));
  };
  accept();
  Wait(50);
  driver->WaitFor("Your game is still on");
  Wait(1);
  accept();
  Control("table", R"({"playerId":100001,"game":"Quarn","kick":"PlayerExitRoom"})");
  driver->WaitFor("This table is gone");
}

/// Covers tables entered from the lobby and the next table of a series.
TEST_F(RoomAppTest, GivesUpOnAnUnreachableTable) {
  Start().WaitFor("·");
  Wait(1);
  // The client gets a table, because the path of Play begins with /api/v1/quarn/ and still works.
  // It can then neither connect to that table nor ask the lobby about it.
  ConfigureService(R"({"faults":[{"path":"/quarn/gameSocket","status":503},{"path":"/api/v1/lobby/","status":503}]})");
  driver->Tap(driver->Find("Play"));
  Wait(50);
  driver->WaitFor("The server isn't responding");
  driver->SaveScreenshot("pictures/room-missed.png");
  EXPECT_FALSE(Room());

  ConfigureService(R"({"faults":[]})");
  driver->Tap(driver->Find("Tournaments"));
  driver->WaitFor("Prague");
  driver->Tap(driver->Find("Prague"));
  driver->WaitFor("Recent players");
  driver->Tap(*app->GetStage().Root().FindInTree<CityModeContainerWithBetSlider>()->GetNode().FindInTree("continue"));
  driver->WaitFor("Spin");
  // Only the first attempt to resume the series leads to a room that doesn't exist, so Continue
  // reaches a real table.
  ConfigureService(
      R"({"faults":[{"path":"/api/v1/tournamentLobby/resumeSeries","times":1,"body":"{\"roomId\":\"gone\"}"}]})");
  driver->Tap(driver->Find("Spin"));
  driver->WaitFor("This table is gone");
  driver->Tap(driver->Find("Continue"));
  driver->WaitFor("Ready!");
  ConfigureService(R"({"faults":[{"path":"/game/","status":500}]})");  // so that the player can't leave
  core::Start(Room()->Get<TournamentSeriesActions>().ContinueTournament());
  // Longer than the minute that the client may spend on an unreachable table. The series must then
  // still offer to continue.
  Wait(70);
  EXPECT_FALSE(Room());
  EXPECT_TRUE(driver->IsVisible("Continue"));
}

TEST_F(RoomAppTest, InvitesPlayers) {
  using enum PlayerInvitationState;
  // The large id doesn't fit into 32 bits, whose highest unsigned value is 4294967295, so it would
  // come out wrong if it were cut short anywhere on its way.
  constexpr std::int64_t Self = 100001, LargeId = 5000000000;
  StartAndResync();
  EnterRoom();
  auto& invites = Room()->Get<GameInvitesActions>();
  EXPECT_EQ(invites.GetPlayerInvitationState(Self), Accepted) << "the player is already at the table";
  std::int64_t friendId = 5;
  while (invites.GetPlayerInvitationState(friendId) != None) {  // the service may have put this bot at the table
    ++friendId;
  }
  Task<bool> sending = invites.SendInvite(friendId);
  while (!sending.IsDone()) {
    Wait(0.1);
  }
  // The service may refuse the invitation. Then the player must count as not invited again, not as
  // pending.
  EXPECT_EQ(invites.GetPlayerInvitationState(friendId), sending.Result() ? Pending : None);
  Control("hub", R"({"hub":"/social","method":"Social_TableInviteRejected","arguments":[5000000000]})");
  Wait(0.5);
  // A rejection is recorded even for a player whom this client has not invited.
  EXPECT_EQ(invites.GetPlayerInvitationState(LargeId), Rejected);

  const std::string idText = std::to_string(friendId);
  auto makeResponse = [&](int times, int status) {
    return R"({"path":"/game/{}/getPlayerInvites","delay":1,"status":200,"times":)" + std::to_string(times) +
           R"(,"body":"[{\"toPlayerId\":)" + idText + R"(,\"status\":)" + std::to_string(status) + R"(}]"})";
  };
  // The first response still reports status 0, the later ones report 1. Each takes 1 second, and
  // the rejection arrives after 0.5, while the first is on its way, so that response must not
  // overwrite it.
  ConfigureService(R"({"faults":[)" + makeResponse(1, 0) + "," + makeResponse(-1, 1) + "]}");
  Task<> reload = invites.LoadRoomInvites();
  Wait(0.5);
  Control("hub", R"({"hub":"/social","method":"Social_TableInviteRejected","arguments":[)" + idText + "]}");
  while (!reload.IsDone()) {
    Wait(0.1);
  }
  EXPECT_EQ(invites.GetPlayerInvitationState(friendId), Rejected) << "the first response is older than the rejection";

  BeginGame();
  // The bet has to be known as soon as the game has begun, but the game must not count as ended
  // before its results are there.
  auto& lastGame = Room()->Get<LastGameDataKeeper>();
  EXPECT_EQ(lastGame.LastRoomBet, 500);
  EXPECT_FALSE(lastGame.GameEnded());
  Play();
  EXPECT_TRUE(lastGame.GameEnded());
}

}  // namespace

}  // namespace client
