#include "player_bubbles_controller.h"

namespace client {

/// Does nothing if an identical bubble is already active.
void PlayerBubblesController::ShowBubble(const BubbleShowInfo& info) {
  if (IsAnyBubbleActive(info.BubbleType) && _lastBubbles[info.BubbleType]->BubbleShowInfo() == info) {
    return;
  }
  HideBubble(info.BubbleType);
  auto& bubble = Make<PlayerBubbleComponent>(GetNode());
  _lastBubbles[info.BubbleType] = &bubble;
  bubble.Hidden.Add(this, &PlayerBubblesController::ShowNewestBubble);
  ShowNewestBubble();  // first, because a bubble that is not visible yet would expire immediately
  bubble.Show(info);
}

void PlayerBubblesController::ShowNewestBubble() {
  PlayerBubbleComponent* newestBubble = nullptr;
  GetNode().ForEachInTree<PlayerBubbleComponent>([&](PlayerBubbleComponent& bubble) {
    if (!bubble.HasExpired()) {
      newestBubble = &bubble;
    }
  });
  GetNode().ForEachInTree<PlayerBubbleComponent>(
      [&](PlayerBubbleComponent& bubble) { bubble.SetVisible(&bubble == newestBubble); });
}

/// The bubble stops being active immediately, but stays visible for `delaySeconds`.
void PlayerBubblesController::HideBubble(BubbleType type, double delaySeconds) {
  WeakRef<PlayerBubbleComponent> bubble = std::exchange(_lastBubbles[type], {});
  if (bubble) {
    Start(bubble->HideAfterDelay(delaySeconds));
  }
}

bool PlayerBubblesController::IsAnyBubbleActive(BubbleType type) const {
  auto lastBubble = _lastBubbles.find(type);
  return lastBubble != _lastBubbles.end() && lastBubble->second && !lastBubble->second->HasExpired();
}

}  // namespace client
