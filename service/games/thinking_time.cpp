// How long bots think before a move, in seconds. RoomBots shortens this if humans have been waiting for a while.

#include <algorithm>

#include "domino_match.h"
#include "quarn_match.h"

namespace service {

/// Bots think longer if there are more possible moves.
double QuarnMatch::ThinkingTime(int seat, core::Random& random) const {
  auto alternativeCount = static_cast<float>(_position.FindMoves(seat).size() - 1);
  float maxSeconds = std::min(1 + alternativeCount * 0.6F, 5.0F);
  return random.Number(0.5F, maxSeconds);
}

/// Bots think longer if more tiles fit. To draw a tile, they hardly have to think.
double DominoMatch::ThinkingTime(int seat, core::Random& random) const {
  const data::DominoRoomPlayerGameData& player = _players[seat];
  if (player.State == data::DominoRoomPlayerGameplayState::BoneyardDrawer) {
    return random.Number(0.3F, 0.7F);
  }
  auto fittingCount = std::ranges::count_if(*player.Hand, [this](const Tile& tile) { return _line.Fits(tile); });
  float maxSeconds = std::min(1 + static_cast<float>(fittingCount) * 0.7F, 4.0F);
  return random.Number(0.6F, maxSeconds);
}

}  // namespace service
