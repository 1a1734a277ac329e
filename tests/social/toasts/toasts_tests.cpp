#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"
#include "social/toasts/technical_works_social_notification_popup.h"
#include "tests/ui/ui_test.h"
#include "ui/framework/screens_controller.h"

namespace client {

namespace {

/// With a toast that has nothing to do when it is tapped.
class ToastsTest : public UiTest {
 protected:
  using Toast = TechnicalWorksSocialNotificationPopup;

  ToastsTest() {
    scope->Get<Templates>().Add<ToastFrame, ToastTimer>();
    RegisterViews<Toast>(*scope);
  }

  /// Gives where it lies when it has come to rest.
  Point Show() {
    ui->EnqueuePopup<Toast>(data::TechnicalWorksDataResponse(), {.queue = PopupsQueueType::SocialNotification});
    Run(1);
    stage->LayOut();
    const Node& node = *stage->Root().FindBelow<Toast>();
    return node.ToStage()(node.Area().Centre());
  }

  bool IsThere() { return stage->Root().FindBelow<Toast>(); }

  /// How many seconds it still stays.
  double TimeLeft() {
    int frames = 0;
    for (; IsThere() && frames < 1200; ++frames) {
      loop.Step(1 / 60.0);
    }
    return frames / 60.0;
  }
};

TEST_F(ToastsTest, GoByThemselvesUnlessAFingerRestsOnThem) {
  Show();
  double alone = TimeLeft();
  EXPECT_NEAR(alone, 4.5, 0.4);  // of five seconds, and then it slides away

  Point place = Show();
  stage->GetPointers().Press(place);
  Run(10);
  EXPECT_TRUE(IsThere());
  stage->GetPointers().Release(place);
  EXPECT_NEAR(TimeLeft(), alone, 0.3);

  TapAt(Show());  // which is of no use here, and takes 0.6 seconds
  EXPECT_NEAR(TimeLeft(), alone - 0.6, 0.3);
}

TEST_F(ToastsTest, AreFlickedAwayUpwardsAlone) {
  Point place = Show();
  Drag(place, {{place.x, place.y + 300}});
  EXPECT_TRUE(IsThere());
  Drag(place, {{place.x, place.y - 30}});
  EXPECT_TRUE(IsThere()) << "as that was not far enough";
  Drag(place, {{place.x, place.y - 90}});
  Run(0.5);
  EXPECT_FALSE(IsThere());

  Show();
  ui->EnqueuePopup<Toast>(data::TechnicalWorksDataResponse(), {.queue = PopupsQueueType::SocialNotification});
  Tap(*stage->Root().FindBelow<Toast>()->GetNode().FindBelow("close"));
  Run(1);
  EXPECT_TRUE(IsThere()) << "the next one, which has waited";
}

struct Ground : Component {
  int taps = 0;

  void OnPress(const Pointer&) override { ++taps; }
};

TEST_F(ToastsTest, KeepTapsThatComeJustTooLateFromWhatLiesBelow) {
  Write("ground", R"(<Ground anchor="fill"/>)");
  RegisterViews<Ground>(*scope);
  auto& ground = Make<Ground>(*scope, scope->Get<ScreensController>().GetScreenLayer(ScreenLayer::Lobby));
  Point place = Show();
  Run(4.3);  // it has begun to slide away
  stage->LayOut();
  TapAt(place);
  EXPECT_EQ(ground.taps, 0);
  TapAt(place);
  EXPECT_EQ(ground.taps, 1);
}

struct Table : IGameScreen {
  bool IsSocialNotificationAllowed() const override { return true; }
  bool CanAcceptTableInvite() const override { return true; }
  void UpdateLeague(const std::string&) override {}
};

struct Room : Service, IGameRoomActions {
  IGameScreen* table = nullptr;

  bool IsInGame() const override { return table; }
  IGameScreen* GameScreen() const override { return table; }
  Task<bool> Play() override { co_return false; }
  Task<bool> EnterRoom(std::string) override { co_return false; }
  Task<bool> PlayWith(std::int64_t) override { co_return false; }
  Task<bool> TryRestoreGameRoom() override { co_return false; }
  bool HasMissedTable() const override { return false; }
  bool IsInActiveGameplayOrChecking() const override { return false; }
  bool IsWaitingForServer() const override { return false; }
};

TEST_F(ToastsTest, MakeRoomForTheButtonsOfATableThatOpensBelow) {
  Scope& lobby = scope->Child("lobby", [](Scope& test) {
    test.Singleton<Room>().As<IGameRoomActions>();
    test.Singleton<RoomStateService>();
  });
  ui = &lobby.Get<IUIController>();
  Show();
  auto left = [this] { return stage->Root().FindBelow<Toast>()->GetNode().ToStage()({}).x; };
  float before = left();
  Table table;
  lobby.Get<Room>().table = &table;
  lobby.Get<RoomStateService>().SetRoomId("1");
  stage->LayOut();
  EXPECT_GT(left(), before + 100);
  lobby.Dispose();
}

}  // namespace

}  // namespace client
