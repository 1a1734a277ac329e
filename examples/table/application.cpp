/*
 * Sets up the scope of the table and drives its frames. Install fills the scope with the user
 * interface, fonts, pictures, templates and views, and the application then takes its stage and
 * the renderer's fonts from there. Each step fits the stage to the screen, advances the loop, and
 * draws only if the stage needs it.
 */
#include "application.h"

namespace table {

namespace {

constexpr float UnitsAcross = 1080;

void AddArt(draw::Fonts& fonts) {
  const std::string folder = "/usr/share/fonts/truetype/";
  fonts.Add({{folder + "manrope/Manrope-SemiBold.ttf", 600},
             {folder + "manrope/Manrope-Bold.ttf", 700},
             {folder + "manrope/Manrope-ExtraBold.ttf", 800}});
  fonts.Add({{folder + "noto/NotoSansSymbols2-Regular.ttf", 600}});
  fonts.Add({{folder + "noto/NotoColorEmoji.ttf", 400}});
  std::map<std::string, Sprite, std::less<>> pictures;
  for (const char* name : {"chip"}) {
    pictures[name] = draw::Picture::Load("made/table/" + std::string(name) + ".png");
  }
  // The function owns the pictures from here on. A name that isn't among them gives null.
  fonts.FindPicture = [pictures = std::move(pictures)](std::string_view name) {
    auto found = pictures.find(name);
    return found == pictures.end() ? nullptr : found->second;
  };
}

void Install(Scope& scope) {
  InstallUi(scope, {"source/examples/table/templates"});
  AddArt(scope.Get<draw::Fonts>());
  scope.Get<Templates>().Add<DominoTable, Pips, Player>();
  RegisterViews<DominoScreen, Tile>(scope);
}

}  // namespace

Application::Application(std::unique_ptr<draw::Screen> screen)
    : _screen(std::move(screen)),
      _scope(Scope::Create("table", Install)),
      _stage(_scope->Get<Stage>()),
      _renderer(_scope->Get<draw::Fonts>()) {}

void Application::Step(double seconds) {
  Point pixels{static_cast<float>(_screen->Width()), static_cast<float>(_screen->Height())};
  // The stage is always 1080 units wide, and its height follows the screen: 540 by 960 pixels give
  // 1080 by 1920 units, drawn at a scale of 0.5.
  _stage.Resize({UnitsAcross, UnitsAcross * pixels.y / pixels.x});
  _loop.Step(seconds);
  if (_stage.NeedsDrawing()) {
    _renderer.Begin(_screen->Width(), _screen->Height(), pixels.x / UnitsAcross, {});
    _stage.Draw(_renderer);
    _renderer.End();
    _screen->Show();
  }
}

}  // namespace table
