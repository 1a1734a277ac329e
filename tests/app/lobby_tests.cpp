#include "app_test.h"
#include "data/player_forbid_response.h"
#include "game/screens/game_readiness_kick_popup.h"
#include "lobby/lobby_screen.h"
#include "matchmaking/bet_slider.h"
#include "matchmaking/table_setting_cell.h"
#include "matchmaking/table_settings.h"
#include "matchmaking/table_widget.h"
#include "net/hubs/game_socket_service.h"
#include "net/hubs/lobby_socket_service.h"
#include "services/configs/configs_keeper.h"

namespace client {

namespace {

class LobbyTest : public AppTest {
 protected:
  int CountTables() {
    int count = 0;
    app->GetStage().Root().ForEachBelow<TableWidget>([&](TableWidget& table) { count += table.IsInteractable(); });
    return count;
  }

  template <class T>
  T& Get() {
    return app->GetStage().Root().FindBelow<LobbyScreen>()->Home()->Get<T>();
  }

  void WaitUntil(const std::function<bool()>& isDone) { EXPECT_TRUE(visitor->WaitUntil(isDone)); }

  void WaitForHub() {
    WaitUntil([this] { return Get<LobbySocketService>().IsConnected(); });
  }

  /// Taps until the server has been asked: a waiting screen may still be on its way out.
  void Play() {
    int asked = 0;
    LogListener log([&](LogLevel, std::string_view line) { asked += line.find("/lobby/play") != line.npos; });
    for (int i = 0; i < 100 && asked == 0; ++i) {
      visitor->Tap(visitor->Find("Play"));
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      visitor->Wait(0.05);
    }
    EXPECT_GT(asked, 0);
  }

  bool CanPlay() const {
    const Node* node = &visitor->Find("Play");
    while (!node->Find<Button>()) {
      node = node->Parent();
    }
    return node->Find<Button>()->IsInteractable();
  }
};

TEST_F(LobbyTest, WhatIsNotOfferedIsNotShown) {
  for (const std::string design : {"Default", "WithModal", "WithDropdown"}) {
    SCOPED_TRACE(design);
    Change(R"({"features":{"tableSettingsVariant":")" + design + R"("},"faults":[
        {"path":"/api/v1/quarn/clientConfigs/lobby","status":200,
         "body":"{\"betsConfig\":[{\"bet\":100}],\"tableSeats\":[],\"deckSizes\":[36,52]}"}]})");
    Start().WaitFor("throw-in");
    visitor->SavePicture("pictures/lobby-without-seats-" + design + ".png");
    app->GetStage().Root().ForEachBelow<TableSettingCell>([&](TableSettingCell& cell) {
      if (cell.GetNode().IsShown()) {
        cell.Clicked.Raise();
      }
    });
    visitor->Wait(0.5);
    EXPECT_TRUE(CanPlay());
  }
}

TEST_F(LobbyTest, EachModeOfDominoKeepsItsTable) {
  game = "domino";
  Start().WaitFor("·");
  auto& settings = Get<TableSettings>();
  ASSERT_EQ(settings.All()[1].Chosen, 0);
  for (auto [setting, value] : {std::pair{0, 1}, {1, 2}, {0, 0}}) {  // another mode, its third table, and back
    settings.Choose(setting, value);
  }
  EXPECT_EQ(settings.All()[1].Chosen, 0);
}

TEST_F(LobbyTest, LivesWhateverBecomesOfTheHub) {
  Start().WaitFor("·");
  Control("hub", R"({"hub":"/quarn","text":"{\"type\":"})");
  Control("hub", R"({"hub":"/quarn","method":"Lobby_RoomUpdate","arguments":[7]})");
  for (const char* how : {"drop", "close"}) {
    Control("hub", std::string(R"({"hub":"/quarn","method":")") + how + "\"}");
    visitor->Wait(0.1);
    WaitForHub();
  }
  Change(R"({"tableChanges":0})");
  visitor->Wait(2);
  EXPECT_GT(CountTables(), 3);
  Control("hub", R"({"hub":"/quarn","method":"NewBetAvailable","arguments":[{"availableBet":1000,"leagueScore":5}]})");
  visitor->WaitFor("You may play for more");
  visitor->SavePicture("pictures/new-bet.png");
  visitor->Tap(visitor->Find("Got it"));
  Control("hub", R"({"hub":"/quarn","method":"AnotherClientConnected","arguments":[0]})");
  visitor->WaitFor("You play elsewhere");
  visitor->Tap(visitor->Find("Play here"));
  visitor->WaitFor("·");
}

