#pragma once

#include "game_setting.h"
#include "services/saves/player_storage_service.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

class DominoClientSettingsService;

/// Lets the player choose the colour of the pips on domino tiles. Sends the choice to the server immediately.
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
