#pragma once

#include "engine/ui/controls.h"
#include "ui/widgets/currency_widgets.h"

namespace client {

class FlyingCoins;
class IShopDoors;

/// What the player has in chips. One sees when they become more or fewer. It leads to the shop.
class ChipsWidget : public Component {
 public:
  ChipsWidget();

  void OnEnable() override { Refresh(); }

 private:
  void Refresh();

  Inject<PlayerProfileService> _playerProfileService;
  Inject<FlyingCoins> _flyingCoins;
  Inject<IShopDoors> _shop;
  Child<Button> _openShop{"openShop"};
  Child<CurrencyContainer> _amount{"amount"};
  Child<Animator> _animator{"animator"};
  std::optional<std::int64_t> _shown;
};

}  // namespace client
