#include <gtest/gtest.h>

#include <cstdlib>
#include <deque>
#include <functional>

#include "any_screen.h"
#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "test_fonts.h"

using namespace draw;

namespace {

constexpr int Size = 64;
constexpr Colour Red = Rgb(0xFF0000);
constexpr Colour Green = Rgb(0x00FF00);
constexpr Colour Blue = Rgb(0x0000FF);

/// A black picture of 64 by 64 pixels to draw on.
class Drawing : public testing::Test {
 protected:
  void Draw(const std::function<void(Canvas&)>& draw, float scale = 1) {
    renderer->Begin(Size, Size, scale, Rgb(0));
    draw(*renderer);
    renderer->End();
    Picture picture = Read(*screen);
    pixels.assign(picture.Pixels().begin(), picture.Pixels().end());
  }

  /// As 0xRRGGBB.
  int At(int x, int y) const {
    const std::uint8_t* pixel = &pixels[static_cast<std::size_t>(y * Size + x) * 4];
    return pixel[0] << 16 | pixel[1] << 8 | pixel[2];
  }

  std::unique_ptr<Screen> screen = Screen::Offscreen(Size, Size);
  std::unique_ptr<Renderer> renderer = std::make_unique<Renderer>(TestFonts());
  std::vector<std::uint8_t> pixels;
};

std::shared_ptr<Picture> Plain(int width, int height, std::array<std::uint8_t, 4> colour) {
  std::vector<std::uint8_t> pixels;
  for (int i = 0; i < width * height; ++i) {
    pixels.insert(pixels.end(), colour.begin(), colour.end());
  }
  return std::make_shared<Picture>(width, height, pixels);
}

}  // namespace

TEST_F(Drawing, KeepsUprightEdgesCrisp) {
  for (float scale : {1.f, 0.667f, 1.333f}) {
    Draw([](Canvas& canvas) { canvas.DrawBox({7.3f, 5.6f, 20.2f, 11.7f}, {.fill = Red}); }, scale);
    for (int y = 0; y < Size; ++y) {
      for (int x = 0; x < Size; ++x) {
        EXPECT_TRUE(At(x, y) == 0 || At(x, y) == 0xFF0000) << x << ' ' << y;
      }
    }
  }
}

TEST_F(Drawing, RoundsAndFrames) {
  Draw([](Canvas& canvas) { canvas.DrawBox({0, 0, 64, 64}, {.fill = Red, .radius = 20, .border = {4, Green}}); });
  EXPECT_EQ(At(2, 2), 0);
  EXPECT_EQ(At(32, 3), 0x00FF00);
  EXPECT_EQ(At(32, 4), 0xFF0000);
  EXPECT_EQ(At(7, 7), 0x00FF00) << "the frame follows the corner";
}

/// Frames are drawn in parts around their empty middle. Where these meet, pixels could be left out or painted twice.
TEST_F(Drawing, ALargeFrameHasNoSeamsHoweverItIsTurned) {
  for (int turn = 0; turn < 90; ++turn) {
    Draw([turn](Canvas& canvas) {
      canvas.PushTransform(Transform::Move({32, 32}) * Transform::Rotate(static_cast<float>(turn)));
      canvas.DrawBox({-50, -100, 320, 320}, {.border = {100, Red.Faded(0.5f)}});
    });
    int middle = At(32, 32);
    for (int y = 0; y < Size; ++y) {
      for (int x = 0; x < Size; ++x) {
        ASSERT_EQ(At(x, y), middle) << x << ' ' << y << ", turned by " << turn;
      }
    }
  }
}

TEST_F(Drawing, Clips) {
  using Steps = std::function<void(Canvas&)>;
  struct Case {
    const char* name;
    Steps push;
    Point inside;
    Point outside;
  };
  const Case cases[] = {
      {"straight", [](Canvas& c) { c.PushClip({10, 10, 20, 20}); }, {10, 29}, {9, 30}},
      {"round", [](Canvas& c) { c.PushClip({10, 10, 40, 40}, Round); }, {16, 17}, {13, 13}},
      {"straight in round",
       [](Canvas& c) {
         c.PushClip({0, 0, 64, 64}, Round);
         c.PushClip({0, 0, 32, 64});
       },
       {31, 2},
       {2, 2}},
      {"round in round",
       [](Canvas& c) {
         c.PushClip({0, 0, 40, 40}, Round);
         c.PushClip({20, 0, 40, 40}, Round);
       },
       {30, 20},
       {16, 20}},
      {"turned",
       [](Canvas& c) {
         c.PushTransform(Transform::Move({32, 32}) * Transform::Rotate(45));
         c.PushClip({-15, -15, 30, 30});
       },
       {32, 13},
       {20, 20}},
  };
  for (const Case& it : cases) {
    Draw([&](Canvas& canvas) {
      it.push(canvas);
      canvas.DrawBox({-200, -200, 400, 400}, {.fill = Red});
    });
    EXPECT_EQ(At(static_cast<int>(it.inside.x), static_cast<int>(it.inside.y)), 0xFF0000) << it.name;
    EXPECT_EQ(At(static_cast<int>(it.outside.x), static_cast<int>(it.outside.y)), 0) << it.name;
  }
}

