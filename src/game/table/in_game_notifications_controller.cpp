#include "in_game_notifications_controller.h"

namespace client {

void InGameNotificationComponent::Show(const InGameNotificationConfigData& data) {
  _data = data;
  _text->SetText(data.Key);
}

void InGameNotificationComponent::OnStart() {
  _animator->Set("IsVisible", true);
  Start(Shake());
}

Task<> InGameNotificationComponent::Shake() {
  co_await Delay(_data.DelayBeforeShake);
  _animator->Pull("Warning");
}

Task<> InGameNotificationComponent::HideImmediate() {
  co_await _animator->Set("IsVisible", false);
  Destroy();
}

void InGameNotificationsController::Show(const InGameNotificationConfigData* data) {
  if (_shown && data && _shown->Data() == *data) {
    return;
  }
  if (Ref<InGameNotificationComponent> old = std::exchange(_shown, {})) {
    core::Start(old->HideImmediate());
  }
  if (data) {
    _shown = &Make<InGameNotificationComponent>(GetNode());
    _shown->Show(*data);
  }
}

}  // namespace client
