#include "application.h"

#include <chrono>
#include <thread>

#include "core_scope.h"
#include "engine/core/file.h"
#include "engine/device/device_info.h"
#include "engine/device/store_services.h"
#include "engine/json/enumerator.h"
#include "engine/ui/scroll_view.h"
#include "pillarbox_canvas.h"
#include "runtime/application_memory_watcher.h"
#include "runtime/frame_rate.h"
#include "runtime/iapplication_services.h"
#include "ui/framework/screens_controller.h"
#include "ui/framework/stage_size.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::string_view Https = "https://";

/// Converts a fraction of the screen's width to a fraction of the viewport's width.
float ToViewportX(Point screenSize, float x) {
  Rect view = ComputeViewport(screenSize);
  return (x * screenSize.x - view.x) / view.width;
}

LocalServer ReadServer(const Options& options) {
  std::string host = options.service;
  if (host.starts_with(Https)) {
    host.erase(0, Https.size());
  }
  return {.host = host, .certificate = ReadFile(options.certificateFile).value_or("")};
}

CrashReportOptions ReadReportOptions(const BuildProfile& profile) {
  device::DeviceInfo info = device::DeviceInfo::Read();
  // The memory of graphics cards is unknown. Integrated graphics can use up to half of the main memory.
  int graphicsMegabytes = info.memoryMegabytes / 2;
  ReportingDevice device{.MemoryMegabytes = info.memoryMegabytes,
                         .Processors = info.processorCount,
                         .Graphics = device::GraphicsInfo::Read().device,
                         .GraphicsMegabytes = graphicsMegabytes};
  LogInfo("[Sentry] Device tier: {0} (RAM={1}MB, Cores={2}, GPU={3}MB)", json::NameOf(device.Tier()),
          device.MemoryMegabytes, device.Processors, device.GraphicsMegabytes);
  CrashReportOptions options = CrashReportOptions::For(device.Tier());
  if (!options.IsEnabled) {
    LogInfo("[Sentry] Disabled on low-end device");
  }
  options.Environment = profile.Name;
  options.Release = std::to_string(profile.BuildNum);
  options.Summary = options.ToSummary(device, profile.SDK.CrashReportUrl);  // of the options above, for developers
  return options;
}

void StartGameAnalytics(Scope& scope, const GameSDKBuildOptions& options) {
  if (auto* analytics = scope.Find<device::GameAnalytics>()) {
    analytics->Initialize(options.AnalyticsSdkGameId, options.AnalyticsSdkKey);
    LogInfo("Game analytics started");
  }
}

}  // namespace

Application::Session::Session(Scope::Holder holder)
    : scope(std::move(holder)), stage(scope->Get<Stage>()), renderer(scope->Get<draw::Fonts>()) {}

Application::Application(std::unique_ptr<device::Screen> screen, const Options& options,
                         const Scope::Installer& installTestServices)
    : _screen(std::move(screen)),
      _folders(device::Folders::CreateIn(options.data, options.game)),
      _logFile(_folders.data / "client.log"),
      _config("assets/profiles", BUILD_PROFILE, options.game == "domino" ? Game::Domino : Game::Quarn,
              ReadServer(options)),
      _crashReports(ReadReportOptions(_config.Profile()), GetReportsFolder(_folders)),
      _crashLoopDetector(_folders.data / "unfinished-starts"),
      _persistentScope(Scope::Create("persistent", [&](Scope& scope) {
        scope.Existing(_config);
        scope.Existing(_lifecycle);
        scope.Existing(_crashReports);
        scope.Existing(_crashLoopDetector);
        scope.Existing(*_screen);
        RegisterDevice(scope, _folders);
        if (installTestServices) {
          installTestServices(scope);
        }
      })) {
  if (_crashLoopDetector.IsSafeMode()) {
    LogWarning("Starting in safe mode without cached server data, because the last two starts failed");
    std::error_code ignored;
    std::filesystem::remove_all(_folders.cache, ignored);
  }
  _screen->SimulateKeyboard(options.keyboardHeight);
  StartGameAnalytics(*_persistentScope, _config.Profile().SDK);
  StartSession();
}

void Application::StartSession() {
  _session.reset();
  _screenSize = {};  // so that FitToScreen resizes the new stage
  _shouldReset = false;
  ApplicationServices::Callbacks callbacks{.reset = [this] { _shouldReset = true; },
                                           .quit = [this] { _shouldQuit = true; }};
  auto install = [&](Scope& scope) { RegisterCore(scope, _config, _folders, *_screen, callbacks); };
  Scope& coreScope = _persistentScope->CreateChild("core", install);
  // The holder ends the core scope with the session. Otherwise, it would last as long as the persistent scope.
  Scope::Holder scopeHolder(&coreScope, Scope::Disposer{coreScope.shared_from_this()});
  _session.emplace(std::move(scopeHolder));
  FitToScreen();
  RunApplication(*_session->scope);
}

