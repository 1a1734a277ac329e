#include "application.h"

#include <chrono>

#include "install_client.h"

namespace client {

namespace {

using Clock = std::chrono::steady_clock;

constexpr double FrameSeconds = 1 / 60.0;

}  // namespace

Application::Application(std::unique_ptr<device::Screen> screen, const Options& options)
    : _screen(std::move(screen)),
      _scope(Scope::Create("client",
                           [&](Scope& scope) {
                             scope.Existing(_lifecycle);
                             InstallClient(scope, options);
                           })),
      _stage(_scope->Get<Stage>()),
      _renderer(_scope->Get<draw::Fonts>()) {
  FitToScreen();
}

void Application::Run() {
  for (Clock::time_point last = Clock::now(); !_isOver;) {
    std::chrono::duration<double> passed = Clock::now() - last;
    _screen->TakeInput(*this, std::max(FrameSeconds - passed.count(), 0.0));
    Clock::time_point now = Clock::now();
    Step(std::chrono::duration<double>(now - last).count());
    last = now;
  }
  _lifecycle.AppQuit.Raise();
}

void Application::Step(double seconds) {
  _loop.Step(seconds);
  FitToScreen();
  if (_stage.NeedsDrawing()) {
    _renderer.Begin(_screen->Width(), _screen->Height(), _pixels.x / UnitsAcross, {});
    _stage.Draw(_renderer);
    _renderer.End();
    _screen->Show();
  }
}

void Application::OnFinger(device::FingerPhase phase, int finger, float x, float y) {
  Point size = _stage.Root().Size();
  Point place{x * size.x, y * size.y};
  Pointers& pointers = _stage.GetPointers();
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

void Application::FitToScreen() {
  Point pixels{static_cast<float>(_screen->Width()), static_cast<float>(_screen->Height())};
  if (_pixels != pixels) {
    _pixels = pixels;
    _stage.Resize({UnitsAcross, UnitsAcross * pixels.y / pixels.x});
    _stage.Root().MarkPicture();
  }
}

}  // namespace client
