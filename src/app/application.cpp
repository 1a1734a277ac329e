#include "application.h"

#include "install_client.h"

namespace client {

Application::Application(std::unique_ptr<draw::Screen> screen, const Options& options)
    : _screen(std::move(screen)),
      _scope(Scope::Create("client", [&](Scope& scope) { InstallClient(scope, options); })),
      _stage(_scope->Get<Stage>()),
      _renderer(_scope->Get<draw::Fonts>()) {
  FitToScreen();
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

void Application::FitToScreen() {
  Point pixels{static_cast<float>(_screen->Width()), static_cast<float>(_screen->Height())};
  if (_pixels != pixels) {
    _pixels = pixels;
    _stage.Resize({UnitsAcross, UnitsAcross * pixels.y / pixels.x});
    _stage.Root().MarkPicture();
  }
}

}  // namespace client
