// How long bots think before a move, in seconds. RoomBots shortens this if humans have been waiting for a while.

#include <algorithm>

#include "domino_match.h"
#include "quarn_match.h"

namespace service {

/// Takes longer if there are more possible moves.
double QuarnMatch::ThinkingTime(int seat, core::Random& random) const {
  auto choices = static_cast<float>(_position.FindMoves(seat).size() - 1);
  return random.Number(0.5F, std::min(1 + choices * 0.6F, 5.0F));
}

/// Takes longer if more tiles fit. Drawing a tile needs no thought.
double DominoMatch::ThinkingTime(int seat, core::Random& random) const {
  const data::DominoRoomPlayerGameData& player = _players[seat];
  if (player.State == data::DominoRoomPlayerGameplayState::BoneyardDrawer) {
    return random.Number(0.3F, 0.7F);
  }
  auto fitting = std::ranges::count_if(*player.Hand, [this](const auto& tile) { return _line.Fits(tile); });
  return random.Number(0.6F, std::min(1 + static_cast<float>(fitting) * 0.7F, 4.0F));
}

}  // namespace service
