#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class ImagesLoader;
class LocalizationService;
struct ResourceShopItem;
class ShopCatalogue;

/// A pack for less than usual, and how long that lasts.
class PaymentOffer : public Component {
 public:
  PaymentOffer();

  Event<> Closed;

  /// `ended` is called when it is over.
  void Show(const data::PaymentOfferResponse& offer, const ResourceShopItem& item, std::function<void()> ended);

 private:
  void ShowPrice(const ResourceShopItem& item) const;

  Inject<ImagesLoader> _images;
  Inject<LocalizationService> _localization;
  Inject<ShopCatalogue> _shop;
  Child<OfferFrame> _frame{"frame"};
  Child<States> _vip{"vip"};
  Child<RemotePicture> _shopItemImage{"shopItemImage"};
  Child<Text> _discount{"discount"};
  Child<ResourceRewardComponent> _oldReward{"oldReward"};
  Child<Text> _percent{"percent"};
  Child<ResourceRewardComponent> _reward{"reward"};
  Child<Text> _oldPrice{"oldPrice"};
  Child<LocalizedText> _newPrice{"newPrice"};
  Child<Node> _notAuthorizedInStoreHint{"notAuthorizedInStoreHint"};
};

}  // namespace client
