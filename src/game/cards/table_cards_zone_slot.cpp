/*
 * Lists a slot's cards and switches its transfer mode, whose lock lasts as long as the
 * `_transferLock` motion plays.
 */
#include "table_cards_zone_slot.h"

namespace client {

std::vector<GameCard*> TableCardsZoneSlot::GetCards() const {
  std::vector<GameCard*> cards{DownCard, UpCard};
  std::erase(cards, nullptr);
  return cards;
}

void TableCardsZoneSlot::SetIsTransferSlot(bool isActive, float lockSeconds) {
  // Without this return, a repeated call with true would restart a running lock and its progress
  // display.
  if (isActive == _isTransferSlot) {
    return;
  }
  _isTransferSlot = isActive;
  _transferLock.Kill();  // "Locked" stays on, but is invisible without "Transfer"
  _animator->Set("Transfer", isActive);
  if (isActive) {
    _animator->Set("Locked", true);
    auto showProgress = [this](float progress) { _animator->Set("LockedTime", progress); };
    _transferLock = Play(AnimateValue(0, 1, lockSeconds, showProgress, Ease::Linear));
    _transferLock.Then([this] { _animator->Set("Locked", false); });
  }
}

}  // namespace client
