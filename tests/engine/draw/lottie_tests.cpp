/*
 * Draws single frames of Lottie animations and compares the pixel in their middle, and checks that
 * unusable documents are refused in the constructor with the right reason. Documents that would
 * take too long are built here, by nesting assets in each other.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/draw/lottie.h"
#include "lottie_samples.h"

using namespace draw;

namespace {

/// Returns the red, green, blue and alpha values in the middle of a frame.
std::vector<int> ColourOf(Lottie& lottie, int frame) {
  std::vector<std::uint8_t> pixels = lottie.Draw(frame, 20, 10);
  // In a frame of 20 by 10 pixels, the middle is row 5, column 10, which is pixel 110. Its four
  // values are the bytes 440 to 443.
  return {pixels.begin() + 4 * (5 * 20 + 10), pixels.begin() + 4 * (5 * 20 + 11)};
}

/// Creates ten assets, each of which contains the next one `layerCount` times.
std::string MakeNestedDocument(int layerCount, int lastRefId) {
  // Nine layers in each of ten assets make 9^10, or about 3.5 billion, layers from a short
  // document. The id 10 does not exist, so that chain ends, whereas a last id of 0 leads back to
  // the first asset and never ends.
  std::string assets;
  for (int i = 0; i < 10; ++i) {
    std::string layers;
    for (int j = 0; j < layerCount; ++j) {
      layers += (j > 0 ? "," : "") + std::string(R"({"ty":0,"refId":")") + std::to_string(i < 9 ? i + 1 : lastRefId) +
                R"(","ip":0,"op":9})";
    }
    assets += (i > 0 ? "," : "") + std::string(R"({"id":")") + std::to_string(i) + R"(","layers":[)" + layers + "]}";
  }
  return R"({"fr":30,"ip":0,"op":9,"w":9,"h":9,"layers":[{"ty":0,"refId":"0","ip":0,"op":9}],"assets":[)" + assets +
         "]}";
}

}  // namespace

TEST(Lottie, DrawsFrames) {
  Lottie squares(samples::Squares);
  EXPECT_EQ(squares.FrameCount(), 60);
  EXPECT_EQ(squares.FrameRate(), 30);
  const std::vector<int> red{255, 0, 0, 255};
  const std::vector<int> green{0, 255, 0, 255};
  EXPECT_EQ(ColourOf(squares, 0), red);
  EXPECT_EQ(ColourOf(squares, 59), green);
  EXPECT_EQ(ColourOf(squares, 10), red) << "seeking backwards must work, too";
  EXPECT_EQ(ColourOf(squares, -5), red);
  EXPECT_EQ(ColourOf(squares, 1000), green);
  // Byte 3 is the alpha value of the top left pixel, which stays empty when the animation is
  // centred in the wider frame.
  EXPECT_EQ(squares.Draw(0, 20, 10)[3], 0) << "the picture must keep its aspect ratio";

  std::vector<std::uint8_t> all = Lottie(samples::Everything).Draw(30, 100, 100);
  EXPECT_GT(std::ranges::count_if(all, [](int value) { return value > 0; }), 1000);
}

TEST(Lottie, RejectsInvalidAndEndlessDocuments) {
  const std::string broken = "invalid Lottie document";
  const std::string endless = "the Lottie document would take too long to draw";
  const std::pair<std::string, std::string> cases[] = {
      {"", broken},
      {"[]", broken},
      {samples::Everything.substr(0, 1000), broken},
      {MakeNestedDocument(9, 10), endless},
      {MakeNestedDocument(1, 0), endless},
  };
  for (const auto& [document, reason] : cases) {
    try {
      Lottie lottie(document);
      ADD_FAILURE() << document.substr(0, 100);
    } catch (const std::invalid_argument& exception) {
      // The reason is compared too, so an endless document that is merely refused as broken makes
      // the test fail.
      EXPECT_EQ(exception.what(), reason) << document.substr(0, 100);
    }
  }
}