TEST_F(Drawing, ClipsCornersAloneAtACost) {
  struct Case {
    const char* name;
    Rect place;
    Box box;
    bool isCut;
    int drawCalls;
  };
  const Case cases[] = {
      {"between the corners", {0, 20, 64, 24}, {.fill = Red}, false, 1},
      {"plain", {0, 0, 64, 40}, {.fill = Red}, true, 1},
      {"a gradient", {0, 0, 64, 40}, {.fill = Fill(Red, Rgb(0xFF0001))}, true, 1},
      {"as round", {0, 0, 64, 40}, {.fill = Red, .radius = 20}, true, 1},
      {"less round", {0, 0, 64, 40}, {.fill = Red, .radius = 10}, true, 2},
  };
  for (const Case& it : cases) {
    Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 32, 64}, {.fill = Blue});
      canvas.PushClip({0, 0, 64, 64}, 20);
      canvas.DrawBox(it.place, it.box);
    });
    int top = static_cast<int>(it.place.y);
    EXPECT_EQ(renderer->DrawCalls(), it.drawCalls) << it.name;
    EXPECT_EQ(At(2, top + 2), it.isCut ? 0x0000FF : 0xFF0000) << it.name;
    EXPECT_EQ(At(32, top + 2), 0xFF0000) << it.name;
    EXPECT_EQ(At(2, top + 20), 0xFF0000) << it.name;
  }
  Draw([](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, 20);
    canvas.DrawBox({0, 0, 64, 40}, {.fill = Red, .amount = {0.25f, Amount::Clockwise}});
  });
  EXPECT_EQ(At(50, 14), 0xFF0000);
  EXPECT_EQ(At(50, 26), 0) << "A clock turns around its own centre, not that of the clip.";
  Draw([](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, 20);
    canvas.DrawBox({-16, -16, 80, 80}, {.fill = Fill::Radial(Red, Colour{})});
  });
  EXPECT_NE(At(10, 10), 0);
  EXPECT_EQ(At(2, 2), 0) << "A glow reaches into the corners.";
}

TEST_F(Drawing, ClipsTurnedThings) {
  Draw([](Canvas& canvas) {
    canvas.PushClip({0, 0, 32, 64});
    canvas.PushTransform(Transform::Move({32, 32}) * Transform::Rotate(10));
    canvas.DrawBox({-20, -20, 40, 40}, {.fill = Red});
  });
  EXPECT_EQ(At(31, 32), 0xFF0000);
  EXPECT_EQ(At(32, 32), 0);
}

TEST_F(Drawing, PaintsInOrder) {
  auto large = Plain(600, 600, {0, 0, 255, 255});
  auto small = Plain(8, 8, {0, 255, 0, 255});
  Draw([&](Canvas& canvas) {
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Red});
    canvas.DrawPicture(*large, {0, 0, 48, 64});
    canvas.DrawPicture(*small, {0, 0, 32, 64});
    canvas.DrawPicture(*large, {0, 0, 16, 64});
    canvas.DrawBox({0, 0, 8, 64}, {.fill = Red});
  });
  EXPECT_EQ(At(60, 9), 0xFF0000);
  EXPECT_EQ(At(40, 9), 0x0000FF);
  EXPECT_EQ(At(24, 9), 0x00FF00);
  EXPECT_EQ(At(12, 9), 0x0000FF);
  EXPECT_EQ(At(4, 9), 0xFF0000);
}

TEST_F(Drawing, SparesWhatIsHidden) {
  auto large = Plain(600, 600, {0, 0, 255, 255});  // takes a draw call of its own
  for (float opacity : {1.f, 0.5f}) {
    Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 16, 64}, {.fill = Red});
      canvas.DrawPicture(*large, {16, 16, 32, 32});
      canvas.DrawBox({8, 8, 48, 48}, {.fill = Green.Faded(opacity)});
      canvas.DrawBox({24, 24, 8, 8}, {.fill = Red});
    });
    EXPECT_EQ(renderer->DrawCalls(), opacity == 1 ? 1 : 3);
    EXPECT_EQ(At(4, 32), 0xFF0000) << "beside it";
    EXPECT_EQ(At(40, 32) == 0x00FF00, opacity == 1);
    EXPECT_EQ(At(28, 28), 0xFF0000) << "above it";
  }
}

