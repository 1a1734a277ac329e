#pragma once

#include "offer_popup.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class ImagesLoader;
class LocalizationService;
struct ResourceShopItem;
class ShopCatalogue;

/// Returns a text such as "50% Off!", in two lines. It is the same in all languages.
std::string FormatDiscount(const ResourceShopItem& item);

/// Shows a discounted pack, and a countdown to the end of the offer.
class PaymentOffer : public Component {
 public:
  PaymentOffer();

  Event<> Closed;

  /// Calls `onExpired` when the offer ends.
  void Show(const data::PaymentOfferResponse& offer, const ResourceShopItem& item, std::function<void()> onExpired);

 private:
  std::string GetTimerFormat() const;
  void ShowReward(const ResourceShopItem& item) const;
  void ShowPrice(const ResourceShopItem& item) const;

  Inject<ImagesLoader> _images;
  Inject<LocalizationService> _localization;
  Inject<ShopCatalogue> _shop;
  Child<OfferFrame> _frame{"frame"};
  Child<States> _vipLook{"vip"};
  Child<RemotePicture> _shopItemImage{"shopItemImage"};
  Child<Text> _discount{"discount"};
  Child<ResourceRewardComponent> _oldReward{"oldReward"};
  Child<Text> _bonusPercent{"percent"};
  Child<ResourceRewardComponent> _reward{"reward"};
  Child<Text> _oldPrice{"oldPrice"};
  Child<LocalizedText> _newPrice{"newPrice"};
  Child<Node> _notAuthorizedInStoreHint{"notAuthorizedInStoreHint"};
};

}  // namespace client
