#include "tour.h"

#include <fmt/format.h>

#include "table_visitor.h"

namespace client {

namespace {

class Tour {
 public:
  explicit Tour(const Options& options)
      : _options(options), _app(device::Screen::Offscreen(1080, 1920), options), _visitor(_app) {}

  void SeeLobby();
  void SeeTables();

  /// From the tap on Play to the result.
  void PlayGame();

 private:
  void Save(std::string_view name) {
    _visitor.SavePicture(fmt::format("{}/{}-{:02}-{}.png", _options.tour, _options.game, ++_count, name));
  }

  void MoveStake(float way) {
    _visitor.Press(_app.GetStage().Root().FindBelow<Slider>()->GetNode());
    _visitor.Drag({way, 0}, 0.5);
  }

  void Scroll(float way, double seconds) {
    _visitor.Press(_app.GetStage().Root());
    _visitor.Drag({0, way}, seconds);
    _visitor.Release();
    _visitor.Wait(1);
  }

  const Options _options;
  Application _app;
  Visitor _visitor;
  int _count = 0;
};

void Tour::SeeLobby() {
  _visitor.Wait(0.1);
  Save("start");
  _visitor.WaitFor("Player");
  _visitor.Wait(1);
  Save("lobby");
  _visitor.WaitFor("·");  // the rules of a table
  _visitor.WaitForPictures();
  Save("tables");
}

void Tour::SeeTables() {
  bool isDomino = _options.game == "domino";
  for (const char* option : isDomino ? std::array{"points", "points"} : std::array{"players", "throw-in"}) {
    _visitor.Tap(_visitor.Find(option));
  }
  Save("other-rules");
  MoveStake(240);
  Save("stake");
  _visitor.Release();
  _visitor.Wait(1);
  _visitor.WaitForPictures();
  Save("tables-for-that-stake");
  Scroll(-700, 0.3);
  Save("end-of-the-list");
  Scroll(900, 0.1);
  _app.OnKey(device::Key::Back, false, false);
  _visitor.Wait(0.5);
  Save("leaving");
  _visitor.Tap(_visitor.Find("No"));
  _visitor.WaitFor("Play");
  MoveStake(-900);
  _visitor.Release();
}

void Tour::PlayGame() {
  constexpr int actions[] = {4, 12, 24};  // after which a look is worth it
  _visitor.Tap(_visitor.Find("Play"));
  _visitor.WaitFor("Ready!");
  _visitor.WaitForPictures();
  Save("others-have-come");
  _visitor.Tap(_visitor.Find("Good luck!"));
  _visitor.Tap(_visitor.Find("Ready!"));
  _visitor.Wait(3);
  Save("dealing");
  TableVisitor table(_app, _visitor);
  for (int i = 0; !table.IsGameOver(); ++i) {
    table.Act();
    _visitor.Wait(0.5);
    if (std::ranges::find(actions, i) != std::end(actions)) {
      Save("game");
    }
  }
  _visitor.Wait(1.5);
  Save("result");
  _visitor.WaitFor("Ready!");
  Save("next-game");
}

}  // namespace

void MakeTour(Options options) {
  std::filesystem::create_directories(options.tour);
  for (int i = 0; i < 2; ++i) {
    Tour tour(options);
    tour.SeeLobby();
    tour.SeeTables();
    tour.PlayGame();
    options.game = options.game == "domino" ? "quarn" : "domino";
  }
}

}  // namespace client
