#include "social/toasts/technical_works_social_notification_popup.h"
#include "tests/ui/ui_test.h"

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

}  // namespace

}  // namespace client
