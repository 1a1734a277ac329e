#include "replay.h"

namespace data {

int QuarnGameReplayData::TrumpCard() const {
  constexpr int NoCard = 0;
  if (RoomUpdates.empty()) {
    return NoCard;
  }
  auto lastCard = [](const std::vector<int>& cards) { return cards.empty() ? NoCard : cards.back(); };
  const GameReplayStep& start = RoomUpdates.front();
  int trumpCard = lastCard(start.Deck);
  if (trumpCard == NoCard && !start.Players.empty()) {  // without a stock, the first hand ends with the trump
    trumpCard = lastCard(start.Players.front().Cards);
  }
  return trumpCard;
}

}  // namespace data
