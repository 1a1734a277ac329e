/*
 * Lays out short texts and checks the lines, glyphs, bounds, carets and links that come out, then
 * how fonts are loaded and emoji replaced. Markup is tested by comparison: rich text must give the
 * same glyph ids as the plain text that it should show. Expected sizes follow from a font size of
 * 40 or from the measured width of the unwrapped text, so few pixel values are fixed. The fonts
 * are shared between tests, so a test that changes them either undoes the change or uses a set of
 * its own.
 */
#include <gtest/gtest.h>

#include "engine/draw/picture.h"
#include "engine/draw/text.h"
#include "temporary_folder.h"
#include "test_fonts.h"

using namespace draw;

namespace {

Text RichText(std::string_view content, Point availableSize = Unbounded) {
  return Text(TestFonts(), content, {.size = 40, .isRich = true}, availableSize);
}

Text PlainText(std::string_view content, Point availableSize = Unbounded) {
  return Text(TestFonts(), content, {.size = 40}, availableSize);
}

// Position, size and colour are left out, so equal lists mean the same glyphs from the same fonts,
// however they are styled.
std::vector<std::uint32_t> GlyphIds(const Text& text) {
  std::vector<std::uint32_t> ids;
  for (const Text::Glyph& glyph : text.Glyphs()) {
    ids.push_back(glyph.id);
  }
  return ids;
}

}  // namespace

TEST(Text, BreaksLines) {
  struct Case {
    const char* content;
    Point availableSize;
    bool wraps;
    int lines;
    bool isTruncated;
  };
  // An empty text still has one line. A line takes at least one letter, however narrow the space,
  // so the 13 letters of "extraordinary" give 13 lines at width 1. Likewise the first line stays
  // when the height is too small for it.
  const Case cases[] = {
      {"", Unbounded, true, 1, false},
      {"one two", Unbounded, true, 1, false},
      {"one two", {100, 1e6f}, true, 2, false},
      {"one two   ", {160, 1e6f}, true, 1, false},  // trailing spaces take no space
      {"one\ntwo\n", Unbounded, true, 3, false},    // the caret needs the last line
      {"extraordinary", {100, 1e6f}, true, 3, false},
      {"extraordinary", {1, 1e6f}, true, 13, false},
      {"one two", {100, 1e6f}, false, 1, true},
      {"one two three four", {100, 120}, true, 2, true},
      {"one two three four", {100, 1}, true, 1, true},
      {"สวัสดีตอนเช้า", {140, 1e6f}, true, 2, false},  // Thai has no spaces
  };
  for (const Case& it : cases) {
    Text text(TestFonts(), it.content, {.size = 40, .wraps = it.wraps}, it.availableSize);
    EXPECT_EQ(text.LineCount(), it.lines) << it.content;
    EXPECT_EQ(text.IsTruncated(), it.isTruncated) << it.content;
    // Width 1 is exempt because a single letter is already wider than that.
    EXPECT_TRUE(text.Size().x <= it.availableSize.x || it.availableSize.x == 1) << it.content;
  }
}

TEST(Text, ShrinksBeforeItIsTruncated) {
  const Point fullSize = PlainText("Tournaments of the week").Size();
  // With a minimum scale of 0.8, widths of 0.9 and 0.81 can be reached by shrinking alone. At 0.7
  // the smallest allowed text is still too wide, so it is cut as well.
  for (auto [fraction, isTruncated] : {std::pair(0.9f, false), {0.81f, false}, {0.7f, true}}) {
    for (bool wraps : {false, true}) {
      TextStyle style{.size = 40, .minScale = 0.8f, .wraps = wraps};
      // The height is that of one line at full size. Two lines at scale 0.8 would need about 1.6
      // times as much, so wrapping cannot help and one line is expected either way.
      Text text(TestFonts(), "Tournaments of the week", style, {fullSize.x * fraction, fullSize.y});
      EXPECT_EQ(text.IsTruncated(), isTruncated) << fraction;
      EXPECT_LE(text.Size().x, fullSize.x * fraction);
      EXPECT_GT(text.Size().x, fullSize.x * fraction * 0.7f) << "the text must not shrink too much";
      EXPECT_EQ(text.LineCount(), 1);
    }
  }
}

