#include "application.h"

#include <chrono>
#include <cmath>
#include <thread>

#include "core_scope.h"
#include "engine/core/file.h"
#include "engine/device/facts.h"
#include "engine/device/store_services.h"
#include "engine/json/enumerator.h"
#include "engine/ui/scroll.h"
#include "runtime/application_memory_watcher.h"
#include "runtime/frame_rate.h"
#include "runtime/iapplication_services.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/stage_size.h"
#include "wide_screen_sides.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::string_view Https = "https://";

/// From a share of the screen's width to one of the client's.
float OnView(Point pixels, float x) {
  Rect view = FindView(pixels);
  return (x * pixels.x - view.x) / view.width;
}

LocalServer ReadServer(const Options& options) {
  std::string host = options.service;
  if (host.starts_with(Https)) {
    host.erase(0, Https.size());
  }
  return {.host = host, .certificate = ReadFile(options.certificate).value_or("")};
}

CrashReportOptions ReadReportOptions(const BuildProfile& profile) {
  device::Facts facts = device::Facts::Read();
  ReportingDevice device{.MemoryMegabytes = facts.memoryMegabytes,
                         .Processors = facts.processors,
                         .Graphics = device::GraphicsFacts::Read().device,
                         .GraphicsMegabytes = facts.memoryMegabytes / 2};  // which is the most that they may take
  LogInfo("[Sentry] Device tier: {0} (RAM={1}MB, Cores={2}, GPU={3}MB)", json::NameOf(device.Tier()),
          device.MemoryMegabytes, device.Processors, device.GraphicsMegabytes);
  CrashReportOptions options = CrashReportOptions::For(device.Tier());
  if (!options.IsEnabled) {
    LogInfo("[Sentry] Disabled on low-end device");
  }
  options.Environment = profile.Name;
  options.Release = std::to_string(profile.BuildNum);
  options.Summary = options.ToSummary(device, profile.SDK.CrashReportUrl);
  return options;
}

void StartGameAnalytics(Scope& scope, const GameSDKBuildOptions& options) {
  if (auto* analytics = scope.Find<device::GameAnalytics>()) {
    analytics->Initialize(options.AnalyticsSdkGameId, options.AnalyticsSdkKey);
    LogInfo("The game analytics have started");
  }
}

}  // namespace

Application::Session::Session(Scope::Holder holder)
    : scope(std::move(holder)), stage(scope->Get<Stage>()), renderer(scope->Get<draw::Fonts>()) {}

Application::Application(std::unique_ptr<device::Screen> screen, const Options& options, const Scope::Installer& phone)
    : _screen(std::move(screen)),
      _folders(device::Folders::In(options.data, options.game)),
      _logFile(_folders.data / "client.log"),
      _config("assets/profiles", BUILD_PROFILE, options.game == "domino" ? Game::Domino : Game::Quarn,
              ReadServer(options)),
      _crashReports(ReadReportOptions(_config.Profile()), ReportsIn(_folders)),
      _unfinishedStarts(_folders.data / "unfinished-starts"),
      _lasting(Scope::Create("lasting",
                             [&](Scope& scope) {
                               scope.Existing(_config);
                               scope.Existing(_lifecycle);
                               scope.Existing(_crashReports);
                               scope.Existing(_unfinishedStarts);
                               scope.Existing(*_screen);
                               RegisterDevice(scope, _folders);
                               if (phone) {
                                 phone(scope);
                               }
                             })),
      _callTimeout(options.callTimeout) {
  if (_unfinishedStarts.IsCareful()) {
    LogWarning("Two starts have failed, so this one goes without what was kept from servers.");
    std::error_code ignored;
    std::filesystem::remove_all(_folders.cache, ignored);
  }
  _screen->SimulateKeyboard(options.keyboard);
  StartGameAnalytics(*_lasting, _config.Profile().SDK);
  Begin();
}

void Application::Begin() {
  _session.reset();
  _pixels = {};
  _isResetting = false;
  ApplicationServices::Requests requests{.reset = [this] { _isResetting = true; }, .quit = [this] { _isOver = true; }};
  auto install = [&](Scope& scope) { RegisterCore(scope, _config, _folders, *_screen, requests, _callTimeout); };
  Scope& core = _lasting->Child("core", install);
  _session.emplace(Scope::Holder(&core, {core.shared_from_this()}));
  FitToScreen();
  RunApplication(*_session->scope);
}

void Application::Run() {
  for (_frameTime = Clock::now(); !_isOver;) {
    RunFrame();
  }
  _lifecycle.AppQuit.Raise();
}

void Application::RunFrame() {
  using Seconds = std::chrono::duration<double>;
  Seconds shortest(ShortestPause());  // which counts also for a mouse that moves a thousand times a second
  std::this_thread::sleep_until(_frameTime + shortest);
  _screen->TakeInput(*this, std::max(Pause() - Seconds(Clock::now() - _frameTime).count(), 0.0));
  Clock::time_point last = std::exchange(_frameTime, Clock::now());
  Step(Seconds(_frameTime - last).count());
  Draw();
}

double Application::ShortestPause() { return 1 / GetScope().Get<FrameRate>().perSecond; }

/// From one frame to the next. Where nothing changes there are few, but enough for whatever looks at a clock, the net
/// or a file. What the player does ends the pause, and so does what somebody waits for.
double Application::Pause() {
  constexpr double SecondsToRest = 0.5;
  constexpr double LongestRest = 0.1;
  bool isStill = _loop.RealTime.Now() > _lastChange + SecondsToRest && GetScope().Get<FrameRate>().needed == 0;
  if ((_isSeen && !isStill) || !std::isinf(_loop.Frames.Left())) {
    return ShortestPause();
  }
  double next = std::min(_loop.RealTime.Left(), _loop.GameTime.Left() / _loop.TimeScale);
  return std::clamp(next, ShortestPause(), LongestRest);
}

