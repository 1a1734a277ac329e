#include <gtest/gtest.h>

#include "engine/draw/picture.h"
#include "engine/draw/text.h"
#include "temporary_folder.h"
#include "test_fonts.h"

using namespace draw;

namespace {

Text Rich(std::string_view content, Point room = Endless) {
  return Text(TestFonts(), content, {.size = 40, .isRich = true}, room);
}

Text Plain(std::string_view content, Point room = Endless) { return Text(TestFonts(), content, {.size = 40}, room); }

std::vector<std::uint32_t> Shapes(const Text& text) {
  std::vector<std::uint32_t> shapes;
  for (const Text::Glyph& glyph : text.Glyphs()) {
    shapes.push_back(glyph.shape);
  }
  return shapes;
}

}  // namespace

TEST(Text, BreaksLines) {
  struct Case {
    const char* content;
    Point room;
    bool wraps;
    int lines;
    bool isCut;
  };
  const Case cases[] = {
      {"", Endless, true, 1, false},
      {"one two", Endless, true, 1, false},
      {"one two", {100, 1e6f}, true, 2, false},
      {"one two   ", {160, 1e6f}, true, 1, false},  // spaces at the end take no room
      {"one\ntwo\n", Endless, true, 3, false},      // the caret needs the last one
      {"extraordinary", {100, 1e6f}, true, 3, false},
      {"extraordinary", {1, 1e6f}, true, 13, false},
      {"one two", {100, 1e6f}, false, 1, true},
      {"one two three four", {100, 120}, true, 2, true},
      {"one two three four", {100, 1}, true, 1, true},
      {"สวัสดีตอนเช้า", {140, 1e6f}, true, 2, false},  // Thai has no spaces
  };
  for (const Case& it : cases) {
    Text text(TestFonts(), it.content, {.size = 40, .wraps = it.wraps}, it.room);
    EXPECT_EQ(text.LineCount(), it.lines) << it.content;
    EXPECT_EQ(text.IsCut(), it.isCut) << it.content;
    EXPECT_TRUE(text.Size().x <= it.room.x || it.room.x == 1) << it.content;
  }
}

TEST(Text, ShrinksBeforeItIsCut) {
  const Point whole = Plain("Tournaments of the week").Size();
  for (auto [share, isCut] : {std::pair(0.9f, false), {0.81f, false}, {0.7f, true}}) {
    for (bool wraps : {false, true}) {
      TextStyle style{.size = 40, .leastScale = 0.8f, .wraps = wraps};
      Text text(TestFonts(), "Tournaments of the week", style, {whole.x * share, whole.y});
      EXPECT_EQ(text.IsCut(), isCut) << share;
      EXPECT_LE(text.Size().x, whole.x * share);
      EXPECT_GT(text.Size().x, whole.x * share * 0.7f) << "too small";
      EXPECT_EQ(text.LineCount(), 1);
    }
  }
}

TEST(Text, AlignsInItsRoom) {
  struct Case {
    const char* content;
    Align align;
    float share;  // of the free room that is at the left
  };
  for (auto [content, align, share] : {Case{"one", Align::Start, 0},
                                       {"one", Align::Centre, 0.5f},
                                       {"one", Align::End, 1},
                                       {"שלום", Align::Start, 1},
                                       {"مرحبا", Align::Start, 1}}) {
    Text text(TestFonts(), content, {.align = align}, {500, 100});
    EXPECT_NEAR(text.Place().x, (500 - text.Size().x) * share, 0.01f) << content;
  }
}

/// A word alone on the last line looks like a mistake there.
TEST(Text, LinesInTheMiddleAreAboutAsLong) {
  const std::string_view sentence = "You lose your stake and the chance of it.";
  const float whole = Plain(sentence).Size().x;
  for (auto [room, lines] : {std::pair(0.95f, 2), {0.6f, 2}, {0.48f, 3}}) {
    TextStyle style{.size = 40, .align = Align::Centre};
    Text text(TestFonts(), sentence, style, {whole * room, 1e6f});
    EXPECT_EQ(text.LineCount(), lines);
    EXPECT_LT(text.Size().x, whole / static_cast<float>(lines) * 1.25f);
    EXPECT_NEAR(text.Place().Centre().x, whole * room / 2, 0.01f);
    EXPECT_EQ(Text(TestFonts(), sentence, style, text.Size()).LineCount(), lines) << "in no more than it needs";
  }
}

