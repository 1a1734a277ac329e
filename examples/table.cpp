// A table with domino tiles in space. Without a word it leaves pictures of it in made/table/tour; `table_example tiles`
// shows it in a window.

#include <chrono>
#include <thread>

#include "table/application.h"
#include "table/tour.h"

using namespace table;

namespace {

/// Takes fingers to the stage.
class Player : public device::InputListener {
 public:
  explicit Player(Stage& stage) : _stage(stage) {}

  bool HasQuit() const { return _hasQuit; }

  void OnFinger(device::FingerPhase phase, int finger, float x, float y) override {
    Point size = _stage.Root().Size();
    Point place{x * size.x, y * size.y};
    switch (phase) {
      case device::FingerPhase::Down:
        return _stage.GetPointers().Press(place, finger);
      case device::FingerPhase::Move:
        return _stage.GetPointers().Move(place, finger);
      case device::FingerPhase::Up:
        return _stage.GetPointers().Release(place, finger);
      case device::FingerPhase::Cancelled:
        return _stage.GetPointers().Cancel(finger);
    }
  }
  void OnQuit() override { _hasQuit = true; }

 private:
  Stage& _stage;
  bool _hasQuit = false;
};

template <class Screen>
void RunInWindow() {
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::milliseconds least{8};  // where no display sets the pace
  Application app(draw::Screen::Window("Table", 540, 960));
  Make<Screen>(app.GetScope());
  Player player(app.GetStage());
  for (Clock::time_point last = Clock::now(); !player.HasQuit();) {
    std::this_thread::sleep_until(last + least);
    Clock::time_point now = Clock::now();
    app.GetScreen().TakeInput(player, 0);
    app.Step(std::chrono::duration<double>(now - last).count());
    last = now;
  }
}

}  // namespace

int main(int count, char** arguments) {
  std::string_view word = count > 1 ? arguments[1] : "";
  if (word == "tiles") {
    RunInWindow<DominoScreen>();
  } else {
    MakeTour("made/table/tour");
  }
}
