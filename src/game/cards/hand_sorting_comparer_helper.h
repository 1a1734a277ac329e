#pragma once

#include "data/card.h"
#include "data/player_save.h"

namespace client {

/// Whether a card stands before another in the player's hand: trumps at one side or mixed in, by suit or by value,
/// rising or falling. What is no card stands before all others.
bool StandsBefore(std::optional<data::Card> card, std::optional<data::Card> other, data::CardSuit trumpSuit,
                  const data::PlayerSortSettings& settings);

}  // namespace client