TEST(Text, AlignsWithinItsBounds) {
  struct Case {
    const char* content;
    Align align;
    float leftFraction;  // of the free space, to the left of the text
  };
  // Start follows the direction of the script: Hebrew and Arabic start at the right, so all the
  // free space lies to their left.
  for (auto [content, align, leftFraction] : {Case{"one", Align::Start, 0},
                                              {"one", Align::Centre, 0.5f},
                                              {"one", Align::End, 1},
                                              {"שלום", Align::Start, 1},
                                              {"مرحبا", Align::Start, 1}}) {
    Text text(TestFonts(), content, {.align = align}, {500, 100});
    EXPECT_NEAR(text.Bounds().x, (500 - text.Size().x) * leftFraction, 0.01f) << content;
  }
}

/// A single word on the last line would look like a mistake.
TEST(Text, BalancesCentredLines) {
  const std::string_view sentence = "You lose your stake and the chance of it.";
  const float fullWidth = PlainText(sentence).Size().x;
  for (auto [widthFraction, lines] : {std::pair(0.95f, 2), {0.6f, 2}, {0.48f, 3}}) {
    TextStyle style{.size = 40, .align = Align::Centre};
    Text text(TestFonts(), sentence, style, {fullWidth * widthFraction, 1e6f});
    EXPECT_EQ(text.LineCount(), lines);
    // Filling the first line greedily could make it almost as wide as the space. At 0.95 with two
    // lines the limit is 1 / 2 * 1.25 = 0.625 of the full width, so the words must be spread more
    // evenly.
    EXPECT_LT(text.Size().x, fullWidth / static_cast<float>(lines) * 1.25f);
    EXPECT_NEAR(text.Bounds().Centre().x, fullWidth * widthFraction / 2, 0.01f);
    EXPECT_EQ(Text(TestFonts(), sentence, style, text.Size()).LineCount(), lines)
        << "the text must fit into the size that it reports";
  }
}

TEST(Text, NoLineBeginsWithADash) {
  const std::string sentence = "That is all. The rest — luck and memory.";
  const std::size_t dash = sentence.find("—");
  const float fullWidth = PlainText(sentence).Size().x;
  for (Align align : {Align::Start, Align::Centre}) {
    // The small steps move the line break through the sentence, so that some widths would put it
    // right before the dash.
    for (float widthFraction = 0.3f; widthFraction < 1; widthFraction += 0.05f) {
      Text text(TestFonts(), sentence, {.size = 40, .align = align}, {fullWidth * widthFraction, 1e6f});
      // The byte before the dash is a space, and the one before that is the last letter of "rest".
      // Equal heights mean that the dash stays on the line of that word.
      EXPECT_EQ(text.CaretRect(dash).y, text.CaretRect(dash - 2).y) << widthFraction;
    }
  }
}

TEST(Text, ShowsInvalidTagsAsText) {
  struct Case {
    const char* rich;
    const char* shown;
  };
  // A tag that is unknown, malformed or closes nothing stays visible as it was typed. A valid tag
  // disappears even if its picture cannot be found.
  for (auto [rich, shown] : {Case{"1 < 2", "1 < 2"},
                             {"a<", "a<"},
                             {"<x>a</x>", "<x>a</x>"},
                             {"<color=#12>a", "<color=#12>a"},
                             {"<size=big>a", "<size=big>a"},
                             {"a</b>", "a</b>"},
                             {"<link=x>a</link>", "a"},
                             {"<sprite=unknown>a", "a"},
                             {"<noparse><b>a</b></noparse>", "<b>a</b>"}}) {
    EXPECT_EQ(GlyphIds(RichText(rich)), GlyphIds(PlainText(shown))) << rich;
  }
  EXPECT_EQ(RichText("a<br>b").LineCount(), 2);
}

TEST(Text, TagsChangeTheStyle) {
  Text text = RichText("a<color=#FF000080>b<size=0.5em>c</size></color><b>a</b>");
  auto glyphs = text.Glyphs();
  ASSERT_EQ(glyphs.size(), 4u);
  EXPECT_EQ(glyphs[0].colour, White);
  EXPECT_EQ(glyphs[1].colour, Rgb(0xFF0000, 128 / 255.f));
  // Half an em of the surrounding size: 0.5 * 40 = 20.
  EXPECT_EQ(glyphs[2].size, 20);
  EXPECT_EQ(glyphs[3].colour, White);
  // Both glyphs are the letter "a", so a different id can come only from the font.
  EXPECT_NE(glyphs[3].id, glyphs[0].id) << "bold text must use another font";
}

