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

  static bool IsSorted(const Hand& hand) { return std::ranges::is_sorted(hand.Cards(), {}, &Card::GetFace); }

  LogListener log{[](LogLevel, std::string_view line) { ADD_FAILURE() << line; }};
  Application app{draw::Screen::Offscreen(270, 480)};
  Visitor visitor{app};
};

TEST_F(TableTest, EndsWhileCardsFly) {
  for (double seconds : {0.0, 0.05, 0.5, 1.3, 2.2, 2.6}) {
    auto& screen = Make<TableScreen>(app.GetScope());
    visitor.Wait(seconds);
    screen.Destroy();
    visitor.Wait(0.2);
  }
  auto& screen = Make<TableScreen>(app.GetScope());
  visitor.Wait(4);
  visitor.Press(MiddleOf(*screen.Table().OwnHand().Cards()[2]));
  screen.Destroy();
  visitor.Drag({500, 900}, 0.1);  // the finger does not know yet
  visitor.Release();
}

TEST_F(TableTest, CardsGoWhereTheFingerTakesThem) {
  const CardTable& table = Make<TableScreen>(app.GetScope()).Table();
  const Hand& hand = table.OwnHand();
  visitor.Wait(4);
  struct Case {
    Point to;
    double seconds;
    std::size_t left;
  };
  const Case cases[] = {
      {{540, 850}, 0.3, 5},    // laid
      {{540, 1560}, 0.3, 5},   // back into the hand
      {{540, 1250}, 0.05, 4},  // thrown
      {{800, 1500}, 0.3, 4},
  };
  for (const Case& test : cases) {
    ASSERT_TRUE(IsSorted(hand));
    Card& card = *hand.Cards()[1];
    visitor.Press(MiddleOf(card) + Point{-50, 0});
    visitor.Drag(test.to, test.seconds);
    visitor.Release();
    visitor.Wait(1.5);
    EXPECT_EQ(hand.Cards().size(), test.left) << test.to.x << ' ' << test.to.y;
    EXPECT_TRUE(card.IsSettled());
  }
}

TEST_F(TableTest, HandOpensForACardOverIt) {
  const Hand& hand = Make<TableScreen>(app.GetScope()).Table().OwnHand();
  visitor.Wait(4);
  auto gap = [&] {
    visitor.Wait(0.8);
    return MiddleOf(*hand.Cards()[3]).x - MiddleOf(*hand.Cards()[1]).x;
  };
  float closed = gap() / 2;
  visitor.Press(MiddleOf(*hand.Cards()[2]) + Point{-50, 0});
  EXPECT_GT(gap(), 2.2f * closed);
  visitor.Drag({540, 900}, 0.2);
  EXPECT_NEAR(gap(), closed, 5);
  visitor.Drag({300, 1500}, 0.2);
  EXPECT_GT(gap(), 2.2f * closed);
  visitor.Release();
  EXPECT_NEAR(gap(), 2 * closed, 5);
}

}  // namespace

}  // namespace table
