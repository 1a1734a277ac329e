#pragma once

#include "client_settings_component.h"

namespace client {

class ClientSettingsService;

/// The page of a game, whose template has the settings of that game.
class SettingsTabGameplay : public ClientSettingsComponent {
 public:
  SettingsTabGameplay();

  void SaveSettings() override;

 private:
  Inject<ClientSettingsService> _clientSettings;
};

}  // namespace client
