#pragma once

#include "economy/shop/shop_catalogue.h"
#include "offer_popup.h"

namespace client {

/// A tab that lets the player select one of the VIP subscriptions.
class VipSubscriptionVariantTab : public Component {
 public:
  VipSubscriptionVariantTab();

  Event<> Selected;

  void Initialize(const SubscriptionShopItem& item) const;
  void SetSelected(bool isSelected) const { _toggle->SetWithoutNotifying(isSelected); }

 private:
  Child<Toggle> _toggle{"toggle"};
};

}  // namespace client
