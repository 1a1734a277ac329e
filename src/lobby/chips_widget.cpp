#include "chips_widget.h"

#include "runtime/ishop_doors.h"
#include "services/player/player_profile_service.h"
#include "ui/widgets/flying_coins.h"

namespace client {

ChipsWidget::ChipsWidget() {
  _playerProfileService->ProfileUpdated.Add(this, &ChipsWidget::Refresh);
  _flyingCoins->Landed.Add(this, &ChipsWidget::Refresh);
  _openShop->Clicked.Add(this, [this] { _shop->OpenShop(data::Currency::Chips); });
}

void ChipsWidget::Refresh() {
  std::int64_t balance = _playerProfileService->PlayerProfile().Wallet.Chips;
  std::int64_t chips = _flyingCoins->ToShow(data::Currency::Chips, balance, _shown);
  std::optional<std::int64_t> before = std::exchange(_shown, chips);
  if (before != chips) {
    _amount->SetCurrency({data::Currency::Chips, chips}, false);
  }
  if (before && before != chips) {
    _animator->Pull(chips > *before ? "Increase" : "Decrease");
  }
}

}  // namespace client
