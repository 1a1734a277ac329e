#pragma once

#include "screen_base.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

class AppRuntimeConfig;

enum class WaitingScreenTransitionType { ToGameTable = 0, ToLobby = 1 };

/// Covers the whole screen while the player enters or leaves a table, switches accounts, or deletes their account.
class WaitingScreen : public ScreenBase {
 public:
  WaitingScreen();

  void SetTransitionType(WaitingScreenTransitionType type);

 private:
  Inject<AppRuntimeConfig> _config;
  Child<LocalizedText> _text{"text"};
  Child<States> _gameGrouping{"game"};
};

}  // namespace client