TEST_F(Drawing, ShowsAnAmount) {
  struct Case {
    Amount::Way way;
    int there;  // of the quarters from the top left one clockwise, as bits
  };
  auto picture = Plain(8, 8, {255, 0, 0, 255});
  for (auto [way, there] : {Case{Amount::Right, 0b1001}, {Amount::Up, 0b1100}, {Amount::Clockwise, 0b0110}}) {
    for (bool isPicture : {false, true}) {
      Draw([&](Canvas& canvas) {
        Amount half{0.5f, way};
        isPicture ? canvas.DrawPicture(*picture, {0, 0, 64, 64}, {.amount = half})
                  : canvas.DrawBox({0, 0, 64, 64}, {.fill = Red, .amount = half});
      });
      int shown = (At(16, 16) > 0) | (At(48, 16) > 0) << 1 | (At(48, 48) > 0) << 2 | (At(16, 48) > 0) << 3;
      EXPECT_EQ(shown, there) << way;
    }
  }
  Draw([&](Canvas& canvas) {
    canvas.PushTransform(Transform::Move({32, 32.75f}) * Transform::Rotate(90));
    canvas.DrawBox({-20, -20, 40, 40}, {.fill = Red, .amount = {0.5f, Amount::Clockwise}});
    canvas.Pop();
  });
  EXPECT_NEAR(At(45, 32) >> 16, 64, 2) << "it is as smooth where it begins";
  EXPECT_NEAR(At(20, 32) >> 16, 64, 2) << "as where it ends";
}

TEST_F(Drawing, MultipliesOpacity) {
  Draw([](Canvas& canvas) {
    canvas.PushOpacity(0.5f);
    canvas.PushOpacity(0.5f);
    canvas.DrawBox({0, 0, 32, 64}, {.fill = White});
    canvas.Pop();
    canvas.DrawBox({32, 0, 32, 64}, {.fill = White});
  });
  EXPECT_NEAR(At(10, 10) & 255, 64, 1);
  EXPECT_NEAR(At(40, 10) & 255, 128, 1);
}

/// Red on a white ground, half faded.
TEST_F(Drawing, FadesGroupsAsOnePicture) {
  auto draw = [](Canvas& canvas) {
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Blue});
    canvas.PushTransform(Transform::Move({8, 8}));
    canvas.PushClip({0, 0, 48, 48}, Round);
    canvas.PushOpacity(0.5f);
    canvas.PushGroup();
    canvas.DrawBox({-8, -8, 64, 64}, {.fill = White});
    canvas.PushGroup(0.5f);
    canvas.DrawBox({0, 0, 24, 48}, {.fill = White});
    canvas.DrawBox({0, 0, 24, 48}, {.fill = Red});
    canvas.Pop();
    canvas.Pop();
    canvas.Pop();
    canvas.Pop();
    canvas.DrawBox({40, 40, 8, 8}, {.fill = Green});
  };
  for (int frame = 0; frame < 2; ++frame) {  // whose layers are clean again
    Draw(draw);
    EXPECT_EQ(At(2, 2), 0x0000FF);
    EXPECT_EQ(At(10, 10), 0x0000FF) << "the clip around it holds";
    EXPECT_NEAR(At(40, 32) >> 16, 128, 1);
    EXPECT_NEAR(At(20, 32) >> 16, 128, 1);
    EXPECT_NEAR(At(20, 32) >> 8 & 255, 64, 1) << "nothing shines through the red";
    EXPECT_EQ(At(50, 50), 0x00FF00) << "what comes after is where it belongs";
  }
}

TEST_F(Drawing, MasksCutTheirGroup) {
  auto half = Plain(8, 8, {128, 128, 128, 128});
  Draw([&](Canvas& canvas) {
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Blue});
    canvas.PushGroup();
    canvas.DrawBox({8, 0, 56, 64}, {.fill = Red});
    canvas.PushMask();
    canvas.DrawBox({0, 0, 32, 64}, {.fill = White, .radius = Round});
    canvas.DrawPicture(*half, {32, 0, 16, 32});
    canvas.Pop();
    canvas.Pop();
  });
  EXPECT_EQ(At(4, 32), 0x0000FF) << "a mask shows nothing itself";
  EXPECT_EQ(At(16, 32), 0xFF0000);
  EXPECT_EQ(At(30, 2), 0x0000FF);
  EXPECT_NEAR(At(40, 16) >> 16, 128, 1);
  EXPECT_EQ(At(40, 48), 0x0000FF);
  EXPECT_EQ(At(60, 32), 0x0000FF);
}

