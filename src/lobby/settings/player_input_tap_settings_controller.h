#pragma once

#include "data/player_save.h"
#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// Lets the player choose whether a single tap, a double tap or no tap at all plays a card.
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
