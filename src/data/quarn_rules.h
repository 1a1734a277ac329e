#pragma once

#include "games.h"

// Rules of the card game. The functions evaluate the latest state of a room.

namespace data {

using QuarnRoomUpdate = RoomUpdateDataOf<QuarnGame>;
using QuarnPlayer = RoomUpdatePlayerDataOf<QuarnGame>;

bool HasTaker(const QuarnRoomUpdate& update);

/// Returns the first player in this state, or null.
const QuarnPlayer* GetPlayerByRole(const QuarnRoomUpdate& update, QuarnRoomPlayerGameplayState role);

/// Returns the number of players who have not finished yet, or 0 once the game is over.
int CountActivePlayers(const QuarnRoomUpdate& update);

/// True if the player is out of the game while others are still playing.
bool IsOut(const QuarnRoomUpdate& update, const QuarnPlayer& player);

/// Returns the next player in seating order who is still in the game, or null if there is none.
const QuarnPlayer* GetPlayerAfter(const QuarnRoomUpdate& update, std::int64_t playerId);

/// True if the attacker can add a card to the attack. They need a card of the same rank as one on the table. There must
/// also be room for it on the table, and the defender must have a card left to beat it with.
bool CanThrowIn(const QuarnRoomUpdate& update, const QuarnRoomPlayerGameData& attacker);

bool IsNextPlayerHasEnoughCardForTransfer(const QuarnRoomUpdate& update);
bool HasDefenderAnyCardForTransfer(const QuarnRoomUpdate& update);

/// True if the defender may transfer the attack to the next player.
bool CanDefenderTransfer(const QuarnRoomUpdate& update);

/// Returns the cards with which the player could transfer the attack.
std::vector<Card> GetAvailableCardsForTransfer(const QuarnRoomUpdate& update, std::int64_t playerId);

}  // namespace data
