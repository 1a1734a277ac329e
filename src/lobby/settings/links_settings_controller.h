#pragma once

#include "client_settings_component.h"

namespace client {

class ConfigsKeeper;
class IUIController;

/// Links to the support page, the rules and the legal documents. They open in the browser.
class LinksSettingsController : public Component {
 public:
  LinksSettingsController();

 private:
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<IUIController> _uiController;
};

}  // namespace client