TEST(Text, PlayersCannotWriteTags) {
  for (const char* name :
       {"<b>x</b>", "</color>x", "<", "<<", "</noparse><b>x", "x<br>y", "<sprite=chips>", "<link=a>x"}) {
    for (auto [before, after] :
         {std::pair("", ""), {"<color=red>", "</color>"}, {"<noparse>", "</noparse>"}, {"<", ">"}}) {
      Text text = RichText(before + EscapeMarkup(name) + after);
      // The pair "<" and ">" forms no tag around an escaped name, so both signs are shown. The
      // other pairs are real tags and vanish. Comparing with a std::string compares the
      // characters, not the pointers.
      std::string shown = before == std::string("<") ? "<" + std::string(name) + ">" : name;
      EXPECT_EQ(GlyphIds(text), GlyphIds(PlainText(shown))) << before << name;
      // Escaping must also leave no visible trace where markup is not parsed.
      EXPECT_EQ(GlyphIds(PlainText(EscapeMarkup(name))), GlyphIds(PlainText(name)));
    }
  }
}

TEST(Text, ShowsPicturesInLine) {
  // Two pixels by one, with four bytes each. At a text height of 40 this ratio gives the width of
  // 80 expected below.
  auto chip = std::make_shared<const Picture>(2, 1, std::vector<std::uint8_t>(8, 255));
  TestFonts().FindPicture = [&](std::string_view name) { return name == "chips" || name == "4" ? chip : nullptr; };
  // A picture keeps its own colours unless it asks for a tint. It then takes the colour of the
  // text around it, and a colour in its own tag wins over that.
  for (auto [tag, tint] : {std::pair("<sprite=4>", White),
                           {"<sprite index=4 tint>", Rgb(0xFF0000)},
                           {"<sprite tint=1 name=\"chips\">", Rgb(0xFF0000)},
                           {"<sprite name=chips color=#00FF00>", Rgb(0x00FF00)}}) {
    Text text = RichText("<color=#FF0000>a" + std::string(tag) + "b</color>");
    ASSERT_EQ(text.Pictures().size(), 1u) << tag;
    EXPECT_EQ(text.Pictures()[0].tint, tint) << tag;
    EXPECT_EQ(text.Pictures()[0].bounds.width, 80) << "the picture must keep its aspect ratio";
    // Pictures are not among the glyphs, so glyph 1 is the "b". The one pixel allows for a letter
    // that starts slightly before its origin.
    EXPECT_GT(text.Glyphs()[1].origin.x, text.Pictures()[0].bounds.Right() - 1);
  }
  Text cut(TestFonts(), "<sprite=4>Tournaments", {.size = 40, .wraps = false, .isRich = true}, {200, 100});
  EXPECT_TRUE(cut.IsTruncated());
  EXPECT_EQ(cut.Pictures().size(), 1u) << "the ellipsis must not count as a picture";
  // The function refers to the local chip, while the fonts live on after this test.
  TestFonts().FindPicture = nullptr;
}

TEST(Text, MapsTheCaretBackToItsByte) {
  for (std::string content : {"Play", "Привет, мир", "a🦊b", "line\nnext\n", "שלום abc", "office fit", ""}) {
    Text text = PlainText(content, {150, 1e6f});
    for (std::size_t byte = 0; byte <= content.size(); ++byte) {
      // Bytes of the form 10xxxxxx continue a UTF-8 character and have no caret of their own. In
      // "a🦊b" bytes 2 to 4 are skipped, and 0, 1, 5 and 6 are tested. The end of the text counts
      // as a position too.
      bool isInside = byte < content.size() && (content[byte] & 0xC0) == 0x80;
      if (!isInside) {
        Rect caret = text.CaretRect(byte);
        // One pixel down puts the point inside the line and not on the border with the line above.
        EXPECT_EQ(text.ByteAt({caret.x, caret.y + 1}), byte) << content;
      }
    }
  }
  // Each Hebrew letter takes two bytes, so byte 4 is the caret after the second letter.
  EXPECT_GT(PlainText("שלום").CaretRect(0).x, PlainText("שלום").CaretRect(4).x) << "Hebrew must run from right to left";
  EXPECT_EQ(PlainText("ab").ByteAt({1000, 1000}), 2u);
}

