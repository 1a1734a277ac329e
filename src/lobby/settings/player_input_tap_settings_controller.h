#pragma once

#include "data/player_save.h"
#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// Whether a tap plays a card, and if so how many it takes.
class PlayerInputTapSettingsController : public GameSetting {
 public:
  PlayerInputTapSettingsController();

 private:
  void Choose(data::PlayerInputTapSettings tap);
  void Show();

  Inject<IPlayerStorageService> _playerStorage;
  Child<Toggle> _tap{"tap"};
  Child<ToggleGroup> _tapSettings{"tapSettings"};
  Child<Animator> _animator{"animator"};
};

}  // namespace client
