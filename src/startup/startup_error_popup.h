#pragma once

#include "ui/framework/popup_base.h"

namespace client {

class AppRuntimeConfig;
class ConfigsKeeper;
class IApplicationServices;
class LocalizationService;
class PlayerProfileService;

/// The game cannot go on: the player can begin anew, or ask for help.
class StartupErrorPopup : public PopupBase {
 public:
  StartupErrorPopup();

 private:
  void AskForHelp();

  Inject<IApplicationServices> _applicationServices;
  Inject<AppRuntimeConfig> _config;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<LocalizationService> _localization;
  Inject<PlayerProfileService> _playerProfileService;
};

}  // namespace client
