#pragma once

#include "room_state_actions_handler.h"
#include "util/action_handlers_container.h"

namespace client {

class AnalService;
class ProcessingGameActionsQueue;

/// Finds what has happened in a room between two updates, and lets the table and the screen know step by step. Each
/// game adds the steps of its own.
template <class Game>
class GameRoomUpdateProcessor : public Service {
 public:
  using Handler = IRoomStateActionsHandler<Game>;

  /// The table, and services of the room.
  ActionHandlersContainer<Handler> RoomStateActionsHandlers;

  /// The game screen, which hears the same after them.
  ActionHandlersContainer<Handler> SpecificRoomStateActionsHandlers;

  /// `oldData` is the update before, or none if it can't be compared. Adds steps to the queue and does nothing else.
  virtual void FindRoomUpdateStateDifference(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData) = 0;

 protected:
  using Operation = void (Handler::*)(const RoomUpdate<Game>& data);
  using Question = bool (Handler::*)();

  /// Adds a step that all of them hear. The table can hold it back.
  void Enqueue(Operation operation, const RoomUpdate<Game>& data, Question mayStart = nullptr);

  /// Makes a step that a part of them hears.
  template <class T, class... Parameters, class... Arguments>
  static auto Call(ActionHandlersContainer<T>& handlers, void (T::*operation)(Parameters...), Arguments... arguments) {
    return [&handlers, operation, ... arguments = std::move(arguments)] { handlers.Invoke(operation, arguments...); };
  }

  template <class T>
  static auto AskAll(ActionHandlersContainer<T>& handlers, bool (T::*question)()) {
    return [&handlers, question] { return handlers.Ask(question); };
  }

  /// The update before this one, whatever was missed between them, if it is about the same game or the time before it.
  /// Has to be asked for each update.
  RoomUpdate<Game> FindLastOfGame(const RoomUpdate<Game>& data);

  /// Says that two updates could not be compared. What they hold is in the log already.
  void LogFailure(const RoomUpdate<Game>& newData, const RoomUpdate<Game>& oldData, const std::exception& failure);

  /// What the game knows of this player. Throws if he does not sit there.
  const typename Game::PlayerData& SelfPlayer(const RoomUpdate<Game>& data) const;

  Inject<AnalService> _analService;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<Game>> _room;

 private:
  RoomUpdate<Game> _last;  // also if the line was down since then
};

}  // namespace client
