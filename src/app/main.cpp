#include <iostream>

#include "application.h"
#include "engine/device/links.h"
#include "tour.h"

using namespace client;

namespace {

void RunInWindow(const Options& options) {
  Application app(device::Screen::Window(options.game == "domino" ? "Domino" : "Quarn", 540, 960), options);
  app.Run();
}

}  // namespace

int main(int count, char** arguments) {
  try {
    Options options = Options::Read(count, arguments);
    if (!options.link.empty()) {
      return device::Links::Send(options.link) ? 0 : 1;
    }
    options.tour.empty() ? RunInWindow(options) : MakeTour(options);
  } catch (const std::exception& problem) {
    std::cerr << "The client ends: " << problem.what() << '\n';
    return 1;
  }
}
