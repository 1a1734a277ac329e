/*
 * Checks the parts of the card display one at a time: the order of a hand, the geometry of a fan,
 * the pictures that make up a face, and the drawing order of overlapping bodies. Faces are
 * composed once from the game's assets and once from a tiny configuration whose results can be
 * worked out by hand. The sorter tests build bodies from markup, lay them out and read the sorted
 * order back as a string of names.
 */
#include <gtest/gtest.h>

#include "engine/core/file.h"
#include "game/cards/card_faces.h"
#include "game/cards/card_fan.h"
#include "game/cards/hand_sorting_comparer_helper.h"
#include "quarn_table_test.h"

namespace client {

namespace {

TEST(HandSorting, FollowsTheSettings) {
  using data::GenericSortMode, data::SequenceSortMode, data::TrumpSortingMode;
  struct Case {
    data::PlayerSortSettings settings;
    const char* order;
  };
  const Case cases[] = {
      {{TrumpSortingMode::Right, GenericSortMode::BySuit, SequenceSortMode::Ascending}, "6♣ A♣ 10♠ 6♥ K♥ "},
      {{TrumpSortingMode::Left, GenericSortMode::BySuit, SequenceSortMode::Ascending}, "6♥ K♥ 6♣ A♣ 10♠ "},
      {{TrumpSortingMode::Right, GenericSortMode::BySuit, SequenceSortMode::Descending}, "10♠ A♣ 6♣ K♥ 6♥ "},
      {{TrumpSortingMode::Right, GenericSortMode::ByValue, SequenceSortMode::Ascending}, "6♣ 10♠ A♣ 6♥ K♥ "},
      {{TrumpSortingMode::Normal, GenericSortMode::ByValue, SequenceSortMode::Descending}, "A♣ K♥ 10♠ 6♥ 6♣ "},
  };
  // Hearts are trumps throughout. Right and Left put them at that end of the hand, while Normal
  // mixes them in by value: K♥ then stands between A♣ and 10♠.
  for (const Case& test : cases) {
    using enum data::CardSuit;
    using enum data::CardValue;
    std::vector<data::Card> hand{{Clubs, Ace}, {Hearts, Six}, {Spades, Ten}, {Clubs, Six}, {Hearts, King}};
    std::ranges::sort(hand, [&](data::Card a, data::Card b) { return ComesBefore(a, b, Hearts, test.settings); });
    std::string order;
    for (data::Card card : hand) {
      order += ToText(card) + " ";
      // A default card must come before each real one, whichever direction the settings sort in.
      EXPECT_TRUE(ComesBefore({}, card, Hearts, test.settings));
    }
    EXPECT_EQ(order, test.order);
  }
}

/// Part of each card stays visible, however many cards there are.
TEST(CardFan, FitsTheScreen) {
  constexpr float ScreenWidth = 1080;
  float lastScale = 1;
  for (int count = 1; count <= 52; ++count) {
    SCOPED_TRACE(count);
    CardFan fan({}, count, ScreenWidth);
    // More cards may only shrink the fan, down to half size at the least. Starting from 1 also
    // keeps the first fan from being enlarged.
    EXPECT_LE(fan.Scale(), lastScale);
    EXPECT_GE(fan.Scale(), 0.5f);
    lastScale = fan.Scale();
    // The lowest float lets the first card pass. Each later one must lie more than 10 to the right
    // of its neighbour, which leaves a strip of that neighbour uncovered.
    float left = std::numeric_limits<float>::lowest();
    for (int i = 0; i < count; ++i) {
      Pose pose = fan.GetCardPose(i);
      // On the left, the edge of the card must stay on the screen, give or take 1. On the right
      // only the centre is limited, so about half of the last card may stick out.
      EXPECT_GE(pose({-100, -142, 0}).x, -ScreenWidth / 2 - 1);
      EXPECT_LE(pose.position.x, ScreenWidth / 2 + 10);
      EXPECT_GT(pose.position.x, left + 10);
      left = pose.position.x;
    }
  }
  // Without this, a fan that ignores the count and keeps its scale at 1 would pass the checks on
  // the scale.
  EXPECT_LT(lastScale, 1);
  CardFan one({}, 1, ScreenWidth);
  EXPECT_EQ(one.GetCardPose(0), Pose());
  // The second argument lifts the card. Up is negative, so a lift of 50 must give a y below -49.
  EXPECT_LT(one.GetCardPose(0, 50).position.y, -49);
}

TEST(CardFaces, ExistInEachLanguage) {
  Loop loop;
  CardFaces faces(*ReadFile("assets/cards/CardConfig.json"), *ReadFile("assets/cards/CardTexture.json"),
                  *draw::Picture::Load("made/cards/faces.png"));
  for (int suit = 1; suit <= 4; ++suit) {
    for (int value = 1; value <= 13; ++value) {
      data::Card card{data::CardSuit(suit), data::CardValue(value)};
      std::vector<CardFaces::Part> english = faces.Compose(card, "en");
      std::vector<CardFaces::Part> ukrainian = faces.Compose(card, "uk");
      ASSERT_GE(english.size(), 3u);
      bool hasLetter = card.Value > data::CardValue::Ten;
      // The first part must differ between the languages exactly for the values above ten, which
      // are shown as letters. Numbers share one picture.
      EXPECT_EQ(english[0].picture != ukrainian[0].picture, hasLetter) << ToText(card);
      EXPECT_EQ(english[0].tint.r > 0.5f, suit > 2) << "only hearts and diamonds must be red";
    }
  }
}

TEST(CardFaces, FollowTheirConfiguration) {
  Loop loop;
  // Four blank bytes for each of the 8 x 4 pixels are enough, since the test looks at geometry and
  // tints but not at pixels.
  draw::Picture atlas(8, 4, std::vector<std::uint8_t>(8 * 4 * 4));
  const std::string texture = R"({"frames": {"a_hearts": {
      "frame": {"x": 2, "y": 1, "w": 4, "h": 2}, "rotated": false, "trimmed": true,
      "spriteSourceSize": {"x": 2, "y": 0, "w": 4, "h": 2}, "sourceSize": {"w": 8, "h": 2}}}})";
  CardFaces faces(R"({"size": [100, 200], "suitColors": {"hearts": [1, 0, 0]}, "templates": {
      "all": {"autoUse": true, "pictures": [{"size": [40, 10], "pos": [30, 80], "rot": 90, "symmetry": true,
                                             "suitColor": true, "spriteRefs": {"default": "a_{suit}"}}]}},
      "cards": {"hearts/2": {"use": []}, "spades/2": {"use": []}}})",
                  texture, atlas);
  std::vector<CardFaces::Part> parts = faces.Compose({data::CardSuit::Hearts, data::CardValue::Two}, "en");
  ASSERT_EQ(parts.size(), 2u);
  // The configuration counts y upwards and the stage downwards, so the position [30, 80] becomes
  // (30, -80) and the rotation of 90 becomes -90.
  EXPECT_EQ(parts[0].centre, (Point{30, -80}));
  EXPECT_EQ(parts[0].angle, -90);
  // The size of 40 x 10 belongs to the untrimmed 8 x 2 picture, so a pixel measures 5 x 5. The
  // trimmed part starts 2 pixels from the left, at -20 + 2 * 5 = -10, and its 4 x 2 pixels measure
  // 20 x 10.
  EXPECT_EQ(parts[0].bounds, (Rect{-10, -5, 20, 10}));
  EXPECT_EQ(parts[0].tint, (Colour{1, 0, 0, 1}));
  // `symmetry` adds a second part, which is the first one turned by 180 degrees around the centre
  // of the card: both coordinates change sign, and -90 becomes 90.
  EXPECT_EQ(parts[1].centre, (Point{-30, 80}));
  EXPECT_EQ(parts[1].angle, 90);
  // The atlas has a frame for a_hearts only, so the sprite of another suit cannot be found. Clubs
  // do not even have an entry under "cards".
  for (data::CardSuit suit : {data::CardSuit::Spades, data::CardSuit::Clubs}) {
    EXPECT_THROW(faces.Compose({suit, data::CardValue::Two}, "en"), std::runtime_error);
  }
  EXPECT_THROW(CardFaces(R"({"size": [100]})", texture, atlas), std::runtime_error);
}

