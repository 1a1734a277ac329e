#include "game_room_scope.h"

#include "game/room/register_room.h"
#include "game/screens/register_screens.h"

namespace client {

Scope& GameRoomScope::Begin(data::RoomType type) {
  return _gameplay.Child("room", [this, type](Scope& room) {
    Game game = _config->Environment().Game;
    RegisterRoom(room, game, type);
    RegisterGameScreens(room, game, type);
  });
}

}  // namespace client
