#include "waiting_screen.h"

#include "runtime/app_runtime_config.h"

namespace client {

/// Shows either the cards or the tiles, depending on the game.
WaitingScreen::WaitingScreen() { _gameGrouping->ApplyItems(_config->Environment().Game); }

void WaitingScreen::SetTransitionType(WaitingScreenTransitionType type) {
  bool isToTable = type == WaitingScreenTransitionType::ToGameTable;
  _text->SetText(isToTable ? "ui.loader.title.entering_table" : "ui.loader.title.entering_lobby");
}

}  // namespace client
