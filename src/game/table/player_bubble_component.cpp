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

/// Hides the bubble after `seconds`, or immediately if another bubble already covers it. If it is covered half a second
/// before the end, hides it then, so that it doesn't reappear for just a moment.
Task<> PlayerBubbleComponent::HideAfterDelay(double seconds) {
  constexpr double MinReappearanceSeconds = 0.5;
  double lastSeconds = std::min(seconds, MinReappearanceSeconds);
  if (_isVisible) {
    co_await Delay(seconds - lastSeconds);
  }
  if (_isVisible) {
    co_await Delay(lastSeconds);
  }
  _hasExpired = true;
  Hidden.Raise();
  co_await Delay(AnimationDuration);
  Destroy();
}

}  // namespace client