TEST_F(Drawing, ShowsPicturesThatAreDrawn) {
  int frames = 0;
  Picture inner(16, 16, [](Canvas& canvas) { canvas.DrawBox({0, 0, 8, 16}, {.fill = Green}); });
  Picture wheel(128, 128, [&](Canvas& canvas) {
    ++frames;
    canvas.PushClip({0, 0, 128, 64}, 1);
    canvas.DrawBox({0, 0, 64, 200}, {.fill = Red});
    canvas.DrawPicture(inner, {64, 0, 64, 64});
    canvas.Pop();
  });
  Draw([&](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, 2);
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Blue});
    canvas.DrawPicture(wheel, {0, 0, 32, 32});
    canvas.DrawPicture(wheel, {32, 32, 32, 32});
  });
  for (int corner : {0, 32}) {
    EXPECT_EQ(At(corner + 8, corner + 8), 0xFF0000);
    EXPECT_EQ(At(corner + 20, corner + 8), 0x00FF00);
    EXPECT_EQ(At(corner + 28, corner + 8), 0x0000FF) << "clear where nothing is drawn";
    EXPECT_EQ(At(corner + 8, corner + 24), 0x0000FF) << "its top is the top";
  }
  EXPECT_EQ(frames, 1);
}

TEST_F(Drawing, StretchesTheMiddleOfNineParts) {
  auto frame = Plain(12, 12, {0, 0, 255, 255});
  std::vector<std::uint8_t> pixels(frame->Pixels().begin(), frame->Pixels().end());
  for (std::size_t corner : {0u, 11u, 132u, 143u}) {
    pixels[corner * 4] = 255;
  }
  frame->SetPixels(pixels);
  Draw([&](Canvas& canvas) { canvas.DrawPicture(*frame, {0, 0, 64, 64}, {.slice = 4}); });
  for (int x : {0, 63}) {
    for (int y : {0, 63}) {
      EXPECT_EQ(At(x, y), 0xFF00FF);
    }
  }
  EXPECT_EQ(At(2, 2), 0x0000FF) << "the corners keep their size";
  EXPECT_EQ(At(32, 32), 0x0000FF);

  Draw([&](Canvas& canvas) {
    canvas.DrawPicture(*frame, {0, 0, 64, 64}, {.radius = Round, .amount = {0.5f}, .slice = 4});
  });
  EXPECT_EQ(At(2, 2), 0) << "the whole is round";
  EXPECT_EQ(At(30, 32), 0x0000FF);
  EXPECT_EQ(At(34, 32), 0) << "half of the whole is there";
}

TEST_F(Drawing, ShowsNothingOfWhatHasNoSize) {
  auto picture = Plain(8, 8, {255, 0, 0, 255});
  Draw([&](Canvas& canvas) {
    canvas.DrawBox({10, 0, 0, 64}, {.fill = Red});
    canvas.DrawPicture(*picture, {20, 0, 20, 0});
    canvas.DrawBox({30, 0, 30, 64}, {.fill = Red, .amount = {0}});
    canvas.PushTransform(Transform::Scale(0));
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Red, .shadow = {{}, 10, White}});
    canvas.DrawText(Text(TestFonts(), "Play", {}), {});
  });
  EXPECT_TRUE(std::ranges::all_of(pixels, [](int value) { return value == 0 || value == 255; }));
  EXPECT_EQ(std::ranges::count(pixels, 255), Size * Size) << "only the opacity";
}

TEST_F(Drawing, FollowsPicturesThatChange) {
  for (int size : {8, 256, 600}) {  // the second is shown small
    auto film = Plain(size, size, {255, 0, 0, 255});
    Draw([&](Canvas& canvas) { canvas.DrawPicture(*film, {0, 0, 64, 64}, {.tint = White}); });
    EXPECT_EQ(At(32, 32), 0xFF0000);
    film->SetPixels(Plain(size, size, {0, 255, 0, 255})->Pixels());
    Draw([&](Canvas& canvas) { canvas.DrawPicture(*film, {0, 0, 64, 64}, {.tint = White}); });
    EXPECT_EQ(At(32, 32), 0x00FF00);
  }
}

/// What is only shown small takes less room. Nobody is to notice, neither then nor when it is shown large.
TEST_F(Drawing, ShowsPicturesAsSharpAfterAnotherSize) {
  constexpr int side = 2 * Size;
  std::vector<std::uint8_t> stripes;
  for (int i = 0; i < side * side; ++i) {
    auto light = static_cast<std::uint8_t>(i % 4 < 2 ? 0 : i % side * 2);
    stripes.insert(stripes.end(), {light, light, 0, 255});
  }
  Picture picture(side, side, stripes);
  Text emoji(TestFonts(), "🦊", {.size = 50});
  const std::function<void(Canvas&)> things[] = {
      [&](Canvas& canvas) { canvas.DrawPicture(picture, {0, 0, Size, Size}); },
      [&](Canvas& canvas) { canvas.DrawText(emoji, {}); }};
  for (const auto& thing : things) {
    auto look = [&](float scale) {
      Draw(thing, scale);
      return pixels;
    };
    auto large = look(1);
    auto small = look(0.5f);
    renderer = std::make_unique<Renderer>(TestFonts());
    auto isNear = [](int a, int b) { return std::abs(a - b) <= 2; };
    EXPECT_TRUE(std::ranges::equal(look(0.5f), small, isNear));
    EXPECT_EQ(look(1), large);
  }
}