void Application::Run() {
  _frameStartTime = Clock::now();  // so that the start-up doesn't count as a long frame
  while (!_shouldQuit) {
    RunFrame();
  }
  _lifecycle.AppQuit.Raise();
}

void Application::RunFrame() {
  using Seconds = std::chrono::duration<double>;
  // Limit the frame rate even if PollInput returns early. It does so for each input event, and some mice send 1000 per
  // second.
  std::this_thread::sleep_until(_frameStartTime + Seconds(MinFrameSeconds()));
  double secondsSinceFrameStart = Seconds(Clock::now() - _frameStartTime).count();
  double maxWaitSeconds = std::max(SecondsToNextFrame() - secondsSinceFrameStart, 0.0);
  _screen->PollInput(*this, maxWaitSeconds);
  Clock::time_point previousStartTime = _frameStartTime;
  _frameStartTime = Clock::now();
  Step(Seconds(_frameStartTime - previousStartTime).count());
  Draw();
}

double Application::MinFrameSeconds() { return 1 / GetScope().Get<FrameRate>().maxPerSecond; }

/// Returns the time from the start of this frame to the start of the next. An idle client runs only a few frames per
/// second, but enough to handle the network and files. Input and due timers start the next frame early.
double Application::SecondsToNextFrame() {
  constexpr double MaxIdleFrameSeconds = 0.1;
  bool isNextFrameAwaited = _loop.FrameClock.HasAlarms();
  if (isNextFrameAwaited || !IsIdle()) {
    return MinFrameSeconds();
  }
  double secondsToNextTimer =
      std::min(_loop.RealTime.TimeToNextAlarm(), _loop.GameTime.TimeToNextAlarm() / _loop.TimeScale);
  return std::clamp(secondsToNextTimer, MinFrameSeconds(), MaxIdleFrameSeconds);
}

bool Application::IsIdle() {
  constexpr double SecondsBeforeIdle = 0.5;
  bool hasNothingMoved = _loop.RealTime.Now() > _lastDrawTime + SecondsBeforeIdle;
  return !_isVisible || (hasNothingMoved && !IsFullFrameRateRequested());
}

void Application::Step(double seconds) {
  constexpr double MaxSecondsWithoutTouch = 10 * 60;
  _loop.Step(seconds);
  if (_shouldReset) {
    StartSession();
  }
  FitToScreen();
  // Keep the screen awake at a table, for up to ten minutes without a touch. Only tables request the full frame rate.
  bool isPlayerPresent = _isVisible && _loop.RealTime.Now() < _lastInputTime + MaxSecondsWithoutTouch;
  _screen->KeepAwake(isPlayerPresent && IsFullFrameRateRequested());
}

bool Application::IsFullFrameRateRequested() { return GetScope().Get<FrameRate>().fullRateRequests > 0; }

void Application::Draw() {
  if (!_isVisible) {
    return;
  }
  if (_fullRedrawsLeft > 0) {  // two after a resize, because the first may go to a buffer of the old size
    --_fullRedrawsLeft;
    _session->renderer.Invalidate();
    GetStage().Root().RequestRedraw();
  }
  if (!GetStage().NeedsRedraw()) {
    return;
  }
  DrawStage();
  bool hasChanged = _session->renderer.EndPartialFrame(_screen->BufferAge());
  if (hasChanged) {
    _lastDrawTime = _loop.RealTime.Now();
    _screen->Present();
  }
}

void Application::DrawStage() {
  Rect view = ComputeViewport(_screenSize);
  Point stageSize = GetStage().Root().Size();
  float scale = view.width / stageSize.x;
  float sideWidth = view.x / scale;
  draw::Renderer& renderer = _session->renderer;
  renderer.Begin(_screen->Width(), _screen->Height(), scale, /*background=*/draw::Transparent);
  renderer.PushTransform(draw::Transform::Move({sideWidth, 0}));
  if (sideWidth > 0) {
    DrawSurroundings(sideWidth);
  }
  renderer.PushClip({0, 0, stageSize.x, stageSize.y});
  GetStage().Draw(renderer);
  renderer.Pop();
  renderer.Pop();
}

