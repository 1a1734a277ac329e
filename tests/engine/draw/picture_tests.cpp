/*
 * Feeds encoded, damaged, oversized and lazily opened pictures to `Picture` and compares the
 * decoded pixels with the samples. Colours are expected to be multiplied by their alpha value,
 * which matters wherever pictures are scaled, saved or put on white. JPEG is lossy, so photos are
 * checked by whether a pixel is clearly red, while the lossless formats must match byte for byte.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>

#include "engine/core/file.h"
#include "engine/draw/picture.h"
#include "picture_samples.h"
#include "temporary_folder.h"

using namespace draw;
using namespace samples;

namespace {

std::shared_ptr<const Picture> Decode(const Bytes& bytes) { return Picture::Decode(std::as_bytes(std::span(bytes))); }

bool IsRed(const Picture& picture, int x, int y) {
  // The index leads to the red value of the pixel. The threshold in the middle of the range leaves
  // room for the errors of JPEG compression.
  return picture.Pixels()[static_cast<std::size_t>(y * picture.Width() + x) * 4] > 128;
}

}  // namespace

TEST(Picture, AppliesTheOrientationOfPhotos) {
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
    // The orientations 5 to 8 swap the sides, so the photo of 32 by 16 pixels becomes 16 by 32.
    EXPECT_EQ(picture->Width(), orientation < 5 ? 32 : 16);
    int right = picture->Width() - 1;
    int bottom = picture->Height() - 1;
    for (auto [x, y] : {std::pair(0, 0), {right, 0}, {0, bottom}, {right, bottom}}) {
      // Exactly one corner may be red. For orientation 6 that is the top right one, at 15, 0,
      // while the other three corners must be blue.
      EXPECT_EQ(IsRed(*picture, x, y), (x > 0) == isRight && (y > 0) == isBottom) << int{orientation};
    }
  }
}

TEST(Picture, ToleratesPaddingBytesInPhotos) {
  Bytes jpeg = MakeJpeg(320, 160, 1);
  jpeg.insert(jpeg.end() - 2, 0);  // before the end marker, where some cameras leave padding
  auto picture = Decode(jpeg);
  ASSERT_TRUE(picture);
  EXPECT_TRUE(IsRed(*picture, 2, 2));
  EXPECT_FALSE(IsRed(*picture, 318, 158));
}

TEST(Picture, RejectsTruncatedPhotos) {
  Bytes jpeg = MakeJpeg(320, 160, 1);
  EXPECT_TRUE(Decode(Bytes(jpeg.begin(), jpeg.end() - 2))) << "only the end marker is missing";
  // The third byte from the end belongs to the picture data, so this photo is really incomplete.
  EXPECT_FALSE(Decode(Bytes(jpeg.begin(), jpeg.end() - 3)));
  const Bytes segment{0xFF, 0xE2, 0, 4, 0xFF, 0xD9, 0};  // a segment that contains an end marker, and a padding byte
  jpeg.insert(jpeg.begin() + 2, segment.begin(), segment.end());
  EXPECT_TRUE(Decode(jpeg));
  // The end marker inside the segment must not count as the end of the photo. Together with the
  // padding byte, even the loss of the real end marker alone is now a reason to refuse the photo,
  // unlike above.
  for (std::ptrdiff_t missing : {2, 100}) {
    EXPECT_FALSE(Decode(Bytes(jpeg.begin(), jpeg.end() - missing))) << missing;
  }
  jpeg = MakeJpeg(320, 160, 1, TJFLAG_PROGRESSIVE);
  const Bytes unknown{0, 0xFF, 0x11};
  jpeg.insert(jpeg.end() - 2, unknown.begin(), unknown.end());
  EXPECT_FALSE(Decode(jpeg)) << "the unknown marker makes the photo unreadable";
}

/// Each scan takes only a few bytes in the file, but makes the decoder process the whole picture again.
TEST(Picture, RejectsPhotosWithTooManyScans) {
  Bytes jpeg = MakeJpeg(32, 16, 1, TJFLAG_PROGRESSIVE);
  EXPECT_TRUE(Decode(jpeg));
  const Bytes startOfScan{0xFF, 0xDA};
  // Takes the last scan, from its start marker up to the end marker of the file, to append it
  // again and again.
  Bytes scan(std::ranges::find_end(jpeg, startOfScan).begin(), jpeg.end() - 2);
  for (int i = 0; i < 500; ++i) {
    jpeg.insert(jpeg.end() - 2, scan.begin(), scan.end());
  }
  EXPECT_FALSE(Decode(jpeg));
}

TEST(Picture, ReadsWhatItSaved) {
  Picture half(1, 1, {64, 0, 0, 128});
  TemporaryFolder folder;
  half.Save(folder / "half.png");
  auto reloaded = Picture::Load(folder / "half.png");
  ASSERT_TRUE(reloaded);
  EXPECT_TRUE(std::ranges::equal(reloaded->Pixels(), half.Pixels()));

  std::string jpeg = Picture(32, 16, MakePixels(32, 16)).ToJpeg(95);
  reloaded = Picture::Decode(std::as_bytes(std::span(jpeg)));
  ASSERT_TRUE(reloaded);
  EXPECT_TRUE(IsRed(*reloaded, 2, 2));
  EXPECT_FALSE(IsRed(*reloaded, 30, 14));
}

TEST(Picture, IsDecodedOnDemand) {
  TemporaryFolder folder;
  Picture(8, 4, MakePixels(8, 4)).Save(folder / "drawn.png");
  core::WriteFile(folder / "broken.png", "no picture");
  EXPECT_FALSE(Picture::LoadLazily(folder / "broken.png"));
  EXPECT_FALSE(Picture::LoadLazily(folder / "missing.png"));
  auto drawn = Picture::LoadLazily(folder / "drawn.png");
  // Both are opened while the file still holds the large picture, but `late` is not asked for
  // pixels until the file has been replaced.
  auto late = Picture::LoadLazily(folder / "drawn.png");
  ASSERT_TRUE(drawn && late);
  EXPECT_EQ(drawn->Width(), 8);
  // Asking for a part makes `drawn` decode its file now, so the later change of the file no longer
  // affects it.
  EXPECT_TRUE(std::ranges::equal(drawn->Crop(2, 1, 4, 2)->Pixels(),
                                 Picture(8, 4, MakePixels(8, 4)).Crop(2, 1, 4, 2)->Pixels()));
  Picture(2, 2, MakePixels(2, 2)).Save(folder / "drawn.png");
  // The file now holds 2 by 2 pixels, which do not fit the promised 8 by 4, so the picture becomes
  // plain white at its old size.
  EXPECT_TRUE(std::ranges::equal(late->Pixels(), Bytes(8 * 4 * 4, 255)))
      << "the picture must keep the size that it had when it was opened";
  EXPECT_TRUE(std::ranges::equal(drawn->Pixels(), MakePixels(8, 4)));
}

TEST(Picture, ReadsWebp) {
  auto picture = Decode(MakeWebp(8, 8, true));
  ASSERT_TRUE(picture);
  EXPECT_TRUE(std::ranges::equal(picture->Pixels(), MakePixels(8, 8)));
}

TEST(Picture, CanBeScaledDown) {
  Picture large(4, 2, {100, 0, 0, 100, 200, 0, 0, 200, 0, 0, 0, 0, 0, 0,  0, 0,
                       100, 0, 0, 100, 0,   0, 0, 0,   0, 0, 0, 0, 0, 80, 0, 80});
  auto small = large.Scaled(2, 1);
  // Each new pixel is the average of four. On the left, (100 + 200 + 100 + 0) / 4 is 100, and on
  // the right a single 80 among empty pixels gives 20.
  EXPECT_TRUE(std::ranges::equal(small->Pixels(), Bytes{100, 0, 0, 100, 0, 20, 0, 20}));
  // Three columns become two, so each new pixel covers one and a half old ones. Unless their
  // weights add up to one, white would not stay white.
  EXPECT_TRUE(std::ranges::equal(Picture(3, 1, Bytes(12, 255)).Scaled(2, 1)->Pixels(), Bytes(8, 255)));
}

/// A picture in a file of a few kilobytes can fill all memory.
TEST(Picture, LimitsTheSizeOfUntrustedImages) {
  auto makeGrey = [](png_uint_32 side) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = image.height = side;
    image.format = PNG_FORMAT_GRAY;
    Bytes pixels(std::size_t{side} * side);
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    Bytes png(size);
    png_image_write_to_memory(&image, png.data(), &size, 0, pixels.data(), 0, nullptr);
    png.resize(size);
    return png;
  };
  auto picture = Decode(makeGrey(2000));
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->Width(), picture->Height());
  // At four bytes a pixel, 2000 by 2000 would take 16 million bytes. The limit of 8 MiB leaves
  // room for about 1448 by 1448, so the picture must have been scaled down.
  EXPECT_LE(picture->Pixels().size(), std::size_t{8} << 20);
  // With 17.6 million pixels, this one is refused instead of being scaled down.
  EXPECT_FALSE(Decode(makeGrey(4200)));
  EXPECT_EQ(Decode(MakePng(70'000, 2))->Width(), 4096) << "larger pictures can't be drawn or uploaded";
}

TEST(Picture, FillsTransparentPhotosWithWhite) {
  TemporaryFolder folder;
  Picture(2, 1, {64, 0, 0, 128, 0, 0, 0, 0}).Save(folder / "photo.png");
  std::string file = *core::ReadFile(folder / "photo.png");
  auto photo = Picture::DecodePhoto(std::as_bytes(std::span(file)), 100);
  ASSERT_TRUE(photo);
  // On white, the first pixel becomes 64 + (255 - 128) = 191 for red and 127 for green and blue.
  // The second is fully transparent and becomes plain white.
  EXPECT_TRUE(std::ranges::equal(photo->Pixels(), Bytes{191, 127, 127, 255, 255, 255, 255, 255}));
}

TEST(Picture, RejectsInvalidData) {
  Bytes jpeg = MakeJpeg(32, 16, 1);
  // The last case is the start of a real photo, cut off among its headers and before the picture
  // data.
  for (const Bytes& bytes : {Bytes{}, Bytes{0xFF}, Bytes(100, 'x'), Bytes(jpeg.begin(), jpeg.begin() + 60)}) {
    EXPECT_FALSE(Decode(bytes));
  }
  EXPECT_FALSE(Picture::Load("no such file"));
}
