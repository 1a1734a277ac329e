#pragma once

#include "player_bubble_component.h"
#include "ui/states/states.h"

namespace client {

/// Manages a player's speech bubbles, at most one of each type. Only the newest one is visible; when it expires, the
/// previous one reappears.
class PlayerBubblesController : public Component {
 public:
  void ShowBubble(const BubbleShowInfo& info);
  void HideBubble(BubbleType type, double delaySeconds = 0);
  void HideAllBubbles() { GetNode().DestroyChildren(); }

  /// True if there is a bubble of this type, even if another one covers it. False as soon as HideBubble is called, even
  /// if the bubble stays visible for a while.
  bool IsAnyBubbleActive(BubbleType type) const;

  /// Places the bubbles above the local player's frame, or below an opponent's.
  void SetBubbleSlot(bool isSelfPlayer) { _slot->ApplyItems(isSelfPlayer ? "Self" : "Opponent"); }

 private:
  void ShowNewestBubble();

  Child<States> _slot{"slot"};
  std::map<BubbleType, WeakRef<PlayerBubbleComponent>> _lastBubbles;
};

}  // namespace client
