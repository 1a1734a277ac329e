/*
 * Plays a hint from its appearance through one delayed shake to its fade-out. Show must come
 * before OnStart, because Shake reads its delay from the stored data.
 */
#include "in_game_notification_component.h"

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
  _animator->Fire("Warning");
}

Task<> InGameNotificationComponent::HideImmediate() {
  co_await _animator->Set("IsVisible", false);
  Destroy();
}

}  // namespace client
