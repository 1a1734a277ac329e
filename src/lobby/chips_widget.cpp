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
  std::int64_t chips = _flyingCoins->GetDisplayedBalance(data::Currency::Chips, balance, _shownChips);
  std::optional<std::int64_t> previous = std::exchange(_shownChips, chips);
  if (previous != chips) {
    _amount->SetCurrency({data::Currency::Chips, chips}, false);
  }
  if (previous && previous != chips) {
    _animator->Fire(chips > *previous ? "Increase" : "Decrease");
  }
}

}  // namespace client
