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
  constexpr int MaxPips = 6;
  std::vector<data::DominoTileSchema> tiles;
  for (int first = 0; first <= MaxPips; ++first) {
    for (int second = first; second <= MaxPips; ++second) {
      tiles.push_back({.FirstEnd = first, .SecondEnd = second});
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
    float height = 350.0f + 300.0f * static_cast<float>(round / 3 % 4);
    bool hasSpinner = mode == data::DominoGameMode::AllFives;
    PlayRound(TilePackerSettings::For(mode), hasSpinner, {0, 0, 1000, height}, random, times);
  }
  return times;
}

const Benchmark packer("packer", "ms", [] {
  std::vector<double> times = PlayRounds();
  for (int i = 0; i < 4; ++i) {
    // Keep the shorter time of each step, because other programs may slow down a run.
    std::vector<double> newTimes = PlayRounds();
    std::ranges::transform(times, newTimes, times.begin(), [](double a, double b) { return std::min(a, b); });
  }
  return std::ranges::max(times);
});

}  // namespace