TEST_F(LobbyTest, OffersTheStakesThatThereAreAfterABreak) {
  Start().WaitFor("·");
  visitor->WaitForPictures();  // and for what the lobby has asked when it opened
  Change(R"({"faults":[{"path":"/api/v1/quarn/clientConfigs/lobby","status":200,
                        "body":"{\"betsConfig\":[{\"bet\":100}],\"tableSeats\":[2],\"deckSizes\":[36]}"}]})");
  Control("hub", R"({"hub":"/","method":"drop"})");
  WaitUntil([this] { return Get<ConfigsKeeper>().LobbyConfig()->Bets.size() == 1; });
}

TEST_F(LobbyTest, AStakeStaysUnderTheFingerWhileTheLobbyAsksWhatThereIs) {
  Start().WaitFor("·");
  const BetSlider& stake = *app->GetStage().Find<BetSlider>();
  visitor->Press(stake.GetNode());
  visitor->Drag({200, 0}, 0.2);
  std::size_t chosen = stake.SelectedBetIndex();
  Task<> asked = Get<ConfigsKeeper>().UpdateLobbyConfig();
  WaitUntil([&] { return asked.IsDone(); });
  visitor->Release();
  EXPECT_EQ(Get<TableSettings>().Bet(), Get<TableSettings>().Config()->Bets.at(chosen).Bet);
}

TEST_F(LobbyTest, EveryFaultLeavesALobbyInWhichThePlayerCanPlay) {
  for (const char* fault : {R"({"path":"/api/v1/quarn/clientConfigs/lobby","status":500,"times":3})",
                            R"({"path":"/api/v1/status","isCut":true,"times":2})",
                            R"({"path":"/quarn/lobbySocket","status":503,"times":2})"}) {
    SCOPED_TRACE(fault);
    std::filesystem::remove_all(folder / "client");
    Change(std::string(R"({"faults":[)") + fault + "]}");
    Start().WaitFor("·");
    WaitUntil([this] { return CanPlay(); });
  }
  const std::string offer = R"({\"forbidReason\":\"ClientOutdated\",\"clientOutdatedInfo\":)"
                            R"({\"status\":1,\"title\":\"New cards\"}})";
  for (const std::string& fault : {std::string(R"("status":500)"), R"("status":403,"body":")" + offer + '"'}) {
    SCOPED_TRACE(fault);
    Change(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,)" + fault + "}]}");
    Play();
    WaitUntil([this] { return CanPlay(); });
  }
  visitor->WaitFor("New cards");
  visitor->Wait(8);  // until it can be closed
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  Change(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"status":400,)"
         R"("body":"{\"key\":\"player_not_enough_chips\"}"}]})");
  Play();
  WaitUntil([this] { return CanPlay(); });
  visitor->Wait(1);
  EXPECT_TRUE(visitor->Sees("Not enough chips")) << "though the client knows of more";
  Change(R"({"faults":[{"path":"/api/v1/quarn/lobby/play","times":1,"isCut":true}]})");
  Play();  // a table has been opened, though its answer is lost
  WaitUntil([this] { return !app->GetStage().Root().FindBelow<LobbyScreen>(); });
}

