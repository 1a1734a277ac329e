#pragma once

#include "engine/scene/motion.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// The subject of a speech bubble: a raised bet, a move, a surrender, or a phrase sent by the player.
enum class BubbleType { Stakes, Gameplay, EarlyEndGame, Phrase };

// How long some of the bubbles stay visible, in seconds. All other bubbles stay until HideBubble is called.
inline constexpr float ReactionShowTime = 3;        // phrases
inline constexpr float BubbleHideDelaySeconds = 1;  // bubbles about a move or a bet, after the move or bet is over
inline constexpr float PassShowTime = 1.5f;         // "Pass" in Domino
inline constexpr float OutShowTime = 3;             // "No cards left!"

struct BubbleShowInfo {
  client::BubbleType BubbleType = client::BubbleType::Gameplay;
  std::string LocalizationKey;
  float ShowDuration = 0;      // in seconds; 0 shows the bubble until it is hidden
  std::string Parameter = {};  // replaces {0} in the text

  bool operator==(const BubbleShowInfo&) const = default;
};

/// A speech bubble beside a player.
class PlayerBubbleComponent : public Component {
 public:
  PlayerBubbleComponent();

  /// Raised when the bubble expires.
  Event<> Hidden;
  bool HasExpired() const { return _hasExpired; }

  const client::BubbleShowInfo& BubbleShowInfo() const { return _info; }

  void Show(const client::BubbleShowInfo& info);
  Task<> HideAfterDelay(double seconds);

  /// Hides the bubble temporarily, or shows it again.
  void SetVisible(bool isVisible);

 private:
  static constexpr float AnimationDuration = 0.15f;

  Child<LocalizedText> _text{"text"};
  client::BubbleShowInfo _info;
  Motion _motion;
  bool _isVisible = false;
  bool _hasExpired = false;
};

}  // namespace client
