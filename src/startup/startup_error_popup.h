#pragma once

#include "ui/framework/popup_base.h"

namespace client {

class AppRuntimeConfig;
class ConfigsKeeper;
class IApplicationServices;
class LocalizationService;
class PlayerProfileService;

/// Shown when startup fails. Lets the player restart the client or contact support.
class StartupErrorPopup : public PopupBase {
 public:
  StartupErrorPopup();

 private:
  void ContactSupport();

  Inject<IApplicationServices> _applicationServices;
  Inject<AppRuntimeConfig> _config;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<LocalizationService> _localization;
  Inject<PlayerProfileService> _playerProfileService;
};

}  // namespace client
