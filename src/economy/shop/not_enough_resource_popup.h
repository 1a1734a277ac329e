#pragma once

#include "data/resources.h"
#include "shop_error_component.h"
#include "ui/framework/popup_base.h"

namespace client {

struct ContextShop;
class IShopDoors;
class PlayerProfileService;

struct NotEnoughResourcePopupArguments {
  std::int64_t TargetAmount = 0;  // that the player would need to have
  data::Currency Currency = data::Currency::Chips;
  bool WithOpenShopButton = false;
};

/// Says how much the player lacks, and which packs would do. It closes as soon as there is enough.
class NotEnoughResourcePopup : public PopupBase {
 public:
  NotEnoughResourcePopup();

  void Initialize(const NotEnoughResourcePopupArguments& arguments);

  void OnActivate() override;

 private:
  struct Texts;

  void CloseIfEnough();
  void ShowWhatIsPossible(bool isAvailable) const;
  Task<> Fill();
  Task<ContextShop> LoadContextShopUntilSuccess();
  void ShowPacks(const ContextShop& shop) const;

  Inject<IShopDoors> _doors;
  Inject<PlayerProfileService> _profile;
  Inject<ShopCatalogue> _shop;
  Child<LocalizedText> _title{"title"};
  Child<LocalizedText> _notEnough{"notEnough"};
  Child<Text> _amountNeeded{"amountNeeded"};
  Child<Node> _content{"content"};
  Child<Node> _tiles{"tiles"};
  Child<Node> _loader{"loader"};
  Child<ShopErrorComponent> _error{"error"};
  Child<Button> _openShop{"openShop"};
  NotEnoughResourcePopupArguments _arguments;
};

}  // namespace client
