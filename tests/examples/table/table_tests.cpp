/*
 * Plays the domino example offscreen through a simulated visitor, who waits, presses, drags and
 * releases like a person. The fixture fails a test on any logged line and, when the test ends, on
 * any node or unfinished task that is left over.
 */
#include <gtest/gtest.h>

#include "examples/table/visitor.h"

namespace table {

namespace {

class TableTest : public testing::Test {
 protected:
  ~TableTest() override {
    app.GetStage().Root().DestroyChildren();
    visitor.Wait(0.1);
    EXPECT_TRUE(app.GetStage().Root().Children().empty());
    EXPECT_EQ(Loop::Current().Unfinished().size(), 0u);
  }

  // Declared before the app and so destroyed after it, which means that lines logged while the app
  // shuts down count as failures too.
  LogListener log{[](LogLevel, std::string_view line) { ADD_FAILURE() << line; }};
  Application app{draw::Screen::Offscreen(270, 480)};
  Visitor visitor{app};
};

TEST_F(TableTest, EndsWhileTilesFly) {
  for (double seconds : {0.0, 0.05, 0.5, 1.3}) {
    auto& screen = Make<DominoScreen>(app.GetScope());
    visitor.Wait(seconds);
    screen.Destroy();
    visitor.Wait(0.2);
  }
  auto& screen = Make<DominoScreen>(app.GetScope());
  visitor.Wait(4);
  visitor.Press(MiddleOf(*screen.Table().Own()[2]));
  screen.Destroy();
  visitor.Drag({500, 900}, 0.1);  // the finger does not know yet
  visitor.Release();
}

TEST_F(TableTest, TilesGoWhereTheFingerTakesThem) {
  const DominoTable& table = Make<DominoScreen>(app.GetScope()).Table();
  visitor.Wait(4);
  ASSERT_EQ(table.Own().size(), 5u);
  struct Case {
    Point to;
    double seconds;
    std::size_t left;
  };
  const Case cases[] = {
      {{540, 850}, 0.3, 4},    // laid
      {{540, 1560}, 0.3, 4},   // back into the hand
      {{540, 1250}, 0.05, 3},  // thrown
  };
  // The cases share one table, so `left` carries over: five tiles, four after one is laid, still
  // four after one returns, and three after the throw.
  for (const Case& test : cases) {
    // Taken before the gesture, because the same index may name another tile once this one has
    // left the hand.
    Tile& tile = *table.Own()[1];
    visitor.Press(MiddleOf(tile));
    visitor.Drag(test.to, test.seconds);
    visitor.Release();
    visitor.Wait(1.5);
    EXPECT_EQ(table.Own().size(), test.left) << test.to.x << ' ' << test.to.y;
    EXPECT_TRUE(tile.IsSettled());
  }
}

}  // namespace

}  // namespace table
