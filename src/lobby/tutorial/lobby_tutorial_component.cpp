#include "lobby_tutorial_component.h"

#include "services/saves/device_storage_service.h"

namespace client {

void LobbyTutorialComponent::OnStart() {
  if (!_deviceStorage->Value().LobbyTutorialCompleted) {
    _deviceStorage->Set(&data::DeviceSave::LobbyTutorialCompleted, true);  // the hint appears only once
    Start(ShowPlayAdvice());
  }
}

/// Shows the hint next to the play button after a delay.
Task<> LobbyTutorialComponent::ShowPlayAdvice() {
  co_await DelayScaled(_showPlayAdviceDelay);
  if (Node* hand = GetNode().FindInTree("playHint")) {
    hand->SetActive(true);
  }
}

}  // namespace client
