#include "replay.h"

namespace data {

int QuarnGameReplayData::TrumpCard() const {
  auto last = [](const std::vector<int>& cards) { return cards.empty() ? 0 : cards.back(); };
  if (RoomUpdates.empty()) {
    return 0;
  }
  const GameReplayStep& first = RoomUpdates.front();
  int card = last(first.Deck);
  return card != 0 || first.Players.empty() ? card : last(first.Players.front().Cards);
}

}  // namespace data
