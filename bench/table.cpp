// Measures the frames of tables that deal cards to six players, or tiles to four.

#include <unistd.h>

#include "common/benchmark.h"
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
#include "tools/drawing/null_application_services.h"
#include "ui/register_ui.h"

using namespace client;
using bench::Benchmark;

namespace {

/// A table for the card game. Each game has a different deal.
struct Cards : QuarnRoom {
  static constexpr Game Kind = Game::Quarn;

  explicit Cards(Scope& scope) : QuarnRoom(scope, 6, 52) {}

  // A new dealer replaces the old one, and the old `number` is copied into it, so that this value
  // carries on across deals. The table is sent twice, once in its state before Start and once in
  // the state after it.
  void Deal(int seed) {
    int number = dealer.number;
    dealer = QuarnDealer(6, 52, seed);
    dealer.number = number;
    Send();
    dealer.Start();
    Send();
  }
};

struct Tiles : DominoRoom {
  static constexpr Game Kind = Game::Domino;

  explicit Tiles(Scope& scope) : DominoRoom(scope, 4) {}

  // The seed has no effect: each deal gives the same seven tiles to every hand. Going through
  // Checking, with a Send of its own, makes each deal a change of state although the tiles stay
  // the same.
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

/// A table that starts a new game as soon as the cards or tiles are dealt.
template <class Room>
class DealingTable {
 public:
  DealingTable() {
    _scope->Get<Stage>().Resize({1080, 1920});
    _room.emplace(*_scope);
    // These frames also count in _frame, so deals fall on frames 150, 300, 450 and 600, and the
    // first frame after the constructor is 601.
    for (int i = 0; i < 600; ++i) {  // until all memory is allocated
      MeasureFrame();
    }
  }

  ~DealingTable() {
    // The scope has to go before the folder, because services in it were set up with that path.
    _scope.reset();
    std::filesystem::remove_all(_dataFolder);
  }

  /// Returns the CPU time that the main thread needs until the next frame can be shown.
  double MeasureFrame() {
    constexpr int FramesPerDeal = 150;
    ++_frame;
    if (_isDealing && _frame % FramesPerDeal == 0) {
      // Dealing comes before the clock is read, so the time spent in this call isn't part of the
      // result. The frame number serves as the seed, which gives every run the same sequence of
      // deals.
      _room->Deal(_frame);
    }
    double start = bench::ReadClockSeconds();
    // A fixed step keeps the loop's time independent of how long a frame really took. One deal in
    // 150 frames is thus one in 2.5 seconds.
    _loop.Step(1 / 60.0);
    Stage& stage = _scope->Get<Stage>();
    if (stage.NeedsRedraw()) {
      ++drawnFrameCount;
      _renderer->Begin(1080, 1920, 1, {});
      stage.Draw(*_renderer);
      _renderer->EndPartialFrame(_screen->BufferAge());  // as the client does
    }
    // The time is taken before Present, so that showing the picture doesn't count. A frame that
    // needed no redraw returns the time of its step alone.
    double time = bench::ReadClockSeconds() - start;
    _screen->Present();
    return time;
  }

  void StopDealing() { _isDealing = false; }

  int drawnFrameCount = 0;

  std::vector<double> MeasureEachFrame() {
    // After the 600 frames of the constructor these are frames 601 to 1500, with six deals among
    // them, from frame 750 to frame 1500.
    std::vector<double> times(900);
    std::ranges::generate(times, [this] { return MeasureFrame(); });
    return times;
  }

 private:
  // The process id keeps benchmarks that run at the same time in separate folders.
  std::filesystem::path _dataFolder =
      std::filesystem::temp_directory_path() / ("quarn-table-" + std::to_string(getpid()));
  std::unique_ptr<device::Screen> _screen = device::Screen::CreateOffscreen(1080, 1920);
  Loop _loop;
  AppRuntimeConfig _config{
      "assets/profiles", "LocalBuildProfile", Room::Kind, {.host = "localhost", .certificate = ""}};
  ComponentLifecycleService _lifecycle;
  NullApplicationServices _application;
  // Members are initialised in the order of their declaration. The folder, the configuration and
  // the services used here must therefore stay above the scope, and the renderer, which takes its
  // fonts from the scope, below it.
  Scope::Holder _scope = Scope::Create("measure", [this](Scope& scope) {
    scope.Existing(_config);
    scope.Existing(_lifecycle);
    scope.Existing(_application).As<IApplicationServices>();
    scope.Singleton<TimeService>();
    RegisterUiCore(scope, {"assets", "templates"}, "made/pictures");
    scope.Singleton<device::ProtectedStore>(_dataFolder);
    RegisterCoreServices(scope, device::Folders::CreateIn(_dataFolder), "assets", "made/sounds");
  });
  std::optional<draw::Renderer> _renderer{_scope->Get<draw::Fonts>()};
  std::optional<Room> _room;
  bool _isDealing = true;
  int _frame = 0;
};

/// Returns the number of allocations plus the number of drawn frames in ten seconds in which nobody plays.
template <class Room>
double CountIdleWork() {
  DealingTable<Room> table;
  table.StopDealing();
  // The last deal fell on frame 600, the final one of the constructor. These frames give its
  // animations time to end, and aren't counted.
  for (int i = 0; i < 600; ++i) {
    table.MeasureFrame();
  }
  int previousFrames = table.drawnFrameCount;
  std::size_t previousAllocations = bench::GetAllocationCount();
  for (int i = 0; i < 600; ++i) {
    table.MeasureFrame();
  }
  int frames = table.drawnFrameCount - previousFrames;
  std::size_t allocations = bench::GetAllocationCount() - previousAllocations;
  // With 40 allocations and 3 drawn frames the result is 43. It is 0 only if the table neither
  // allocated nor drew anything.
  return static_cast<double>(allocations) + frames;
}

template <class Room>
double MeasureFrames(double fraction) {
  // The temporary table lives until the end of this statement, so each call measures a table of
  // its own.
  return bench::Percentile(DealingTable<Room>().MeasureEachFrame(), fraction);
}

const Benchmark idleWork("table-still", "calls", CountIdleWork<Cards>);
const Benchmark frame("table-frame", "ms", [] { return MeasureFrames<Cards>(0.5); });
const Benchmark slowFrame("table-frame-99", "ms", [] { return MeasureFrames<Cards>(0.99); });

const Benchmark dominoIdleWork("domino-still", "calls", CountIdleWork<Tiles>);
const Benchmark dominoFrame("domino-frame", "ms", [] { return MeasureFrames<Tiles>(0.5); });
const Benchmark slowDominoFrame("domino-frame-99", "ms", [] { return MeasureFrames<Tiles>(0.99); });

}  // namespace
