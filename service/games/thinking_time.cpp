// How long opponents think before a move, in seconds. Where people have waited for a while they hurry; see
// opponents.cpp.

#include <algorithm>

#include "domino_match.h"
#include "quarn_match.h"

namespace service {

/// The more moves there are, the longer; who can only take or pass soon does.
double QuarnMatch::ThinkingTime(int seat, core::Random& random) const {
  auto choices = static_cast<float>(_now.FindMoves(seat).size() - 1);
  return random.Number(0.5F, std::min(1 + choices * 0.6F, 5.0F));
}

/// The more tiles fit, the longer. To draw one takes no thought.
double DominoMatch::ThinkingTime(int seat, core::Random& random) const {
  const data::DominoRoomPlayerGameData& player = _players[seat];
  if (player.State == data::DominoRoomPlayerGameplayState::BoneyardDrawer) {
    return random.Number(0.3F, 0.7F);
  }
  auto fitting = std::ranges::count_if(*player.Hand, [this](const auto& tile) { return _line.Fits(tile); });
  return random.Number(0.6F, std::min(1 + static_cast<float>(fitting) * 0.7F, 4.0F));
}

}  // namespace service
