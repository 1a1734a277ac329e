#pragma once

#include "engine/scene/motion.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// Raised stakes, moves, a surrender, and what players say to each other.
enum class BubbleType { Stakes, Gameplay, EarlyEndGame, Phrase };

// How long they stay, in seconds. The other ones last as long as what they tell of.
inline constexpr float ReactionShowTime = 3;  // a phrase
inline constexpr float LastMoveShowTime = 1;  // "Pass" and the like, when that is over
inline constexpr float PassShowTime = 1.5f;   // "Pass" in Domino
inline constexpr float OutShowTime = 3;       // "No cards left!"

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

  /// It is over, and need not be seen any more.
  Event<> Hidden;
  bool IsOver() const { return _isOver; }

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
  bool _isOver = false;
};

}  // namespace client
