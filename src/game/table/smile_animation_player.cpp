#include "smile_animation_player.h"

#include "engine/scene/motion.h"

namespace client {

Task<> SmileAnimationPlayer::PlayAnimation(std::string smileId) {
  bool isLoaded = co_await _displayer->SetAnimation(std::move(smileId));
  if (isLoaded) {
    DestroyOtherSmiles();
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

/// Called when this emoji has loaded. Only the emoji that loads first is played, so the others are no longer needed.
void SmileAnimationPlayer::DestroyOtherSmiles() const {
  const std::vector<Node*> smiles = GetNode().Parent()->Children();  // a copy, because Destroy changes the list
  for (Node* smile : smiles) {
    if (smile != &GetNode()) {
      smile->Destroy();
    }
  }
}

}  // namespace client
