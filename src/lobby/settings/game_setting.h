#pragma once

#include "client_settings_component.h"

namespace client {

/// A setting that affects how the game is played or displayed. Changes apply immediately, even during a game.
class GameSetting : public Component {
 public:
  Event<> SettingsChanged;  // raised when the player changes the setting
};

}  // namespace client
