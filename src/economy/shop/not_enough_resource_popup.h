#pragma once

#include "data/resources.h"
#include "shop_error_component.h"
#include "ui/framework/popup_base.h"

namespace client {

struct ContextShop;
class IShopNavigator;
class IShopOffers;
class PlayerProfileService;

struct NotEnoughResourcePopupArguments {
  std::int64_t TargetAmount = 0;  // the balance that the player needs
  data::Currency Currency = data::Currency::Chips;
  bool WithOpenShopButton = false;
};

/// Shows how many chips or tickets the player still needs, and sells suitable packs. Closes as soon as the player has
/// enough.
class NotEnoughResourcePopup : public PopupBase {
 public:
  NotEnoughResourcePopup();

  void Initialize(const NotEnoughResourcePopupArguments& arguments);

  void OnActivate() override;

 private:
  struct Texts;

  void CloseIfEnough();
  void ShowError(bool isShown) const;
  Task<> LoadPacks();
  void ShowPacks(const ContextShop& shop) const;

  Inject<IShopNavigator> _shopNavigator;
  Inject<PlayerProfileService> _profile;
  Inject<ShopCatalogue> _shop;
  InjectOptional<IShopOffers> _offers;
  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _notEnoughText{"notEnough"};
  Child<Text> _amountNeeded{"amountNeeded"};
  Child<Node> _content{"content"};
  Child<Node> _tiles{"tiles"};
  Child<Node> _loader{"loader"};
  Child<ShopErrorComponent> _error{"error"};
  Child<Button> _openShopButton{"openShop"};
  NotEnoughResourcePopupArguments _arguments;
};

}  // namespace client
