#include "engine/scene/recorder.h"
#include "engine/ui/text_field.h"
#include "view_test.h"

namespace client {

namespace {

/// Draws every widget in all states. Fails if a widget looks the same when pressed, disabled or focused, or if it is
/// too small for a finger.
TEST_F(ViewTest, WidgetsShowEachOfTheirStates) {
  Node& gallery = MakeNode(*scope, "Gallery", stage->Root());
  loop.Step(1 / 60.0);
  const auto& cells = gallery.Children()[0]->Children();
  auto drawCell = [&](const Node& cell) {
    Run(0.4);
    Recorder recorder;
    cell.Draw(recorder);
    return recorder.Take();
  };
  for (std::size_t i = 4; i < cells.size(); i += 4) {
    const Node& cell = *cells[i];
    auto& control = *cell.FindInTree<Control>();
    SCOPED_TRACE(std::string(cell.Name()) + " in row " + std::to_string(i / 4));
    EXPECT_GE(control.GetNode().Size(Width), 88);
    EXPECT_GE(control.GetNode().Size(Height), 88);
    std::string normal = drawCell(cell);
    control.OnPress({});
    EXPECT_NE(drawCell(cell), normal);
    control.OnRelease({});
    control.SetInteractable(false);
    EXPECT_NE(drawCell(cell), normal);
    control.SetInteractable(true);
    control.OnFocus(true);
    EXPECT_NE(drawCell(cell), normal);
    control.OnFocus(false);
    EXPECT_EQ(drawCell(cell), normal);
    if (auto* toggle = cell.Find<Toggle>()) {
      bool wasOn = toggle->IsOn();
      Tap(cell);
      EXPECT_NE(toggle->IsOn(), wasOn);
      EXPECT_NE(drawCell(cell), normal);
      Tap(cell);
    }
    cells[i + 1]->FindInTree<Control>()->OnPress({});
    cells[i + 3]->FindInTree<Control>()->OnFocus(true);
  }
  Run(0.4);
  SaveScreenshot("gallery");
}

}  // namespace

}  // namespace client
