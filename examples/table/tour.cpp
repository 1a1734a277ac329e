#include "tour.h"

#include "visitor.h"

namespace table {

void MakeTour(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  Application app(draw::Screen::Offscreen(720, 1280));
  Visitor visitor(app);
  auto save = [&, count = 0](const std::string& name) mutable {
    std::string number = std::to_string(100 + ++count).substr(1);
    draw::Read(app.GetScreen()).Save(folder / (number + "-" + name + ".png"));
  };
  const CardTable& table = Make<TableScreen>(app.GetScope()).Table();
  visitor.Wait(0.62);
  save("deal");
  visitor.Wait(2.2);
  save("attack");
  visitor.Wait(1);
  save("rest");

  auto own = [&](std::size_t i) { return MiddleOf(*table.OwnHand().Cards()[i]) + Point{-40, 0}; };
  visitor.Press(own(2));
  visitor.Wait(0.2);
  save("lifted");
  visitor.Drag({620, 1180}, 0.25);
  save("dragged");
  visitor.Drag({420, 870}, 0.2);
  visitor.Release();
  visitor.Wait(0.8);
  save("covered");
  visitor.Press(own(3));
  visitor.Drag({700, 1000}, 0.12);
  visitor.Release();
  visitor.Wait(0.1);
  save("thrown");
  visitor.Wait(0.8);
  save("laid");
  visitor.Press({540, 1190});
  visitor.Release();
  visitor.Wait(0.55);
  save("beaten");

  app.GetStage().Root().DestroyChildren();
  const DominoTable& domino = Make<DominoScreen>(app.GetScope()).Table();
  visitor.Wait(1.3);
  save("domino-begins");
  visitor.Wait(3);
  visitor.Press(MiddleOf(*domino.Own()[1]));
  visitor.Wait(0.3);
  save("domino");
  visitor.Drag({500, 1200}, 0.2);
  save("domino-dragged");
}

}  // namespace table
