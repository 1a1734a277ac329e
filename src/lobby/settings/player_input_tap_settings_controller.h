#pragma once

#include "data/player_save.h"
#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// Lets the player play cards with a single tap, with a double tap, or not by tapping at all.
class PlayerInputTapSettingsController : public GameSetting {
 public:
  PlayerInputTapSettingsController();

 private:
  void Choose(data::PlayerInputTapSettings tap);
  void Show();

  Inject<IPlayerStorageService> _playerStorage;
  Child<Toggle> _tapToggle{"tap"};
  Child<ToggleGroup> _tapSettings{"tapSettings"};
  Child<Animator> _animator{"animator"};
};

}  // namespace client
