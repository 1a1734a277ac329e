#include "smile_animation_player.h"

#include "engine/scene/motion.h"

namespace client {

Task<> SmileAnimationPlayer::PlayAnimation(std::string smileId) {
  if (co_await _displayer->SetAnimation(std::move(smileId))) {
    for (Node* other : std::vector(GetNode().Parent()->Children())) {
      if (other != &GetNode()) {
        other->Destroy();  // still loading
      }
    }
    LottiePlayerQuarn& player = _displayer->AnimationPlayer();
    player.GetNode().SetScale(0.6f);
    player.GetNode().SetOpacity(0);
    co_await Play(Scale(player, 1, 0.4f, Ease::OutBack)).With(Fade(player, 1, 0.2f, Ease::Linear));
    player.PlayAnimation();
    while (player.IsPlaying()) {
      co_await NextFrame();
    }
    co_await Play(Scale(player, 0.3f, 0.25f, Ease::OutBack)).With(Fade(player, 0, 0.25f));
  }
  Destroy();
}

}  // namespace client
