/*
 * Queues handler calls as steps and picks the earlier update that a new one may be compared with.
 * An update from another game is replaced by null, which ShouldResetTable treats as a reason to
 * reset. Table handlers run before screen handlers within one step.
 */
#include "game_room_update_processor.h"

#include "delayable_action_queue.h"
#include "services/analytics/anal_service.h"

namespace client {

template <class Game>
void GameRoomUpdateProcessor<Game>::Enqueue(Operation operation, const RoomUpdate<Game>& data, Predicate canStart) {
  // Copies `operation` and `data`, because the step can run after this call has returned.
  auto action = [this, operation, data] {
    RoomStateActionsHandlers.Invoke(operation, data);
    SpecificRoomStateActionsHandlers.Invoke(operation, data);
  };
  if (canStart) {
    _queue->Enqueue(action, MakeCondition(RoomStateActionsHandlers, canStart));  // the game screen is always ready
  } else {
    _queue->Enqueue(action);
  }
}

template <class Game>
bool GameRoomUpdateProcessor<Game>::ShouldResetTable(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData) {
  return !oldData || (!oldData->GameId.empty() && newData->GameId.empty());
}

template <class Game>
RoomUpdate<Game> GameRoomUpdateProcessor<Game>::ExchangeLastUpdate(const RoomUpdate<Game>& data) {
  // Stores the new update before the check, so it becomes the next baseline even when null is
  // returned.
  RoomUpdate<Game> lastUpdate = std::exchange(_lastUpdate, data);
  // An empty old GameId matches any new one: "" to "g1" is the same game, but "g1" to "g2" or to
  // "" yields null.
  bool isSameGame =
      lastUpdate && lastUpdate->Id == data->Id && (lastUpdate->GameId.empty() || lastUpdate->GameId == data->GameId);
  return isSameGame ? lastUpdate : nullptr;
}

template <class Game>
void GameRoomUpdateProcessor<Game>::LogComparisonFailure(const RoomUpdate<Game>& newData,
                                                         const RoomUpdate<Game>& oldData,
                                                         const std::exception& exception) {
  _analytics->LogErrorUnexpectedTableReset("exception");
  LogError("State diff error: oldData={0}, newData={1}, e:{2}",
           oldData ? std::to_string(oldData->SequentialNumber) : "", newData->SequentialNumber, exception.what());
}

template <class Game>
const typename Game::PlayerData& GameRoomUpdateProcessor<Game>::GetSelfPlayerData(const RoomUpdate<Game>& data) const {
  const typename Game::PlayerData* player = data->GetPlayerGameDataById(_room->SelfPlayerId());
  if (!player) {
    throw std::runtime_error("The current player is not at the table");
  }
  // The reference points into the update, so keep `data` alive while using it.
  return *player;
}

// The templates are defined here, so each further game needs its own instantiation to link.
template class GameRoomUpdateProcessor<data::QuarnGame>;
template class GameRoomUpdateProcessor<data::DominoGame>;

}  // namespace client
