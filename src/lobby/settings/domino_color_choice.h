#pragma once

#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class DominoClientSettingsService;

/// The dots on the tiles of Domino. The server hears of them at once.
class DominoColorChoice : public GameSetting {
 public:
  DominoColorChoice();

 private:
  void Choose(const std::string& color);

  Inject<DominoPlayerStorageService> _playerStorage;
  Inject<DominoClientSettingsService> _clientSettings;
  Child<ToggleGroup> _toggles{"toggles"};
};

}  // namespace client
