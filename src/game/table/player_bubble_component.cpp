#include "player_bubble_component.h"

namespace client {

PlayerBubbleComponent::PlayerBubbleComponent() {
  GetNode().SetScale(0.7f);
  GetNode().SetOpacity(0);
}

void PlayerBubbleComponent::Show(const client::BubbleShowInfo& info) {
  _info = info;
  _text->SetText(info.LocalizationKey, {info.Parameter});
  if (info.ShowDuration > 0) {
    Start(HideAfterDelay(info.ShowDuration));
  }
}

void PlayerBubbleComponent::SetVisible(bool isVisible) {
  if (std::exchange(_isVisible, isVisible) != isVisible) {
    _motion.Kill();
    _motion = Play(Scale(GetNode(), isVisible ? 1 : 0.7f, AnimationDuration))
                  .With(Fade(GetNode(), isVisible, AnimationDuration));
  }
}

/// Expires early while another bubble covers this one, so that it doesn't reappear for a moment.
Task<> PlayerBubbleComponent::HideAfterDelay(double seconds) {
  double finalSeconds = std::min(seconds, 0.5);
  co_await Delay(_isVisible ? seconds - finalSeconds : 0);
  co_await Delay(_isVisible ? finalSeconds : 0);
  _hasExpired = true;
  Hidden.Raise();
  co_await Delay(AnimationDuration);
  Destroy();
}

}  // namespace client
