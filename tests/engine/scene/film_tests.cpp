/*
 * Loads Lottie documents into a Film and checks which frame appears and which document wins.
 * Loading and drawing finish some time after the request, so the tests step the loop until a word
 * has been told or a colour is seen. Load() turns the outcome of a document into such a word, and
 * Eye reduces a drawn picture to a colour.
 */
#include <thread>

#include "engine/scene/film.h"
#include "scene_test.h"
#include "tests/engine/draw/lottie_samples.h"

namespace scene {

namespace {

/// Tells the colour of the picture that it is to draw.
class Eye : public Recorder {
 public:
  void DrawPicture(const draw::Picture& picture, const draw::Rect&, const draw::PictureStyle&) override {
    // Finds the pixel in the middle, at 4 bytes per pixel. For 20 by 20 pixels this is byte 4 *
    // 420 / 2 = 840, or pixel 210, in row 10 and column 10.
    const std::uint8_t* middle = &picture.Pixels()[4 * (picture.Width() * picture.Height() + picture.Width()) / 2];
    colour = middle[0] > 0 ? "red" : "green";
  }

  std::string colour;
};

// The document is taken by value, because the coroutine goes on after its caller has returned. The
// film is only referred to and has to live longer.
core::Task<> Load(Film& film, std::string document) {
  try {
    Tell(co_await film.Load(std::move(document)) ? "loaded" : "overtaken");
  } catch (const std::invalid_argument&) {
    Tell("broken");
  }
}

class FilmTest : public SceneTest {
 protected:
  FilmTest() { film = Make(R"(<Film resolution="20"/>)").Find<Film>(); }

  /// Waits until something is told.
  std::string Hear() {
    // Gives up after 5,000 steps and then returns an empty story, so a test fails instead of
    // hanging.
    for (int i = 0; i < 5000 && story.empty(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      loop.Step();
    }
    return TakeStory();
  }

  /// Waits until this is what one sees.
  bool Sees(const std::string& colour) {
    // Has no colour at first, so at least one picture has to be drawn before the answer can be
    // yes.
    Eye eye;
    for (int i = 0; i < 5000 && eye.colour != colour; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      loop.Step();
      stage->Draw(eye);
    }
    return eye.colour == colour;
  }

  Film* film = nullptr;
};

}  // namespace

TEST_F(FilmTest, ShowsTheFrameThatIsWanted) {
  EXPECT_EQ(film->Seconds(), 0);
  film->Show(3);  // nothing yet
  Start(Load(*film, samples::Squares));
  EXPECT_EQ(Hear(), "loaded");
  EXPECT_TRUE(Sees("red"));
  EXPECT_EQ(film->Seconds(), 2);
  // Asks for 60 frames without a step in between. The film has to end up at the last one, which is
  // green.
  for (int frame = 0; frame < 60; ++frame) {
    film->Show(static_cast<float>(frame));
  }
  EXPECT_TRUE(Sees("green"));
  film->Show(0);
  EXPECT_TRUE(Sees("red"));
  film->Clear();
  EXPECT_EQ(Draw(), "");
}

TEST_F(FilmTest, TheLastDocumentCounts) {
  Start(Load(*film, "{"));
  EXPECT_TRUE(film->IsLoading());
  EXPECT_EQ(Hear(), "broken");
  EXPECT_FALSE(film->IsLoading());
  Start(Load(*film, samples::Everything));
  Start(Load(*film, samples::Squares));
  std::string heard = Hear();
  // "overtaken" has 9 letters, so more than 10 means that both words were heard at once. Otherwise
  // the second is still to come.
  heard += heard.size() > 10 ? "" : Hear();  // in any order, or both at once
  EXPECT_NE(heard.find("loaded"), heard.npos);
  EXPECT_NE(heard.find("overtaken"), heard.npos);
  EXPECT_EQ(film->FrameCount(), 60);
}

}  // namespace scene
