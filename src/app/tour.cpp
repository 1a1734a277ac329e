#include "tour.h"

#include <fmt/format.h>

#include "visitor.h"

namespace client {

void MakeTour(const Options& options) {
  std::filesystem::create_directories(options.tour);
  Application app(device::Screen::Offscreen(1080, 1920), options);
  Visitor visitor(app);
  auto save = [&, count = 0](std::string_view name) mutable {
    visitor.SavePicture(fmt::format("{}/{:02}-{}.png", options.tour, ++count, name));
  };
  visitor.Wait(0.5);
  save("start");
  visitor.WaitFor("Player");
  save("lobby");
}

}  // namespace client