TEST(Text, NoLineBeginsWithADash) {
  const std::string sentence = "That is all. The rest — luck and memory.";
  const std::size_t dash = sentence.find("—");
  const float whole = Plain(sentence).Size().x;
  for (Align align : {Align::Start, Align::Centre}) {
    for (float share = 0.3f; share < 1; share += 0.05f) {
      Text text(TestFonts(), sentence, {.size = 40, .align = align}, {whole * share, 1e6f});
      EXPECT_EQ(text.Caret(dash).y, text.Caret(dash - 2).y) << share;
    }
  }
}

TEST(Text, ShowsWhatIsNoTag) {
  struct Case {
    const char* rich;
    const char* shown;
  };
  for (auto [rich, shown] : {Case{"1 < 2", "1 < 2"},
                             {"a<", "a<"},
                             {"<x>a</x>", "<x>a</x>"},
                             {"<color=#12>a", "<color=#12>a"},
                             {"<size=big>a", "<size=big>a"},
                             {"a</b>", "a</b>"},
                             {"<link=x>a</link>", "a"},
                             {"<sprite=unknown>a", "a"},
                             {"<noparse><b>a</b></noparse>", "<b>a</b>"}}) {
    EXPECT_EQ(Shapes(Rich(rich)), Shapes(Plain(shown))) << rich;
  }
  EXPECT_EQ(Rich("a<br>b").LineCount(), 2);
}

TEST(Text, TagsChangeTheLook) {
  Text text = Rich("a<color=#FF000080>b<size=0.5em>c</size></color><b>a</b>");
  auto glyphs = text.Glyphs();
  ASSERT_EQ(glyphs.size(), 4u);
  EXPECT_EQ(glyphs[0].colour, White);
  EXPECT_EQ(glyphs[1].colour, Rgb(0xFF0000, 128 / 255.f));
  EXPECT_EQ(glyphs[2].size, 20);
  EXPECT_EQ(glyphs[3].colour, White);
  EXPECT_NE(glyphs[3].shape, glyphs[0].shape) << "of another font";
}

TEST(Text, PlayersCannotWriteTags) {
  for (const char* name :
       {"<b>x</b>", "</color>x", "<", "<<", "</noparse><b>x", "x<br>y", "<sprite=chips>", "<link=a>x"}) {
    for (auto [before, after] :
         {std::pair("", ""), {"<color=red>", "</color>"}, {"<noparse>", "</noparse>"}, {"<", ">"}}) {
      Text text = Rich(before + Literal(name) + after);
      std::string shown = before == std::string("<") ? "<" + std::string(name) + ">" : name;
      EXPECT_EQ(Shapes(text), Shapes(Plain(shown))) << before << name;
      EXPECT_EQ(Shapes(Plain(Literal(name))), Shapes(Plain(name)));
    }
  }
}

TEST(Text, ShowsPicturesInLine) {
  auto chip = std::make_shared<const Picture>(2, 1, std::vector<std::uint8_t>(8, 255));
  TestFonts().FindPicture = [&](std::string_view name) { return name == "chips" || name == "4" ? chip : nullptr; };
  for (auto [tag, tint] : {std::pair("<sprite=4>", White),
                           {"<sprite index=4 tint>", Rgb(0xFF0000)},
                           {"<sprite tint=1 name=\"chips\">", Rgb(0xFF0000)},
                           {"<sprite name=chips color=#00FF00>", Rgb(0x00FF00)}}) {
    Text text = Rich("<color=#FF0000>a" + std::string(tag) + "b</color>");
    ASSERT_EQ(text.Pictures().size(), 1u) << tag;
    EXPECT_EQ(text.Pictures()[0].tint, tint) << tag;
    EXPECT_EQ(text.Pictures()[0].place.width, 80) << "as wide as the picture wants";
    EXPECT_GT(text.Glyphs()[1].origin.x, text.Pictures()[0].place.Right() - 1);
  }
  Text cut(TestFonts(), "<sprite=4>Tournaments", {.size = 40, .wraps = false, .isRich = true}, {200, 100});
  EXPECT_TRUE(cut.IsCut());
  EXPECT_EQ(cut.Pictures().size(), 1u) << "the ellipsis is none";
  TestFonts().FindPicture = nullptr;
}

