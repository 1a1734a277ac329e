#pragma once

#include "client.h"
#include "engine/ui/controls.h"

namespace client {

class ConfigsKeeper;
class IPlayerStorageService;
class IUIController;

/// Lets a button open the page from which one can learn the game. As long as there is none, the button is hidden.
///
///   <RulesLink forNewcomers="true"/>    hides it from those, too, who have been ready for a game before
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