TEST_F(LobbyTest, AForcedUpdateStandsAlone) {
  Change(R"({"faults":[{"path":"/api/v1/status","isCut":true}]})");
  Start().WaitFor("No connection");
  data::PlayerForbidResponse forbid{.ForbidReason = data::PlayerForbidReason::ClientOutdated};
  forbid.ClientOutdatedInfo = {.Status = data::UpdateClientStatus::HardUpdate, .Title = "New cards"};
  for (int i = 0; i < 2; ++i) {  // several requests are refused
    app->GetScope().Get<IApplicationServices>().HandleForbidResponse(forbid);
  }
  visitor->Wait(3);
  visitor->Find("New cards");
  EXPECT_THROW(visitor->Find("No connection"), std::runtime_error);

  Change(R"({"faults":[],"outdated":{"status":"HardUpdate","title":"Newer cards"}})");
  Start().WaitFor("Newer cards");
  int calls = 0;
  LogListener log([&](LogLevel, std::string_view line) { calls += line.ends_with("auth/player"); });
  visitor->Wait(5);
  EXPECT_EQ(calls, 0) << "by somebody who has not signed in";
}

TEST_F(LobbyTest, ARoomThatIsGoneIsToldOnlyOfTheConnectionThatAsked) {
  Start().WaitFor("·");
  auto& hub = Get<GameSocketService>();
  int told = 0;
  hub.TargetRoomNotFound.Add(&hub, [&told] { ++told; });
  auto fail = [&] {
    for (bool isRefused = false; !isRefused;) {  // else the lobby has closed it before
      Task<> connecting = hub.ConnectAsync();
      WaitUntil([&] { return connecting.IsDone(); });
      try {
        connecting.Result();
        isRefused = true;
      } catch (const OperationCancelled&) {
      }
    }
  };
  for (bool isNext : {true, false}) {
    Change(R"({"faults":[{"path":"/api/v1/lobby/connectionData","delay":1}]})");
    hub.SetUrl("https://localhost:1/last");
    fail();
    if (isNext) {
      hub.SetUrl("https://localhost:1/next");
    }
    for (int i = 0; i < 30; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
      visitor->Wait(0.1);
    }
    EXPECT_EQ(told, isNext ? 0 : 1);
  }
  Task<bool> connecting = Get<LobbySocketService>().ForceConnectUntilSuccess();
  Get<LobbySocketService>().Close();  // which does not end it
  WaitUntil([&] { return connecting.IsDone(); });
  EXPECT_TRUE(connecting.Result());
}

TEST_F(LobbyTest, EveryDesignLetsThePlayerChooseATable) {
  struct Case {
    const char* variant;
    const char* game;
    std::vector<std::string> taps;  // words that are there, one after the other
    std::string then;
    const char* pointedAt = nullptr;
  };
  const Case cases[] = {
      {"Default", "quarn", {"throw-in", "neighbours"}, "Also changed: 4 players", "players"},
      {"WithDropdown", "quarn", {"How to play", "×", "2 players", "6 players"}, "6 players"},
      {"WithModal", "quarn", {"throw-in", "transferring", "×"}, "transferring"},
      {"Default", "domino", {"classic"}, "Also changed: 100 points", "points"},
      {"WithDropdown", "domino", {"goat", "51 points", "101 points"}, "101 points"},
      {"WithModal", "domino", {"classic", "goat", "×"}, "goat"},
  };
  for (const Case& each : cases) {
    std::string name = std::string(each.game) + "-" + each.variant;
    SCOPED_TRACE(name);
    std::filesystem::remove_all(folder / "client");
    Change(std::string(R"({"features":{"tableSettingsVariant":")") + each.variant + "\"}}");
    game = each.game;
    Start().WaitFor(each.taps.front());
    for (const std::string& words : each.taps) {
      visitor->SavePicture("pictures/lobby-" + name + ".png");
      if (words == "×") {
        app->OnKey(device::Key::Back, false, false);
        visitor->Wait(0.5);
      } else {
        visitor->Tap(visitor->Find(words));
      }
    }
    Node& bubble = *visitor->Find(each.then).Parent();
    if (each.pointedAt) {
      auto middle = [](const Node& node) { return node.ToStage()(node.Area().Centre()); };
      const Node& changed = visitor->Find(each.pointedAt);
      EXPECT_NEAR(middle(*bubble.FindBelow("tip")).x, middle(changed).x, 1);
      EXPECT_GT(bubble.ToStage()({}).y, changed.ToStage()({0, changed.Size(Height)}).y) << "which it would cover";
    }
  }
}

