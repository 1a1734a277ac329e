// Measures the slowest layout of the Domino line in thousands of random rounds.

#include <random>

#include "common/benchmark.h"
#include "game/domino/domino_table_tile_packer.h"

using namespace client;
using bench::Benchmark;

namespace {

/// Lays tiles until none fits. Adds the duration of each search for places and of each layout to `times`.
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
  auto fits = [&](const data::DominoTileSchema& tile) { return packer.CanConnect(tile); };
  for (auto tile = tiles.begin(); tile != tiles.end(); tile = std::ranges::find_if(tiles, fits)) {
    double start = bench::ReadClockSeconds();
    auto candidates = packer.FindCandidateParentTilesForNewTile(*tile);
    times.push_back(bench::ReadClockSeconds() - start);
    int parent = candidates[random() % candidates.size()].ParentTileIndex;
    bool isOwn = random() % 2 == 0;
    start = bench::ReadClockSeconds();
    packer.AddTile(*tile, parent, hasSpinner, isOwn);
    packer.Update();
    times.push_back(bench::ReadClockSeconds() - start);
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

const Benchmark packer("packer", "ms", [] {
  std::vector<double> times = PlayRounds();
  for (int i = 0; i < 4; ++i) {  // keeps the shortest times, because other programs may slow down a run
    std::ranges::transform(times, PlayRounds(), times.begin(), [](double a, double b) { return std::min(a, b); });
  }
  return std::ranges::max(times);
});

}  // namespace
