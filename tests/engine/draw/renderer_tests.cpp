/*
 * Draws small scenes, reads the screen back and compares single pixels, draw calls or whole
 * frames. The fixture starts each drawing on black and copies the result, which `PixelAt` then
 * looks up. The later tests end their frames with `EndPartialFrame` instead, which takes the age
 * of the buffer, or 0 if its content is unknown, and tells whether there is something new to show.
 * They switch on `Painter::ShouldVerifyPartialFrames` for that time, which is shared by all
 * painters and therefore has to be switched off again at the end.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <deque>
#include <functional>

#include "engine/draw/picture.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "random_buffer_screen.h"
#include "test_fonts.h"

using namespace draw;

namespace {

constexpr int Size = 64;
constexpr Colour Red = Rgb(0xFF0000);
constexpr Colour Green = Rgb(0x00FF00);
constexpr Colour Blue = Rgb(0x0000FF);

/// Draws on a black picture of 64 by 64 pixels.
class Drawing : public testing::Test {
 protected:
  // The pixels are copied out of the screenshot, so they remain until the next call replaces them.
  // A different scale changes the size of the shapes but not that of the screen.
  void Draw(const std::function<void(Canvas&)>& draw, float scale = 1) {
    renderer->Begin(Size, Size, scale, Rgb(0));
    draw(*renderer);
    renderer->End();
    Picture picture = TakeScreenshot(*screen);
    pixels.assign(picture.Pixels().begin(), picture.Pixels().end());
  }

  /// Returns the colour as 0xRRGGBB.
  int PixelAt(int x, int y) const {
    // Rows follow each other from the top, with four bytes a pixel: the pixel at 2, 1 starts at
    // byte (64 + 2) * 4 = 264. Its alpha value is left out of the result.
    const std::uint8_t* pixel = &pixels[static_cast<std::size_t>(y * Size + x) * 4];
    return pixel[0] << 16 | pixel[1] << 8 | pixel[2];
  }

  // Members are created in this order and destroyed in the reverse one, so the screen is there
  // before the renderer and outlives it.
  std::unique_ptr<Screen> screen = Screen::CreateOffscreen(Size, Size);
  std::unique_ptr<Renderer> renderer = std::make_unique<Renderer>(TestFonts());
  std::vector<std::uint8_t> pixels;
};

std::shared_ptr<Picture> MakePlainPicture(int width, int height, std::array<std::uint8_t, 4> colour) {
  std::vector<std::uint8_t> pixels;
  for (int i = 0; i < width * height; ++i) {
    pixels.insert(pixels.end(), colour.begin(), colour.end());
  }
  return std::make_shared<Picture>(width, height, pixels);
}

}  // namespace

TEST_F(Drawing, KeepsAxisAlignedEdgesCrisp) {
  for (float scale : {1.f, 0.667f, 1.333f}) {
    Draw([](Canvas& canvas) { canvas.DrawBox({7.3f, 5.6f, 20.2f, 11.7f}, {.fill = Red}); }, scale);
    for (int y = 0; y < Size; ++y) {
      for (int x = 0; x < Size; ++x) {
        // The edges lie between pixels, such as the left one at 7.3. They must move to whole
        // pixels, since blending them would give a darker red, which is neither of the two allowed
        // colours.
        EXPECT_TRUE(PixelAt(x, y) == 0 || PixelAt(x, y) == 0xFF0000) << x << ' ' << y;
      }
    }
  }
}

TEST_F(Drawing, DrawsRoundedCornersAndBorders) {
  Draw([](Canvas& canvas) { canvas.DrawBox({0, 0, 64, 64}, {.fill = Red, .radius = 20, .border = {4, Green}}); });
  EXPECT_EQ(PixelAt(2, 2), 0);
  EXPECT_EQ(PixelAt(32, 3), 0x00FF00);
  EXPECT_EQ(PixelAt(32, 4), 0xFF0000);
  // The corner is a circle of radius 20 around 20, 20. The middle of this pixel is about 17.7 away
  // from there, between the inner side of the border at 16 and its outer side at 20.
  EXPECT_EQ(PixelAt(7, 7), 0x00FF00) << "the border must follow the rounded corner";
}

/// Borders are drawn in parts around their empty middle. Where the parts meet, pixels could be missing or drawn twice.
TEST_F(Drawing, ARotatedLargeBorderHasNoSeams) {
  for (int degrees = 0; degrees < 90; ++degrees) {
    Draw([degrees](Canvas& canvas) {
      canvas.PushTransform(Transform::Move({32, 32}) * Transform::Rotate(static_cast<float>(degrees)));
      // The empty middle of this border starts at x = 50, while the corners of the screen are only
      // about 45 away from the turning point. So the border covers the whole screen at every
      // angle, and as it is half transparent, parts that overlap would show as brighter pixels.
      canvas.DrawBox({-50, -100, 320, 320}, {.border = {100, Red.Faded(0.5f)}});
    });
    int middle = PixelAt(32, 32);
    for (int y = 0; y < Size; ++y) {
      for (int x = 0; x < Size; ++x) {
        ASSERT_EQ(PixelAt(x, y), middle) << x << ' ' << y << ", rotated by " << degrees;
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
  // The points lie close to the edges. The straight clip ends before column and row 30, so 29 is
  // still inside. The round one is a circle of radius 20 around 30, 30: the first point is about
  // 18 away from its centre, the second one about 23.
  const Case cases[] = {
      {"straight", [](Canvas& c) { c.PushClip({10, 10, 20, 20}); }, {10, 29}, {9, 30}},
      {"round", [](Canvas& c) { c.PushClip({10, 10, 40, 40}, MaxRadius); }, {16, 17}, {13, 13}},
      {"straight in round",
       [](Canvas& c) {
         // The second point lies within the straight clip but in the corner that the round one
         // cuts off, so the inner clip must not replace the outer one.
         c.PushClip({0, 0, 64, 64}, MaxRadius);
         c.PushClip({0, 0, 32, 64});
       },
       {31, 2},
       {2, 2}},
      {"round in round",
       [](Canvas& c) {
         // The circles have their centres at 20, 20 and 40, 20. The first point lies in both of
         // them, the second one in the first circle only.
         c.PushClip({0, 0, 40, 40}, MaxRadius);
         c.PushClip({20, 0, 40, 40}, MaxRadius);
       },
       {30, 20},
       {16, 20}},
      {"rotated",
       [](Canvas& c) {
         // Turned by 45 degrees, the square reaches about 21 pixels up from its centre. The first
         // point is below that tip. The second lies beside the slanted edge, though it is within
         // the square's bounding box.
         c.PushTransform(Transform::Move({32, 32}) * Transform::Rotate(45));
         c.PushClip({-15, -15, 30, 30});
       },
       {32, 13},
       {20, 20}},
  };
  for (const Case& it : cases) {
    Draw([&](Canvas& canvas) {
      it.push(canvas);
      // The box is much larger than the screen, so that it covers the clip in the rotated case as
      // well.
      canvas.DrawBox({-200, -200, 400, 400}, {.fill = Red});
    });
    EXPECT_EQ(PixelAt(static_cast<int>(it.inside.x), static_cast<int>(it.inside.y)), 0xFF0000) << it.name;
    EXPECT_EQ(PixelAt(static_cast<int>(it.outside.x), static_cast<int>(it.outside.y)), 0) << it.name;
  }
}

TEST_F(Drawing, ClipsRoundCornersWithFewDrawCalls) {
  struct Case {
    const char* name;
    Rect rect;
    Box box;
    bool isCut;
    int drawCalls;
  };
  // The draw calls include the blue box, so a count of 1 means that the clipped box was drawn
  // together with it. The clip is round in the rows 0 to 20 and 44 to 64, so the first box, in
  // between, loses nothing. A box with its own smaller radius has corners of another shape than
  // the clip, and that costs a second call.
  const Case cases[] = {
      {"between the corners", {0, 20, 64, 24}, {.fill = Red}, false, 1},
      {"plain", {0, 0, 64, 40}, {.fill = Red}, true, 1},
      {"a gradient", {0, 0, 64, 40}, {.fill = Fill(Red, Rgb(0xFF0001))}, true, 1},
      {"with the same radius", {0, 0, 64, 40}, {.fill = Red, .radius = 20}, true, 1},
      {"with a smaller radius", {0, 0, 64, 40}, {.fill = Red, .radius = 10}, true, 2},
  };
  for (const Case& it : cases) {
    Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 32, 64}, {.fill = Blue});
      canvas.PushClip({0, 0, 64, 64}, 20);
      canvas.DrawBox(it.rect, it.box);
    });
    int top = static_cast<int>(it.rect.y);
    EXPECT_EQ(renderer->DrawCalls(), it.drawCalls) << it.name;
    EXPECT_EQ(PixelAt(2, top + 2), it.isCut ? 0x0000FF : 0xFF0000) << it.name;
    EXPECT_EQ(PixelAt(32, top + 2), 0xFF0000) << it.name;
    EXPECT_EQ(PixelAt(2, top + 20), 0xFF0000) << it.name;
  }
  Draw([](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, 20);
    // The centre of the box is at 32, 20 and that of the clip at 32, 32. The first quarter of a
    // clockwise fill is at the top right, so the pixel at 50, 26 is filled only if the wrong
    // centre is used.
    canvas.DrawBox({0, 0, 64, 40}, {.fill = Red, .fillAmount = {0.25f, FillAmount::Clockwise}});
  });
  EXPECT_EQ(PixelAt(50, 14), 0xFF0000);
  EXPECT_EQ(PixelAt(50, 26), 0) << "A clockwise fill must turn around the centre of its shape, not of the clip.";
  Draw([](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, 20);
    canvas.DrawBox({-16, -16, 80, 80}, {.fill = Fill::Radial(Red, Colour{})});
  });
  EXPECT_NE(PixelAt(10, 10), 0);
  EXPECT_EQ(PixelAt(2, 2), 0) << "The gradient must not reach into the clipped corners.";
}

TEST_F(Drawing, ClipsRotatedShapes) {
  Draw([](Canvas& canvas) {
    // The clip is pushed before the rotation and therefore stays upright, with its edge between
    // the columns 31 and 32.
    canvas.PushClip({0, 0, 32, 64});
    canvas.PushTransform(Transform::Move({32, 32}) * Transform::Rotate(10));
    canvas.DrawBox({-20, -20, 40, 40}, {.fill = Red});
  });
  EXPECT_EQ(PixelAt(31, 32), 0xFF0000);
  EXPECT_EQ(PixelAt(32, 32), 0);
}

TEST_F(Drawing, PaintsInOrder) {
  auto large = MakePlainPicture(600, 600, {0, 0, 255, 255});
  auto small = MakePlainPicture(8, 8, {0, 255, 0, 255});
  Draw([&](Canvas& canvas) {
    // Each shape covers less of the left side than the one before, which leaves five strips to
    // test. The large picture comes before and after the small one, so drawing the shapes sorted
    // by their picture would put one strip in the wrong colour.
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Red});
    canvas.DrawPicture(*large, {0, 0, 48, 64});
    canvas.DrawPicture(*small, {0, 0, 32, 64});
    canvas.DrawPicture(*large, {0, 0, 16, 64});
    canvas.DrawBox({0, 0, 8, 64}, {.fill = Red});
  });
  EXPECT_EQ(PixelAt(60, 9), 0xFF0000);
  EXPECT_EQ(PixelAt(40, 9), 0x0000FF);
  EXPECT_EQ(PixelAt(24, 9), 0x00FF00);
  EXPECT_EQ(PixelAt(12, 9), 0x0000FF);
  EXPECT_EQ(PixelAt(4, 9), 0xFF0000);
}

TEST_F(Drawing, SkipsHiddenShapes) {
  auto large = MakePlainPicture(600, 600, {0, 0, 255, 255});  // needs its own draw call
  for (float opacity : {1.f, 0.5f}) {
    Draw([&](Canvas& canvas) {
      canvas.DrawBox({0, 0, 16, 64}, {.fill = Red});
      canvas.DrawPicture(*large, {16, 16, 32, 32});
      canvas.DrawBox({8, 8, 48, 48}, {.fill = Green.Faded(opacity)});
      canvas.DrawBox({24, 24, 8, 8}, {.fill = Red});
    });
    // The opaque green box hides the large picture completely, and without that picture the rest
    // fits into one call. At half opacity the picture must be drawn, which separates the shapes
    // before it from those after it.
    EXPECT_EQ(renderer->DrawCalls(), opacity == 1 ? 1 : 3);
    EXPECT_EQ(PixelAt(4, 32), 0xFF0000) << "the shape beside the covering one must stay visible";
    EXPECT_EQ(PixelAt(40, 32) == 0x00FF00, opacity == 1);
    EXPECT_EQ(PixelAt(28, 28), 0xFF0000) << "the shape above the covering one must stay visible";
  }
}

TEST_F(Drawing, DrawsPartialFills) {
  struct Case {
    FillAmount::Direction direction;
    int filledQuarters;  // one bit for each quarter, clockwise from the top left
  };
  auto picture = MakePlainPicture(8, 8, {255, 0, 0, 255});
  // The lowest bit stands for the top left quarter. A half fill to the right leaves the left side,
  // 0b1001, one upwards the lower side, 0b1100, and one clockwise the right side, 0b0110.
  for (auto [direction, filledQuarters] :
       {Case{FillAmount::Right, 0b1001}, {FillAmount::Up, 0b1100}, {FillAmount::Clockwise, 0b0110}}) {
    for (bool isPicture : {false, true}) {
      Draw([&](Canvas& canvas) {
        FillAmount half{0.5f, direction};
        isPicture ? canvas.DrawPicture(*picture, {0, 0, 64, 64}, {.fillAmount = half})
                  : canvas.DrawBox({0, 0, 64, 64}, {.fill = Red, .fillAmount = half});
      });
      int visibleQuarters =
          (PixelAt(16, 16) > 0) | (PixelAt(48, 16) > 0) << 1 | (PixelAt(48, 48) > 0) << 2 | (PixelAt(16, 48) > 0) << 3;
      EXPECT_EQ(visibleQuarters, filledQuarters) << direction;
    }
  }
  Draw([&](Canvas& canvas) {
    // The rotation turns the cut into a horizontal line at y = 32.75. Row 32 is then covered for a
    // quarter of its height, which gives 255 / 4, or about 64.
    canvas.PushTransform(Transform::Move({32, 32.75f}) * Transform::Rotate(90));
    canvas.DrawBox({-20, -20, 40, 40}, {.fill = Red, .fillAmount = {0.5f, FillAmount::Clockwise}});
    canvas.Pop();
  });
  EXPECT_NEAR(PixelAt(45, 32) >> 16, 64, 2) << "the start of the fill must be antialiased";
  EXPECT_NEAR(PixelAt(20, 32) >> 16, 64, 2) << "the end of the fill must be antialiased";
}

TEST_F(Drawing, MultipliesOpacity) {
  Draw([](Canvas& canvas) {
    canvas.PushOpacity(0.5f);
    canvas.PushOpacity(0.5f);
    canvas.DrawBox({0, 0, 32, 64}, {.fill = White});
    // Only the inner opacity ends here, so the first box is drawn with 0.25, or about 64 of 255,
    // and the second one with 0.5, or about 128.
    canvas.Pop();
    canvas.DrawBox({32, 0, 32, 64}, {.fill = White});
  });
  EXPECT_NEAR(PixelAt(10, 10) & 255, 64, 1);
  EXPECT_NEAR(PixelAt(40, 10) & 255, 128, 1);
}

TEST_F(Drawing, FadesGroupsAsOnePicture) {
  auto draw = [](Canvas& canvas) {
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Blue});
    canvas.PushTransform(Transform::Move({8, 8}));
    canvas.PushClip({0, 0, 48, 48}, MaxRadius);
    canvas.PushOpacity(0.5f);
    canvas.PushGroup();
    canvas.DrawBox({-8, -8, 64, 64}, {.fill = White});
    canvas.PushGroup(0.5f);
    canvas.DrawBox({0, 0, 24, 48}, {.fill = White});
    // At 20, 32, the inner group is red, as red hides the white box. At half opacity over the
    // white of the outer group, it becomes 255, 128, 128, and at half opacity over blue, red is
    // 128 and green 64.
    canvas.DrawBox({0, 0, 24, 48}, {.fill = Red});
    canvas.Pop();
    canvas.Pop();
    canvas.Pop();
    canvas.Pop();
    // The four calls before this one end both groups, the opacity and the clip, but not the shift
    // by 8, 8. So the box appears at 48, 48, in a corner that the clip would have cut off.
    canvas.DrawBox({40, 40, 8, 8}, {.fill = Green});
  };
  for (int frame = 0; frame < 2; ++frame) {  // the second frame reuses the layers, which must be clean
    Draw(draw);
    EXPECT_EQ(PixelAt(2, 2), 0x0000FF);
    EXPECT_EQ(PixelAt(10, 10), 0x0000FF) << "the outer clip must still apply";
    EXPECT_NEAR(PixelAt(40, 32) >> 16, 128, 1);
    EXPECT_NEAR(PixelAt(20, 32) >> 16, 128, 1);
    EXPECT_NEAR(PixelAt(20, 32) >> 8 & 255, 64, 1) << "the white shape must not show through the red one";
    EXPECT_EQ(PixelAt(50, 50), 0x00FF00) << "later shapes must be in the right place";
  }
}

TEST_F(Drawing, MasksCutTheirGroup) {
  // Colours are already multiplied by alpha here, so this is white at half opacity.
  auto half = MakePlainPicture(8, 8, {128, 128, 128, 128});
  Draw([&](Canvas& canvas) {
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Blue});
    canvas.PushGroup();
    canvas.DrawBox({8, 0, 56, 64}, {.fill = Red});
    // What follows, up to the next `Pop`, is not shown but decides how much of the group remains.
    // The rounded box keeps the group fully, the picture keeps half of it, and where the mask is
    // empty the blue background stays.
    canvas.PushMask();
    canvas.DrawBox({0, 0, 32, 64}, {.fill = White, .radius = MaxRadius});
    canvas.DrawPicture(*half, {32, 0, 16, 32});
    canvas.Pop();
    canvas.Pop();
  });
  EXPECT_EQ(PixelAt(4, 32), 0x0000FF) << "the mask itself must not be visible";
  EXPECT_EQ(PixelAt(16, 32), 0xFF0000);
  EXPECT_EQ(PixelAt(30, 2), 0x0000FF);
  EXPECT_NEAR(PixelAt(40, 16) >> 16, 128, 1);
  EXPECT_EQ(PixelAt(40, 48), 0x0000FF);
  EXPECT_EQ(PixelAt(60, 32), 0x0000FF);
}

TEST_F(Drawing, DrawsPicturesPaintedByAFunction) {
  int paintCount = 0;
  Picture inner(16, 16, [](Canvas& canvas) { canvas.DrawBox({0, 0, 8, 16}, {.fill = Green}); });
  Picture wheel(128, 128, [&](Canvas& canvas) {
    ++paintCount;
    // Shown at 32 by 32, the picture is a quarter of its size. Red fills its columns 0 to 16 and
    // the inner picture 16 to 32, of which the left half is green and the right half empty. The
    // clip ends at row 64, so below row 16 nothing is drawn.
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
    EXPECT_EQ(PixelAt(corner + 8, corner + 8), 0xFF0000);
    EXPECT_EQ(PixelAt(corner + 20, corner + 8), 0x00FF00);
    EXPECT_EQ(PixelAt(corner + 28, corner + 8), 0x0000FF) << "the picture must be transparent where nothing is drawn";
    EXPECT_EQ(PixelAt(corner + 8, corner + 24), 0x0000FF) << "the picture must not be upside down";
  }
  // The picture appears twice in the frame, but its function may run just once.
  EXPECT_EQ(paintCount, 1);
}

TEST_F(Drawing, StretchesNineSlicePictures) {
  auto frame = MakePlainPicture(12, 12, {0, 0, 255, 255});
  std::vector<std::uint8_t> pixels(frame->Pixels().begin(), frame->Pixels().end());
  // These are the corners of 12 by 12 pixels: 11 ends the first row, and 132 starts the last one
  // at 11 * 12. With red added to the blue, they become magenta.
  for (std::size_t corner : {0u, 11u, 132u, 143u}) {
    pixels[corner * 4] = 255;
  }
  frame->SetPixels(pixels);
  Draw([&](Canvas& canvas) { canvas.DrawPicture(*frame, {0, 0, 64, 64}, {.sliceWidth = 4}); });
  for (int x : {0, 63}) {
    for (int y : {0, 63}) {
      EXPECT_EQ(PixelAt(x, y), 0xFF00FF);
    }
  }
  // Stretched as a whole, each pixel would be more than five wide and the magenta would reach this
  // place. With slices, the outer 4 pixels keep their size.
  EXPECT_EQ(PixelAt(2, 2), 0x0000FF) << "the corners must not be scaled";
  EXPECT_EQ(PixelAt(32, 32), 0x0000FF);

  Draw([&](Canvas& canvas) {
    canvas.DrawPicture(*frame, {0, 0, 64, 64}, {.radius = MaxRadius, .fillAmount = {0.5f}, .sliceWidth = 4});
  });
  EXPECT_EQ(PixelAt(2, 2), 0) << "the corners of the whole picture must be rounded";
  EXPECT_EQ(PixelAt(30, 32), 0x0000FF);
  EXPECT_EQ(PixelAt(34, 32), 0) << "only half of the picture must be visible";
}

TEST_F(Drawing, DrawsNothingOfSizeZero) {
  auto picture = MakePlainPicture(8, 8, {255, 0, 0, 255});
  Draw([&](Canvas& canvas) {
    canvas.DrawBox({10, 0, 0, 64}, {.fill = Red});
    canvas.DrawPicture(*picture, {20, 0, 20, 0});
    canvas.DrawBox({30, 0, 30, 64}, {.fill = Red, .fillAmount = {0}});
    // A scale of zero has no inverse, so drawing must stop before it calculates with one. Shadows
    // and texts take part, as neither may leave a trace either.
    canvas.PushTransform(Transform::Scale(0));
    canvas.DrawBox({0, 0, 64, 64}, {.fill = Red, .shadow = {{}, 10, White}});
    canvas.DrawText(Text(TestFonts(), "Play", {}), {});
  });
  EXPECT_TRUE(std::ranges::all_of(pixels, [](int value) { return value == 0 || value == 255; }));
  // Black pixels have an alpha value of 255 and nothing else, so there is one such value for each
  // pixel of the screen.
  EXPECT_EQ(std::ranges::count(pixels, 255), Size * Size) << "only the alpha values may be 255";
}

TEST_F(Drawing, UpdatesChangedPictures) {
  for (int size : {8, 256, 600}) {  // the second one is cached at a smaller size
    auto picture = MakePlainPicture(size, size, {255, 0, 0, 255});
    Draw([&](Canvas& canvas) { canvas.DrawPicture(*picture, {0, 0, 64, 64}, {.tint = White}); });
    EXPECT_EQ(PixelAt(32, 32), 0xFF0000);
    // It is still the same object at the same address, so a renderer that goes by the object alone
    // would show the old red pixels.
    picture->SetPixels(MakePlainPicture(size, size, {0, 255, 0, 255})->Pixels());
    Draw([&](Canvas& canvas) { canvas.DrawPicture(*picture, {0, 0, 64, 64}, {.tint = White}); });
    EXPECT_EQ(PixelAt(32, 32), 0x00FF00);
  }
}

/// Pictures that are only shown small are cached at a smaller size. This must not be visible, even when they grow.
TEST_F(Drawing, KeepsPicturesSharpAfterASizeChange) {
  constexpr int side = 2 * Size;
  std::vector<std::uint8_t> stripes;
  for (int i = 0; i < side * side; ++i) {
    // The stripes are two pixels wide and get brighter to the right. At half size, each becomes
    // exactly one column, so a copy that is kept at a wrong size or slightly shifted would blur
    // them visibly.
    auto brightness = static_cast<std::uint8_t>(i % 4 < 2 ? 0 : i % side * 2);
    stripes.insert(stripes.end(), {brightness, brightness, 0, 255});
  }
  Picture picture(side, side, stripes);
  Text emoji(TestFonts(), "🦊", {.size = 50});
  const std::function<void(Canvas&)> drawFunctions[] = {
      [&](Canvas& canvas) { canvas.DrawPicture(picture, {0, 0, Size, Size}); },
      [&](Canvas& canvas) { canvas.DrawText(emoji, {}); }};
  for (const auto& drawFunction : drawFunctions) {
    auto render = [&](float scale) {
      Draw(drawFunction, scale);
      return pixels;
    };
    auto large = render(1);
    auto small = render(0.5f);
    // The new renderer has seen nothing yet and starts with the small drawing, so whatever it
    // keeps for that size must not spoil the large one after it. The first renderer went the other
    // way.
    renderer = std::make_unique<Renderer>(TestFonts());
    auto isNear = [](int a, int b) { return std::abs(a - b) <= 2; };
    EXPECT_TRUE(std::ranges::equal(render(0.5f), small, isNear));
    EXPECT_EQ(render(1), large);
  }
}

TEST_F(Drawing, DrawsMorePicturesThanTheAtlasHolds) {
  // All in one frame, so each picture must be drawn before its place in the atlas is reused.
  constexpr int Count = 100;
  constexpr int OddSide = 319;  // odd, so that the pictures cannot be cached at half their size
  std::vector<std::shared_ptr<Picture>> pictures;
  for (int i = 0; i < Count; ++i) {
    pictures.push_back(MakePlainPicture(OddSide, OddSide, {static_cast<std::uint8_t>(i), 0, 255, 255}));
  }
  for (int frame = 0; frame < 2; ++frame) {
    Draw([&](Canvas& canvas) {
      for (int i = 0; i < Count; ++i) {
        // The pictures form a grid of ten by ten cells, each 6 pixels wide. Their red value is
        // their number, so a cell that shows the wrong picture is noticed below.
        canvas.DrawPicture(*pictures[static_cast<std::size_t>(i)], {i % 10 * 6.f, i / 10 * 6.f, 6, 6});
      }
    });
    for (int i = 0; i < Count; ++i) {
      EXPECT_EQ(PixelAt(i % 10 * 6 + 3, i / 10 * 6 + 3), i << 16 | 255);
    }
  }
}

TEST_F(Drawing, HandlesAnyNumberOfClips) {
  Draw([&](Canvas& canvas) {
    canvas.PushClip({0, 0, 64, 64}, MaxRadius);
    for (int i = 0; i < 600; ++i) {
      canvas.PushClip({0, 0, 40, 64}, 8);
      // The boxes lie exactly on top of each other and the last one is green. Any other colour in
      // the middle would mean that a box was lost or drawn out of order.
      canvas.DrawBox({0, 0, 64, 64}, {.fill = i == 599 ? Green : Red});
      canvas.Pop();
    }
    canvas.DrawBox({48, 0, 16, 64}, {.fill = Blue});
  });
  EXPECT_EQ(PixelAt(32, 32), 0x00FF00);
  // Right of the inner clip, which ends at column 40, and left of the blue box, nothing may be
  // drawn, however often the inner clip was pushed.
  EXPECT_EQ(PixelAt(42, 32), 0);
  EXPECT_EQ(PixelAt(56, 32), 0x0000FF);
  EXPECT_EQ(PixelAt(62, 2), 0) << "the outer clip must still apply";
}

TEST_F(Drawing, GradientsHaveNoBands) {
  // Six steps of blue over 64 rows: if there were bands, whole rows would have the same colour.
  Draw([](Canvas& canvas) { canvas.DrawBox({0, 0, 64, 64}, {.fill = {Rgb(0x101E33), Rgb(0x101E39)}}); });
  for (int y = 0; y < Size; ++y) {
    float sum = 0;
    for (int x = 0; x < Size; ++x) {
      sum += static_cast<float>(PixelAt(x, y) & 255);
    }
    // The six steps are spread over 64 rows, so a row should average, for example, 51.05 at the
    // top and 56.95 at the bottom. Single pixels hold whole numbers, so such averages need pixels
    // of different values within a row.
    EXPECT_NEAR(sum / Size, 0x33 + 6 * (static_cast<float>(y) + 0.5f) / Size, 0.2f) << y;
  }
}

TEST_F(Drawing, ShadowsFadeOutwards) {
  // The shadow is moved down by 4, so its unblurred shape would reach from row 20 to row 52. The
  // tested rows go outwards from its middle.
  Draw([](Canvas& canvas) { canvas.DrawBox({16, 16, 32, 32}, {.shadow = {{0, 4}, 16, White}}); });
  int last = 256;
  for (int y : {36, 52, 56, 60}) {
    int now = PixelAt(32, y) & 255;
    EXPECT_LT(now, last);
    last = now;
  }
  // A blurred edge has half of the full value, about 127, exactly on the edge. The middle of this
  // pixel is already half a pixel outside, so it is a little darker.
  EXPECT_NEAR(PixelAt(32, 52) & 255, 116, 4) << "the edge must have the value of a Gaussian blur";
  EXPECT_GT(PixelAt(32, 50), PixelAt(32, 17)) << "the shadow must be shifted down";
}

TEST(Transform, ComposesAndInverts) {
  const Transform tilted{0.8f, 0.1f, -0.2f, 0.7f, 30, 20, 0.002f, -0.001f};
  const Transform flat = Transform::Move({5, 9}) * Transform::Rotate(30) * Transform::Scale(2, 3);
  for (const Transform& outer : {tilted, flat}) {
    for (const Transform& inner : {tilted, flat}) {
      Point point{12, -7};
      // A product applies its right side first, so it must give the same point as the inner and
      // then the outer transform. Mixing a tilted and a flat one in both orders shows whether the
      // perspective survives.
      Point transformedPoint = (outer * inner)(point);
      EXPECT_NEAR(transformedPoint.x, outer(inner(point)).x, 0.001);
      EXPECT_NEAR(transformedPoint.y, outer(inner(point)).y, 0.001);
      EXPECT_NEAR((outer * inner).Inverse()(transformedPoint).x, point.x, 0.001);
      EXPECT_NEAR((outer * inner).Inverse()(transformedPoint).y, point.y, 0.001);
    }
  }
}

/// The right side is farther away, so the middle of the picture appears to the right of the outline's middle.
TEST_F(Drawing, DrawsInPerspective) {
  const Transform tilted{1.4f, 0.2f, 0, 1, 4, 8, 0.025f, 0};
  const Rect rect{0, 0, 40, 40};
  std::vector<std::uint8_t> halves;
  for (int i = 0; i < 64 * 64; ++i) {
    halves.insert(halves.end(), {std::uint8_t(i % 64 < 32 ? 255 : 0), std::uint8_t(i % 64 < 32 ? 0 : 255), 0, 255});
  }
  Picture picture(64, 64, halves);
  // The same two halves are made once by reading from a picture and once by the edge of a clip.
  // Both must follow the perspective and change their colour at the same place.
  const std::function<void(Canvas&)> halfRed[] = {
      [&](Canvas& canvas) { canvas.DrawPicture(picture, rect); },
      [&](Canvas& canvas) {
        canvas.DrawBox(rect, {.fill = Green});
        canvas.PushClip({0, 0, 20, 40});
        canvas.DrawBox(rect, {.fill = Red});
        canvas.Pop();
      },
  };
  for (const auto& draw : halfRed) {
    Draw([&](Canvas& canvas) {
      canvas.PushTransform(tilted);
      draw(canvas);
      canvas.Pop();
    });
    // The points lie close to both sides of the left edge, the middle at 20 and the right edge.
    // They are given within the rectangle, and the transform tells which pixel to look at.
    for (float y : {4.f, 20.f, 36.f}) {
      for (auto [x, colour] :
           {std::pair{-2.f, 0}, {2.f, 0xFF0000}, {17.f, 0xFF0000}, {23.f, 0x00FF00}, {37.f, 0x00FF00}, {44.f, 0}}) {
        Point pixel = tilted({x, y});
        EXPECT_EQ(PixelAt(static_cast<int>(pixel.x), static_cast<int>(pixel.y)), colour) << x << ' ' << y;
      }
    }
  }
}

TEST_F(Drawing, DrawsText) {
  Text text(TestFonts(), "I🟥", {.size = 40, .colour = Green});
  Draw([&](Canvas& canvas) { canvas.DrawText(text, {2, 2}); });
  // The letter ends where the second glyph starts, so the glyph positions tell where to look
  // whatever the width of the letter in this font.
  Rect letter{2 + text.Glyphs()[0].origin.x, 12, text.Glyphs()[1].origin.x, 32};
  EXPECT_EQ(PixelAt(static_cast<int>(letter.Centre().x), 28), 0x00FF00);
  EXPECT_GT(PixelAt(static_cast<int>(letter.Right()) + 24, 28) >> 16, 200) << "the emoji must be red";
  EXPECT_EQ(PixelAt(32, 60), 0);

  Draw([&](Canvas& canvas) { canvas.DrawText(Text(TestFonts(), "I", {.size = 60}), {20, 0}, {.tint = {Red, Blue}}); });
  int x = 20 + static_cast<int>(Text(TestFonts(), "I", {.size = 60}).Size().x / 2);
  EXPECT_GT(PixelAt(x, 25) >> 16, PixelAt(x, 55) >> 16) << "the gradient must span the letter";
  EXPECT_LT(PixelAt(x, 25) & 255, PixelAt(x, 55) & 255);

  Draw([&](Canvas& canvas) {
    canvas.DrawText(Text(TestFonts(), "I", {.size = 60, .colour = Red}), {20, 0}, {.outline = {4, Green}});
  });
  int left = 0;
  // Finds the outer side of the outline in this row. With a width of 4, the pixel two further in
  // still belongs to it, but the one five further in must not.
  while (left < Size && PixelAt(left, 40) != 0x00FF00) {
    ++left;
  }
  EXPECT_EQ(PixelAt(x, 40), 0xFF0000);
  EXPECT_EQ(PixelAt(left + 2, 40), 0x00FF00);
  EXPECT_NE(PixelAt(left + 5, 40), 0x00FF00) << "the outline must not be too wide";
  Draw([&](Canvas& canvas) {
    // This outline is far wider than the letter's own lines. Even so, it must not fill the corner
    // of the screen as a plain rectangle would.
    canvas.DrawText(Text(TestFonts(), "O", {.size = 60}), {2, -8}, {.outline = {50, Green}});
  });
  EXPECT_EQ(PixelAt(3, 3), 0) << "the outline must keep the shape of the letter";
}

/// Compares each partial frame with a full one, for windows with one and with two buffers.
TEST_F(Drawing, RepaintsOnlyChangedRegions) {
  Painter::ShouldVerifyPartialFrames = true;
  for (std::size_t age : {1, 2}) {
    auto picture = MakePlainPicture(8, 8, {255, 0, 0, 255});
    Text text(TestFonts(), "Ready", {.size = 20});
    float x = 4;
    float clipWidth = 60;
    bool isUnder = false;
    std::optional<float> groupOpacity;
    auto drawBox = [&] {
      renderer->DrawBox({x, 20, 16, 16}, {.fill = Green, .radius = 4, .shadow = {{2, 2}, 4, White}});
    };
    auto draw = [&] {
      if (isUnder) {
        drawBox();
      }
      renderer->PushClip({2, 2, clipWidth, 60}, 10);
      renderer->DrawPicture(*picture, {0, 16, 30, 30});
      renderer->DrawText(text, {2, 34});
      renderer->Pop();
      if (groupOpacity) {
        renderer->PushGroup(*groupOpacity);
        renderer->DrawBox({40, 40, 8, 8}, {.fill = Blue});
        renderer->Pop();
      }
      if (!isUnder) {
        drawBox();
      }
    };
    // The flag tells whether the frame must differ from the last one. Changes add up from frame to
    // frame, so their order matters. The first entry changes nothing and still expects a frame,
    // because nothing has been shown yet.
    const std::pair<std::function<void()>, bool> changes[] = {
        {[] {}, true},
        {[] {}, false},
        {[&] { x = 30; }, true},
        {[&] { x = 10; }, true},
        {[&] { isUnder = true; }, true},
        {[&] { clipWidth = 20; }, true},
        {[&] { picture->SetPixels(std::vector<std::uint8_t>(256, 255)); }, true},
        {[&] { text.Set(TestFonts(), "Go", {.size = 20}); }, true},
        {[] {}, false},
        {[&] { groupOpacity = 0.5f; }, true},
        {[&] { groupOpacity.reset(); }, true},
        {[&] { x = 4; }, true},
    };
    std::deque<Texture> buffers;
    for (std::size_t i = 0; i < age; ++i) {
      buffers.emplace_back(Size, Size, false);
    }
    std::size_t shownCount = 0;
    renderer = std::make_unique<Renderer>(TestFonts());
    for (const auto& [change, hasChanged] : changes) {
      change();
      // The buffers take turns like those of a window, so the renderer finds the content of the
      // last frame in it, or with two buffers that of the frame before.
      glBindFramebuffer(GL_FRAMEBUFFER, buffers[shownCount % age].Framebuffer());
      renderer->Begin(Size, Size, 1, Rgb(0));
      draw();
      // Until each buffer has been painted once, its content is unknown and 0 is passed. With two
      // buffers, that is the case for the first two frames that are shown.
      EXPECT_EQ(renderer->EndPartialFrame(shownCount < age ? 0 : static_cast<int>(age)), hasChanged);
      // A frame without changes is not shown, so the next one must use the same buffer again.
      shownCount += hasChanged ? 1 : 0;
    }
  }
  Painter::ShouldVerifyPartialFrames = false;
}

/// Replaces random shapes one after the other, on a screen that reuses its buffers at random.
TEST(DirtyRects, LeaveNoArtifacts) {
  constexpr int Side = 600;
  constexpr int ItemCount = 40;
  using DrawFunction = std::function<void(Canvas&)>;
  RandomBufferScreen screen(Side, Side);
  Renderer renderer(TestFonts());
  // The fixed seed gives the same shapes on each run, so a failure can be repeated.
  core::Random random(1);
  auto randomNumber = [&](float min, float max) { return random.Number(min, max); };
  // The upper limit is not included, as the use for an index into `items` shows too. So `oneIn(4)`
  // picks from 0 to 3 and is true for one of them.
  auto oneIn = [&](int count) { return random.Integer(0, count) == 0; };
  auto randomRect = [&] {
    return Rect{randomNumber(-60, 20), randomNumber(-60, 20), randomNumber(10, 90), randomNumber(10, 90)};
  };
  auto randomColour = [&] {
    return Colour{randomNumber(0, 1), randomNumber(0, 1), randomNumber(0, 1), oneIn(2) ? 1 : randomNumber(0, 1)};
  };
  auto small = MakePlainPicture(9, 9, {255, 0, 0, 255});
  auto large = MakePlainPicture(340, 340, {0, 0, 255, 255});
  auto randomShape = [&]() -> DrawFunction {
    Rect rect = randomRect();
    Colour colour = randomColour();
    switch (random.Integer(0, 3)) {
      case 0:
        return [=, picture = oneIn(2) ? small : large, amount = oneIn(2) ? randomNumber(0, 1) : 1](Canvas& canvas) {
          canvas.DrawPicture(*picture, rect,
                             {.tint = colour, .radius = 5, .fillAmount = {amount, FillAmount::Clockwise}});
        };
      case 1:
        return [=, text = std::make_shared<Text>(TestFonts(), "Play 🦊", TextStyle{.size = randomNumber(8, 40)})](
                   Canvas& canvas) { canvas.DrawText(*text, {rect.x, rect.y}, {.tint = colour}); };
      default:
        Box box{.fill = {colour, randomColour()},
                .radius = randomNumber(0, 20),
                .border = {randomNumber(0, 3), randomColour()}};
        box.shadow = {{randomNumber(-5, 5), 3}, randomNumber(0, 20), oneIn(2) ? colour : Transparent};
        if (oneIn(4)) {  // it may hide others
          rect = {rect.x, rect.y, 3 * rect.width, 3 * rect.height};
        }
        return [=](Canvas& canvas) { canvas.DrawBox(rect, box); };
    }
  };
  auto randomItem = [&]() -> DrawFunction {
    Transform transform = Transform::Move({randomNumber(-20, Side), randomNumber(-20, Side)});
    if (oneIn(2)) {
      transform = transform * Transform::Rotate(randomNumber(0, 360)) * Transform::Scale(randomNumber(0.4f, 2));
      transform.xDepth = oneIn(2) ? randomNumber(-0.004f, 0.004f) : 0;
    }
    // The random values are picked here, while the item is made, and not while it is drawn. So an
    // item looks the same in each frame until it is replaced, and what has changed is really
    // limited to the replaced ones.
    return [=, shape = randomShape(), clip = randomRect(), innerClip = randomRect(),
            degrees = oneIn(2) ? randomNumber(0, 90) : 0, isClipped = oneIn(2)](Canvas& canvas) {
      canvas.PushTransform(transform);
      // Without clipping, a rectangle larger than the screen is pushed instead, so the number of
      // `Pop` calls below is the same in both cases.
      canvas.PushClip(isClipped ? clip : Rect{-Side, -Side, 2 * Side, 2 * Side}, 10);
      canvas.PushTransform(Transform::Rotate(degrees));
      canvas.PushClip(isClipped ? innerClip : Rect{-Side, -Side, 2 * Side, 2 * Side});
      shape(canvas);
      for (int i = 0; i < 4; ++i) {
        canvas.Pop();
      }
    };
  };
  Painter::ShouldVerifyPartialFrames = true;
  std::vector<DrawFunction> items;
  std::ranges::generate_n(std::back_inserter(items), ItemCount, randomItem);
  for (int frame = 0; frame < 300; ++frame) {
    renderer.Begin(Side, Side, 1, Rgb(0x204060));
    for (const DrawFunction& drawItem : items) {
      drawItem(renderer);
    }
    // Frames without changes are not presented, so the screen keeps its current buffer for the
    // next one.
    if (renderer.EndPartialFrame(screen.BufferAge())) {
      screen.Present();
    }
    auto changedIndex = static_cast<std::size_t>(random.Integer(0, ItemCount));
    // About one frame in four changes just the order of two items, nine in sixteen replace an
    // item, and the remaining three in sixteen leave everything as it was.
    if (oneIn(4)) {
      std::swap(items[changedIndex], items.front());
    } else if (!oneIn(4)) {
      items[changedIndex] = randomItem();
    }
  }
  Painter::ShouldVerifyPartialFrames = false;
}

/// An animation behind a dialog causes no redraws there, unless the dialog is see-through in some places.
TEST(DirtyRects, ExcludeWhatABoxHides) {
  constexpr int Side = 400;
  const Rect rect{100, 100, 180, 180};
  struct Case {
    const char* name;
    Box box;
    bool isVisible;
    float opacity = 1;
    float degrees = 0;
    float clipRadius = 0;
  };
  // The background starts 20 pixels inside the box, at its corners too. With a radius of 30, the
  // box still covers these corners, as they are about 14 away from the centre of the rounding.
  // With a radius of 90 they are about 99 away and become visible.
  const Case cases[] = {
      {"opaque", {.fill = Red}, false},
      {"round, with a border", {.fill = Red, .radius = 30, .border = {4, Green.Faded(0.5f)}}, false},
      {"cut by a rounded clip", {.fill = Red}, false, 1, 0, 30},
      {"a circle", {.fill = Red, .radius = MaxRadius}, true},
      {"cut to a circle", {.fill = Red}, true, 1, 0, 90},
      {"with a translucent corner", {.fill = Fill({Red, Red, Red, Red.Faded(0.9f)})}, true},
      {"faded", {.fill = Red}, true, 0.5f},
      {"rotated", {.fill = Red}, true, 1, 30},
      {"a partial clockwise fill", {.fill = Red, .fillAmount = {0.9f, FillAmount::Clockwise}}, true},
  };
  auto screen = Screen::CreateOffscreen(Side, Side);
  Painter::ShouldVerifyPartialFrames = true;
  for (const Case& it : cases) {
    // Each case needs a new renderer, as the result depends on what the renderer remembers of its
    // last frame.
    Renderer renderer(TestFonts());
    float opacity = it.opacity;
    auto draw = [&](Colour backgroundColour) {
      renderer.Begin(Side, Side, 1, Rgb(0));
      renderer.DrawBox(rect.Inset(20), {.fill = backgroundColour});
      renderer.PushOpacity(opacity);
      renderer.PushClip(it.clipRadius > 0 ? rect : Rect{0, 0, Side, Side}, it.clipRadius);
      renderer.PushTransform(Transform::Move(rect.Centre()) * Transform::Rotate(it.degrees));
      // Around the centre, this box has the same place and size as `rect`, unless it is rotated.
      renderer.DrawBox({-90, -90, 180, 180}, it.box);
      for (int i = 0; i < 3; ++i) {
        renderer.Pop();
      }
      return renderer.EndPartialFrame(1);
    };
    draw(Green);
    // Only the colour behind the box differs from the frame before, so the result tells whether
    // the renderer takes it for visible.
    EXPECT_EQ(draw(Blue), it.isVisible) << it.name;
    // The blue may have been skipped as hidden in the last frame. Now it shows through, so the
    // region must be painted although the background itself stays the same.
    opacity = it.opacity / 2;
    EXPECT_TRUE(draw(Blue)) << it.name << ": the change behind the box must become visible";
  }
  Painter::ShouldVerifyPartialFrames = false;
}

/// After a few frames, the shapes below an animation are cached as one picture until they change.
TEST_F(Drawing, CachesTheStaticBackground) {
  Painter::ShouldVerifyPartialFrames = true;
  auto light = MakePlainPicture(8, 8, {255, 255, 0, 255});
  renderer = std::make_unique<Renderer>(TestFonts());
  for (int frame = 0; frame < 45; ++frame) {
    renderer->Begin(Size, Size, 1, Rgb(0x102030));
    for (int i = 0; i < 3; ++i) {
      // The background stays the same for 30 frames and then turns from green to red. A stored
      // picture of it must be given up at that moment, and the remaining 15 frames leave time to
      // store a new one.
      renderer->DrawBox({0, 0, Size, Size}, {.fill = (frame < 30 ? Green : Red).Faded(0.3f), .radius = 8});
    }
    // The picture turns a little further in each frame, so there is something new to show every
    // time, while the shapes below it rest.
    renderer->PushTransform(Transform::Move({Size / 2, Size / 2}) * Transform::Rotate(static_cast<float>(frame)));
    renderer->DrawPicture(*light, {-40, -40, 80, 80}, {.tint = White.Faded(0.25f)});
    renderer->Pop();
    renderer->DrawBox({20, 20, 24, 24}, {.fill = Blue});
    // There are no comparisons of pixels here, as the check of partial frames that is switched on
    // above compares them with full ones.
    EXPECT_TRUE(renderer->EndPartialFrame(frame == 0 ? 0 : 1));
  }
  Painter::ShouldVerifyPartialFrames = false;
}

TEST(Screen, RendersTheSameInAWindowAndOffscreen) {
  // A window needs an X display, so on a machine without one the test is skipped instead of
  // failing.
  if (!std::getenv("DISPLAY")) {
    GTEST_SKIP() << "no display";
  }
  std::vector<std::uint8_t> pictures[2];
  for (bool isWindow : {false, true}) {
    auto screen = isWindow ? Screen::OpenWindow("Test", 200, 100) : Screen::CreateOffscreen(200, 100);
    Renderer renderer(TestFonts());
    renderer.Begin(screen->Width(), screen->Height(), 1, Rgb(0x101E33));
    renderer.DrawBox({10, 10, 150, 60}, {.fill = {Red, Blue}, .radius = 20, .shadow = {{0, 4}, 16, White}});
    renderer.DrawText(Text(TestFonts(), "Play 🦊", {}), {20, 20});
    renderer.End();
    // The pixels are read before `Present`, as a buffer need not keep its content once it has been
    // shown.
    std::ranges::copy(TakeScreenshot(*screen).Pixels(), std::back_inserter(pictures[isWindow]));
    screen->Present();
  }
  EXPECT_EQ(pictures[0], pictures[1]);
}
