/*
 * Answers rule questions from a room update without changing it. Players are found by role or
 * seat, and their hands are then compared with the table by rank and by number of cards. Missing
 * game data mostly leads to null, false or an empty list, so callers can ask between games too.
 */
#include "quarn_rules.h"

#include <algorithm>

namespace data {

namespace {

/// Returns the player's cards that have the same rank as any of `others`.
std::vector<Card> FindCardsMatchingRanks(const QuarnRoomPlayerGameData& player, const std::vector<Card>& others) {
  std::vector<Card> cards;
  // A hidden hand counts as empty and so yields no matches. The result keeps the order of the
  // hand.
  for (int code : player.Cards.value_or(std::vector<int>())) {
    if (std::ranges::find(others, AsCard(code).Value, &Card::Value) != others.end()) {
      cards.push_back(AsCard(code));
    }
  }
  return cards;
}

std::vector<Card> CardsForTransfer(const QuarnRoomUpdate& update, const QuarnRoomPlayerGameData* player) {
  return player && update.GameData ? FindCardsMatchingRanks(*player, update.GameData->GetAttackCards())
                                   : std::vector<Card>();
}

}  // namespace

bool HasTaker(const QuarnRoomUpdate& update) {
  return GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Taker) != nullptr;
}

const QuarnPlayer* GetPlayerByRole(const QuarnRoomUpdate& update, QuarnRoomPlayerGameplayState role) {
  std::vector<const QuarnPlayer*> players = update.GetSpecificPlayers();
  // Only players with game data can match, so callers may dereference GameData of a non-null
  // result without checking it.
  auto hasRole = [role](const QuarnPlayer* player) { return player->GameData && player->GameData->State == role; };
  auto found = std::ranges::find_if(players, hasRole);
  return found == players.end() ? nullptr : *found;
}

int CountActivePlayers(const QuarnRoomUpdate& update) {
  auto isPlaying = [](const QuarnPlayer* player) { return player->GameData && !player->GameData->IsGameFinished(); };
  bool isOver = !update.IsInGame() || update.GameOver;
  return isOver ? 0 : static_cast<int>(std::ranges::count_if(update.GetSpecificPlayers(), isPlaying));
}

bool IsOut(const QuarnRoomUpdate& update, const QuarnPlayer& player) {
  // The count drops to 0 once the game is over, so nobody is reported as out from then on.
  return player.IsGameFinished() && CountActivePlayers(update) > 0;
}

const QuarnPlayer* GetPlayerAfter(const QuarnRoomUpdate& update, std::int64_t playerId) {
  std::vector<const QuarnPlayer*> players = update.SeatOrderedPlayers();
  // Moves the given player to the front, so the search runs through later seats and then wraps
  // round: A, B, C becomes B, C, A for B, and C is tried first. An unknown ID leaves the seat
  // order unchanged.
  std::ranges::rotate(players, std::ranges::find(players, playerId, &QuarnPlayer::Id));
  auto next = std::ranges::find_if(players, [&](const QuarnPlayer* player) {
    // This goes by an empty deck and an empty hand, not by the Finisher state. A player without
    // game data counts as not finished and can be returned.
    bool hasFinished = update.GameData && player->GameData && update.GameData->IsFinished(*player->GameData);
    return player->Id != playerId && !hasFinished;
  });
  return next == players.end() ? nullptr : *next;
}

bool CanThrowIn(const QuarnRoomUpdate& update, const QuarnRoomPlayerGameData& attacker) {
  const QuarnPlayer* defender = GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Defender);
  if (!defender) {  // players can also throw in cards while the defender takes those on the table
    defender = GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Taker);
  }
  if (!defender || !update.GameData || !update.GameData->HasAttackSlots()) {
    return false;
  }
  auto unbeatenCount = std::ranges::count_if(update.GameData->Table, [](const TableSlot& slot) { return !slot.Up; });
  // Cards already beaten no longer need an answer, so only open attacks count against the hand. A
  // defender with 3 cards can face a third open attack but not a fourth.
  bool canDefenderBeatMore = unbeatenCount < defender->GameData->CardsCount;
  return canDefenderBeatMore && !FindCardsMatchingRanks(attacker, update.GameData->GetTableCards()).empty();
}

bool IsNextPlayerHasEnoughCardForTransfer(const QuarnRoomUpdate& update) {
  const QuarnPlayer* defender = GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Defender);
  const QuarnPlayer* next = defender ? GetPlayerAfter(update, defender->Id) : nullptr;
  int attackCount = update.GameData ? static_cast<int>(update.GameData->Table.size()) : 0;
  // With 2 attacks on the table, the next player would face 3 and so needs more than 2 cards.
  return next && next->GameData && next->GameData->CardsCount > attackCount;  // the transfer adds another attack
}

bool HasDefenderAnyCardForTransfer(const QuarnRoomUpdate& update) {
  const QuarnPlayer* defender = GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Defender);
  return defender && !CardsForTransfer(update, &*defender->GameData).empty();
}

bool CanDefenderTransfer(const QuarnRoomUpdate& update) {
  // One beaten attack is enough to rule out a transfer. An empty table gives false as well,
  // because there is no rank to match.
  return update.GameData && update.GameData->GetDefendCards().empty() && HasDefenderAnyCardForTransfer(update) &&
         IsNextPlayerHasEnoughCardForTransfer(update);
}

std::vector<Card> GetAvailableCardsForTransfer(const QuarnRoomUpdate& update, std::int64_t playerId) {
  // Only ranks are compared here, not the player's role or whether a transfer is allowed. An
  // unknown player gets an empty list.
  return CardsForTransfer(update, update.GetPlayerGameDataById(playerId));
}

}  // namespace data
