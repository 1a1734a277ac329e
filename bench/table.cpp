// What a frame costs in which a whole pack of cards flies about over the table.

#include <random>

#include "common/figure.h"
#include "examples/table/application.h"

using namespace table;
using bench::Figure;

namespace {

/// Remembers when a frame is ready to be shown.
class MeasuredScreen : public draw::Screen {
 public:
  void Show() override {
    ready = bench::Now();
    _screen->Show();
  }
  int Width() const override { return _screen->Width(); }
  int Height() const override { return _screen->Height(); }

  double ready = 0;

 private:
  std::unique_ptr<draw::Screen> _screen = Offscreen(1080, 1920);
};

class FlyingPack {
 public:
  FlyingPack() {
    CardTable& table = Make<TableScreen>(_app.GetScope()).Table();
    for (int i = 0; i < 52; ++i) {
      _cards.push_back(&Make<Card>(_app.GetScope(), table));
      _cards.back()->Show({static_cast<Face::Suit>(i % 4), 2 + i / 4});
    }
    for (int i = 0; i < 300; ++i) {  // until the deal is over, and all memory is there
      TimeOfFrame();
    }
  }

  double TimeOfFrame() {
    ++_frame;
    for (std::size_t i = 0; i < _cards.size(); ++i) {
      if ((_frame + i) % 20 == 0) {  // so that none comes to rest
        _cards[i]->SetGoal({{Any(450), Any(800), 0}, Any(1) > 0 ? Rotation() : FaceDown, 0.86f});
      }
    }
    double start = bench::Now();
    _app.Step(1 / 60.0);
    return _screen.ready - start;
  }

  std::vector<double> TimesOfFrames() {
    std::vector<double> times(500);
    std::ranges::generate(times, [this] { return TimeOfFrame(); });
    return times;
  }

 private:
  float Any(float most) { return std::uniform_real_distribution(-most, most)(_random); }

  MeasuredScreen& _screen = *new MeasuredScreen;
  Application _app{std::unique_ptr<draw::Screen>(&_screen)};
  std::vector<Card*> _cards;
  std::mt19937 _random{1};
  std::size_t _frame = 0;
};

const Figure frame("table-frame", "ms", [] { return bench::Part(FlyingPack().TimesOfFrames()); });

const Figure slowFrame("table-frame-99", "ms", [] { return bench::Part(FlyingPack().TimesOfFrames(), 0.99); });

}  // namespace
