#include "game_room_scope.h"

#include "room/register_room.h"
#include "game/screens/register_screens.h"
#include "social/register_social.h"

namespace client {

Scope& GameRoomScope::Begin(data::RoomType type) {
  return _gameplay.Child("room", [type](Scope& room) {
    RegisterRoom(room, type);
    RegisterSocialRoom(room);
    RegisterScreensRoom(room, type);
  });
}

Scope& GameRoomScope::BeginReplay() {
  return _gameplay.Child("replay", [](Scope& replay) {
    RegisterRoomReplay(replay);
    RegisterScreensReplay(replay);
  });
}

}  // namespace client
