/*
 * Reads and sets two completion flags: the ready button's flag lives in the player's save, and the
 * table exit's flag lives in the device save.
 */
#include "game_screen_tutorial_processor.h"

#include "runtime/iplayer_storage_service.h"
#include "services/saves/client_settings_service.h"
#include "services/saves/device_storage_service.h"

namespace client {

bool GameScreenTutorialProcessor::ReadyButtonClickTutorialCompleted() const {
  return _playerStorage->PlayerSave().UsedReadyButton;
}

void GameScreenTutorialProcessor::CompleteReadyButtonClickTutorial() {
  if (ReadyButtonClickTutorialCompleted()) {
    return;
  }
  // The save must change first, because SaveTutorialProgress builds the data it sends from the
  // flags stored there.
  _playerStorage->Set(&data::PlayerSave::UsedReadyButton, true);
  if (_dominoSettings) {  // the card game stores this progress only on the device
    Start(_dominoSettings->SaveTutorialProgress());
  }
}

bool GameScreenTutorialProcessor::GameTableExitTutorialCompleted() const {
  return _deviceStorage->Value().GameTableExitTutorialCompleted;
}

void GameScreenTutorialProcessor::CompleteGameTableExitTutorial() {
  if (!GameTableExitTutorialCompleted()) {
    _deviceStorage->Set(&data::DeviceSave::GameTableExitTutorialCompleted, true);
  }
}

}  // namespace client
