#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class ConfigsKeeper;
class IPlayerStorageService;
class IUIController;

/// Makes a button open the rules of the game. Hides the button if the URL of the rules is not known.
///
///   <RulesLink forNewcomers="true"/>    also hides it from players who have been ready for a game before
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
