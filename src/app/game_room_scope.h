/*
 * Opens and closes the child scopes in which rooms and replays live.
 */
#pragma once

#include "client.h"
#include "runtime/igame_room_scope.h"

namespace client {

class GameRoomScope : public Service, public IGameRoomScope {
 public:
  Scope& Begin(data::RoomType type) override;
  Scope& BeginReplay() override;
  void End(WeakRef<Scope>& room) override;

 private:
  // Rooms become children of the scope that is current during construction.
  Scope& _gameplayScope = Scope::Current();
};

}  // namespace client
