/*
 * Checks how domino tiles are laid out on a table, in several game modes and on areas of different
 * sizes. A thin subclass of the packer turns strings such as "25" into tiles, adds them to a
 * parent tile by index and draws the result as text, which some tests compare with expected maps.
 * The first tile has the parent -1 and later ones name a tile that is already placed, so the order
 * of the calls matters. The last test plays random games instead and checks rules that must hold
 * after each tile.
 */
#include <gtest/gtest.h>

#include <random>

#include "game/domino/domino_table_tile_packer.h"

namespace client {
namespace {

using data::DominoGameMode;
using data::DominoTileSchema;
using Id = data::DominoTileConnectionId;

constexpr draw::Rect Area{0, 0, 1000, 850};

DominoTileSchema ToTile(const char* ends) { return {.FirstEnd = ends[0] - '0', .SecondEnd = ends[1] - '0'}; }

/// Places tiles such as "25" and draws them as a map of their pips: one character for each cell, north at the top.
class Line : public DominoTableTilePacker {
 public:
  explicit Line(DominoGameMode mode, const draw::Rect& area = Area)
      : DominoTableTilePacker(TilePackerSettings::For(mode)), _hasSpinner(mode == DominoGameMode::AllFives) {
    SetAreaRect(area);
  }

  // The spinner flag depends on the mode alone. The packer itself decides which double becomes the
  // spinner.
  void Add(const char* ends, int parent, bool isOwn = false) { AddTile(ToTile(ends), parent, _hasSpinner, isOwn); }

  std::string Map() const {
    GridRect bounds = GetTile(0).Position.Bounds();
    for (int i = 1; i < TileCount(); ++i) {
      bounds = bounds.Unite(GetTile(i).Position.Bounds());
    }
    // A lone horizontal tile covers 4 by 2 cells, with its halves centred one cell to each side of
    // its middle. No pip lies on the border of the bounds, so 3 characters in 1 row are enough for
    // "3 5".
    std::vector<std::string> rows(static_cast<std::size_t>(bounds.height - 1),
                                  std::string(static_cast<std::size_t>(bounds.width - 1), ' '));
    for (int i = 0; i < TileCount(); ++i) {
      const TableTileInfo& tile = GetTile(i);
      for (auto [side, pips] : {std::pair{-1, tile.Values.FirstEnd}, {1, tile.Values.SecondEnd}}) {
        GridPoint half = tile.Position.Coordinates + tile.Position.Direction() * side;
        // Grid y grows to the north but rows count from the top, so y is flipped: with bounds.y 0
        // and height 2, a half at y 1 goes to row 0.
        rows[static_cast<std::size_t>(bounds.y + bounds.height - 1 - half.y)]
            [static_cast<std::size_t>(half.x - bounds.x - 1)] = static_cast<char>('0' + pips);
      }
    }
    std::string map;
    for (const std::string& row : rows) {
      // In a blank row, find_last_not_of returns npos, and npos + 1 wraps to 0, which leaves an
      // empty line.
      map += row.substr(0, row.find_last_not_of(' ') + 1) + "\n";
    }
    return map;
  }

