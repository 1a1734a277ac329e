#include <chrono>
#include <thread>

#include "app_test.h"
#include "engine/draw/painter.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

constexpr double Frame = 1 / 60.0;

/// Leaves the client alone until it rests, closes what is open, and ends the client when that has brought it to life.
class PatientScreen : public device::Screen {
 public:
  /// Until then somebody else leads the client.
  void Begin() { _end = Clock::now() + std::chrono::minutes(5); }

  void TakeInput(device::InputListener& listener, double seconds) override {
    if (!_end) {
      return;
    }
    bool isResting = seconds > Frame;
    if (isResting && !hasRested) {
      hasRested = true;
      listener.OnKey(device::Key::Back, true, false);
      listener.OnKey(device::Key::Back, false, false);
      return;
    }
    hasWoken = hasWoken || (hasRested && !isResting);
    if (hasWoken || Clock::now() > *_end) {
      listener.OnQuit();
    }
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
  }

  void Show() override { _screen->Show(); }
  int Width() const override { return _screen->Width(); }
  int Height() const override { return _screen->Height(); }
  int Age() const override { return _screen->Age(); }

  bool hasRested = false;
  bool hasWoken = false;

 private:
  std::optional<Clock::time_point> _end;
  std::unique_ptr<device::Screen> _screen = device::Screen::Offscreen(540, 960);
};

class PaceTest : public AppTest {};

TEST_F(PaceTest, WhereNothingMovesThereAreFewerFrames) {
  draw::Painter::ComparesParts = false;  // which takes longer than a frame
  Change(R"({"tableChanges": 0, "doOffersComeUp": false})");
  auto owned = std::make_unique<PatientScreen>();
  PatientScreen& screen = *owned;
  app.emplace(
      std::move(owned),
      Options{.service = server->Url(""), .certificate = folder / "certificate.pem", .data = folder / "client"});
  visitor.emplace(*app);
  visitor->WaitFor("Player100001");
  visitor->Wait(2);
  for (const char* words : {"⚙️", "Account", "Delete the account"}) {
    visitor->Tap(visitor->Find(words));  // where a caret blinks for a while
  }
  screen.Begin();
  app->Run();
  EXPECT_TRUE(screen.hasRested);
  EXPECT_TRUE(screen.hasWoken);
}

}  // namespace

}  // namespace client
