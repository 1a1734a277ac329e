#pragma once

#include "client.h"
#include "engine/core/scope.h"

namespace client {

class DeviceStorageService;
class DominoClientSettingsService;
class IPlayerStorageService;

/// Knows which hints the player still needs at a table.
class GameScreenTutorialProcessor : public Service {
 public:
  bool ReadyButtonClickTutorialCompleted() const;
  void CompleteReadyButtonClickTutorial();

  /// For a hint at the way out, of which there is none yet.
  bool GameTableExitTutorialCompleted() const;
  void CompleteGameTableExitTutorial();

 private:
  Inject<IPlayerStorageService> _playerStorage;
  Inject<DeviceStorageService> _deviceStorage;
  InjectIfAny<DominoClientSettingsService> _dominoSettings;
};

}  // namespace client