TEST_F(Drawing, HasRoomForAnyNumberOfPictures) {
  // More than the atlas holds, in one frame: each is shown before its place goes to another.
  constexpr int Count = 100;
  constexpr int Odd = 319;  // or halves of them would do
  std::vector<std::shared_ptr<Picture>> all;
  for (int i = 0; i < Count; ++i) {
    all.push_back(Plain(Odd, Odd, {static_cast<std::uint8_t>(i), 0, 255, 255}));
  }
  for (int frame = 0; frame < 2; ++frame) {
    Draw([&](Canvas& canvas) {
      for (int i = 0; i < Count; ++i) {
        canvas.DrawPicture(*all[static_cast<std::size_t>(i)], {i % 10 * 6.f, i / 10 * 6.f, 6, 6});
      }
    });
    for (int i = 0; i < Count; ++i) {
      EXPECT_EQ(At(i % 10 * 6 + 3, i / 10 * 6 + 3), i << 16 | 255);
    }
  }
}

TEST_F(Drawing, HasRoomForAnyNumberOfClips) {
  Draw([&](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, Round);
    for (int i = 0; i < 600; ++i) {
      canvas.PushClip({0, 0, 40, 64}, 8);
      canvas.DrawBox({0, 0, 64, 64}, {.fill = i == 599 ? Green : Red});
      canvas.Pop();
    }
    canvas.DrawBox({48, 0, 16, 64}, {.fill = Blue});
  });
  EXPECT_EQ(At(32, 32), 0x00FF00);
  EXPECT_EQ(At(42, 32), 0);
  EXPECT_EQ(At(56, 32), 0x0000FF);
  EXPECT_EQ(At(62, 2), 0) << "the outer clip still holds";
}

TEST_F(Drawing, GradientsHaveNoBands) {
  // Six steps of blue over 64 rows: with bands, whole rows would have the same colour.
  Draw([](Canvas& canvas) { canvas.DrawBox({0, 0, 64, 64}, {.fill = {Rgb(0x101E33), Rgb(0x101E39)}}); });
  for (int y = 0; y < Size; ++y) {
    float sum = 0;
    for (int x = 0; x < Size; ++x) {
      sum += static_cast<float>(At(x, y) & 255);
    }
    EXPECT_NEAR(sum / Size, 0x33 + 6 * (static_cast<float>(y) + 0.5f) / Size, 0.2f) << y;
  }
}

TEST_F(Drawing, ShadowsFadeOutwards) {
  Draw([](Canvas& canvas) { canvas.DrawBox({16, 16, 32, 32}, {.shadow = {{0, 4}, 16, White}}); });
  int last = 256;
  for (int y : {36, 52, 56, 60}) {
    int now = At(32, y) & 255;
    EXPECT_LT(now, last);
    last = now;
  }
  EXPECT_NEAR(At(32, 52) & 255, 116, 4) << "as a Gaussian blur has it at the edge";
  EXPECT_GT(At(32, 50), At(32, 17)) << "it lies lower";
}

TEST(Transform, GoesThereAndBack) {
  const Transform tilted{0.8f, 0.1f, -0.2f, 0.7f, 30, 20, 0.002f, -0.001f};
  const Transform flat = Transform::Move({5, 9}) * Transform::Rotate(30) * Transform::Scale(2, 3);
  for (const Transform& outer : {tilted, flat}) {
    for (const Transform& inner : {tilted, flat}) {
      Point point{12, -7};
      Point seen = (outer * inner)(point);
      EXPECT_NEAR(seen.x, outer(inner(point)).x, 0.001);
      EXPECT_NEAR(seen.y, outer(inner(point)).y, 0.001);
      EXPECT_NEAR((outer * inner).Inverse()(seen).x, point.x, 0.001);
      EXPECT_NEAR((outer * inner).Inverse()(seen).y, point.y, 0.001);
    }
  }
}

