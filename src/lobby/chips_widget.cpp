/*
 * Shows the wallet balance minus the chips still in flight, so profile updates and coin landings
 * both go through Refresh.
 */
#include "chips_widget.h"

#include "runtime/ishop_navigator.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/flying_coins.h"

namespace client {

ChipsWidget::ChipsWidget() {
  _playerProfileService->ProfileUpdated.Add(this, &ChipsWidget::Refresh);
  _flyingCoins->Landed.Add(this, &ChipsWidget::Refresh);
  _openShopButton->Clicked.Add(this, [this] { _shopNavigator->OpenShop(data::Currency::Chips); });
}

void ChipsWidget::Refresh() {
  std::int64_t balance = _playerProfileService->PlayerProfile().Wallet.Chips;
  std::optional<std::int64_t> previousChips = _shownChips;
  std::int64_t chips = _flyingCoins->SubtractCoinsInFlight(data::Currency::Chips, balance, previousChips);
  // An empty previous value never equals a number, so the first call gets past this check even
  // with 0 chips.
  if (chips == previousChips) {
    return;
  }
  _shownChips = chips;
  _amount->SetCurrency({data::Currency::Chips, chips}, /*withResourceIcon=*/false);
  // The first amount appears without animation. Later, 500 to 700 fires "Increase".
  if (previousChips) {
    _animator->Fire(chips > *previousChips ? "Increase" : "Decrease");
  }
}

}  // namespace client
