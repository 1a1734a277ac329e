#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class DeviceStorageService;
class DominoClientSettingsService;
class IPlayerStorageService;

/// Tracks which tutorial hints the player has completed at the table.
class GameScreenTutorialProcessor : public Service {
 public:
  bool ReadyButtonClickTutorialCompleted() const;
  void CompleteReadyButtonClickTutorial();

  /// Not used yet, because there is no hint that explains how to leave the table.
  bool GameTableExitTutorialCompleted() const;
  void CompleteGameTableExitTutorial();

 private:
  Inject<IPlayerStorageService> _playerStorage;
  Inject<DeviceStorageService> _deviceStorage;
  InjectOptional<DominoClientSettingsService> _dominoSettings;
};

}  // namespace client
