/*
 * Builds a scope with the model, the processor and the other services that a room needs, so that
 * tests can send updates and look at the outcome. The game type selects the processor, and a test
 * can install services of its own, such as a handler that records steps.
 */
#pragma once

#include "engine/core/loop.h"
#include "room/delayable_action_queue.h"
#include "room/domino_game_room_update_processor.h"
#include "room/last_game_data_keeper.h"
#include "room/quarn_game_room_update_processor.h"
#include "room/room_state_service.h"
#include "runtime/component_lifecycle_service.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"

namespace client {

/// The services of a room, without a screen and without a server.
template <class Game>
class TestRoom {
 public:
  static constexpr bool IsDomino = std::same_as<Game, data::DominoGame>;
  using Processor = std::conditional_t<IsDomino, DominoGameRoomUpdateProcessor, QuarnGameRoomUpdateProcessor>;

  explicit TestRoom(const Scope::Installer& install = [](Scope&) {}) : _install(install) {}

  template <class T>
  T& Get() {
    return _scope->Get<T>();
  }

 private:
  Loop _loop;
  ComponentLifecycleService _lifecycle;
  Scope::Installer _install;
  // Must remain the last member: its initializer uses the installer and the lifecycle service, and
  // as it is destroyed first, both outlive the services in the scope.
  Scope::Holder _scope = Scope::Create("test", [this](Scope& test) {
    _install(test);
    test.Existing(_lifecycle);
    test.Singleton<TimeService>();
    test.Singleton<DataPipe<data::PlayerProfileData>>();
    test.Singleton<PlayerProfileService>();
    test.Singleton<AnalService>();
    test.Singleton<LastGameDataKeeper>();
    test.Singleton<RoomStateService>();
    test.Singleton<ProcessingGameActionsQueue>();
    test.Singleton<RoomDataModelOf<Game>>().template As<RoomDataModel>();
    test.Singleton<Processor>().template As<GameRoomUpdateProcessor<Game>>();
  });
};

}  // namespace client
