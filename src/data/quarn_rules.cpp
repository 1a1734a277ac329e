#include "quarn_rules.h"

#include <algorithm>

namespace data {

namespace {

std::vector<Card> CardsForTransfer(const QuarnRoomUpdate& update, const QuarnRoomPlayerGameData* player) {
  std::vector<Card> cards;
  if (!player || !player->Cards || !update.GameData) {
    return cards;
  }
  std::vector<Card> attacks = update.GameData->GetAttackCards();
  for (int code : *player->Cards) {
    if (std::ranges::find(attacks, AsCard(code).Value, &Card::Value) != attacks.end()) {
      cards.push_back(AsCard(code));
    }
  }
  return cards;
}

}  // namespace

bool HasTaker(const QuarnRoomUpdate& update) {
  return GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Taker) != nullptr;
}

const QuarnPlayer* GetPlayerByRole(const QuarnRoomUpdate& update, QuarnRoomPlayerGameplayState role) {
  std::vector<const QuarnPlayer*> players = update.GetSpecificPlayers();
  auto hasRole = [role](const QuarnPlayer* player) { return player->GameData && player->GameData->State == role; };
  auto found = std::ranges::find_if(players, hasRole);
  return found == players.end() ? nullptr : *found;
}

const QuarnPlayer* GetPlayerAfter(const QuarnRoomUpdate& update, std::int64_t playerId) {
  std::vector<const QuarnPlayer*> players = update.SeatOrderedPlayers();
  if (players.empty()) {
    return nullptr;
  }
  auto current = std::ranges::find(players, playerId, &QuarnPlayer::Id);
  std::size_t next = current == players.end() ? 0 : current - players.begin() + 1;
  bool isDeckEmpty = update.GameData && update.GameData->IsDeckEmpty();
  for (std::size_t i = 0; i + 1 < players.size(); ++i, ++next) {
    const QuarnPlayer* player = players[next % players.size()];
    if (!isDeckEmpty || !player->GameData || !player->GameData->IsHandEmpty()) {
      return player;
    }
  }
  return nullptr;
}

bool IsNextPlayerHasEnoughCardForTransfer(const QuarnRoomUpdate& update) {
  const QuarnPlayer* defender = GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Defender);
  const QuarnPlayer* next = defender ? GetPlayerAfter(update, defender->Id) : nullptr;
  int attacks = update.GameData ? static_cast<int>(update.GameData->Table.size()) : 0;
  return next && next->GameData && next->GameData->CardsCount > attacks;
}

bool HasDefenderAnyCardForTransfer(const QuarnRoomUpdate& update) {
  const QuarnPlayer* defender = GetPlayerByRole(update, QuarnRoomPlayerGameplayState::Defender);
  return defender && !CardsForTransfer(update, &*defender->GameData).empty();
}

bool CanDefenderTransfer(const QuarnRoomUpdate& update) {
  return update.GameData && update.GameData->GetDefendCards().empty() && HasDefenderAnyCardForTransfer(update) &&
         IsNextPlayerHasEnoughCardForTransfer(update);
}

std::vector<Card> GetAvailableCardsForTransfer(const QuarnRoomUpdate& update, std::int64_t playerId) {
  return CardsForTransfer(update, update.GetPlayerGameDataById(playerId));
}

}  // namespace data
