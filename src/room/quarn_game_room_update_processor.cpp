/*
 * Turns the difference between two room snapshots into queued steps for the table's handlers. An
 * update is announced first, then checked for a reset, the end of the game, a played card or a
 * finished attack, and finally validated. The helpers throw when the difference does not fit a
 * single move. FindRoomUpdateStateDifference catches this and queues a table reset, so the table
 * is rebuilt from the snapshot instead of showing a wrong move.
 */
#include "quarn_game_room_update_processor.h"

#include <fmt/format.h>

#include "data/quarn_rules.h"
#include "delayable_action_queue.h"
#include "services/analytics/anal_service.h"

namespace client {

namespace {

using data::QuarnPlayer;
using data::QuarnRoomUpdate;

struct PlayedCard {
  data::Card card;
  std::optional<data::Card> downCard;  // the card that it beats
};

/// Returns the card that has been added to the table. Throws if there is none, so that the table is reset.
PlayedCard FindPlayedCard(const QuarnRoomUpdate& newData, const QuarnRoomUpdate& oldData) {
  // GameData is dereferenced unchecked here, because EnqueueGameplayChanges has already read it
  // with value() in both updates.
  const std::vector<data::TableSlot>& oldTable = oldData.GameData->Table;
  for (std::size_t i = 0; i < newData.GameData->Table.size(); ++i) {
    const data::TableSlot& slot = newData.GameData->Table[i];
    // A new slot or a different lower card means that the played card beats nothing. With one old
    // slot and two new ones, index 1 returns here. The size check must come first, since it also
    // protects the access to oldTable[i] below.
    if (i >= oldTable.size() || slot.Down != oldTable[i].Down) {
      return {slot.DownCard(), {}};
    }
    // The lower card is unchanged at this point, so only the upper card can be new.
    if (slot.Up && slot.Up != oldTable[i].Up) {
      return {*slot.UpCard(), slot.DownCard()};
    }
  }
  throw std::runtime_error("Added card not found");
}

std::vector<const QuarnPlayer*> PlayersSortedById(const QuarnRoomUpdate& data) {
  std::vector<const QuarnPlayer*> players = data.GetSpecificPlayers();
  // Sorting by id makes equal indexes refer to the same player in both updates, as long as the
  // players are the same.
  std::ranges::sort(players, {}, &QuarnPlayer::Id);
  return players;
}

/// Returns the player who has one card less than before. Throws if any other hand has changed, so that the table is
/// reset.
std::int64_t FindPlayerWhoPlayedCard(const QuarnRoomUpdate& newData, const QuarnRoomUpdate& oldData) {
  std::vector<const QuarnPlayer*> oldPlayers = PlayersSortedById(oldData);
  std::vector<const QuarnPlayer*> newPlayers = PlayersSortedById(newData);
  std::vector<std::pair<std::int64_t, int>> changes;
  for (std::size_t i = 0; i < std::min(oldPlayers.size(), newPlayers.size()); ++i) {
    // value() throws if a player has no game data, which leads to a table reset just like the
    // explicit exception.
    if (!IsPlayingState(oldPlayers[i]->GameData.value().State) ||
        !IsPlayingState(newPlayers[i]->GameData.value().State)) {
      throw std::runtime_error(fmt::format("Player not in game (id {})", newPlayers[i]->Id));
    }
    int change = newPlayers[i]->GameData->CardsCount - oldPlayers[i]->GameData->CardsCount;
    if (change != 0) {
      changes.emplace_back(newPlayers[i]->Id, change);
    }
  }
  // Hands of 6, 5 and 6 cards that become 6, 4 and 6 give one change of -1, which is valid. If two
  // hands differ, or none does, no single player can be named.
  if (changes.size() != 1) {
    throw std::runtime_error(fmt::format("Cards changed players count({}) not valid", changes.size()));
  }
  auto [playerId, change] = changes.front();
  if (change != -1) {
    throw std::runtime_error("Decreased card player not found");
  }
  return playerId;
}

/// Returns the newly dealt cards in the order in which they were drawn.
std::vector<DealtCard> GetCardsToDeal(const QuarnRoomUpdate& newData, const QuarnRoomUpdate& oldData, int deckSize) {
  // The number of dealt cards is also the ordinal of the next one. With a deck of 36, a DeckCount
  // that falls from 24 to 21 gives 12 and 15, so the ordinals 12, 13 and 14 are looked up.
  int previouslyDealtCount = deckSize - oldData.GameData->DeckCount;
  int dealtCount = deckSize - newData.GameData->DeckCount;
  std::vector<DealtCard> cards;
  for (int ordinal = previouslyDealtCount; ordinal < dealtCount; ++ordinal) {
    // An ordinal that is in nobody's hand is skipped, so the result can be shorter than the number
    // of cards drawn.
    if (std::optional<DealtCard> card = FindCardInHands(newData, ordinal)) {
      cards.push_back(*card);
    }
  }
  return cards;
}

bool HaveAllPlayersFinished(const QuarnRoomUpdate& data) {
  return std::ranges::all_of(data.GetSpecificPlayers(), &QuarnPlayer::IsGameFinished);
}

}  // namespace

std::optional<DealtCard> FindCardInHands(const QuarnRoomUpdate& data, int ordinal) {
  for (const QuarnPlayer* player : data.GetSpecificPlayers()) {
    if (!player->GameData) {
      continue;
    }
    const std::vector<int>& ordinalsInHand = player->GameData->CardsOrdinals;  // in the same order as the cards
    if (auto found = std::ranges::find(ordinalsInHand, ordinal); found != ordinalsInHand.end()) {
      DealtCard dealtCard{.playerId = player->Id};
      if (player->GameData->Cards) {
        // The index of the ordinal is also the index of the card. at() throws if the hand has
        // fewer cards than ordinals, and the processor answers that with a reset.
        dealtCard.card = player->GameData->Cards->at(found - ordinalsInHand.begin());
      }
      return dealtCard;
    }
  }
  return {};
}

void QuarnGameRoomUpdateProcessor::FindRoomUpdateStateDifference(const Update& newData, const Update& oldData) {
  // Queued outside the try block, so handlers receive the update even if the comparison fails.
  Enqueue(&Handler::OnNewRoomUpdateData, newData);
  Update lastReceivedUpdate = ExchangeLastUpdate(newData);
  bool wasOffline = !oldData && lastReceivedUpdate;
  if (wasOffline && lastReceivedUpdate->GameOver && newData->GameOver) {
    return;  // a reset would bring the last cards of the game back to the table
  }
  try {
    EnqueueChanges(newData, oldData);
    // oldData is null in this case, so the last received update takes its place when checking for
    // the end of the game.
    if (wasOffline) {
      HandleGameOver(newData, lastReceivedUpdate);  // the game may have ended in the meantime
    }
  } catch (const std::exception& exception) {
    LogComparisonFailure(newData, oldData, exception);
    // Steps that were queued before the exception stay in the queue. The reset comes after them
    // and rebuilds the table.
    EnqueueTableReset(newData);
  }
}

void QuarnGameRoomUpdateProcessor::EnqueueChanges(const Update& newData, const Update& oldData) {
  // The code below dereferences oldData without a check, so ShouldResetTable must return true when
  // it is null.
  if (ShouldResetTable(newData, oldData)) {
    EnqueueTableReset(newData);
    return;
  }
  if (newData->GameData) {  // first confirm or take back the moves that the table has shown in advance
    std::vector<int> selfCards = GetSelfPlayerData(newData).Cards.value_or(std::vector<int>());
    _queue->Enqueue(MakeStep(StateCheckActionsHandlers, &IQuarnStateCheckActionsHandler::OnValidateTableSlots,
                             newData->GameData->Table, std::move(selfCards)));
  }
  bool isOverForAll = HandleGameOver(newData, oldData);
  // Once the game is over for everybody, the results are the last step, and neither moves nor
  // validation follow. If it is over only for the local player, the comparison goes on, so that
  // the moves of the others are still shown.
  if (isOverForAll) {
    return;
  }
  if (!oldData->IsWaitingForPlayers() && newData->IsWaitingForPlayers()) {
    EnqueueTableReset(newData);
  } else {
    if (newData->IsInGame()) {
      EnqueueGameplayChanges(newData, oldData);
    }
    Enqueue(&Handler::OnValidateRoomState, newData);
  }
}

bool QuarnGameRoomUpdateProcessor::HandleGameOver(const Update& newData, const Update& oldData) {
  bool hasGameJustEnded = !oldData->GameOver && newData->GameOver;
  bool hasJustEndedForPlayer =
      newData->RoomType == data::RoomType::Tournament && !oldData->IsGameOver() && newData->IsGameOver();
  if (!hasGameJustEnded && !hasJustEndedForPlayer) {
    return false;
  }
  EnqueueGameOver(newData);
  // If one of four tournament players finishes, GameOver is still false and the others are
  // playing, so OnPlayerWin is queued and false is returned. When the last one finishes,
  // OnGameResults is queued even if GameOver has not been set yet.
  bool isOverForAll = hasGameJustEnded || HaveAllPlayersFinished(*newData);
  Operation showResult = isOverForAll ? &Handler::OnGameResults : &Handler::OnPlayerWin;
  Enqueue(showResult, newData, &Handler::GameResultsStartAllowed);
  return isOverForAll;
}

void QuarnGameRoomUpdateProcessor::EnqueueGameplayChanges(const Update& newData, const Update& oldData) {
  // Coming from the players check, only the start of the game is announced. Tables and hands are
  // not compared, so the first deal is not mistaken for a move.
  if (oldData->IsCheckingPlayers()) {
    LogInfo("GameStateServiceTableActions: OnGameplayEntered");
    Enqueue(&Handler::OnGameplayEntered, newData);
    _analytics->LogGameStarted();
    return;
  }
  const data::QuarnRoomGameData& gameData = newData->GameData.value();
  const data::QuarnRoomGameData& oldGameData = oldData->GameData.value();
  // More cards on the table mean that one was played, and an empty table may mean that an attack
  // has ended. In the remaining cases no move is queued, and only the validation step follows.
  if (gameData.GetTableCardsCount() > oldGameData.GetTableCardsCount()) {
    // Both lookups must succeed before anything is queued, so a move is shown only if its card and
    // its player are known.
    auto [card, downCard] = FindPlayedCard(*newData, *oldData);
    std::int64_t playerId = FindPlayerWhoPlayedCard(*newData, *oldData);
    LogInfo("GameStateServiceTableActions: OnCardMove: up: {0}, down: {1}, player: {2}", ToText(card),
            downCard ? ToText(*downCard) : "", playerId);
    _queue->Enqueue(MakeStep(CardsActionsHandlers, &CardHandler::OnCardMove, card, downCard, playerId));
  } else if (gameData.Table.empty()) {
    EnqueueEndOfAttack(newData, oldData);
  }
}

/// Called whenever the table is empty. If its cards have just been discarded or taken, enqueues a step that
/// shows this and deals new cards.
void QuarnGameRoomUpdateProcessor::EnqueueEndOfAttack(const Update& newData, const Update& oldData) {
  // The deck size is needed to convert deck counts into ordinals. Throwing here resets the table.
  if (!_room->GameSettings()) {
    throw std::runtime_error("The room settings are unknown");
  }
  std::vector<DealtCard> cards = GetCardsToDeal(*newData, *oldData, _room->GameSettings()->DeckSize);
  // A larger discard pile takes precedence over a taker. If there is neither, the table was
  // probably empty before, and nothing is queued.
  if (newData->GameData->ReleaseCount > oldData->GameData->ReleaseCount) {
    _queue->Enqueue(MakeStep(CardsActionsHandlers, &CardHandler::OnCardsRelease, cards),
                    MakeCondition(CardsActionsHandlers, &CardHandler::CardsReleaseStartAllowed));
  } else if (const QuarnPlayer* taker = GetPlayerByRole(*oldData, data::QuarnRoomPlayerGameplayState::Taker)) {
    // The taker is found by the role in the old update, but the new hand size must come from the
    // new one.
    const data::QuarnRoomPlayerGameData* newTakerData = newData->GetPlayerGameDataById(taker->Id);
    if (!newTakerData) {
      throw std::runtime_error("The player who takes the cards has left the table");
    }
    // A taker who goes from 4 cards to 9 gets 5, whether they come from the table or the deck.
    int takenAndDealtCount = newTakerData->CardsCount - taker->GameData->CardsCount;
    _queue->Enqueue(MakeStep(CardsActionsHandlers, &CardHandler::OnPlayerTake, cards, takenAndDealtCount, taker->Id),
                    MakeCondition(CardsActionsHandlers, &CardHandler::PlayerTakeStartAllowed));
  }
}

void QuarnGameRoomUpdateProcessor::EnqueueTableReset(const Update& newData) {
  LogInfo("GameStateServiceTableActions: OnTableCreatedOrReset");
  Enqueue(&Handler::OnTableCreatedOrReset, newData);
}

void QuarnGameRoomUpdateProcessor::EnqueueGameOver(const Update& newData) {
  Enqueue(&Handler::OnGameOver, newData, &Handler::GameOverStartAllowed);
  // Logged as soon as the end is detected, while the step above may still wait in the queue.
  _analytics->LogGameEnded();
}

}  // namespace client
