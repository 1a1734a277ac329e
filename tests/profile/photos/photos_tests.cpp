/*
 * Sends generated noise images through upload encoding, photo decoding and the crop view, and
 * checks the sizes that come out.
 */
#include <gtest/gtest.h>

#include "engine/core/random.h"
#include "profile/photos/avatar_service.h"
#include "profile/photos/image_cropper.h"
#include "ui/view_test.h"

namespace client {

namespace {

/// Returns random pixels, which make the largest files.
Sprite MakeNoise(int width, int height) {
  // The fixed seed gives the same pixels, and so a repeatable test, on each run.
  Random random(1);
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width) * height * 4, 255);
  // Each fourth byte is alpha and stays 255, so the noise is opaque.
  for (std::size_t i = 0; i < pixels.size(); ++i) {
    pixels[i] = i % 4 == 3 ? 255 : static_cast<std::uint8_t>(random.Integer(0, 256));
  }
  return std::make_shared<draw::Picture>(width, height, std::move(pixels));
}

Sprite Decode(const std::string& file) { return draw::Picture::Decode(std::as_bytes(std::span(file))); }

TEST(Photos, AreScaledDownToTheUploadLimit) {
  std::string small = AvatarService::EncodePhoto(MakeNoise(640, 480));
  EXPECT_EQ(Decode(small)->Width(), 640);

  Sprite large = MakeNoise(1600, 1200);
  auto ratio = static_cast<float>(data::MaxPhotoBytesSize) / static_cast<float>(large->ToJpeg(95).size());
  // With a ratio of 1 or more the picture would already fit, and the sizes below would test
  // nothing.
  ASSERT_LT(ratio, 1);
  std::string file = AvatarService::EncodePhoto(large);
  EXPECT_LE(file.size(), data::MaxPhotoBytesSize);
  // Both sides shrink by the ratio of the file sizes: 0.5 would give 800 by 600, a quarter of the
  // pixels.
  EXPECT_EQ(Decode(file)->Width(), static_cast<int>(ratio * 1600));
  EXPECT_EQ(Decode(file)->Height(), static_cast<int>(ratio * 1200));
}

/// Phones take photos with far more pixels than needed.
TEST(Photos, AreScaledDownWhenRead) {
  std::string file = MakeNoise(3000, 2000)->ToJpeg(50);
  // 6,000,000 pixels are cut to 240,000, a factor of 25, so each side is divided by 5.
  Sprite photo = draw::Picture::DecodePhoto(std::as_bytes(std::span(file)), 600 * 400);
  EXPECT_EQ(photo->Width(), 600);
  EXPECT_EQ(photo->Height(), 400);
}

using ImageCropperTest = ViewTest;

TEST_F(ImageCropperTest, TheFrameStaysOnThePhotoDuringAResize) {
  RegisterViews<ImageCropper>(*scope);
  stage->Resize({1440, 1920});
  auto choice = ui->PushScreen<ImageCropper>()->SelectCrop(MakeNoise(900, 600));
  stage->GetPointerInput().Press({720, 930});
  stage->Resize({1080, 3000});
  // Applies the new size before the release, so the drag ends in the resized view.
  stage->LayOut();
  stage->GetPointerInput().Release({720, 960});
  Run(1);
  Tap(*stage->Root().FindInTree("done"));
  // The expected value is the photo's short side over its long one, about 0.667.
  EXPECT_NEAR(choice.Result()->Size, 600 / 900.0f, 0.001f);
}

}  // namespace

}  // namespace client
