#include "player_bubbles_controller.h"

namespace client {

/// What is said again is not news.
void PlayerBubblesController::ShowBubble(const BubbleShowInfo& info) {
  if (IsAnyBubbleActive(info.BubbleType) && _last[info.BubbleType]->BubbleShowInfo() == info) {
    return;
  }
  HideBubble(info.BubbleType);
  auto& bubble = Make<PlayerBubbleComponent>(GetNode());
  _last[info.BubbleType] = &bubble;
  bubble.Hidden.Add(this, &PlayerBubblesController::ShowNewest);
  ShowNewest();
  bubble.Show(info);
}

void PlayerBubblesController::ShowNewest() {
  PlayerBubbleComponent* newest = nullptr;
  GetNode().ForEachBelow<PlayerBubbleComponent>(
      [&](PlayerBubbleComponent& bubble) { newest = bubble.IsOver() ? newest : &bubble; });
  GetNode().ForEachBelow<PlayerBubbleComponent>(
      [&](PlayerBubbleComponent& bubble) { bubble.SetVisible(&bubble == newest); });
}

/// What is about to go no longer counts.
void PlayerBubblesController::HideBubble(BubbleType type, double delaySeconds) {
  if (Ref<PlayerBubbleComponent> bubble = std::exchange(_last[type], {})) {
    Start(bubble->HideAfterDelay(delaySeconds));
  }
}

bool PlayerBubblesController::IsAnyBubbleActive(BubbleType type) const {
  auto last = _last.find(type);
  return last != _last.end() && last->second && !last->second->IsOver();
}

}  // namespace client
