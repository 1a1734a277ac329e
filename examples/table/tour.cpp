/*
 * Takes the domino screen through a press and a drag on an offscreen screen, and saves a picture
 * at three moments.
 */
#include "tour.h"

#include "visitor.h"

namespace table {

void MakeTour(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  Application app(draw::Screen::Offscreen(720, 1280));
  Visitor visitor(app);
  auto save = [&, count = 0](const std::string& name) mutable {
    // Pads to two digits: the first picture gives 101, without its first digit "01".
    std::string number = std::to_string(100 + ++count).substr(1);
    draw::Read(app.GetScreen()).Save(folder / (number + "-" + name + ".png"));
  };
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
