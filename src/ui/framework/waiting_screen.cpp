#include "waiting_screen.h"

#include "runtime/app_runtime_config.h"

namespace client {

void WaitingScreen::SetTransitionType(WaitingScreenTransitionType type) {
  bool isToTable = type == WaitingScreenTransitionType::ToGameTable;
  _text->SetText(isToTable ? "ui.loader.title.entering_table" : "ui.loader.title.entering_lobby");
  _gameGrouping->ApplyItems(_config->Environment().Game == Game::Domino ? "Domino" : "Quarn");
}

HandleBackButtonResult WaitingScreen::HandleBackButton() {
  return _isLeaving ? HandleBackButtonResult::PassThrough : HandleBackButtonResult::Block;
}

Task<> WaitingScreen::Leave() {
  if (std::exchange(_isLeaving, true)) {
    co_return;
  }
  _animator->Set("Visible", false);
  co_await DelayScaled(_hideSeconds);
  ScreenBase::OnRemove();
}

}  // namespace client
