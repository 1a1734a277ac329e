#include <iostream>

#include "application.h"
#include "engine/device/links.h"
#include "engine/draw/picture.h"
#include "runtime/crash_handler.h"
#include "tour.h"

using namespace client;

namespace {

void RunInWindow(const Options& options) {
  bool isDomino = options.game == "domino";
  auto window = device::Screen::Window(isDomino ? "Domino" : "Quarn", 540, 960, device::Links::Send(""));
  // Most desktops show the one that `run` names instead.
  if (auto icon = draw::Picture::Load(isDomino ? "made/pictures/tiles.png" : "made/emoji/joker_1f0cf.png")) {
    window->SetIcon(icon->Pixels(), icon->Width(), icon->Height());
  }
  Application app(std::move(window), options);
  app.Run();
}

}  // namespace

int main(int count, char** arguments) {
  Options options;
  try {
    options = Options::Read(count, arguments);
  } catch (const std::exception& problem) {
    std::cerr << problem.what() << '\n';
    return 1;
  }
  if (!options.link.empty()) {
    return device::Links::Send(options.link) ? 0 : 1;
  }
  CrashHandler::Install(Application::ReportsIn(device::Folders::In(options.data, options.game)));
  options.tour.empty() ? RunInWindow(options) : MakeTour(options);
}
