#pragma once

#include "engine/ui/controls.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class FlyingCoins;
class IShopNavigator;

/// Shows how many chips the player has, and animates changes. A tap opens the shop.
class ChipsWidget : public Component {
 public:
  ChipsWidget();

  void OnEnable() override { Refresh(); }

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Inject<FlyingCoins> _flyingCoins;
  Inject<IShopNavigator> _shopNavigator;
  Child<Button> _openShopButton{"openShop"};
  Child<CurrencyContainer> _amount{"amount"};
  Child<Animator> _animator{"animator"};
  std::optional<std::int64_t> _shownChips;
};

}  // namespace client
