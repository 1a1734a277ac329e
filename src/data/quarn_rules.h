#pragma once

#include "games.h"

// What the rules of the card game say of a room update.

namespace data {

using QuarnRoomUpdate = RoomUpdateDataOf<QuarnGame>;
using QuarnPlayer = RoomUpdatePlayerDataOf<QuarnGame>;

bool HasTaker(const QuarnRoomUpdate& update);

/// The first player in this state, or none.
const QuarnPlayer* GetPlayerByRole(const QuarnRoomUpdate& update, QuarnRoomPlayerGameplayState role);

/// How many have not got rid of all cards yet. 0 once the game is over.
int CountPlaying(const QuarnRoomUpdate& update);

/// Whether a player is out of a game that still goes on.
bool IsOut(const QuarnRoomUpdate& update, const QuarnPlayer& player);

/// Whose turn is after that player: the next one who is still in the game. None if there is no other.
const QuarnPlayer* GetPlayerAfter(const QuarnRoomUpdate& update, std::int64_t playerId);

/// Whether an attacker has a card of a rank that lies on the table, and the defender still has to beat more.
bool CanThrowIn(const QuarnRoomUpdate& update, const QuarnRoomPlayerGameData& attacker);

bool IsNextPlayerHasEnoughCardForTransfer(const QuarnRoomUpdate& update);
bool HasDefenderAnyCardForTransfer(const QuarnRoomUpdate& update);

/// Whether the defender may hand the attack on to the next player.
bool CanDefenderTransfer(const QuarnRoomUpdate& update);

/// The cards in a player's hand with which that is done.
std::vector<Card> GetAvailableCardsForTransfer(const QuarnRoomUpdate& update, std::int64_t playerId);

}  // namespace data
