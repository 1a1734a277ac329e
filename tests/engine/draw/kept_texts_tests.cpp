/*
 * Checks that a text which stays on screen may be replaced by a stored picture without a visible
 * change and without being painted again and again. The fixture's renderer lives through a whole
 * test and gathers stored texts, while each comparison draws the same frame with a fresh renderer
 * that has stored nothing yet. Extra paintings are recognised by their additional draw calls.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "test_fonts.h"

using namespace draw;

namespace {

/// Texts that stay are painted once as pictures, which nobody must see.
class TextsThatStay : public testing::Test {
 protected:
  static constexpr int Side = 512;
  static constexpr int Long = 70;  // frames, until others may take the place of what is kept

  using Drawing = std::function<void(Canvas&)>;

  Picture Draw(Renderer& renderer, const Drawing& draw) {
    renderer.Begin(Side, Side, 1, Rgb(0x204060));
    draw(renderer);
    renderer.End();
    return Read(*screen);
  }

  // Both renderers draw to the same screen, so `Draw` must read the first result back before the
  // second drawing replaces it.
  void ExpectAsNew(const Drawing& draw) {
    Renderer other(TestFonts());
    Picture is = Draw(renderer, draw);
    Picture should = Draw(other, draw);
    int most = 0;
    for (std::size_t i = 0; i < is.Pixels().size(); ++i) {
      most = std::max(most, std::abs(is.Pixels()[i] - should.Pixels()[i]));
    }
    // The limit applies to each colour or alpha value by itself, on the scale from 0 to 255, and
    // not to a sum over the pixel.
    constexpr int Unseen = 10;
    EXPECT_LE(most, Unseen);
  }

  /// Gives how many frames painted something besides.
  int DrawLong(const Drawing& draw) {
    int paintings = 0;
    for (int i = 0; i < Long; ++i) {
      Draw(renderer, draw);
      // These drawings fit into one draw call, so a second one means that a text was painted into
      // its stored picture during this frame.
      paintings += renderer.DrawCalls() > 1 ? 1 : 0;
    }
    return paintings;
  }

  std::unique_ptr<Screen> screen = Screen::Offscreen(Side, Side);
  Renderer renderer{TestFonts()};
};

}  // namespace

TEST_F(TextsThatStay, LookLikeTheirLetters) {
  const TextEffect effects[] = {
      {},
      {.tint = {Rgb(0xFF0000), Rgb(0x0000FF)}},
      {.shadow = {{2, 4}, 6, Rgb(0, 0.5f)}},
      {.outline = {2, Rgb(0x00FF00)}},
  };
  Text text(TestFonts(), "Players 🦊 <b>play</b><br><color=#FFC84A80>g g g</color>", {.size = 40, .isRich = true});
  for (const TextEffect& effect : effects) {
    SCOPED_TRACE(&effect - effects);
    auto at = [&](float x, float y, float scale = 1) {
      return [&, x, y, scale](Canvas& canvas) {
        canvas.PushTransform(Transform::Move({x, y}) * Transform::Scale(scale));
        canvas.DrawText(text, {0.3f, 0.6f}, effect);
        canvas.Pop();
      };
    };
    EXPECT_EQ(DrawLong(at(100, 100)), 1);
    ExpectAsNew(at(100, 100));
    // The stored picture comes from the text at 100, 100. It must also fit at other places, cut
    // off by the upper edge, scaled and faded.
    ExpectAsNew(at(33, 207));
    ExpectAsNew(at(400, -30));
    ExpectAsNew(at(100, 100, 0.8f));
    ExpectAsNew([&](Canvas& canvas) {
      canvas.PushOpacity(0.5f);
      at(100, 100)(canvas);
      canvas.Pop();
    });
  }
}

TEST_F(TextsThatStay, MakeWayForOthers) {
  constexpr int Count = 8;  // of which six have room
  int paintings = 0;
  // The loop runs once more than there are texts: for i = 8, 8 % 8 is 0, so the letter A returns.
  // Its picture is gone by then, which makes nine paintings for eight texts.
  for (int i = 0; i <= Count; ++i) {
    std::string letters(12, static_cast<char>('A' + i % Count));
    std::string lines = letters;
    for (int line = 1; line < 8; ++line) {
      lines += "\n" + letters;
    }
    Text text(TestFonts(), lines, {.size = 36});
    auto draw = [&](Canvas& canvas) { canvas.DrawText(text, {80, 55}); };
    paintings += DrawLong(draw);
    ExpectAsNew(draw);
  }
  EXPECT_EQ(paintings, Count + 1) << "the first one had to make way, and came again";
}

TEST_F(TextsThatStay, AreNotPaintedOverOthersWhenTheirRowMakesWay) {
  auto make = [](char letter, std::size_t letters, int lines) {
    std::string line(letters, letter);
    std::string all = line;
    for (int i = 1; i < lines; ++i) {
      all += "\n" + line;
    }
    return Text(TestFonts(), all, {.size = 36});
  };
  Text low = make('A', 5, 3);
  Text high[] = {make('B', 12, 8), make('C', 12, 8), make('D', 12, 8), make('E', 12, 8)};
  DrawLong([&](Canvas& canvas) {
    canvas.DrawText(low, {80, 55});
    for (const Text& text : high) {
      canvas.DrawText(text, {80, 55});
    }
  });
  // With four letters instead of five, this text is slightly narrower than `low` and has the same
  // three lines, while the next one is wide and of a height between `low` and the high texts.
  Text fitsBesideLow = make('A', 4, 3);
  Text needsItsRow = make('F', 12, 5);
  auto draw = [&](Canvas& canvas) {
    canvas.DrawText(fitsBesideLow, {80, 55});
    canvas.DrawText(needsItsRow, {80, 210});
  };
  constexpr int UntilTheyStay = 10;
  for (int i = 0; i < UntilTheyStay; ++i) {
    Draw(renderer, draw);
  }
  ExpectAsNew(draw);
}
