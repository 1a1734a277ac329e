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

/// Requests the full frame rate while a room is open. At the idle rate, cards played by others would appear late and
/// stutter.
class FullFrameRateRequest : public Service {
  void OnStart() override { ++_rate->fullRateRequests; }
  void OnDispose() override { --_rate->fullRateRequests; }

  Inject<FrameRate> _rate;
};

}  // namespace

Scope& GameRoomScope::Begin(data::RoomType type) {
  return _gameplayScope.CreateChild("room", [type](Scope& room) {
    room.Singleton<FullFrameRateRequest>();
    RegisterRoom(room, type);
    RegisterSocialInRoom(room);
    RegisterScreensInRoom(room, type);
  });
}

Scope& GameRoomScope::BeginReplay() {
  return _gameplayScope.CreateChild("replay", [](Scope& replay) {
    replay.Singleton<FullFrameRateRequest>();
    RegisterRoomReplay(replay);
    RegisterScreensInReplay(replay);
  });
}

/// Clears `room` first, because closing the screen may call this function again.
void GameRoomScope::End(WeakRef<Scope>& room) {
  WeakRef<Scope> scope = std::exchange(room, {});
  if (scope) {
    auto& uiController = scope->Get<IUIController>();
    uiController.DeleteGameTable();
    uiController.PopScreen<BaseGameScreen>();
    scope->Get<RoomStateService>().SetRoomId("");  // this service outlives the room
    scope->Dispose();
  }
}

}  // namespace client
