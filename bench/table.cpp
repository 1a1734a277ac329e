// What a frame of the card table costs while it deals to six players.

#include "common/figure.h"
#include "engine/device/folders.h"
#include "engine/device/protected_store.h"
#include "engine/device/screen.h"
#include "engine/draw/renderer.h"
#include "runtime/app_runtime_config.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/iapplication_services.h"
#include "runtime/time_service.h"
#include "services/register_services.h"
#include "tests/game/cards/quarn_room.h"
#include "ui/register_ui.h"

using namespace client;
using bench::Figure;

namespace {

struct NoApplication : IApplicationServices {
  void Reset() override {}
  void Logout() override {}
  void SwitchAccount(const std::string&, const std::string&) override {}
  void ShowBanScreen(const data::PlayerBanResponse&) override {}
  void HandleForbidResponse(const data::PlayerForbidResponse&) override {}
  void AddQuitListener(Object&, std::function<Task<>()>) override {}
  void Quit() override {}
};

/// A table at which a game begins anew as soon as the last one is dealt.
class DealingTable {
 public:
  DealingTable() {
    _scope->Get<Stage>().Resize({1080, 1920});
    _room.emplace(*_scope, 6, 52);
    for (int i = 0; i < 600; ++i) {  // until all memory is there
      TimeOfFrame();
    }
  }

  ~DealingTable() { _scope.reset(); }

  /// How long the main thread needs until the next frame can be shown.
  double TimeOfFrame() {
    constexpr int framesOfDeal = 150;
    if (++_frame % framesOfDeal == 0 && _isDealing) {
      int number = _room->dealer.number;
      _room->dealer = Dealer(6, 52, _frame);
      _room->dealer.number = number;
      _room->Send();
      _room->dealer.Start();
      _room->Send();
    }
    double start = bench::Now();
    _loop.Step(1 / 60.0);
    Stage& stage = _scope->Get<Stage>();
    if (stage.NeedsDrawing()) {
      _renderer->Begin(1080, 1920, 1, {});
      ++drawn;
      stage.Draw(*_renderer);
      _renderer->End();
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
      "assets/profiles", "LocalBuildProfile", Game::Quarn, {.host = "localhost", .certificate = ""}};
  ComponentLifecycleService _lifecycle;
  NoApplication _application;
  Scope::Holder _scope = Scope::Create("measure", [this](Scope& scope) {
    scope.Existing(_config);
    scope.Existing(_lifecycle);
    scope.Existing(_application).As<IApplicationServices>();
    scope.Singleton<TimeService>();
    RegisterUi(scope, {"assets", "templates"}, "made/pictures");
    scope.Singleton<device::ProtectedStore>(_files);
    RegisterCoreServices(scope, _config, device::Folders::In(_files), "assets", "made/sounds");
  });
  std::optional<draw::Renderer> _renderer{_scope->Get<draw::Fonts>()};
  std::optional<QuarnRoom> _room;
  bool _isDealing = true;
  int _frame = 0;
};

/// Calls of `operator new`, and frames that are drawn, in ten seconds in which nobody plays.
const Figure still("table-still", "calls", [] {
  DealingTable table;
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
});

const Figure frame("table-frame", "ms", [] { return bench::Part(DealingTable().TimesOfFrames()); });

const Figure slowFrame("table-frame-99", "ms", [] { return bench::Part(DealingTable().TimesOfFrames(), 0.99); });

}  // namespace
