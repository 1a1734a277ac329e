/*
 * Draws texts repeatedly with one long-lived renderer and compares the result with that of a new
 * renderer, which has no earlier frames to reuse. Both paint to the same offscreen screen, and the
 * pixels are read back after each frame. The frames that come before a comparison matter, because
 * they bring the cache into the state that is being tested.
 */
#include <gtest/gtest.h>

#include <functional>

#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "test_fonts.h"

using namespace draw;

namespace {

/// Text that does not change is drawn once and cached as a picture. The result must look the same.
class CachedText : public testing::Test {
 protected:
  static constexpr int Side = 512;
  static constexpr int FramesUntilEviction = 70;

  using DrawFunction = std::function<void(Canvas&)>;

  Picture Draw(Renderer& renderer, const DrawFunction& draw) {
    renderer.Begin(Side, Side, 1, Rgb(0x204060));
    draw(renderer);
    renderer.End();
    return TakeScreenshot(*screen);
  }

  // The two frames share one screen, so the first screenshot is taken before the second frame is
  // drawn. The largest difference of a single byte decides, so one wrong pixel is enough to fail.
  void ExpectSameAsUncached(const DrawFunction& draw) {
    Renderer freshRenderer(TestFonts());
    Picture actual = Draw(renderer, draw);
    Picture expected = Draw(freshRenderer, draw);
    int maxDifference = 0;
    for (std::size_t i = 0; i < actual.Pixels().size(); ++i) {
      // The bytes become int before they are subtracted, so 3 - 5 gives -2 and does not wrap
      // round.
      maxDifference = std::max(maxDifference, std::abs(actual.Pixels()[i] - expected.Pixels()[i]));
    }
    constexpr int Tolerance = 10;
    EXPECT_LE(maxDifference, Tolerance);
  }

  /// Draws many frames, and returns how many of them have updated the cache.
  int DrawManyFrames(const DrawFunction& draw) {
    int cacheUpdates = 0;
    for (int i = 0; i < FramesUntilEviction; ++i) {
      Draw(renderer, draw);
      // A frame with one text from the cache counts as one draw call, and a second call is taken
      // as the sign of an update. The count therefore means something for a single text, not for
      // several.
      cacheUpdates += renderer.DrawCalls() > 1 ? 1 : 0;
    }
    return cacheUpdates;
  }

  // Members are built in this order and destroyed in reverse, so the screen exists for the whole
  // life of the renderer.
  std::unique_ptr<Screen> screen = Screen::CreateOffscreen(Side, Side);
  Renderer renderer{TestFonts()};
};

}  // namespace

TEST_F(CachedText, LooksLikeUncachedText) {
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
      // The position and scale are copied because they are gone when the returned function runs.
      // The text and effect outlive it and are held by reference.
      return [&, x, y, scale](Canvas& canvas) {
        canvas.PushTransform(Transform::Move({x, y}) * Transform::Scale(scale));
        canvas.DrawText(text, {0.3f, 0.6f}, effect);
        canvas.Pop();
      };
    };
    // The renderer is kept for the next effect, which must again cause exactly one update: a
    // picture made with another effect cannot be reused.
    EXPECT_EQ(DrawManyFrames(at(100, 100)), 1);
    ExpectSameAsUncached(at(100, 100));
    ExpectSameAsUncached(at(33, 207));
    ExpectSameAsUncached(at(400, -30));
    ExpectSameAsUncached(at(100, 100, 0.8f));
    ExpectSameAsUncached([&](Canvas& canvas) {
      canvas.PushOpacity(0.5f);
      at(100, 100)(canvas);
      canvas.Pop();
    });
  }
}

TEST_F(CachedText, IsEvictedWhenTheTextureIsFull) {
  constexpr int Count = 8;  // only six of them fit
  int cacheUpdates = 0;
  // The loop runs once more than Count: at i = 8, 'A' + 8 % 8 is 'A' again, so the first text
  // returns after seven others.
  for (int i = 0; i <= Count; ++i) {
    std::string letters(12, static_cast<char>('A' + i % Count));
    std::string lines = letters;
    for (int line = 1; line < 8; ++line) {
      lines += "\n" + letters;
    }
    Text text(TestFonts(), lines, {.size = 36});
    auto draw = [&](Canvas& canvas) { canvas.DrawText(text, {80, 55}); };
    cacheUpdates += DrawManyFrames(draw);
    ExpectSameAsUncached(draw);
  }
  EXPECT_EQ(cacheUpdates, Count + 1) << "the first text was evicted, so it must be cached again";
}

TEST_F(CachedText, DoesNotOverwriteOtherTextWhenItsRowIsEvicted) {
  auto makeText = [](char letter, std::size_t lineLength, int lineCount) {
    std::string line(lineLength, letter);
    std::string content = line;
    for (int i = 1; i < lineCount; ++i) {
      content += "\n" + line;
    }
    return Text(TestFonts(), content, {.size = 36});
  };
  Text low = makeText('A', 5, 3);
  Text high[] = {makeText('B', 12, 8), makeText('C', 12, 8), makeText('D', 12, 8), makeText('E', 12, 8)};
  DrawManyFrames([&](Canvas& canvas) {
    canvas.DrawText(low, {80, 55});
    for (const Text& text : high) {
      canvas.DrawText(text, {80, 55});
    }
  });
  // This text is as high as the low one and a letter narrower, while the evicting text has five
  // lines instead of three. They are new to the cache and arrive in the same frames, in which the
  // earlier texts are no longer drawn.
  Text neighbourText = makeText('A', 4, 3);
  Text evictingText = makeText('F', 12, 5);
  auto draw = [&](Canvas& canvas) {
    canvas.DrawText(neighbourText, {80, 55});
    canvas.DrawText(evictingText, {80, 210});
  };
  constexpr int FramesUntilCached = 10;
  for (int i = 0; i < FramesUntilCached; ++i) {
    Draw(renderer, draw);
  }
  ExpectSameAsUncached(draw);
}
