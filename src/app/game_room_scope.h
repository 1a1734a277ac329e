#pragma once

#include "client.h"
#include "runtime/igame_room_scope.h"

namespace client {

class AppRuntimeConfig;

class GameRoomScope : public Service, public IGameRoomScope {
 public:
  Scope& Begin(data::RoomType type) override;
  Scope& BeginReplay() override;

 private:
  Scope& _gameplay = Scope::Current();
  Inject<AppRuntimeConfig> _config;
};

}  // namespace client
