#pragma once

#include "room_state_actions_handler.h"
#include "util/action_handlers_container.h"

namespace client {

class AnalService;
class ProcessingGameActionsQueue;

/// Compares consecutive updates of a room, and notifies the table and the screen of the changes step by step. Each game
/// adds its own steps.
template <class Game>
class GameRoomUpdateProcessor : public Service {
 public:
  using Handler = IRoomStateActionsHandler<Game>;

  /// The handlers that belong to the table and to the room's services.
  ActionHandlersContainer<Handler> RoomStateActionsHandlers;

  /// The handlers that belong to the game screen. They are called after RoomStateActionsHandlers.
  ActionHandlersContainer<Handler> SpecificRoomStateActionsHandlers;

  /// Enqueues the steps that lead from `oldData` to `newData`. `oldData` is null if there is no update to compare with.
  virtual void FindRoomUpdateStateDifference(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData) = 0;

 protected:
  using Operation = void (Handler::*)(const RoomUpdate<Game>& data);
  using Predicate = bool (Handler::*)();

  /// Enqueues a step that calls `operation` on all handlers. The step waits until `canStart` returns true for all
  /// RoomStateActionsHandlers.
  void Enqueue(Operation operation, const RoomUpdate<Game>& data, Predicate canStart = nullptr);

  /// Returns a step that calls `operation` on all `handlers`.
  template <class T, class... Parameters, class... Arguments>
  static auto MakeStep(ActionHandlersContainer<T>& handlers, void (T::*operation)(Parameters...),
                       Arguments... arguments) {
    return [&handlers, operation, ... arguments = std::move(arguments)] { handlers.Invoke(operation, arguments...); };
  }

  template <class T>
  static auto MakeCondition(ActionHandlersContainer<T>& handlers, bool (T::*predicate)()) {
    return [&handlers, predicate] { return handlers.AllOf(predicate); };
  }

  /// Returns true if there is no earlier update, or if the game in `oldData` has ended and no new one has started.
  static bool ShouldResetTable(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData);

  /// Stores `data` and returns the previously stored update, even if updates between the two were missed. Returns null
  /// if that update belongs to another game. Must be called for every update.
  RoomUpdate<Game> ExchangeLastUpdate(const RoomUpdate<Game>& data);

  /// Logs that two updates could not be compared. Their contents are already in the log.
  void LogComparisonFailure(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData,
                            const std::exception& exception);

  /// Returns the local player's game data. Throws an exception if they are not at the table.
  const typename Game::PlayerData& GetSelfPlayerData(const RoomUpdate<Game>& data) const;

  Inject<AnalService> _analytics;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<Game>> _room;

 private:
  RoomUpdate<Game> _lastUpdate;  // not cleared when the connection is lost
};

}  // namespace client
