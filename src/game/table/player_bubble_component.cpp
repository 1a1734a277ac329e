#include "player_bubble_component.h"

namespace client {

PlayerBubbleComponent::PlayerBubbleComponent() {
  GetNode().SetScale(0.7f);
  GetNode().SetOpacity(0);
}

void PlayerBubbleComponent::Show(const client::BubbleShowInfo& info) {
  _info = info;
  _text->SetText(info.LocalizationKey, {info.Parameter});
  SetVisible(true);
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

Task<> PlayerBubbleComponent::HideAfterDelay(double seconds) {
  co_await Delay(seconds);
  SetVisible(false);
  co_await Delay(AnimationDuration + 0.1);
  Hidden.Raise();
  Destroy();
}

}  // namespace client