 private:
  bool _hasSpinner;
};

TEST(Packer, PlacesDoublesCrosswiseAndTheLineInRows) {
  Line line(DominoGameMode::Classic, {0, 0, 820, 820});  // 18 cells wide
  line.Add("35", -1);
  EXPECT_EQ(line.Map(), "3 5\n");
  line.Add("55", 0);
  line.Add("51", 1);
  line.Add("63", 0);
  EXPECT_EQ(line.Map(),
            "        5\n"
            "6 3 3 5   5 1\n"
            "        5\n");
  line.Add("12", 2);
  line.Add("22", 4);
  line.Add("24", 5);
  line.Add("46", 6);
  line.Add("66", 7);
  line.Add("60", 8);
  line.Add("00", 9);
  line.Add("04", 10);
  // The whole line has been laid out again: 5|5 stood to the right of 3|5 before and now lies
  // above it. From 6|3 at the bottom, the line runs right, up, left, up and right. The widest row
  // has 17 characters, which are the 18 cells of the area.
  EXPECT_EQ(line.Map(),
            "   0\n"
            " 0   0 4\n"
            "   0\n"
            " 6\n"
            "\n"
            "6 6\n"
            "         2\n"
            " 6 4 4 2   2 1 1\n"
            "         2\n"
            "               5\n"
            "\n"
            "              5 5\n"
            "\n"
            "         6 3 3 5\n");
}

TEST(Packer, TheFirstDoubleOfAllFivesHasFourArms) {
  Line line(DominoGameMode::AllFives);
  line.Add("25", -1);
  line.Add("55", 0);
  EXPECT_TRUE(line.GetTile(1).Spinner);
  line.Add("51", 1);
  line.Add("53", 1);
  line.Add("54", 1);
  EXPECT_EQ(line.Map(),
            "    4\n"
            "\n"
            "    5\n"
            "\n"
            "    5\n"
            "2 5   5 1\n"
            "    5\n"
            "\n"
            "    5\n"
            "\n"
            "    3\n");
  // Tiles 0, 2, 3 and 4 take the four sides of 5|5, so a fifth neighbour is refused. The parent -1
  // is refused as well once the table has a tile.
  EXPECT_THROW(line.Add("56", 1), std::invalid_argument);
  EXPECT_THROW(line.Add("46", -1), std::invalid_argument);
  EXPECT_EQ(line.TileCount(), 5);

  line.Reset();
  line.Add("55", -1);
  line.Add("51", 0);
  line.Add("11", 1);
  // 5|5 is already the spinner, so a later double is an ordinary one. It is joined at its side,
  // which leaves both ends unconnected.
  EXPECT_FALSE(line.GetTile(2).Spinner);
  for (Id id : {Id::FirstEnd, Id::SecondEnd}) {
    EXPECT_EQ(line.GetTile(2).ConnectedTileIndex(id), TableTileInfo::Invalid);
  }
}

TEST(Packer, FindsThePlacesForATile) {
  Line line(DominoGameMode::Goat);
  ASSERT_EQ(line.FindCandidateParentTilesForNewTile(ToTile("66")).size(), 1u);
  EXPECT_EQ(line.FindCandidateParentTilesForNewTile(ToTile("66"))[0].ParentTileIndex, -1);
  line.Add("35", -1);
  auto ends = line.GetFreeEnds();
  // A lone tile reports one free end without a side, not one for each of its ends.
  ASSERT_EQ(ends.size(), 1u);
  EXPECT_EQ(ends[0].connection, Id::None);
  auto candidates = line.FindCandidateParentTilesForNewTile(ToTile("53"));
  ASSERT_EQ(candidates.size(), 1u);  // only one for each tile, although both ends match
  EXPECT_EQ(candidates[0].Connection.parent, Id::FirstEnd);
  EXPECT_EQ(candidates[0].Connection.child, Id::SecondEnd);
  EXPECT_FALSE(line.CanConnect(ToTile("12")));
  EXPECT_TRUE(line.FindCandidateParentTilesForNewTile(ToTile("12")).empty());
  // The line becomes 3|5 5|2 2|3. Both of its ends are 3, so 3|3 has two places.
  line.Add("52", 0);
  line.Add("23", 1);
  ends = line.GetFreeEnds();
  ASSERT_EQ(ends.size(), 2u);
  EXPECT_EQ(ends[0].connection, Id::FirstEnd);
  EXPECT_EQ(ends[1].tileIndex, 2);
  EXPECT_EQ(line.FindCandidateParentTilesForNewTile(ToTile("33")).size(), 2u);
}

TEST(Packer, ARejectedTileLeavesNothingBehind) {
  Line line(DominoGameMode::AllFives);
  line.Add("25", -1);
  line.Add("51", 0);
  const std::string before = line.Map();
  const float scale = line.TileScale();
  // The second pass would fail if the first left a trace: a spinner still on record would keep the
  // new 2|2 from becoming one.
  for (int i = 0; i < 2; ++i) {
    line.Add("22", 0, true);
    EXPECT_TRUE(line.GetTile(2).Spinner);
    line.RemoveTile();
    EXPECT_EQ(line.Map(), before);
    EXPECT_EQ(line.TileScale(), scale);
  }
  // 2|4 fits only at the 2 of tile 0, which must be free again.
  EXPECT_EQ(line.FindCandidateParentTilesForNewTile(ToTile("24")).size(), 1u);
}

TEST(Packer, MakesRoomForHintsWhileShown) {
  Line line(DominoGameMode::Goat);
  auto poses = [&] { return std::vector{line.GetTileTransform(0), line.GetTileTransform(6)}; };
  for (int i = 0; i < 7; ++i) {
    // The tiles are 0|1, 1|2 and so on up to 6|0, each joined to the one before. The temporary
    // string lives until Add returns.
    line.Add(std::string{char('0' + i % 7), char('0' + (i + 1) % 7)}.c_str(), i - 1);
  }
  line.Update();
  const auto before = poses();
  line.ZoomTilesToFitHypotheticalTiles(
      {line.FindCandidateParentTilesForNewTile(ToTile("03"))[0].HypotheticalTilePosition});
  EXPECT_NE(poses(), before);
  // The zoom for hints must be gone after an update without hints, so that the tiles return to
  // exactly the same poses.
  line.Update();
  line.ZoomTilesToFitHypotheticalTiles({});
  EXPECT_EQ(poses(), before);
}

/// Plays random games in all modes, on areas of different sizes.
TEST(Packer, NothingEverOverlapsOrLeavesTheArea) {
  // The fixed seed repeats the same games on each run of a build.
  std::mt19937 random{1};
  for (int round = 0; round < 60; ++round) {
    // The heights are 350, 650, 950 and 1250. Together with three modes this gives 12
    // combinations, each played five times.
    draw::Rect area{0, 0, 1000, 350.0f + 300.0f * static_cast<float>(round % 4)};
    Line line(DominoGameMode{round % 3}, area);
    std::vector<std::string> tiles;
    for (char a = '0'; a < '7'; ++a) {
      for (char b = a; b < '7'; ++b) {
        tiles.push_back({a, b});
      }
    }
    std::ranges::shuffle(tiles, random);
    auto fits = [&](const std::string& tile) { return line.CanConnect(ToTile(tile.c_str())); };
    float scale = 1;
    // The empty table takes the first tile unchecked. Erasing a tile invalidates the iterator, so
    // the loop searches from the start each time and ends when no tile fits.
    for (auto tile = tiles.begin(); tile != tiles.end(); tile = std::ranges::find_if(tiles, fits)) {
      auto candidates = line.FindCandidateParentTilesForNewTile(ToTile(tile->c_str()));
      const auto& candidate = candidates[random() % candidates.size()];
      bool isOwn = random() % 2 == 0;
      line.Add(tile->c_str(), candidate.ParentTileIndex, isOwn);
      line.Update();
      tiles.erase(tile);
      const TableTilePosition& last = line.GetTile(line.TileCount() - 1).Position;
      if (isOwn && line.TileCount() > 1) {  // own tiles must be where their hint was
        EXPECT_EQ(last.Coordinates, candidate.HypotheticalTilePosition.Coordinates);
      }
      // Tiles may shrink as the line grows but must not grow again. The margin allows for
      // rounding.
      EXPECT_LE(line.TileScale(), scale + 1e-4f);
      scale = line.TileScale();
      for (int i = 0; i < line.TileCount(); ++i) {
        const GridRect bounds = line.GetTile(i).Position.Bounds();
        for (int j = 0; j < i; ++j) {
          ASSERT_FALSE(bounds.Overlaps(line.GetTile(j).Position.Bounds())) << line.Map();
        }
        Pose pose = line.GetTileTransformByGridPosition(line.GetTile(i).Position);
        // This is the size of one grid cell on the table. Positions are measured from the centre
        // of the area, so the distance to the centre plus half the tile's extent must stay within
        // half the area.
        float size = TilePackerSettings().tileSize * pose.scale / 2;
        EXPECT_LE(std::abs(pose.position.x) + size * static_cast<float>(bounds.width) / 2, area.width / 2 + 0.1f);
        EXPECT_LE(std::abs(pose.position.y) + size * static_cast<float>(bounds.height) / 2, area.height / 2 + 0.1f);
      }
    }
    EXPECT_GT(line.TileCount(), 10);
  }
}

}  // namespace
}  // namespace client