TEST(Text, FindsTheCaretAgain) {
  for (std::string content : {"Play", "Привет, мир", "a🦊b", "line\nnext\n", "שלום abc", "office fit", ""}) {
    Text text = Plain(content, {150, 1e6f});
    for (std::size_t byte = 0; byte <= content.size(); ++byte) {
      bool isInside = byte < content.size() && (content[byte] & 0xC0) == 0x80;
      if (!isInside) {
        Rect caret = text.Caret(byte);
        EXPECT_EQ(text.ByteAt({caret.x, caret.y + 1}), byte) << content;
      }
    }
  }
  EXPECT_GT(Plain("שלום").Caret(0).x, Plain("שלום").Caret(4).x) << "Hebrew goes to the left";
  EXPECT_EQ(Plain("ab").ByteAt({1000, 1000}), 2u);
}

TEST(Text, FindsLinks) {
  Text text = Rich("I accept <link=TOU>the terms of use</link>", {300, 1e6f});
  ASSERT_EQ(text.LineCount(), 2);
  Rect begin = text.Caret(12);
  Rect end = text.Caret(25);
  EXPECT_EQ(text.LinkAt({begin.x, begin.y + 5}), "TOU");
  EXPECT_EQ(text.LinkAt({end.x - 2, end.y + 5}), "TOU") << "on the second line, too";
  EXPECT_EQ(text.LinkAt({5, 5}), "");
  EXPECT_EQ(text.LinkAt({end.x + 5, end.y + 5}), "");
}

TEST(Text, JoinsEmoji) {
  struct Case {
    const char* content;
    std::size_t glyphs;
    bool isEmoji;
  };
  for (auto [content, glyphs, isEmoji] : {Case{"🦊", 1, true},
                                          {"⚙️", 1, true},
                                          {"👩‍👩‍👧", 1, true},
                                          {"👍🏽", 1, true},
                                          {"🇩🇪", 1, true},
                                          {"1️⃣", 1, true},
                                          {"1", 1, false},
                                          {"a <3 b", 3, false}}) {  // the font has a sign of its own for it
    Text text = Plain(content);
    EXPECT_EQ(text.Glyphs().size(), glyphs) << content;
    EXPECT_EQ(text.Glyphs()[0].isEmoji, isEmoji) << content;
  }
}

TEST(Fonts, GoOnWithoutWhatIsBroken) {
  Fonts fonts;
  fonts.Add({{"source/README.md", 400}, {"no such file", 600}});
  EXPECT_TRUE(Text(fonts, "Play", {}).Glyphs().size() <= 4) << "there is no font";
  fonts.Add({{"no such file", 600}, {"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600}});
  EXPECT_GT(Text(fonts, "Play", {}).Size().x, 10);
}

TEST(Fonts, ShowPicturesInPlaceOfEmoji) {
  TemporaryFolder folder;
  Picture(2, 2, std::vector<std::uint8_t>(16, 255)).Save(folder / "fox_1f98a.png");
  TestFontSet fonts;
  auto draw = [&](const char* emoji) {
    GlyphImage image;
    fonts.Draw(Text(fonts, emoji, {}).Glyphs()[0].shape, 0, image);
    return image;
  };
  auto height = [](const GlyphImage& image) { return static_cast<float>(image.height) / image.pixelsPerEm; };
  GlyphImage fox = draw("🦊");
  fonts.ReplaceEmoji(folder);
  EXPECT_EQ(draw("🦊").pixels, std::vector<std::uint8_t>(16, 255));
  EXPECT_FLOAT_EQ(height(draw("🦊")), height(fox));
  EXPECT_GT(draw("🐼").width, 2) << "the others stay";
  EXPECT_EQ(draw("🦊🦊").width, 2);
  EXPECT_GT(draw("🦊 and 🐼").width, 2) << "among words it is a letter";
}
