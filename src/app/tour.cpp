#include "tour.h"

#include <fmt/format.h>

#include "lobby/table/table_widget.h"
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
  visitor.Wait(1);
  save("lobby");
  visitor.WaitFor("·");  // the rules of a table
  visitor.WaitForPictures();
  save("tables");
  for (const char* option : {"players", "throw-in", "public"}) {
    visitor.Tap(visitor.Find(option));
  }
  visitor.Tap(visitor.Find("Play"));
  save("other-rules");
  visitor.Press(app.GetStage().Root().FindBelow<Slider>()->GetNode());
  visitor.Drag({240, 0}, 0.5);
  save("stake");
  visitor.Release();
  visitor.Wait(1);
  visitor.WaitForPictures();
  save("tables-for-that-stake");
  visitor.Press(app.GetStage().Root().FindBelow<TableWidget>()->GetNode());
  visitor.Drag({0, -700}, 0.3);
  visitor.Release();
  visitor.Wait(1);
  save("end-of-the-list");
  visitor.Tap(*app.GetStage().Root().FindBelow("goUp"));
  visitor.Wait(1);
  app.OnKey(device::Key::Back, false, false);
  visitor.Wait(0.5);
  save("leaving");
  visitor.Tap(visitor.Find("No"));
}

}  // namespace client