/// Who needs all frames, as at a table, watches also while he touches nothing, until he must have gone away.
void Application::Step(double seconds) {
  constexpr double LongestWatch = 10 * 60;
  _loop.Step(seconds);
  if (_isResetting) {
    Begin();
  }
  FitToScreen();
  bool isThere = _isSeen && _loop.RealTime.Now() < _lastTouch + LongestWatch;
  _screen->KeepAwake(isThere && GetScope().Get<FrameRate>().needed > 0);
}

void Application::Draw() {
  if (!_isSeen) {
    return;
  }
  if (_framesToPaintWhole > 0) {
    --_framesToPaintWhole;
    _session->renderer.Forget();
    GetStage().Root().MarkPicture();
  }
  if (GetStage().NeedsDrawing()) {
    Rect view = FindView(_pixels);
    Point stage = GetStage().Root().Size();
    float scale = view.width / stage.x;
    draw::Renderer& renderer = _session->renderer;
    renderer.Begin(_screen->Width(), _screen->Height(), scale, {});
    renderer.PushTransform(draw::Transform::Move({view.x / scale, 0}));
    if (view.x > 0) {
      DrawSurroundings(view.x / scale);
    }
    renderer.PushClip({0, 0, stage.x, stage.y});
    GetStage().Draw(renderer);
    renderer.Pop();
    renderer.Pop();
    if (renderer.EndPart(_screen->Age())) {
      _lastChange = _loop.RealTime.Now();
      _screen->Show();
    }
  }
}

/// So much on each side. It gets darker there, as nothing happens, and the client throws a shadow.
void Application::DrawSurroundings(float beside) {
  constexpr Colour Black = draw::Rgb(0);
  constexpr Colour Far = Black.Faded(0.5f);
  constexpr draw::Shadow Shadow{.blur = 90, .colour = Black.Faded(0.5f)};
  draw::Renderer& renderer = _session->renderer;
  Point stage = GetStage().Root().Size();
  WideScreenSides sides(renderer, stage, beside);
  GetStage().Draw(sides);
  renderer.DrawBox({-beside, 0, beside, stage.y}, {.fill = draw::Fill({Far, draw::Clear, Far, draw::Clear})});
  renderer.DrawBox({stage.x, 0, beside, stage.y}, {.fill = draw::Fill({draw::Clear, Far, draw::Clear, Far})});
  renderer.DrawBox({0, 0, stage.x, stage.y}, {.fill = Black, .shadow = Shadow});
}

void Application::OnFinger(device::FingerPhase phase, int finger, float x, float y) {
  _lastTouch = _loop.RealTime.Now();
  Touch(GetStage(), phase, finger, {OnView(_pixels, x), y});
}

void Application::Touch(Stage& stage, device::FingerPhase phase, int finger, Point place) {
  Point size = stage.Root().Size();
  place = {place.x * size.x, place.y * size.y};
  Pointers& pointers = stage.GetPointers();
  switch (phase) {
    case device::FingerPhase::Down:
      return pointers.Press(place, finger);
    case device::FingerPhase::Move:
      return pointers.Move(place, finger);
    case device::FingerPhase::Up:
      return pointers.Release(place, finger);
    case device::FingerPhase::Cancelled:
      return pointers.Cancel(finger);
  }
}

/// Beside the client it turns what is in the middle.
void Application::OnWheel(float x, float y, float steps) {
  Point size = GetStage().Root().Size();
  float across = OnView(_pixels, x);
  across = across < 0 || across > 1 ? 0.5f : across;
  for (Node* node = GetStage().GetPointers().FindOnStage({across * size.x, y * size.y}); node; node = node->Parent()) {
    auto* turned = node->Find<Turned>();
    if (turned && turned->Turn(steps)) {
      return;
    }
  }
}

/// Going back happens when the key is let go, all else when it is pressed.
void Application::OnKey(device::Key key, bool isDown, bool isShifted) {
  _lastTouch = _loop.RealTime.Now();
  bool isBack = key == device::Key::Back;
  if (isDown != isBack && !GetKeyboard().OnKey(key, isShifted) && isBack) {
    GetScope().Get<ScreensController>().HandleBackButton();
  }
}

/// The system does not tell what fingers do in other windows: a touch that goes on ends here.
void Application::OnFocus(bool isFocused) {
  if (!isFocused) {
    GetStage().GetPointers().CancelAll();
  }
  _lifecycle.SetFocused(isFocused);
}

void Application::OnQuit() { GetScope().Get<IApplicationServices>().Quit(); }

void Application::OnLowMemory() { GetScope().Get<ApplicationMemoryWatcher>().OnLowMemory(); }

void Application::OnPause(bool isPaused) {
  _isSeen = !isPaused;
  _lifecycle.SetPaused(isPaused);
}

void Application::OnUncovered() {
  _isSeen = true;
  _framesToPaintWhole = 2;
}

void Application::FitToScreen() {
  Point pixels{static_cast<float>(_screen->Width()), static_cast<float>(_screen->Height())};
  if (_pixels != pixels) {
    _pixels = pixels;
    OnUncovered();
    Rect view = FindView(pixels);
    GetStage().Resize(StageSize({view.width, view.height}));
  }
}

}  // namespace client
