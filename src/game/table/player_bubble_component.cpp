#include "player_bubble_component.h"

namespace client {

namespace {

constexpr float HiddenScale = 0.7f;

}  // namespace

PlayerBubbleComponent::PlayerBubbleComponent() {
  GetNode().SetScale(HiddenScale);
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
  if (isVisible != _isVisible) {
    _isVisible = isVisible;
    _motion.Kill();
    _motion = Play(Scale(GetNode(), isVisible ? 1 : HiddenScale, AnimationDuration))
                  .With(Fade(GetNode(), isVisible ? 1 : 0, AnimationDuration));
  }
}

/// Hides the bubble after `seconds`. If another bubble covers it near the end, hides it early, so that it doesn't
/// reappear only for a moment.
Task<> PlayerBubbleComponent::HideAfterDelay(double seconds) {
  constexpr double MinSecondsAfterUncovering = 0.5;
  double finalSeconds = std::min(seconds, MinSecondsAfterUncovering);
  auto delayUnlessCovered = [this](double delaySeconds) {
    bool isCovered = !_isVisible;
    return Delay(isCovered ? 0 : delaySeconds);
  };
  co_await delayUnlessCovered(seconds - finalSeconds);
  co_await delayUnlessCovered(finalSeconds);
  _hasExpired = true;
  Hidden.Raise();
  co_await Delay(AnimationDuration);
  Destroy();
}

}  // namespace client
