/*
 * Checks how LottiePicture loads documents and shows the frames that are requested. Load turns the
 * outcome of an awaited load into a word of the event log, while ColourProbe reads the colour of
 * what is drawn. The fixture polls both by sleeping and stepping the loop, so that results which
 * take real time can arrive.
 */
#include <thread>

#include "engine/scene/lottie_picture.h"
#include "scene_test.h"
#include "tests/engine/draw/lottie_samples.h"

namespace scene {

namespace {

/// Detects the colour of the picture that is drawn.
class ColourProbe : public Recorder {
 public:
  void DrawPicture(const draw::Picture& picture, const draw::Rect&, const draw::PictureStyle&) override {
    // With 20 by 20 pixels of 4 bytes, 4 * (400 + 20) / 2 is byte 840, which is pixel 210: row 10,
    // column 10.
    const std::uint8_t* middle = &picture.Pixels()[4 * (picture.Width() * picture.Height() + picture.Width()) / 2];
    colour = middle[0] > 0 ? "red" : "green";
  }

  std::string colour;
};

// The document is taken by value because the coroutine may outlive the caller's argument.
core::Task<> Load(LottiePicture& lottie, std::string document) {
  try {
    RecordEvent(co_await lottie.Load(std::move(document)) ? "loaded" : "superseded");
  } catch (const std::invalid_argument&) {
    RecordEvent("invalid");
  }
}

class LottiePictureTest : public SceneTest {
 protected:
  LottiePictureTest() { lottie = Make(R"(<LottiePicture resolution="20"/>)").Find<LottiePicture>(); }

  std::string WaitForEvent() {
    // Gives up after 5000 rounds and returns an empty log, so a missing event fails the test
    // instead of hanging it.
    for (int i = 0; i < 5000 && eventLog.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      loop.Step();
    }
    return TakeEventLog();
  }

  bool WaitForColour(const std::string& colour) {
    ColourProbe probe;
    for (int i = 0; i < 5000 && probe.colour != colour; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      loop.Step();
      stage->Draw(probe);
    }
    return probe.colour == colour;
  }

  LottiePicture* lottie = nullptr;
};

}  // namespace

TEST_F(LottiePictureTest, ShowsTheRequestedFrame) {
  EXPECT_EQ(lottie->DurationSeconds(), 0);
  lottie->RequestFrame(3);  // before anything has loaded
  Start(Load(*lottie, samples::Squares));
  EXPECT_EQ(WaitForEvent(), "loaded");
  EXPECT_TRUE(WaitForColour("red"));
  EXPECT_EQ(lottie->DurationSeconds(), 2);
  for (int frame = 0; frame < 60; ++frame) {
    lottie->RequestFrame(static_cast<float>(frame));
  }
  EXPECT_TRUE(WaitForColour("green"));
  lottie->RequestFrame(0);
  EXPECT_TRUE(WaitForColour("red"));
  lottie->Clear();
  EXPECT_EQ(Draw(), "");
}

TEST_F(LottiePictureTest, ANewDocumentSupersedesTheLast) {
  Start(Load(*lottie, "{"));
  EXPECT_TRUE(lottie->IsLoading());
  EXPECT_EQ(WaitForEvent(), "invalid");
  EXPECT_FALSE(lottie->IsLoading());
  Start(Load(*lottie, samples::Everything));
  Start(Load(*lottie, samples::Squares));
  std::string events = WaitForEvent();
  // A lone "superseded" has 10 characters and both words together have 17, so a longer log means
  // that nothing is left to wait for.
  events += events.size() > 10 ? "" : WaitForEvent();  // in any order, or both at once
  EXPECT_NE(events.find("loaded"), events.npos);
  EXPECT_NE(events.find("superseded"), events.npos);
  EXPECT_EQ(lottie->FrameCount(), 60);
  lottie->RequestFrame(40);
  Start(Load(*lottie, samples::Squares));
  std::this_thread::sleep_for(std::chrono::milliseconds(300));  // so that its first frame is ready in the next frame
  EXPECT_EQ(WaitForEvent(), "loaded");
}

}  // namespace scene
