#pragma once

#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// Lets the player turn notifications during a game on or off.
class PlayerInputTableNotificationsController : public GameSetting {
 public:
  PlayerInputTableNotificationsController();

 private:
  Inject<IPlayerStorageService> _playerStorage;
  Child<Toggle> _tableNotifications{"tableNotifications"};
};

}  // namespace client
