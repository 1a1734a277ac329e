#pragma once

namespace client {

/// `PlayerHand` is the hand of an opponent.
enum class CardsZoneType { PlayerHand = 0, SelfPlayerHand = 1, Deck = 2, Release = 3, Table = 4, None = 2147483647 };

}  // namespace client
