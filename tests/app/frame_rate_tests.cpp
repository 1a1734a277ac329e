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
  /// Until this is called, the test controls the client. Quits after `maxTime` at the latest.
  void StartWatching(std::chrono::seconds maxTime = std::chrono::minutes(5)) { _deadline = Clock::now() + maxTime; }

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
  IdleDetectingScreen& StartInLobby() {
    draw::Painter::ShouldVerifyPartialFrames = false;  // verifying takes longer than a frame
    ConfigureService(R"({"tableChanges": 0, "doOffersComeUp": false})");
    auto owned = std::make_unique<IdleDetectingScreen>();
    IdleDetectingScreen& screen = *owned;
    app.emplace(
        std::move(owned),
        Options{.service = server->Url(""), .certificateFile = folder / "certificate.pem", .data = folder / "client"});
    driver.emplace(*app);
    driver->WaitFor("Player100001");
    driver->Wait(2);
    return screen;
  }
};

TEST_F(FrameRateTest, DropsDuringMaintenance) {
  IdleDetectingScreen& screen = StartInLobby();
  ConfigureService(R"({"works":{"message":"Back soon"}})");
  driver->WaitFor("Back soon");
  driver->Wait(1);
  screen.StartWatching(std::chrono::seconds(10));
  app->Run();
  EXPECT_TRUE(screen.hasBeenIdle);
}

TEST_F(FrameRateTest, DropsWhileNothingMoves) {
  IdleDetectingScreen& screen = StartInLobby();
  for (const char* text : {"⚙️", "Account", "Delete account"}) {
    driver->Tap(driver->Find(text));  // the last page has a caret that blinks for a while
  }
  screen.StartWatching();
  app->Run();
  EXPECT_TRUE(screen.hasBeenIdle);
  EXPECT_TRUE(screen.hasWokenUp);
}

}  // namespace

}  // namespace client
