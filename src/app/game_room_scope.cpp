#include "game_room_scope.h"

#include "game/screens/register_screens.h"
#include "room/base_game_screen.h"
#include "room/register_room.h"
#include "room/room_state_service.h"
#include "runtime/iui_controller.h"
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

/// The room is let go first, as what closes here may call this again.
void GameRoomScope::End(Ref<Scope>& room) {
  if (Ref<Scope> ending = std::exchange(room, {})) {
    auto& uiController = ending->Get<IUIController>();
    uiController.DeleteGameTable();
    uiController.PopScreen<BaseGameScreen>();
    ending->Get<RoomStateService>().SetRoomId("");
    ending->Dispose();
  }
}

}  // namespace client
