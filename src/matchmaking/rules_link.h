#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class ConfigsKeeper;
class IPlayerStorageService;
class IUIController;

/// Makes a button open the rules of the game. If the URL of the rules is unknown, hides the button.
///
///   <RulesLink forNewcomers="true"/>    also hides it once the player has pressed the ready button in a game
class RulesLink : public Attachment {
 public:
  void OnCreate() override;
  void OnClick(const Pointer&) override;

 private:
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<IUIController> _uiController;
  Setting<bool> _isForNewcomers{"forNewcomers"};
};

}  // namespace client
