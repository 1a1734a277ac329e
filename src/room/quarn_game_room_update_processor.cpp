#include "quarn_game_room_update_processor.h"

#include <fmt/format.h>

#include "data/quarn_rules.h"
#include "delayable_action_queue.h"
#include "services/analytics/anal_service.h"

namespace client {

namespace {

using data::QuarnPlayer;
using data::QuarnRoomUpdate;

struct LaidCard {
  data::Card card;
  std::optional<data::Card> downCard;
};

LaidCard FindTableAddedCard(const QuarnRoomUpdate& newData, const QuarnRoomUpdate& oldData) {
  const std::vector<data::TableSlot>& oldTable = oldData.GameData->Table;
  for (std::size_t i = 0; i < newData.GameData->Table.size(); ++i) {
    const data::TableSlot& slot = newData.GameData->Table[i];
    if (i >= oldTable.size() || slot.Down != oldTable[i].Down) {
      return {slot.DownCard(), {}};
    }
    if (slot.Up && slot.Up != oldTable[i].Up) {
      return {*slot.UpCard(), slot.DownCard()};
    }
  }
  throw std::runtime_error("Added card not found");
}

std::vector<const QuarnPlayer*> PlayersById(const QuarnRoomUpdate& data) {
  std::vector<const QuarnPlayer*> players = data.GetSpecificPlayers();
  std::ranges::sort(players, {}, &QuarnPlayer::Id);
  return players;
}

std::int64_t FindDecreasedCardPlayer(const QuarnRoomUpdate& newData, const QuarnRoomUpdate& oldData) {
  std::vector<const QuarnPlayer*> before = PlayersById(oldData);
  std::vector<const QuarnPlayer*> after = PlayersById(newData);
  std::vector<std::pair<std::int64_t, int>> changes;
  for (std::size_t i = 0; i < std::min(before.size(), after.size()); ++i) {
    if (!IsPlayingState(before[i]->GameData.value().State) || !IsPlayingState(after[i]->GameData.value().State)) {
      throw std::runtime_error(fmt::format("Player not in game (id {})", after[i]->Id));
    }
    if (int change = after[i]->GameData->CardsCount - before[i]->GameData->CardsCount) {
      changes.emplace_back(after[i]->Id, change);
    }
  }
  if (changes.size() != 1) {
    throw std::runtime_error(fmt::format("Cards changed players count({}) not valid", changes.size()));
  }
  if (changes[0].second != -1) {
    throw std::runtime_error("Decreased card player not found");
  }
  return changes[0].first;
}

/// In the order in which they were drawn.
std::vector<DealtCard> GetCardsToDeal(const QuarnRoomUpdate& newData, const QuarnRoomUpdate& oldData, int deckSize) {
  std::vector<DealtCard> cards;
  for (int ordinal = deckSize - oldData.GameData->DeckCount; ordinal < deckSize - newData.GameData->DeckCount;
       ++ordinal) {
    if (std::optional<DealtCard> card = FindDealtCard(newData, ordinal)) {
      cards.push_back(*card);
    }
  }
  return cards;
}

bool IsEverybodyFinished(const QuarnRoomUpdate& data) {
  return std::ranges::all_of(data.GetSpecificPlayers(), &QuarnPlayer::IsGameFinished);
}

}  // namespace

std::optional<DealtCard> FindDealtCard(const QuarnRoomUpdate& data, int ordinal) {
  for (const QuarnPlayer* player : data.GetSpecificPlayers()) {
    if (!player->GameData) {
      continue;
    }
    const std::vector<int>& ordinals = player->GameData->CardsOrdinals;
    if (auto found = std::ranges::find(ordinals, ordinal); found != ordinals.end()) {
      const std::optional<std::vector<int>>& cards = player->GameData->Cards;
      return DealtCard{player->Id, cards ? std::optional(cards->at(found - ordinals.begin())) : std::nullopt};
    }
  }
  return {};
}

void QuarnGameRoomUpdateProcessor::FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) {
  Enqueue(&Handler::OnNewRoomUpdateData, newData);
  Update last = FindLastOfGame(newData);
  try {
    FindDifference(newData, oldData);
    if (!oldData && last) {
      FindEndOfGame(newData, last);  // which happened while the line was down
    }
  } catch (const std::exception& failure) {
    LogFailure(newData, oldData, failure);
    ResetTable(newData);
  }
}