/// The right side is farther away, so the middle lies right of the middle of the picture on the screen.
TEST_F(Drawing, SeesDepth) {
  const Transform tilted{1.4f, 0.2f, 0, 1, 4, 8, 0.025f, 0};
  const Rect place{0, 0, 40, 40};
  std::vector<std::uint8_t> halves;
  for (int i = 0; i < 64 * 64; ++i) {
    halves.insert(halves.end(), {std::uint8_t(i % 64 < 32 ? 255 : 0), std::uint8_t(i % 64 < 32 ? 0 : 255), 0, 255});
  }
  Picture picture(64, 64, halves);
  const std::function<void(Canvas&)> halfRed[] = {
      [&](Canvas& canvas) { canvas.DrawPicture(picture, place); },
      [&](Canvas& canvas) {
        canvas.DrawBox(place, {.fill = Green});
        canvas.PushClip({0, 0, 20, 40});
        canvas.DrawBox(place, {.fill = Red});
        canvas.Pop();
      },
  };
  for (const auto& draw : halfRed) {
    Draw([&](Canvas& canvas) {
      canvas.PushTransform(tilted);
      draw(canvas);
      canvas.Pop();
    });
    for (float y : {4.f, 20.f, 36.f}) {
      for (auto [x, colour] :
           {std::pair{-2.f, 0}, {2.f, 0xFF0000}, {17.f, 0xFF0000}, {23.f, 0x00FF00}, {37.f, 0x00FF00}, {44.f, 0}}) {
        Point pixel = tilted({x, y});
        EXPECT_EQ(At(static_cast<int>(pixel.x), static_cast<int>(pixel.y)), colour) << x << ' ' << y;
      }
    }
  }
}

TEST_F(Drawing, WritesText) {
  Text text(TestFonts(), "I🟥", {.size = 40, .colour = Green});
  Draw([&](Canvas& canvas) { canvas.DrawText(text, {2, 2}); });
  Rect letter{2 + text.Glyphs()[0].origin.x, 12, text.Glyphs()[1].origin.x, 32};
  EXPECT_EQ(At(static_cast<int>(letter.Centre().x), 28), 0x00FF00);
  EXPECT_GT(At(static_cast<int>(letter.Right()) + 24, 28) >> 16, 200) << "the emoji is red";
  EXPECT_EQ(At(32, 60), 0);

  Draw([&](Canvas& canvas) { canvas.DrawText(Text(TestFonts(), "I", {.size = 60}), {20, 0}, {.tint = {Red, Blue}}); });
  int x = 20 + static_cast<int>(Text(TestFonts(), "I", {.size = 60}).Size().x / 2);
  EXPECT_GT(At(x, 25) >> 16, At(x, 55) >> 16) << "the gradient goes over the letter";
  EXPECT_LT(At(x, 25) & 255, At(x, 55) & 255);

  Draw([&](Canvas& canvas) {
    canvas.DrawText(Text(TestFonts(), "I", {.size = 60, .colour = Red}), {20, 0}, {.outline = {4, Green}});
  });
  int left = 0;
  while (left < Size && At(left, 40) != 0x00FF00) {
    ++left;
  }
  EXPECT_EQ(At(x, 40), 0xFF0000);
  EXPECT_EQ(At(left + 2, 40), 0x00FF00);
  EXPECT_NE(At(left + 5, 40), 0x00FF00) << "it is as wide as it is to be";
  Draw([&](Canvas& canvas) {
    canvas.DrawText(Text(TestFonts(), "O", {.size = 60}), {2, -8}, {.outline = {50, Green}});
  });
  EXPECT_EQ(At(3, 3), 0) << "it still has the shape of the letter";
}

/// Each part is compared with the whole frame. A window may have several frames, which it shows in turn.
TEST_F(Drawing, PaintsWhereSomethingHasChanged) {
  Painter::ComparesParts = true;
  for (std::size_t age : {1, 2}) {
    auto picture = Plain(8, 8, {255, 0, 0, 255});
    Text text(TestFonts(), "Ready", {.size = 20});
    float x = 4;
    float clip = 60;
    bool isUnder = false;
    std::optional<float> group;
    auto drawBox = [&] {
      renderer->DrawBox({x, 20, 16, 16}, {.fill = Green, .radius = 4, .shadow = {{2, 2}, 4, White}});
    };
    auto draw = [&] {
      if (isUnder) {
        drawBox();
      }
      renderer->PushClip({2, 2, clip, 60}, 10);
      renderer->DrawPicture(*picture, {0, 16, 30, 30});
      renderer->DrawText(text, {2, 34});
      renderer->Pop();
      if (group) {
        renderer->PushGroup(*group);
        renderer->DrawBox({40, 40, 8, 8}, {.fill = Blue});
        renderer->Pop();
      }
      if (!isUnder) {
        drawBox();
      }
    };
    const std::pair<std::function<void()>, bool> changes[] = {
        {[] {}, true},
        {[] {}, false},
        {[&] { x = 30; }, true},
        {[&] { x = 10; }, true},
        {[&] { isUnder = true; }, true},
        {[&] { clip = 20; }, true},
        {[&] { picture->SetPixels(std::vector<std::uint8_t>(256, 255)); }, true},
        {[&] { text.Set(TestFonts(), "Go", {.size = 20}); }, true},
        {[] {}, false},
        {[&] { group = 0.5f; }, true},
        {[&] { group.reset(); }, true},
        {[&] { x = 4; }, true},
    };
    std::deque<Texture> frames;
    for (std::size_t i = 0; i < age; ++i) {
      frames.emplace_back(Size, Size, false);
    }
    std::size_t shown = 0;
    renderer = std::make_unique<Renderer>(TestFonts());
    for (const auto& [change, hasChanged] : changes) {
      change();
      glBindFramebuffer(GL_FRAMEBUFFER, frames[shown % age].Framebuffer());
      renderer->Begin(Size, Size, 1, Rgb(0));
      draw();
      EXPECT_EQ(renderer->EndPart(shown < age ? 0 : static_cast<int>(age)), hasChanged);
      shown += hasChanged ? 1 : 0;
    }
  }
  Painter::ComparesParts = false;
}

