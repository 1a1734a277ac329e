#pragma once

#include "client_settings_component.h"

namespace client {

/// One thing that players choose for a game. An open table follows at once.
class GameSetting : public Component {
 public:
  Event<> SettingsChanged;  // by the player
};

}  // namespace client