void QuarnGameRoomUpdateProcessor::FindDifference(const Update& newData, const Update& oldData) {
  if (!oldData || (!oldData->GameId.empty() && newData->GameId.empty())) {
    ResetTable(newData);
    return;
  }
  if (newData->GameData) {
    _queue->Enqueue(Call(StateCheckActionsHandlers, &IQuarnStateCheckActionsHandler::OnValidateTableSlots,
                         newData->GameData->Table, SelfPlayer(newData).Cards.value_or(std::vector<int>())));
  }
  if (FindEndOfGame(newData, oldData)) {
    return;
  }
  if (!oldData->IsWaitingForPlayers() && newData->IsWaitingForPlayers()) {
    ResetTable(newData);
  } else {
    if (newData->IsInGame()) {
      FindGameplayDifference(newData, oldData);
    }
    Enqueue(&Handler::OnValidateRoomState, newData);
  }
}

bool QuarnGameRoomUpdateProcessor::FindEndOfGame(const Update& newData, const Update& oldData) {
  bool isOver = !oldData->GameOver && newData->GameOver;
  bool isOverForPlayer =
      newData->RoomType == data::RoomType::Tournament && !oldData->IsGameOver() && newData->IsGameOver();
  if (!isOver && !isOverForPlayer) {
    return false;
  }
  EnqueueGameOver(newData);
  bool isForAll = isOver || IsEverybodyFinished(*newData);
  Enqueue(isForAll ? &Handler::OnGameResults : &Handler::OnPlayerWin, newData, &Handler::GameResultsStartAllowed);
  return true;
}

void QuarnGameRoomUpdateProcessor::FindGameplayDifference(const Update& newData, const Update& oldData) {
  if (oldData->IsCheckingPlayers()) {
    LogInfo("GameStateServiceTableActions: OnGameplayEntered");
    Enqueue(&Handler::OnGameplayEntered, newData);
    _analService->LogGameStarted();
    return;
  }
  const data::QuarnRoomGameData& table = newData->GameData.value();
  const data::QuarnRoomGameData& oldTable = oldData->GameData.value();
  if (table.GetTableCardsCount() > oldTable.GetTableCardsCount()) {
    auto [card, downCard] = FindTableAddedCard(*newData, *oldData);
    std::int64_t playerId = FindDecreasedCardPlayer(*newData, *oldData);
    LogInfo("GameStateServiceTableActions: OnCardMove: up: {0}, down: {1}, player: {2}", ToText(card),
            downCard ? ToText(*downCard) : "", playerId);
    _queue->Enqueue(Call(CardsActionsHandlers, &ICards::OnCardMove, card, downCard, playerId));
  } else if (table.Table.empty()) {
    FindEndOfBout(newData, oldData);
  }
}

/// The table is empty now, as it may have been before.
void QuarnGameRoomUpdateProcessor::FindEndOfBout(const Update& newData, const Update& oldData) {
  if (!_room->GameSettings()) {
    throw std::runtime_error("The settings of the room are not known");
  }
  std::vector<DealtCard> cards = GetCardsToDeal(*newData, *oldData, _room->GameSettings()->DeckSize);
  if (newData->GameData->ReleaseCount > oldData->GameData->ReleaseCount) {
    _queue->Enqueue(Call(CardsActionsHandlers, &ICards::OnCardsRelease, cards),
                    AskAll(CardsActionsHandlers, &ICards::CardsReleaseStartAllowed));
  } else if (const QuarnPlayer* taker = GetPlayerByRole(*oldData, data::QuarnRoomPlayerGameplayState::Taker)) {
    const data::QuarnRoomPlayerGameData* takerNow = newData->GetPlayerGameDataById(taker->Id);
    if (!takerNow) {
      throw std::runtime_error("The player who takes the cards has gone");
    }
    int count = takerNow->CardsCount - taker->GameData->CardsCount;
    _queue->Enqueue(Call(CardsActionsHandlers, &ICards::OnPlayerTake, cards, count, taker->Id),
                    AskAll(CardsActionsHandlers, &ICards::PlayerTakeStartAllowed));
  }
}

void QuarnGameRoomUpdateProcessor::ResetTable(const Update& newData) {
  LogInfo("GameStateServiceTableActions: OnTableCreatedOrReset");
  Enqueue(&Handler::OnTableCreatedOrReset, newData);
}

void QuarnGameRoomUpdateProcessor::EnqueueGameOver(const Update& newData) {
  Enqueue(&Handler::OnGameOver, newData, &Handler::GameOverStartAllowed);
  _analService->LogGameEnded();
}

}  // namespace client
