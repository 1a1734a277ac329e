// What a frame of the tables costs while they deal: cards to six players, and tiles to four.

#include <unistd.h>

#include "common/figure.h"
#include "engine/device/folders.h"
#include "engine/device/protected_store.h"
#include "engine/device/screen.h"
#include "engine/draw/renderer.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/time_service.h"
#include "services/register_services.h"
#include "tests/game/cards/quarn_room.h"
#include "tests/game/domino/domino_room.h"
#include "tools/drawing/no_application.h"
#include "ui/register_ui.h"

using namespace client;
using bench::Figure;

namespace {

/// A table for cards, which are mixed anew for each game.
struct Cards : QuarnRoom {
  static constexpr Game Kind = Game::Quarn;

  explicit Cards(Scope& scope) : QuarnRoom(scope, 6, 52) {}

  void Deal(int seed) {
    int number = dealer.number;
    dealer = Dealer(6, 52, seed);
    dealer.number = number;
    Send();
    dealer.Start();
    Send();
  }
};

struct Tiles : DominoRoom {
  static constexpr Game Kind = Game::Domino;

  explicit Tiles(Scope& scope) : DominoRoom(scope, 4) {}

  void Deal(int /*seed*/) {
    dealer.room = data::LobbyRoomState::Checking;
    Send();
    dealer.room = data::LobbyRoomState::Gameplay;
    for (std::vector<data::DominoTileSchema>& hand : dealer.hands) {
      hand = DominoDealer::Tiles("66 35 20 11 45 62 03");
    }
    Send();
  }
};

/// A table at which a game begins anew as soon as the last one is dealt.
template <class Room>
class DealingTable {
 public:
  DealingTable() {
    _scope->Get<Stage>().Resize({1080, 1920});
    _room.emplace(*_scope);
    for (int i = 0; i < 600; ++i) {  // until all memory is there
      TimeOfFrame();
    }
  }

  ~DealingTable() { _scope.reset(); }

  /// How long the main thread needs until the next frame can be shown.
  double TimeOfFrame() {
    constexpr int FramesOfDeal = 150;
    if (++_frame % FramesOfDeal == 0 && _isDealing) {
      _room->Deal(_frame);
    }
    double start = bench::Now();
    _loop.Step(1 / 60.0);
    Stage& stage = _scope->Get<Stage>();
    if (stage.NeedsDrawing()) {
      _renderer->Begin(1080, 1920, 1, {});
      ++drawn;
      stage.Draw(*_renderer);
      _renderer->EndPart(_screen->Age());  // as the client does
    }
    double time = bench::Now() - start;
    _screen->Show();
    return time;
  }

  void StopDealing() { _isDealing = false; }

  int drawn = 0;  // frames

  std::vector<double> TimesOfFrames() {
    std::vector<double> times(900);
    std::ranges::generate(times, [this] { return TimeOfFrame(); });
    return times;
  }

 private:
  std::filesystem::path _files = std::filesystem::temp_directory_path() / ("quarn-table-" + std::to_string(getpid()));
  std::unique_ptr<device::Screen> _screen = device::Screen::Offscreen(1080, 1920);
  Loop _loop;
  AppRuntimeConfig _config{
      "assets/profiles", "LocalBuildProfile", Room::Kind, {.host = "localhost", .certificate = ""}};
  ComponentLifecycleService _lifecycle;
  NoApplication _application;
  Scope::Holder _scope = Scope::Create("measure", [this](Scope& scope) {
    scope.Existing(_config);
    scope.Existing(_lifecycle);
    scope.Existing(_application).As<IApplicationServices>();
    scope.Singleton<TimeService>();
    RegisterUiCore(scope, {"assets", "templates"}, "made/pictures");
    scope.Singleton<device::ProtectedStore>(_files);
    RegisterSharedCore(scope, device::Folders::In(_files), "assets", "made/sounds");
  });
  std::optional<draw::Renderer> _renderer{_scope->Get<draw::Fonts>()};
  std::optional<Room> _room;
  bool _isDealing = true;
  int _frame = 0;
};

/// Calls of `operator new`, and frames that are drawn, in ten seconds in which nobody plays.
template <class Room>
double MeasureStillness() {
  DealingTable<Room> table;
  table.StopDealing();
  for (int i = 0; i < 600; ++i) {
    table.TimeOfFrame();
  }
  int drawn = table.drawn;
  std::size_t before = bench::Allocations();
  for (int i = 0; i < 600; ++i) {
    table.TimeOfFrame();
  }
  return static_cast<double>(bench::Allocations() - before) + table.drawn - drawn;
}

template <class Room>
double MeasureFrames(double part) {
  return bench::Part(DealingTable<Room>().TimesOfFrames(), part);
}

const Figure still("table-still", "calls", MeasureStillness<Cards>);
const Figure frame("table-frame", "ms", [] { return MeasureFrames<Cards>(0.5); });
const Figure slowFrame("table-frame-99", "ms", [] { return MeasureFrames<Cards>(0.99); });

const Figure dominoStill("domino-still", "calls", MeasureStillness<Tiles>);
const Figure dominoFrame("domino-frame", "ms", [] { return MeasureFrames<Tiles>(0.5); });
const Figure slowDominoFrame("domino-frame-99", "ms", [] { return MeasureFrames<Tiles>(0.99); });

}  // namespace