/// Extends the background of the stage to the areas on both sides, darkened towards the edges of the screen. The stage
/// casts a shadow on them.
void Application::DrawSurroundings(float sideWidth) {
  constexpr Colour Black = draw::Rgb(0);
  constexpr Colour EdgeColour = Black.Faded(0.5f);
  constexpr draw::Shadow Shadow{.blur = 90, .colour = Black.Faded(0.5f)};
  draw::Renderer& renderer = _session->renderer;
  Point stageSize = GetStage().Root().Size();
  PillarboxCanvas backgroundCanvas(renderer, stageSize, sideWidth);
  GetStage().Draw(backgroundCanvas);  // omits everything except the background
  const draw::Box darkLeftEdge{.fill = draw::Fill({EdgeColour, draw::Transparent, EdgeColour, draw::Transparent})};
  const draw::Box darkRightEdge{.fill = draw::Fill({draw::Transparent, EdgeColour, draw::Transparent, EdgeColour})};
  const draw::Box stageWithShadow{.fill = Black, .shadow = Shadow};
  renderer.DrawBox({-sideWidth, 0, sideWidth, stageSize.y}, darkLeftEdge);
  renderer.DrawBox({stageSize.x, 0, sideWidth, stageSize.y}, darkRightEdge);
  renderer.DrawBox({0, 0, stageSize.x, stageSize.y}, stageWithShadow);  // the stage itself is then drawn over the box
}

void Application::OnFinger(device::FingerPhase phase, int finger, float x, float y) {
  _lastInputTime = _loop.RealTime.Now();
  DispatchTouch(GetStage(), phase, finger, {ToViewportX(_screenSize, x), y});
}

void Application::DispatchTouch(Stage& stage, device::FingerPhase phase, int finger, Point position) {
  Point size = stage.Root().Size();
  position = {position.x * size.x, position.y * size.y};
  PointerInput& pointers = stage.GetPointerInput();
  switch (phase) {
    case device::FingerPhase::Down:
      return pointers.Press(position, finger);
    case device::FingerPhase::Move:
      return pointers.Move(position, finger);
    case device::FingerPhase::Up:
      return pointers.Release(position, finger);
    case device::FingerPhase::Cancelled:
      return pointers.Cancel(finger);
  }
}

/// If the pointer is beside the stage, scrolls the content in the middle of the stage.
void Application::OnWheel(float x, float y, float steps) {
  Point size = GetStage().Root().Size();
  float viewportX = ToViewportX(_screenSize, x);
  bool isBesideStage = viewportX < 0 || viewportX > 1;
  if (isBesideStage) {
    viewportX = 0.5f;
  }
  Node* target = GetStage().GetPointerInput().HitTest({viewportX * size.x, y * size.y});
  for (Node* node = target; node; node = node->Parent()) {
    auto* wheelHandler = node->Find<WheelHandler>();
    if (wheelHandler && wheelHandler->OnWheel(steps)) {
      return;
    }
  }
}

/// Handles the back key on release, so that holding it down closes only one view. All other keys act when pressed, and
/// repeat.
void Application::OnKey(device::Key key, bool isDown, bool isShifted) {
  _lastInputTime = _loop.RealTime.Now();
  bool isBack = key == device::Key::Back;
  bool isIgnored = isBack ? isDown : !isDown;
  if (isIgnored) {
    return;
  }
  bool isHandledByKeyboard = GetKeyboard().OnKey(key, isShifted);
  if (isBack && !isHandledByKeyboard) {
    GetScope().Get<ScreensController>().HandleBackButton();
  }
}

/// Cancels all touches when the focus is lost, because the system does not report touches that end in another window.
void Application::OnFocus(bool isFocused) {
  if (!isFocused) {
    GetStage().GetPointerInput().CancelAll();
  }
  _lifecycle.SetFocused(isFocused);
}

void Application::OnQuit() { GetScope().Get<IApplicationServices>().Quit(); }

void Application::OnLowMemory() { GetScope().Get<ApplicationMemoryWatcher>().OnLowMemory(); }

void Application::OnPause(bool isPaused) {
  _isVisible = !isPaused;
  _lifecycle.SetPaused(isPaused);
}

void Application::OnExposed() {
  _isVisible = true;
  _fullRedrawsLeft = 2;
}

void Application::FitToScreen() {
  Point screenSize{static_cast<float>(_screen->Width()), static_cast<float>(_screen->Height())};
  if (_screenSize != screenSize) {
    _screenSize = screenSize;
    _fullRedrawsLeft = 2;
    Rect view = ComputeViewport(screenSize);
    GetStage().Resize(StageSize({view.width, view.height}));
  }
}

}  // namespace client
