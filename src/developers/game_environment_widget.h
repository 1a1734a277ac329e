#pragma once

#include "debug_widget.h"
#include "engine/scene/graphics.h"

namespace client {

class AppRuntimeConfig;

/// Shows the current game and server environment.
class GameEnvironmentWidget : public DebugWidget {
 public:
  GameEnvironmentWidget() : DebugWidget(5) {}

 private:
  void UpdateStates() override;

  Inject<AppRuntimeConfig> _config;
  Child<Text> _gameName{"gameName"};
  Child<Text> _gameEnvironment{"gameEnvironment"};
};

}  // namespace client
