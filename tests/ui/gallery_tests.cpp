#include "engine/scene/recorder.h"
#include "engine/ui/text_field.h"
#include "ui_test.h"

namespace client {

namespace {

/// Draws every widget in all its looks. A widget that looks the same when pressed, disabled or focused is a fault, and
/// so is one that is too small for a finger.
TEST_F(UiTest, WidgetsShowWhatIsDoneToThem) {
  Node& gallery = MakeNode(*scope, "Gallery", stage->Root());
  loop.Step(1 / 60.0);
  const auto& cells = gallery.Children()[0]->Children();
  auto look = [&](const Node& cell) {
    Run(0.4);
    Recorder recorder;
    cell.Draw(recorder);
    return recorder.Take();
  };
  for (std::size_t i = 4; i < cells.size(); i += 4) {
    const Node& cell = *cells[i];
    auto& control = *cell.FindBelow<Control>();
    SCOPED_TRACE(std::string(cell.Name()) + " in row " + std::to_string(i / 4));
    EXPECT_GE(control.GetNode().Size(Width), 88);
    EXPECT_GE(control.GetNode().Size(Height), 88);
    std::string normal = look(cell);
    control.OnPress({});
    EXPECT_NE(look(cell), normal);
    control.OnRelease({});
    control.SetInteractable(false);
    EXPECT_NE(look(cell), normal);
    control.SetInteractable(true);
    control.OnFocus(true);
    EXPECT_NE(look(cell), normal);
    control.OnFocus(false);
    EXPECT_EQ(look(cell), normal);
    if (auto* toggle = cell.Find<Toggle>()) {
      bool wasOn = toggle->IsOn();
      Tap(cell);
      EXPECT_NE(toggle->IsOn(), wasOn);
      EXPECT_NE(look(cell), normal);
      Tap(cell);
    }
    cells[i + 1]->FindBelow<Control>()->OnPress({});
    cells[i + 3]->FindBelow<Control>()->OnFocus(true);
  }
  Run(0.4);
  Photograph("gallery");
}

}  // namespace

}  // namespace client
