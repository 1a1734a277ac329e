/*
 * Plays one game between two clients in separate processes that share a service. The first test
 * opens a table, then forks and runs the same program again with only the disabled test, which
 * gets the service and the folder from environment variables. Each side acts and waits for the
 * effect on its own screen: a phrase, a smile, a lost connection and a surrender. At the end the
 * first process reads the exit status of the second, so a failure there fails the test here.
 */
#include <sys/wait.h>
#include <unistd.h>

#include "app_test.h"
#include "game/table/player_frame_component.h"

namespace client {

namespace {

/// What a player sees of the other one at a table for two.
class Opponent {
 public:
  Opponent(Application& app, Visitor& visitor) : _app(app), _visitor(visitor) {}

  // Looks the frame up in every round, as it may be missing at first. After 60 seconds it throws,
  // which fails the test.
  void WaitUntil(const std::function<bool(const PlayerFrameComponent& frame)>& isSo) {
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!Find() || !isSo(*Find())) {
      if (std::chrono::steady_clock::now() > end) {
        throw std::runtime_error("the other player does not do what he should");
      }
      _visitor.Wait(0.05);
    }
  }

  static bool IsOffline(const PlayerFrameComponent& frame) {
    return frame.GetNode().FindBelow("serverConnection")->IsShown();
  }

 private:
  const PlayerFrameComponent* Find() const {
    const PlayerFrameComponent* other = nullptr;
    _app.GetStage().Root().ForEachBelow<PlayerFrameComponent>([&](const PlayerFrameComponent& frame) {
      bool isSelf = frame.GetNode().Name() == "selfPlayerFrame";
      // Passes over the player's own frame and seats that are empty or hidden. If several match,
      // the last one is kept.
      other = !isSelf && frame.PlayerId() && frame.GetNode().IsShown() ? &frame : other;
    });
    return other;
  }

  Application& _app;
  Visitor& _visitor;
};

/// Two clients can't live in one process, so the test starts this one as its other player.
TEST(SecondPlayer, DISABLED_PlaysAlong) {
  const std::filesystem::path folder = getenv("FIRST_PLAYER");
  Application app(
      device::Screen::Offscreen(540, 960),
      Options{.service = getenv("SERVICE"), .certificate = folder / "certificate.pem", .data = folder / "second"});
  Visitor visitor(app);
  Opponent other(app, visitor);
  visitor.WaitFor("·");
  visitor.Tap(visitor.Find("Play"));
  visitor.WaitFor("I'm in");
  visitor.SavePicture("pictures/two-asked.png");
  visitor.Tap(visitor.Find("I'm in"));
  other.WaitUntil([](const auto& frame) { return frame.IsPhraseBubbleActive(); });
  visitor.SavePicture("pictures/two-hears.png");
  other.WaitUntil([](const auto& frame) { return frame.IsSmileActive(); });
  other.WaitUntil(Opponent::IsOffline);
  visitor.SavePicture("pictures/two-misses.png");
  other.WaitUntil([](const auto& frame) { return !Opponent::IsOffline(frame); });
  visitor.Tap(visitor.Find("🏳️"));
  visitor.Tap(visitor.Find("Give up"));
  visitor.WaitFor("Defeat");
  visitor.SavePicture("pictures/two-defeat.png");
}

class TwoPlayersTest : public AppTest {
 protected:
  /// The same program, for another player.
  void StartOther() {
    // Set before the fork, because the child inherits the environment.
    setenv("SERVICE", server.Url("").c_str(), 1);
    setenv("FIRST_PLAYER", (folder / "").c_str(), 1);
    _other = fork();
    if (_other == 0) {
      execl("/proc/self/exe", "app_tests", "--gtest_also_run_disabled_tests", "--gtest_filter=SecondPlayer.*", nullptr);
      // Reached only if execl fails, since it doesn't return on success.
      _exit(1);
    }
  }

  /// Whether he has seen all that he should.
  bool WaitForOther() {
    int status = 0;
    // The status is 0 only after a normal exit with code 0, so a crash counts as a failure too.
    return waitpid(_other, &status, 0) == _other && status == 0;
  }

 private:
  pid_t _other = 0;
};

TEST_F(TwoPlayersTest, SeeWhatTheOtherDoes) {
  width = 540;
  height = 960;
  Change(R"({"opponentDelay":1000,"opponentWhims":0,"readyTime":300,"turnTime":300,"roomPause":0})");
  Start().WaitFor("·");
  Opponent other(*app, *visitor);
  visitor->Tap(visitor->Find("Play"));
  visitor->WaitFor("Waiting for players");
  StartOther();
  visitor->WaitFor("Ready!");
  visitor->Tap(visitor->Find("Play for"));
  visitor->WaitFor("🏳️");  // as the other one is in, the game begins
  visitor->Tap(visitor->Find("Good luck!"));
  visitor->Wait(2);
  visitor->Tap(*app->GetStage().Root().FindBelow("SmileReactionPreview"));
  visitor->Wait(3);
  // Comes before the drop, or the client could reconnect before the other player notices.
  Change(R"({"faults":[{"path":"/quarn/gameSocket","status":503}]})");
  Control("hub", R"({"hub":"/quarn/gameSocket","playerId":100001,"method":"drop"})");
  visitor->Wait(4);
  visitor->SavePicture("pictures/one-lost.png");
  Change(R"({"faults":[]})");
  visitor->WaitFor("Victory!");
  visitor->SavePicture("pictures/one-victory.png");
  EXPECT_TRUE(WaitForOther());
}

}  // namespace

}  // namespace client
