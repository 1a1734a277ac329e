#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/scene/piece.h"

namespace client {

class GameCard;

/// A slot on the table for an attacking card, and for the card that beats it.
class TableCardsZoneSlot : public Piece {
 public:
  GameCard* DownCard = nullptr;
  GameCard* UpCard = nullptr;

  bool HasAnyCard() const { return DownCard || UpCard; }
  bool HasPlace() const { return !DownCard || !UpCard; }
  std::vector<GameCard*> GetCards() const;
  Pose GetCardPose(const GameCard& card) const { return &card == UpCard ? UpCardPose : DownCardPose; }

  /// If `isActive` is true, a card played in this slot transfers the attack to the next player. For the first
  /// `lockSeconds`, TableCardsZone accepts no card here, so that the player doesn't accidentally drop one that was
  /// meant for another slot.
  void SetIsTransferSlot(bool isActive, float lockSeconds);
  bool IsTransferSlotActive() const { return _isTransferSlot; }
  bool IsTransferSlotLocked() const { return _transferLock.IsPlaying(); }

  void SetPlaceHintVisible(bool isVisible) { _animator->Set("Place", isVisible); }
  void SetArrowHintVisible(bool isVisible) {
    _animator->Set("Arrow", isVisible);
    _animator->Set("Choice", isVisible && DownCard);
    _animator->Set("Waiting", isVisible);
  }

 private:
  static constexpr Pose DownCardPose{{-20, -26, 1}, {0, 0, -0.0349f, 0.9994f}};  // rotated by -4 degrees
  static constexpr Pose UpCardPose{{22, 30, 3}, {0, 0, 0.061f, 0.9981f}};        // rotated by 7 degrees

  Child<Animator> _animator{"animator"};
  Motion _transferLock;
  bool _isTransferSlot = false;
};

}  // namespace client
