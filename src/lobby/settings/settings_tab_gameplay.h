#pragma once

#include "client_settings_component.h"

namespace client {

/// The settings page for the current game. Each game has its own template.
class SettingsTabGameplay : public ClientSettingsComponent {
 public:
  SettingsTabGameplay();

 private:
  std::string Key() const override;
};

}  // namespace client
