/*
 * Shows toasts on a test stage and checks when they leave: by time, by swipe or by their close
 * button. It also checks that late taps do not fall through and that toasts move aside at a game
 * table. Tests go through ShowToast, which returns the point to press or drag, and then let
 * simulated time pass. ShowToast uses up the first second of the display time, which the expected
 * durations take into account.
 */
#include "room/room_state_service.h"
#include "runtime/igame_room_actions.h"
#include "runtime/igame_screen.h"
#include "social/toasts/technical_works_social_notification_popup.h"
#include "tests/ui/view_test.h"
#include "ui/framework/screens_controller.h"

namespace client {

namespace {

/// Tests toasts in general, with one that does nothing when it is tapped.
class ToastsTest : public ViewTest {
 protected:
  using Toast = TechnicalWorksSocialNotificationPopup;

  ToastsTest() {
    scope->Get<Templates>().RegisterComponents<ToastFrame, ToastTimer>();
    RegisterViews<Toast>(*scope);
  }

  /// Shows a toast, waits until it has stopped moving, and returns its position.
  Point ShowToast() {
    ui->EnqueuePopup<Toast>(data::TechnicalWorksDataResponse(), {.queue = PopupsQueueType::SocialNotification});
    Run(1);
    stage->LayOut();
    const Node& node = *stage->Root().FindInTree<Toast>();
    return node.ToStage()(node.Area().Centre());
  }

  bool IsToastShown() { return stage->Root().FindInTree<Toast>(); }

  /// Returns how many more seconds the toast stays visible.
  double MeasureSecondsLeft() {
    int frames = 0;
    // The limit of 1200 frames is 20 seconds, so a toast that never closes fails the test instead
    // of hanging it.
    for (; IsToastShown() && frames < 1200; ++frames) {
      loop.Step(1 / 60.0);
    }
    return frames / 60.0;
  }
};

TEST_F(ToastsTest, CloseByThemselvesUnlessHeld) {
  ShowToast();
  double displaySeconds = MeasureSecondsLeft();
  EXPECT_NEAR(displaySeconds, 4.5, 0.4);  // five seconds, minus the first one, plus the time to slide away

  Point position = ShowToast();
  stage->GetPointerInput().Press(position);
  // Twice the normal display time. After the release the toast must stay about as long as an
  // untouched one, so holding restarts the time rather than pausing it.
  Run(10);
  EXPECT_TRUE(IsToastShown());
  stage->GetPointerInput().Release(position);
  EXPECT_NEAR(MeasureSecondsLeft(), displaySeconds, 0.3);

  TapAt(ShowToast());  // has no effect and takes 0.6 seconds
  EXPECT_NEAR(MeasureSecondsLeft(), displaySeconds - 0.6, 0.3);
}

TEST_F(ToastsTest, AreDismissedOnlyByAnUpwardSwipe) {
  Point position = ShowToast();
  // Larger y is further down. The distance is far more than the 90 that suffice upwards, so only
  // the direction can keep the toast open.
  Drag(position, {{position.x, position.y + 300}});
  EXPECT_TRUE(IsToastShown());
  Drag(position, {{position.x, position.y - 30}});
  EXPECT_TRUE(IsToastShown()) << "the swipe was too short";
  Drag(position, {{position.x, position.y - 90}});
  Run(0.5);
  EXPECT_FALSE(IsToastShown());

  ShowToast();
  // Waits in the same queue until the first toast is closed.
  ui->EnqueuePopup<Toast>(data::TechnicalWorksDataResponse(), {.queue = PopupsQueueType::SocialNotification});
  Tap(*stage->Root().FindInTree<Toast>()->GetNode().FindInTree("close"));
  Run(1);
  EXPECT_TRUE(IsToastShown()) << "the next toast must appear";
}

struct Backdrop : Component {
  int taps = 0;

  void OnPress(const Pointer&) override { ++taps; }
};

TEST_F(ToastsTest, AbsorbTapsThatComeTooLate) {
  Write("backdrop", R"(<Backdrop anchor="fill"/>)");
  RegisterViews<Backdrop>(*scope);
  auto& backdrop = Make<Backdrop>(*scope, scope->Get<ScreensController>().GetScreenLayer(ScreenLayer::Lobby));
  Point position = ShowToast();
  // Together with the second in ShowToast this makes 5.3 seconds: past the five of the display
  // time, but before the toast has gone.
  Run(4.3);  // it is sliding away
  stage->LayOut();
  TapAt(position);
  // The first tap was meant for the toast and must not reach what lies beneath. By the second one
  // the toast is gone.
  EXPECT_EQ(backdrop.taps, 0);
  TapAt(position);
  EXPECT_EQ(backdrop.taps, 1);
}

struct FakeGameScreen : IGameScreen {
  bool IsSocialNotificationAllowed() const override { return true; }
  bool CanAcceptTableInvite() const override { return true; }
  void UpdateLeague(const std::string&) override {}
};

struct FakeRoomActions : Service, IGameRoomActions {
  IGameScreen* table = nullptr;

  // Follows from the pointer, so setting `table` switches both answers together.
  bool IsInGame() const override { return table; }
  IGameScreen* GameScreen() const override { return table; }
  Task<OperationResult> Play() override { co_return {}; }
  Task<OperationResult> EnterRoom(std::string) override { co_return {}; }
  Task<OperationResult> PlayWith(std::int64_t) override { co_return {}; }
  Task<OperationResult> TryRestoreGameRoom() override { co_return {}; }
  bool IsInActiveGameplayOrChecking() const override { return false; }
};

TEST_F(ToastsTest, MoveClearOfTheTableButtons) {
  Scope& lobby = scope->CreateChild("lobby", [](Scope& test) {
    test.Singleton<FakeRoomActions>().As<IGameRoomActions>();
    test.Singleton<RoomStateService>();
  });
  // From here on ShowToast uses the controller resolved in the child scope, where the fake room
  // services are registered.
  ui = &lobby.Get<IUIController>();
  ShowToast();
  auto left = [this] { return stage->Root().FindInTree<Toast>()->GetNode().ToStage()({}).x; };
  float before = left();
  FakeGameScreen table;
  // Set before the room id, so that anything reacting to the id already finds a game in progress.
  lobby.Get<FakeRoomActions>().table = &table;
  lobby.Get<RoomStateService>().SetRoomId("1");
  stage->LayOut();
  EXPECT_GT(left(), before + 100);
  // Ends the services while `table`, a local variable they point to, still exists.
  lobby.Dispose();
}

}  // namespace

}  // namespace client
