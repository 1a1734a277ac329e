#include "game_room_scope.h"

#include "game/screens/register_screens.h"
#include "room/base_game_screen.h"
#include "room/register_room.h"
#include "room/room_state_service.h"
#include "runtime/frame_rate.h"
#include "runtime/iui_controller.h"
#include "social/register_social.h"

namespace client {

namespace {

/// Others may move at any moment, and in a rare frame a card would come late and jump.
class AllFrames : public Service {
  void OnStart() override { ++_rate->needed; }
  void OnDispose() override { --_rate->needed; }

  Inject<FrameRate> _rate;
};

}  // namespace

Scope& GameRoomScope::Begin(data::RoomType type) {
  return _gameplay.Child("room", [type](Scope& room) {
    room.Singleton<AllFrames>();
    RegisterRoom(room, type);
    RegisterSocialRoom(room);
    RegisterScreensRoom(room, type);
  });
}

Scope& GameRoomScope::BeginReplay() {
  return _gameplay.Child("replay", [](Scope& replay) {
    replay.Singleton<AllFrames>();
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
