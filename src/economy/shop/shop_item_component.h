#pragma once

#include "engine/ui/controls.h"
#include "shop_label_component.h"
#include "ui/states/states.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class ImagesLoader;
class IUIController;
class LocalizationService;
struct ResourceShopItem;

/// A pack with its contents, its price and, if discounted, the old price. A tap explains that it can't be bought here.
class ShopItemComponent : public Component {
 public:
  ShopItemComponent();

  void Initialize(const ResourceShopItem& item);

 private:
  void ShowResources(const ResourceShopItem& item) const;
  void ShowPrice(const ResourceShopItem& item) const;
  Task<> ShowImage(std::string url);

  Inject<ImagesLoader> _images;
  Inject<LocalizationService> _localization;
  Inject<IUIController> _uiController;
  Child<Button> _buyButton{"buy"};
  Child<States> _colours{"colours"};
  Child<RemotePicture> _image{"image"};
  Child<Text> _amount{"amount"};
  Child<States> _vipLook{"vip"};
  Child<Text> _oldAmount{"oldAmount"};
  Child<Text> _bonusPercent{"bonusPercent"};
  Child<States> _priceLook{"discount"};
  Child<Text> _oldPrice{"oldPrice"};
  Child<Text> _price{"price"};
  Child<Text> _saleBadge{"saleBadge"};
  Child<ShopLabelComponent> _label{"label"};
};

}  // namespace client