TEST_F(LobbyTest, TheWayToPlayStaysInSight) {
  Change(R"({"tableChanges":0})");
  Start().WaitFor("·");
  visitor->Wait(0.5);
  const Node& play = *app->GetStage().Root().FindBelow("play");
  const List& tables = *app->GetStage().Root().FindBelow("tables")->Find<List>();
  auto top = [&play] { return play.ToStage()({}).y; };
  float atRest = top();
  for (Point place : {Point{540, 1600}, Point{540, top()}}) {  // over the tables, and over the panel itself
    visitor->Press(place);
    visitor->Drag({0, -500}, 0.5);
    visitor->Release();
    visitor->Wait(1);
    EXPECT_GT(tables.Before(), 400);
    EXPECT_LT(top(), atRest);
    EXPECT_TRUE(app->GetStage().GetPointers().Reaches(play));
  }
  visitor->SavePicture("pictures/lobby-far-down.png");
  visitor->Press(app->GetStage().Find<BetSlider>()->GetNode());
  visitor->Drag({200, 0}, 0.2);
  visitor->Release();
  visitor->Wait(0.5);
  EXPECT_EQ(tables.Before(), 0);  // other tables begin with the first one
  EXPECT_EQ(top(), atRest);
}

TEST_F(LobbyTest, AWideScreenHasTheClientInItsMiddle) {
  width = 1280;
  height = 720;
  Start().WaitFor("·");
  const Node& shop = visitor->Find("Shop");
  Point place = shop.ToStage()(shop.Area().Centre());
  constexpr float Across = 540;  // pixels, which the client takes
  Point stage = app->GetStage().Root().Size();
  for (device::FingerPhase phase : {device::FingerPhase::Down, device::FingerPhase::Up}) {
    app->OnFinger(phase, 0, (370 + place.x / stage.x * Across) / 1280, place.y / stage.y);
    visitor->Wait(0.5);
  }
  visitor->WaitFor("99 RUB");
  visitor->SavePicture("pictures/wide.png");
}

TEST_F(LobbyTest, IsNotDrawnWhileTheWindowIsMinimised) {
  Start().WaitFor("·");
  auto look = [this] {
    draw::Picture picture = draw::Read(app->GetScreen());
    return std::vector(picture.Pixels().begin(), picture.Pixels().end());
  };
  auto before = look();
  app->OnPause(true);
  visitor->Tap(visitor->Find("⚙️"));
  EXPECT_TRUE(look() == before);
  app->OnPause(false);
  visitor->Wait(0.1);
  EXPECT_FALSE(look() == before);
}

TEST_F(LobbyTest, AMissingHubIsSaidAndComesBack) {
  Change(R"({"faults":[{"path":"/quarn/lobbySocket","status":503}]})");
  Start().WaitFor("No connection");
  Change(R"({"faults":[]})");
  visitor->WaitFor("·");
  visitor->Wait(1.5);
  EXPECT_THROW(visitor->Find("No connection"), std::runtime_error);
}

/// As the tour and many tests do, whatever the service ends meanwhile.
TEST_F(LobbyTest, AVisitorMayReachForWhatGoes) {
  Start().WaitFor("Play");
  auto* popup = Get<IUIController>().EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  visitor->Wait(0.1);
  core::Start([](GameReadinessKickPopup& gone) -> Task<> {
    co_await Delay(0.1);
    gone.Destroy();
  }(*popup));
  visitor->Tap(popup->GetNode());  // once he could have seen it
  EXPECT_FALSE(app->GetStage().Find<GameReadinessKickPopup>());
}

}  // namespace

}  // namespace client
