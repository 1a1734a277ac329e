#include <iostream>

#include "application.h"
#include "engine/device/deep_links.h"
#include "engine/draw/picture.h"
#include "runtime/crash_handler.h"
#include "tour.h"

using namespace client;

namespace {

void RunInWindow(const Options& options) {
  bool isDomino = options.game == "domino";
  auto window = device::Screen::OpenWindow(isDomino ? "Domino" : "Quarn", 540, 960);
  // Most desktops ignore this icon and use the one from the .desktop file that `run` installs.
  if (auto icon = draw::Picture::Load(isDomino ? "made/pictures/tiles.png" : "made/emoji/joker_1f0cf.png")) {
    window->SetIcon(icon->UnpremultipliedPixels(), icon->Width(), icon->Height());
  }
  Application app(std::move(window), options);
  app.Run();
}

}  // namespace

int main(int count, char** arguments) {
  Options options;
  try {
    options = Options::Read(count, arguments);
  } catch (const std::exception& exception) {
    std::cerr << exception.what() << '\n';
    return 1;
  }
  if (!options.link.empty()) {
    int receiverCount = device::DeepLinks::Send(options.link);  // without a running client, the link is lost
    return receiverCount > 0 ? 0 : 1;
  }
  CrashHandler::Install(Application::GetReportsFolder(device::Folders::CreateIn(options.data, options.game)));
  if (options.tourFolder.empty()) {
    RunInWindow(options);
  } else {
    RunTour(options);  // plays by itself, and saves screenshots
  }
}
