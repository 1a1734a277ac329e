#pragma once

#include "client.h"
#include "engine/scene/animator.h"
#include "engine/scene/piece.h"

namespace client {

class GameCard;

/// A place on the table for a card that attacks, and on top of it for the one that beats it.
class TableCardsZoneSlot : public Piece {
 public:
  GameCard* DownCard = nullptr;
  GameCard* UpCard = nullptr;

  bool HasAnyCard() const { return DownCard || UpCard; }
  bool HasPlace() const { return !DownCard || !UpCard; }
  std::vector<GameCard*> GetCards() const;
  Pose PlaceOf(const GameCard& card) const { return &card == UpCard ? Up : Down; }

  /// Here a card may be laid by which the attack goes on to the next player. A new offer is locked for a moment, so
  /// that nobody lays there what he meant for another place.
  void SetTransferSlot(bool isActive, float lockSeconds);
  bool IsTransferSlotActive() const { return _isTransferSlot; }
  bool IsTransferSlotLocked() const { return _lock.IsPlaying(); }

  void SetPlaceHintVisible(bool isVisible) { _animator->Set("Place", isVisible); }
  void SetArrowHintVisible(bool isVisible) {
    _animator->Set("Arrow", isVisible);
    _animator->Set("Choice", isVisible && DownCard);
    _animator->Set("Waiting", isVisible);
  }

 private:
  static constexpr Pose Down{{-20, -26, 1}, {0, 0, -0.0349f, 0.9994f}};
  static constexpr Pose Up{{22, 30, 3}, {0, 0, 0.061f, 0.9981f}};

  Child<Animator> _animator{"animator"};
  Motion _lock;
  bool _isTransferSlot = false;
};

}  // namespace client
