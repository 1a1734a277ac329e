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
  visitor.Wait(0.1);
  save("start");
  visitor.WaitFor("Player");
  visitor.WaitFor("Collect");
  save("first-chips");
  visitor.Tap(visitor.Find("Collect"));
  visitor.Wait(1);
  save("lobby");
  visitor.Tap(visitor.Find("⚙️"));
  save("settings");
  app.OnKey(device::Key::Back, false, false);
  visitor.WaitFor("·");  // the rules of a table
  visitor.WaitForPictures();
  save("tables");
  for (const char* option : {"players", "throw-in"}) {
    visitor.Tap(visitor.Find(option));
  }
  save("other-rules");
  visitor.Press(app.GetStage().Root().FindBelow<Slider>()->GetNode());
  visitor.Drag({240, 0}, 0.5);
  save("stake");
  visitor.Release();
  visitor.Wait(1);
  visitor.WaitForPictures();
  save("tables-for-that-stake");
  visitor.Press(app.GetStage().Root());
  visitor.Drag({0, -700}, 0.3);
  visitor.Release();
  visitor.Wait(1);
  save("end-of-the-list");
  visitor.Press(app.GetStage().Root());
  visitor.Drag({0, 900}, 0.1);
  visitor.Release();
  visitor.Wait(1);
  app.OnKey(device::Key::Back, false, false);
  visitor.Wait(0.5);
  save("leaving");
  visitor.Tap(visitor.Find("No"));
  visitor.WaitFor("Play");
  visitor.Press(app.GetStage().Root().FindBelow<Slider>()->GetNode());
  visitor.Drag({-900, 0}, 0.5);
  visitor.Release();
  visitor.Tap(visitor.Find("Play"));
  visitor.WaitFor("Ready");
  visitor.WaitForPictures();
  save("others-have-come");
  visitor.Tap(visitor.Find("Ready"));
  visitor.WaitForPictures();
  save("dealing");
  for (int i = 0; i < 5; ++i) {
    visitor.WaitForPictures();
  }
  save("game");
}

}  // namespace client
