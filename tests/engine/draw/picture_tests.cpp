#include <gtest/gtest.h>
#include <turbojpeg.h>
#include <webp/encode.h>

#include <fstream>

#include "engine/draw/picture.h"
#include "temporary_folder.h"

using namespace draw;

namespace {

using Bytes = std::vector<std::uint8_t>;

/// Blue, with a red part at the top left.
Bytes MakePixels(int width, int height) {
  Bytes pixels;
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      bool isRed = x < width / 2 && y < height / 2;
      pixels.insert(pixels.end(),
                    {isRed ? std::uint8_t{255} : std::uint8_t{0}, 0, isRed ? std::uint8_t{0} : std::uint8_t{255}, 255});
    }
  }
  return pixels;
}

/// A photo that says how it is to be turned.
Bytes MakeJpeg(int width, int height, std::uint8_t orientation) {
  Bytes pixels = MakePixels(width, height);
  tjhandle writer = tjInitCompress();
  unsigned char* out = nullptr;
  unsigned long size = 0;
  tjCompress2(writer, pixels.data(), width, 0, height, TJPF_RGBA, &out, &size, TJSAMP_444, 95, 0);
  Bytes jpeg(out, out + size);
  tjFree(out);
  tjDestroy(writer);
  const Bytes exif{0xFF, 0xE1, 0,    34,   'E', 'x', 'i', 'f', 0, 0, 'M', 'M',         0, 42, 0, 0, 0, 8,
                   0,    1,    0x01, 0x12, 0,   3,   0,   0,   0, 1, 0,   orientation, 0, 0,  0, 0, 0, 0};
  jpeg.insert(jpeg.begin() + 2, exif.begin(), exif.end());
  return jpeg;
}

std::shared_ptr<const Picture> Decode(const Bytes& bytes) { return Picture::Decode(std::as_bytes(std::span(bytes))); }

bool IsRed(const Picture& picture, int x, int y) {
  return picture.Pixels()[static_cast<std::size_t>(y * picture.Width() + x) * 4] > 128;
}

}  // namespace

TEST(Picture, TurnsPhotos) {
  struct Case {
    std::uint8_t orientation;
    bool isRight;
    bool isBottom;
  };
  for (auto [orientation, isRight, isBottom] : {Case{1, false, false},
                                                {2, true, false},
                                                {3, true, true},
                                                {4, false, true},
                                                {5, false, false},
                                                {6, true, false},
                                                {7, true, true},
                                                {8, false, true}}) {
    auto picture = Decode(MakeJpeg(32, 16, orientation));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->Width(), orientation < 5 ? 32 : 16);
    int right = picture->Width() - 1;
    int bottom = picture->Height() - 1;
    for (auto [x, y] : {std::pair(0, 0), {right, 0}, {0, bottom}, {right, bottom}}) {
      EXPECT_EQ(IsRed(*picture, x, y), (x > 0) == isRight && (y > 0) == isBottom) << int{orientation};
    }
  }
}

TEST(Picture, ReadsWhatItSaved) {
  Picture half(1, 1, {64, 0, 0, 128});
  TemporaryFolder folder;
  half.Save(folder / "half.png");
  auto again = Picture::Load(folder / "half.png");
  ASSERT_TRUE(again);
  EXPECT_TRUE(std::ranges::equal(again->Pixels(), half.Pixels()));
}

TEST(Picture, ReadsWebp) {
  Bytes pixels = MakePixels(8, 8);
  std::uint8_t* out = nullptr;
  std::size_t size = WebPEncodeLosslessRGBA(pixels.data(), 8, 8, 32, &out);
  auto picture = Decode(Bytes(out, out + size));
  WebPFree(out);
  ASSERT_TRUE(picture);
  EXPECT_TRUE(std::ranges::equal(picture->Pixels(), pixels));
}

TEST(Picture, IsMadeSmaller) {
  Picture large(4, 2, {100, 0, 0, 100, 200, 0, 0, 200, 0, 0, 0, 0, 0, 0,  0, 0,
                       100, 0, 0, 100, 0,   0, 0, 0,   0, 0, 0, 0, 0, 80, 0, 80});
  auto small = large.Scaled(2, 1);
  EXPECT_TRUE(std::ranges::equal(small->Pixels(), Bytes{100, 0, 0, 100, 0, 20, 0, 20}));
  EXPECT_TRUE(std::ranges::equal(Picture(3, 1, Bytes(12, 255)).Scaled(2, 1)->Pixels(), Bytes(8, 255)));
}

TEST(Picture, RefusesWhatIsNone) {
  Bytes jpeg = MakeJpeg(32, 16, 1);
  for (const Bytes& bytes : {Bytes{}, Bytes{0xFF}, Bytes(100, 'x'), Bytes(jpeg.begin(), jpeg.begin() + 60)}) {
    EXPECT_FALSE(Decode(bytes));
  }
  EXPECT_FALSE(Picture::Load("no such file"));
}
