#include "player_bubbles_controller.h"

namespace client {

/// What is said again is not news, but for a bid.
void PlayerBubblesController::ShowBubble(const BubbleShowInfo& info) {
  bool isThere = false;
  for (const Ref<PlayerBubbleComponent>& bubble : _createdBubbles) {
    if (bubble && bubble->BubbleShowInfo().BubbleType == info.BubbleType) {
      bool isSame = !isThere && info.Parameter.empty() && bubble->BubbleShowInfo() == info;
      isThere = isThere || isSame;
      bubble->SetVisible(isSame);
    }
  }
  if (!isThere) {
    auto& bubble = Make<PlayerBubbleComponent>(GetNode());
    _createdBubbles.emplace_back(&bubble);
    bubble.Hidden.Add(this, [this, hidden = &bubble] {
      std::erase_if(_createdBubbles, [hidden](const auto& other) { return !other || other.Get() == hidden; });
      RevealNewest();
    });
    bubble.Show(info);
  }
}

void PlayerBubblesController::RevealNewest() {
  if (!_createdBubbles.empty()) {
    _createdBubbles.back()->SetVisible(true);
  }
}

/// Those that are about to go no longer count.
void PlayerBubblesController::HideBubble(BubbleType type, double delaySeconds) {
  for (const Ref<PlayerBubbleComponent>& bubble : std::vector(_createdBubbles)) {
    if (bubble && bubble->BubbleShowInfo().BubbleType == type) {
      std::erase_if(_createdBubbles, [&](const auto& other) { return other.Get() == bubble.Get(); });
      Start(bubble->HideAfterDelay(delaySeconds));
    }
  }
}

void PlayerBubblesController::HideAllBubbles() {
  for (BubbleType type : {BubbleType::Stakes, BubbleType::Gameplay, BubbleType::EarlyEndGame, BubbleType::Phrase}) {
    HideBubble(type);
  }
}

bool PlayerBubblesController::IsAnyBubbleActive(BubbleType type) const {
  return std::ranges::any_of(
      _createdBubbles, [type](const auto& bubble) { return bubble && bubble->BubbleShowInfo().BubbleType == type; });
}

}  // namespace client