/// Things of all kinds lie anywhere. One after the other makes way for another, on a screen that keeps what it likes.
TEST(Changes, LeaveNothingBehind) {
  constexpr int Side = 600;
  constexpr int Things = 40;
  using Thing = std::function<void(Canvas&)>;
  AnyScreen screen(Side, Side);
  Renderer renderer(TestFonts());
  core::Random random(1);
  auto any = [&](float least, float most) { return random.Number(least, most); };
  auto isOneOf = [&](int count) { return random.Integer(0, count) == 0; };
  auto anyPlace = [&] { return Rect{any(-60, 20), any(-60, 20), any(10, 90), any(10, 90)}; };
  auto anyColour = [&] { return Colour{any(0, 1), any(0, 1), any(0, 1), isOneOf(2) ? 1 : any(0, 1)}; };
  auto small = Plain(9, 9, {255, 0, 0, 255});
  auto large = Plain(340, 340, {0, 0, 255, 255});
  auto anyShape = [&]() -> Thing {
    Rect place = anyPlace();
    Colour colour = anyColour();
    switch (random.Integer(0, 3)) {
      case 0:
        return [=, picture = isOneOf(2) ? small : large, amount = isOneOf(2) ? any(0, 1) : 1](Canvas& canvas) {
          canvas.DrawPicture(*picture, place, {.tint = colour, .radius = 5, .amount = {amount, Amount::Clockwise}});
        };
      case 1:
        return [=, text = std::make_shared<Text>(TestFonts(), "Play 🦊", TextStyle{.size = any(8, 40)})](
                   Canvas& canvas) { canvas.DrawText(*text, {place.x, place.y}, {.tint = colour}); };
      default:
        Box box{.fill = {colour, anyColour()}, .radius = any(0, 20), .border = {any(0, 3), anyColour()}};
        box.shadow = {{any(-5, 5), 3}, any(0, 20), isOneOf(2) ? colour : Clear};
        if (isOneOf(4)) {  // it may hide others
          place = {place.x, place.y, 3 * place.width, 3 * place.height};
        }
        return [=](Canvas& canvas) { canvas.DrawBox(place, box); };
    }
  };
  auto anyThing = [&]() -> Thing {
    Transform plane = Transform::Move({any(-20, Side), any(-20, Side)});
    if (isOneOf(2)) {
      plane = plane * Transform::Rotate(any(0, 360)) * Transform::Scale(any(0.4f, 2));
      plane.xDepth = isOneOf(2) ? any(-0.004f, 0.004f) : 0;
    }
    return [=, shape = anyShape(), clip = anyPlace(), inner = anyPlace(), turn = isOneOf(2) ? any(0, 90) : 0,
            isClipped = isOneOf(2)](Canvas& canvas) {
      canvas.PushTransform(plane);
      canvas.PushClip(isClipped ? clip : Rect{-Side, -Side, 2 * Side, 2 * Side}, 10);
      canvas.PushTransform(Transform::Rotate(turn));
      canvas.PushClip(isClipped ? inner : Rect{-Side, -Side, 2 * Side, 2 * Side});
      shape(canvas);
      for (int i = 0; i < 4; ++i) {
        canvas.Pop();
      }
    };
  };
  Painter::ComparesParts = true;
  std::vector<Thing> things;
  std::ranges::generate_n(std::back_inserter(things), Things, anyThing);
  for (int frame = 0; frame < 300; ++frame) {
    renderer.Begin(Side, Side, 1, Rgb(0x204060));
    for (const Thing& thing : things) {
      thing(renderer);
    }
    if (renderer.EndPart(screen.Age())) {
      screen.Show();
    }
    auto changed = static_cast<std::size_t>(random.Integer(0, Things));
    if (isOneOf(4)) {
      std::swap(things[changed], things.front());
    } else if (!isOneOf(4)) {
      things[changed] = anyThing();
    }
  }
  Painter::ComparesParts = false;
}

