#pragma once

#include "data/card.h"
#include "data/player_save.h"

namespace client {

/// True if `card` comes before `other` in the local player's hand, according to the player's sort settings. Unknown
/// cards come first.
bool ComesBefore(std::optional<data::Card> card, std::optional<data::Card> other, data::CardSuit trumpSuit,
                 const data::PlayerSortSettings& settings);

}  // namespace client
