#pragma once

#include "client_settings_component.h"

namespace client {

/// A setting of a game. Changes apply immediately, even at an open table.
class GameSetting : public Component {
 public:
  Event<> SettingsChanged;  // raised when the player changes it
};

}  // namespace client
