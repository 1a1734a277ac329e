#include <chrono>
#include <thread>

#include "app_test.h"
#include "engine/draw/painter.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

constexpr double Frame = 1 / 60.0;

/// Waits until the client is idle, closes the open dialog, and quits as soon as that wakes up the client.
class IdleDetectingScreen : public device::Screen {
 public:
  /// Until this is called, the test controls the client.
  void StartWatching() { _deadline = Clock::now() + std::chrono::minutes(5); }

  void PollInput(device::InputListener& listener, double seconds) override {
    if (!_deadline) {
      return;
    }
    bool isIdle = seconds > Frame;
    if (isIdle && !hasBeenIdle) {
      hasBeenIdle = true;
      listener.OnKey(device::Key::Back, true, false);
      listener.OnKey(device::Key::Back, false, false);
      return;
    }
    hasWokenUp = hasWokenUp || (hasBeenIdle && !isIdle);
    if (hasWokenUp || Clock::now() > *_deadline) {
      listener.OnQuit();
    }
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
  }

  void Present() override { _screen->Present(); }
  int Width() const override { return _screen->Width(); }
  int Height() const override { return _screen->Height(); }
  int BufferAge() const override { return _screen->BufferAge(); }

  bool hasBeenIdle = false;
  bool hasWokenUp = false;

 private:
  std::optional<Clock::time_point> _deadline;
  std::unique_ptr<device::Screen> _screen = device::Screen::CreateOffscreen(540, 960);
};

class FrameRateTest : public AppTest {
 protected:
  std::unique_ptr<device::Screen> MakeScreen() const override { return std::make_unique<IdleDetectingScreen>(); }
};

TEST_F(FrameRateTest, DropsWhileNothingMoves) {
  draw::Painter::ShouldVerifyPartialFrames = false;  // verifying takes longer than a frame
  ConfigureService(R"({"tableChanges": 0, "doOffersComeUp": false})");
  Start().WaitFor("Player100001");
  driver->Wait(2);
  for (const char* text : {"⚙️", "Account", "Delete account"}) {
    driver->Tap(driver->Find(text));  // the last page has a caret that blinks for a while
  }
  auto& screen = static_cast<IdleDetectingScreen&>(app->GetScreen());
  screen.StartWatching();
  app->Run();
  EXPECT_TRUE(screen.hasBeenIdle);
  EXPECT_TRUE(screen.hasWokenUp);
}

TEST_F(FrameRateTest, CanDropDuringMaintenance) {
  Start().WaitFor("·");
  ConfigureService(R"({"works":{}})");
  driver->WaitFor("We're working on the game");
  driver->Wait(1);
  EXPECT_TRUE(std::isinf(Loop::Current().FrameClock.TimeToNextAlarm())) << "something waits for each frame";
}

}  // namespace

}  // namespace client