TEST(Text, FindsLinks) {
  Text text = RichText("I accept <link=TOU>the terms of use</link>", {300, 1e6f});
  ASSERT_EQ(text.LineCount(), 2);
  Rect begin = text.CaretRect(12);
  Rect end = text.CaretRect(25);
  EXPECT_EQ(text.LinkAt({begin.x, begin.y + 5}), "TOU");
  EXPECT_EQ(text.LinkAt({end.x - 2, end.y + 5}), "TOU") << "the link must continue on the second line";
  EXPECT_EQ(text.LinkAt({5, 5}), "");
  EXPECT_EQ(text.LinkAt({end.x + 5, end.y + 5}), "");
}

TEST(Text, JoinsEmoji) {
  struct Case {
    const char* content;
    std::size_t glyphs;
    bool isEmoji;
  };
  // Several code points must join into one glyph, such as three people with two joiners, or two
  // letters for a flag. A digit alone stays an ordinary glyph. In the last case the spaces give no
  // glyphs, which leaves a, <3 and b.
  for (auto [content, glyphs, isEmoji] : {Case{"🦊", 1, true},
                                          {"⚙️", 1, true},
                                          {"👩‍👩‍👧", 1, true},
                                          {"👍🏽", 1, true},
                                          {"🇩🇪", 1, true},
                                          {"1️⃣", 1, true},
                                          {"1", 1, false},
                                          {"a <3 b", 3, false}}) {  // the font has a ligature for <3
    Text text = PlainText(content);
    EXPECT_EQ(text.Glyphs().size(), glyphs) << content;
    EXPECT_EQ(text.Glyphs()[0].isEmoji, isEmoji) << content;
  }
}

TEST(Fonts, SkipBrokenFiles) {
  Fonts fonts;
  fonts.AddFamily({{"source/README.md", 400}, {"no such file", 600}});
  EXPECT_TRUE(Text(fonts, "Play", {}).Glyphs().size() <= 4) << "no font could be loaded";
  // Both entries have the same weight, so the broken first one must not take the place of the
  // second.
  fonts.AddFamily({{"no such file", 600}, {"/usr/share/fonts/truetype/manrope/Manrope-SemiBold.ttf", 600}});
  EXPECT_GT(Text(fonts, "Play", {}).Size().x, 10);
}

TEST(Fonts, ReplaceEmojiWithPictures) {
  TemporaryFolder folder;
  Picture(2, 2, std::vector<std::uint8_t>(16, 255)).Save(folder / "fox_1f98a.png");
  // A set of its own, because replacing emoji would change the shared fonts for other tests.
  TestFontSet fonts;
  auto draw = [&](const char* emoji) {
    GlyphImage image;
    fonts.Draw(Text(fonts, emoji, {}).Glyphs()[0].id, 0, image);
    return image;
  };
  // Measured in ems, so that images of different resolution can be compared: the replacement has
  // just two rows but must appear as high as the original.
  auto height = [](const GlyphImage& image) { return static_cast<float>(image.height) / image.pixelsPerEm; };
  // Must be drawn before the replacement, while the font still supplies the fox.
  GlyphImage fox = draw("🦊");
  fonts.ReplaceEmoji(folder);
  EXPECT_EQ(draw("🦊").pixels, std::vector<std::uint8_t>(16, 255));
  EXPECT_FLOAT_EQ(height(draw("🦊")), height(fox));
  EXPECT_GT(draw("🐼").width, 2) << "other emoji must not change";
  EXPECT_EQ(draw("🦊🦊").width, 2);
  // The first glyph is the fox, yet here it must come from the font, whose image is wider than the
  // two pixels of the replacement.
  EXPECT_GT(draw("🦊 and 🐼").width, 2) << "an emoji among words must stay a letter";
}
