#pragma once

#include "player_bubble_component.h"
#include "ui/states/states.h"

namespace client {

/// What one player says, the last of each type. There is room for one: only the newest is to be seen, and when it goes,
/// the one before comes back.
class PlayerBubblesController : public Component {
 public:
  void ShowBubble(const BubbleShowInfo& info);
  void HideBubble(BubbleType type, double delaySeconds = 0);
  void HideAllBubbles() { GetNode().DestroyChildren(); }

  /// Whether there is one of that type that does not go yet, even if others hide it.
  bool IsAnyBubbleActive(BubbleType type) const;

  /// Others are above the table, this player is below it.
  void SetBubbleSlot(bool isSelfPlayer) { _slot->ApplyItems(isSelfPlayer ? "Self" : "Opponent"); }

 private:
  void ShowNewest();

  Child<States> _slot{"slot"};
  std::map<BubbleType, Ref<PlayerBubbleComponent>> _last;
};

}  // namespace client
