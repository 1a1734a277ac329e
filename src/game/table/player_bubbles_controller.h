#pragma once

#include "engine/scene/motion.h"
#include "ui/states/states.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Raised stakes, moves, a surrender, and what players say to each other.
enum class BubbleType { Stakes, Gameplay, EarlyEndGame, Phrase };

struct BubbleShowInfo {
  client::BubbleType BubbleType = client::BubbleType::Gameplay;
  std::string LocalizationKey;
  float ShowDuration = 0;      // in seconds; 0 is until somebody hides it
  std::string Parameter = {};  // for {0}

  bool operator==(const BubbleShowInfo&) const = default;
};

/// Something that a player says.
class PlayerBubbleComponent : public Component {
 public:
  PlayerBubbleComponent();

  /// It is about to end.
  Event<> Hidden;

  const client::BubbleShowInfo& BubbleShowInfo() const { return _info; }

  void Show(const client::BubbleShowInfo& info);
  Task<> HideAfterDelay(double seconds);

  /// Lets it vanish for a while, or come back.
  void SetVisible(bool isVisible);

 private:
  static constexpr float AnimationDuration = 0.15f;

  Child<LocalizedText> _text{"text"};
  client::BubbleShowInfo _info;
  Motion _motion;
  bool _isVisible = false;
};

/// All that one player says. Of each type only the newest is to be seen; when it goes, the one before comes back.
class PlayerBubblesController : public Component {
 public:
  void ShowBubble(const BubbleShowInfo& info);
  void HideBubble(BubbleType type, double delaySeconds = 0);
  void HideAllBubbles();

  /// Whether there is one of that type that does not go yet, even if others hide it.
  bool IsAnyBubbleActive(BubbleType type) const;

  /// The player makes no such move any more.
  void HideMoves(bool isPlaying);

  /// Others are above the table, this player is below it.
  void SetBubbleSlot(bool isSelfPlayer) { _slot->ApplyItems(isSelfPlayer ? "Self" : "Opponent"); }

 private:
  void RevealNewest();

  Child<States> _slot{"slot"};
  std::vector<Ref<PlayerBubbleComponent>> _createdBubbles;  // the newest is the last
};

}  // namespace client