class CardSorter : public ViewTest {
 protected:
  std::string SortBodies(const std::string& bodies) {
    // A new name for each call keeps the markup of an earlier call from being overwritten.
    std::string name = "Bodies" + std::to_string(++_count);
    Write(name, "<Space anchor=\"fill\">" + bodies + "</Space>");
    Node& node = MakeNode(*scope, name, stage->Root());
    stage->LayOut();
    std::vector<Body*> all;
    for (Node* child : node.Children()) {
      all.push_back(child->Find<Body>());
    }
    GameCardSorter sorter;
    sorter.Sort(*node.Find<Space>(), all);
    std::string order;
    // The result lists the names in drawing order, so the last letter is the body on top.
    for (const Space::BodyEntry& layer : node.Find<Space>()->SortedBodies()) {
      order += layer.body->GetNode().Name();
    }
    return order;
  }

 private:
  int _count = 0;
};

TEST_F(CardSorter, DrawsCoveringCardsLast) {
  const std::string size = R"( width="200" height="280"/>)";
  // The bodies lie at depths 20, 10 and 0. The one with the greatest z is nearest to the viewer
  // and must be drawn last, which reverses the order they were passed in.
  EXPECT_EQ(SortBodies(R"(<Body id="a" position="0 0 20")" + size + R"(<Body id="b" position="90 0 10")" + size +
                       R"(<Body id="c")" + size),
            "cba");
  EXPECT_EQ(SortBodies(R"(<Body id="a")" + size + R"(<Body id="b" position="90 0 0")" + size), "ab")
      << "both bodies are in one plane";
  // Half the width of the turned body reaches 100 * sin 70°, about 94, along z. From its centre at
  // 120 it therefore comes down to about 26, still in front of the other body at 0.
  EXPECT_EQ(SortBodies(R"(<Body id="a" position="0 0 120" rotation3D="0 70 0")" + size +
                       R"(<Body id="b" position="-60 0 0")" + size),
            "ba")
      << "the first body is almost upright";
  // Three bodies that overlap in a ring have no correct order, but each must appear exactly once.
  std::string ring = SortBodies(R"(<Body id="a" position="0 -80 0" rotation3D="0 8 0" width="300" height="80"/>
                              <Body id="b" position="80 60 0" rotation3D="0 8 120" width="300" height="80"/>
                              <Body id="c" position="-80 60 0" rotation3D="0 8 240" width="300" height="80"/>)");
  EXPECT_TRUE(ring == "abc" || ring == "bca" || ring == "cab" || ring == "acb" || ring == "cba" || ring == "bac");
  EXPECT_EQ(ring.size(), 3u);
}

}  // namespace

}  // namespace client