/// A light that turns behind a dialog costs nothing where the dialog is. What can be seen through is no such dialog.
TEST(Changes, AreNotPaintedWhereABoxHidesThem) {
  constexpr int Side = 400;
  const Rect place{100, 100, 180, 180};
  struct Case {
    const char* name;
    Box box;
    bool isSeen;
    float opacity = 1;
    float turn = 0;
    float clip = 0;  // its radius
  };
  const Case cases[] = {
      {"opaque", {.fill = Red}, false},
      {"round, with a border", {.fill = Red, .radius = 30, .border = {4, Green.Faded(0.5f)}}, false},
      {"as round as its clip", {.fill = Red}, false, 1, 0, 30},
      {"a circle", {.fill = Red, .radius = Round}, true},
      {"cut to a circle", {.fill = Red}, true, 1, 0, 90},
      {"one corner is clear", {.fill = Fill({Red, Red, Red, Red.Faded(0.9f)})}, true},
      {"faded", {.fill = Red}, true, 0.5f},
      {"turned", {.fill = Red}, true, 1, 30},
      {"a part of a clock", {.fill = Red, .amount = {0.9f, Amount::Clockwise}}, true},
  };
  auto screen = Screen::Offscreen(Side, Side);
  Painter::ComparesParts = true;
  for (const Case& it : cases) {
    Renderer renderer(TestFonts());
    float opacity = it.opacity;
    auto draw = [&](Colour behind) {
      renderer.Begin(Side, Side, 1, Rgb(0));
      renderer.DrawBox(place.Inset(20), {.fill = behind});
      renderer.PushOpacity(opacity);
      renderer.PushClip(it.clip > 0 ? place : Rect{0, 0, Side, Side}, it.clip);
      renderer.PushTransform(Transform::Move(place.Centre()) * Transform::Rotate(it.turn));
      renderer.DrawBox({-90, -90, 180, 180}, it.box);
      for (int i = 0; i < 3; ++i) {
        renderer.Pop();
      }
      return renderer.EndPart(1);
    };
    draw(Green);
    EXPECT_EQ(draw(Blue), it.isSeen) << it.name;
    opacity = it.opacity / 2;
    EXPECT_TRUE(draw(Blue)) << it.name << ": what has changed behind it comes to light";
  }
  Painter::ComparesParts = false;
}

/// What lies under a light is kept as one picture after a while, until it changes.
TEST_F(Drawing, PaintsALightOverWhatRests) {
  Painter::ComparesParts = true;
  auto light = Plain(8, 8, {255, 255, 0, 255});
  renderer = std::make_unique<Renderer>(TestFonts());
  for (int frame = 0; frame < 45; ++frame) {
    renderer->Begin(Size, Size, 1, Rgb(0x102030));
    for (int i = 0; i < 3; ++i) {
      renderer->DrawBox({0, 0, Size, Size}, {.fill = (frame < 30 ? Green : Red).Faded(0.3f), .radius = 8});
    }
    renderer->PushTransform(Transform::Move({Size / 2, Size / 2}) * Transform::Rotate(static_cast<float>(frame)));
    renderer->DrawPicture(*light, {-40, -40, 80, 80}, {.tint = White.Faded(0.25f)});
    renderer->Pop();
    renderer->DrawBox({20, 20, 24, 24}, {.fill = Blue});
    EXPECT_TRUE(renderer->EndPart(frame == 0 ? 0 : 1));
  }
  Painter::ComparesParts = false;
}

TEST(Screen, AWindowShowsTheSame) {
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  std::vector<std::uint8_t> pictures[2];
  for (bool isWindow : {false, true}) {
    auto screen = isWindow ? Screen::Window("Test", 200, 100) : Screen::Offscreen(200, 100);
    Renderer renderer(TestFonts());
    renderer.Begin(screen->Width(), screen->Height(), 1, Rgb(0x101E33));
    renderer.DrawBox({10, 10, 150, 60}, {.fill = {Red, Blue}, .radius = 20, .shadow = {{0, 4}, 16, White}});
    renderer.DrawText(Text(TestFonts(), "Play 🦊", {}), {20, 20});
    renderer.End();
    std::ranges::copy(Read(*screen).Pixels(), std::back_inserter(pictures[isWindow]));
    screen->Show();
  }
  EXPECT_EQ(pictures[0], pictures[1]);
}
