// How long the slowest layout of the line of Domino takes, in thousands of games in which all tiles are laid.

#include <random>

#include "common/figure.h"
#include "game/domino/domino_table_tile_packer.h"

using namespace client;
using bench::Figure;

namespace {

/// Adds the time of each step in which a tile is laid, or looks for its places.
void PlayRound(const TilePackerSettings& settings, bool hasSpinner, const draw::Rect& area, std::mt19937& random,
               std::vector<double>& times) {
  std::vector<data::DominoTileSchema> tiles;
  for (int i = 0; i < 49; ++i) {
    if (i / 7 <= i % 7) {
      tiles.push_back({.FirstEnd = i / 7, .SecondEnd = i % 7});
    }
  }
  std::ranges::shuffle(tiles, random);
  DominoTableTilePacker packer(settings);
  packer.SetAreaRect(area);
  auto fits = [&](const data::DominoTileSchema& tile) { return packer.CanBeJoined(tile); };
  for (auto tile = tiles.begin(); tile != tiles.end(); tile = std::ranges::find_if(tiles, fits)) {
    double start = bench::Now();
    auto places = packer.FindCandidateParentTilesForNewTile(*tile);
    times.push_back(bench::Now() - start);
    int parent = places[random() % places.size()].ParentTileIndex;
    bool isOwn = random() % 2 == 0;
    start = bench::Now();
    packer.AddTile(*tile, parent, hasSpinner, isOwn);
    packer.Update();
    times.push_back(bench::Now() - start);
    tiles.erase(tile);
  }
}

std::vector<double> PlayRounds() {
  std::vector<double> times;
  std::mt19937 random{1};
  for (int round = 0; round < 3000; ++round) {
    data::DominoGameMode mode{round % 3};
    draw::Rect area{0, 0, 1000, 350.0f + 300.0f * static_cast<float>(round / 3 % 4)};
    PlayRound(TilePackerSettings::For(mode), mode == data::DominoGameMode::AllFives, area, random, times);
  }
  return times;
}

const Figure packer("packer", "ms", [] {
  std::vector<double> times = PlayRounds();
  for (int i = 0; i < 4; ++i) {  // what others do on this machine meanwhile, does not count
    std::ranges::transform(times, PlayRounds(), times.begin(), [](double a, double b) { return std::min(a, b); });
  }
  return std::ranges::max(times);
});

}  // namespace
