#pragma once

#include "economy/shop/shop_catalogue.h"
#include "offer_popup.h"
#include "players/badge/avatar_component.h"
#include "vip_subscription_variant_tab.h"

namespace client {

class LocalizationService;
class PlayerProfileService;
class VipApplicationService;

/// The popup that shows the player's VIP status, the benefits of being a VIP, and the available subscriptions.
class VipOfferPopup : public OfferPopupOf<data::VipOfferResponse> {
 public:
  VipOfferPopup();

  void Close() override;

 private:
  bool TryShowOffer() override;
  bool IsAvailable() const override { return true; }  // players who are VIPs can open it without an offer
  void ShowPlayer() const;
  void ShowStatus(const data::PlayerVipStatusResponse& status);
  void ReportMissingPayment(const data::PlayerVipStatusSubscription& subscription);  // only once
  void ShowEndDate(const data::PlayerVipStatusResponse& status) const;
  void ShowVariants();
  void Select(std::size_t index);
  void ShowYearly(const SubscriptionShopItem& item) const;
  void ShowMonthly(const SubscriptionShopItem& item) const;
  void ShowMonthlyPriceForComparison() const;
  std::string FormatTrialDays(int days) const;

  /// Formats the price, divided by the number of `instalments`.
  std::string FormatPrice(const SubscriptionShopItem& item, int instalments = 1) const;
  std::string Translate(const std::string& key, const std::string& value) const;

  Inject<ShopCatalogue> _shop;
  Inject<VipApplicationService> _vipService;
  Inject<PlayerProfileService> _profile;
  Inject<LocalizationService> _localization;
  Inject<TimeService> _time;
  Child<States> _vipLook{"active"};
  Child<States> _subscriptionLook{"subscription"};
  Child<AvatarComponent> _avatar{"avatar"};
  Child<Text> _name{"name"};
  Child<LocalizedText> _subscriptionEndDate{"subscriptionEndDate"};
  Child<Text> _endDate{"endDate"};
  Child<LocalizedText> _shopBenefit{"shopBenefit"};
  Child<LocalizedText> _photoBenefit{"photoBenefit"};
  Child<Node> _variantTabs{"variantTabs"};
  Child<Button> _subscribeButton{"subscribe"};
  Child<LocalizedText> _subscribeButtonText{"subscribeButtonText"};
  Child<LocalizedText> _oldMonthlyPrice{"oldMonthlyPrice"};
  Child<LocalizedText> _monthlyPrice{"monthlyPrice"};
  Child<LocalizedText> _yearlyPrice{"yearlyPrice"};  // or the monthly price after a free trial
  Child<Button> _manageButton{"manage"};
  std::vector<VipSubscriptionVariantTab*> _tabs;
  std::size_t _selectedIndex = 0;  // index in `_tabs`; stays the same when the shop is reloaded
  bool _hasShownBillingError = false;
};

}  // namespace client
