#pragma once

#include "client_settings_component.h"

namespace client {

/// The page of a game, whose template has the settings of that game.
class SettingsTabGameplay : public ClientSettingsComponent {
 public:
  SettingsTabGameplay();

 private:
  std::string Key() const override;
};

}  // namespace client
