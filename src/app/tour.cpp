#include "tour.h"

#include <fmt/format.h>

#include "clock_screen.h"
#include "visitor.h"

namespace client {

void MakeTour(const Options& options) {
  std::filesystem::create_directories(options.tour);
  Application app(device::Screen::Offscreen(1080, 1920), options);
  Visitor visitor(app);
  auto save = [&, count = 0](std::string_view name) mutable {
    visitor.SavePicture(fmt::format("{}/{:02}-{}.png", options.tour, ++count, name));
  };
  Make<ClockScreen>(app.GetScope());
  visitor.WaitFor(":");
  save("time");
  visitor.Press(visitor.Find("Ask again"));
  save("pressed-button");
  visitor.Release();
  visitor.WaitFor(":");
  save("time-again");
}

}  // namespace client
