#include "game_room_update_processor.h"

#include "delayable_action_queue.h"
#include "services/analytics/anal_service.h"

namespace client {

template <class Game>
void GameRoomUpdateProcessor<Game>::Enqueue(Operation operation, const RoomUpdate<Game>& data, Question mayStart) {
  auto action = [this, operation, data] {
    RoomStateActionsHandlers.Invoke(operation, data);
    SpecificRoomStateActionsHandlers.Invoke(operation, data);
  };
  if (mayStart) {
    _queue->Enqueue(action, AskAll(RoomStateActionsHandlers, mayStart));
  } else {
    _queue->Enqueue(action);
  }
}

template <class Game>
RoomUpdate<Game> GameRoomUpdateProcessor<Game>::FindLastOfGame(const RoomUpdate<Game>& data) {
  RoomUpdate<Game> last = std::exchange(_last, data);
  bool isSameGame = last && last->Id == data->Id && (last->GameId.empty() || last->GameId == data->GameId);
  return isSameGame ? last : nullptr;
}

template <class Game>
void GameRoomUpdateProcessor<Game>::LogFailure(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData,
                                               const std::exception& failure) {
  _analService->LogErrorUnexpectedTableReset("exception");
  LogError("State diff error: oldData={0}, newData={1}, e:{2}",
           oldData ? std::to_string(oldData->SequentialNumber) : "", newData->SequentialNumber, failure.what());
}

template <class Game>
const typename Game::PlayerData& GameRoomUpdateProcessor<Game>::SelfPlayer(const RoomUpdate<Game>& data) const {
  std::optional<std::int64_t> id = _room->SelfPlayerId();
  auto* player = id ? data->GetPlayerGameDataById(*id) : nullptr;
  if (!player) {
    throw std::runtime_error("This player does not sit at the table");
  }
  return *player;
}

template class GameRoomUpdateProcessor<data::QuarnGame>;
template class GameRoomUpdateProcessor<data::DominoGame>;

}  // namespace client
