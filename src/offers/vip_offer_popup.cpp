/*
 * Draws the player's VIP status and the subscriptions on sale, from the profile, the shop and the
 * VIP service rather than from the offer. `TryShowOffer` fills the player, the status and the tabs
 * in turn, and `Select` then fills the prices and the button for one tab. Updates of the shop or
 * the VIP status lead to a redraw, so these methods must cope with being called repeatedly.
 * `_selectedIndex` and `_hasShownBillingError` carry over from one redraw to the next.
 */
#include "vip_offer_popup.h"

#include "economy/vip/vip_application_service.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

bool HasSubscriptionState(const data::PlayerVipStatusResponse& status, data::VipStatusState state) {
  return status.Subscription && status.Subscription->Status == state;
}

}  // namespace

VipOfferPopup::VipOfferPopup() {
  // Goes straight to `ShowPlayer`, so a changed name or avatar leaves the tabs and prices as they
  // are.
  _profile->ProfileUpdated.Add(this, &VipOfferPopup::ShowPlayer);
  _shop->ShopUpdated.Add(this, &VipOfferPopup::RedrawUnlessClaiming);
  _vipService->VipStatusUpdated.Add(this, &VipOfferPopup::RedrawUnlessClaiming);
  _subscribeButton->Clicked.Add(
      this, [this] { _uiController->EnqueueResultPopup({.Key = ResultKeys::PurchaseNotSupported}); });
  _manageButton->Clicked.Add(this, [this] { _uiController->OpenUrl(_shop->SubscriptionsManagementUrl()); });
}

void VipOfferPopup::Close() {
  if (!IsCompleted()) {
    ReportRejection();
  }
  PopupBase::Close();
}

bool VipOfferPopup::TryShowOffer() {
  const auto& status = _vipService->VipStatus();
  // A VIP can see the popup even if the shop has no subscriptions. For other players, there would
  // be nothing to show.
  bool isRelevant = _vipService->IsActive() || !_shop->VipSubscriptionItems().empty();
  if (!status || !isRelevant) {
    return false;
  }
  ShowPlayer();
  ShowStatus(*status);
  ShowVariants();
  return true;
}

void VipOfferPopup::ShowPlayer() const {
  constexpr const char* Frame = "decor_vip_frame_vip";
  const data::PlayerProfileData& player = _profile->PlayerProfile();
  _name->SetText(player.Name);
  _avatar->SetOwner(player.Id);
  _avatar->SetAvatar(player.Avatar, Frame);
}

void VipOfferPopup::ShowStatus(const data::PlayerVipStatusResponse& status) {
  // A subscription that is pending cancellation still counts as subscribed. One that is already
  // `Cancelled` does not, so that player is offered the subscriptions again.
  bool isSubscribed = HasSubscriptionState(status, data::VipStatusState::Active) ||
                      HasSubscriptionState(status, data::VipStatusState::PendingCancel);
  bool canSubscribe = !isSubscribed && !_shop->VipSubscriptionItems().empty();
  _subscriptionLook->ApplyItems(canSubscribe ? "Default" : "Active");  // "Active" hides the subscriptions
  _manageButton->SetActive(status.Subscription && !_shop->SubscriptionsManagementUrl().empty());
  _vipLook->ApplyItems(_vipService->IsActive() ? "Active" : "Default");
  _shopBenefit->SetText("ui.vip.subtitle.benefit_purchase_bonus", {status.PurchaseBonusPercent});
  _photoBenefit->SetText("ui.vip.subtitle.benefit_extra_photo_slots", {status.ProfilePhotoBonusCount});
  if (isSubscribed) {
    // The dereference relies on `isSubscribed`, which is true only if there is a subscription.
    ReportMissingPayment(*status.Subscription);
  }
  if (status.ActiveBeforeTimestamp) {
    ShowEndDate(status);
  }
}

void VipOfferPopup::ReportMissingPayment(const data::PlayerVipStatusSubscription& subscription) {
  const std::optional<std::int64_t>& dueTime = subscription.NextBillingTimestamp;
  // A due time equal to the current time already counts as missing, and so does an absent one.
  bool isMissing = !dueTime || *dueTime <= _time->ServerTimestampSeconds();
  if (isMissing && !_hasShownBillingError) {
    // Remembered for the lifetime of the popup, because each redraw with an overdue payment gets
    // here again.
    _hasShownBillingError = true;
    _uiController->EnqueueResultPopup({.Key = "subscription_billing_error"});
  }
}

// The caller must make sure that `ActiveBeforeTimestamp` has a value.
void VipOfferPopup::ShowEndDate(const data::PlayerVipStatusResponse& status) const {
  bool isEnding = HasSubscriptionState(status, data::VipStatusState::PendingCancel) ||
                  HasSubscriptionState(status, data::VipStatusState::Cancelled);
  _endDate->SetText(FormatUtcDate(*status.ActiveBeforeTimestamp, "%d.%m.%y"));
  _subscriptionEndDate->SetText(isEnding ? "ui.vip.text.end_date" : "ui.vip.text.active_until");
}

void VipOfferPopup::ShowVariants() {
  const std::vector<SubscriptionShopItem>& items = _shop->VipSubscriptionItems();
  _variantTabs->DestroyChildren();
  _variantTabs->SetActive(items.size() > 1);
  // The tabs are children of `_variantTabs`, which have just been destroyed, so the old pointers
  // must not be used again.
  _tabs.clear();
  for (std::size_t i = 0; i < items.size(); ++i) {
    auto& tab = Make<VipSubscriptionVariantTab>(*_variantTabs);
    tab.Initialize(items[i]);
    // Captures the index by value. `Select` looks up the item when the tab is tapped, so no
    // reference into the shop's list is kept.
    tab.Selected.Add(this, [this, i] { Select(i); });
    _tabs.push_back(&tab);
  }
  // With an empty list, `items.size() - 1` would wrap around to a huge number, and `Select` would
  // throw.
  if (!items.empty()) {
    // Keeps the player's choice if possible. If index 2 was selected and only two items remain,
    // index 1 is selected.
    Select(std::min(_selectedIndex, items.size() - 1));
  }
}

void VipOfferPopup::Select(std::size_t index) {
  _selectedIndex = index;
  for (std::size_t i = 0; i < _tabs.size(); ++i) {
    // Sets the toggle without notifying, so this does not raise `Selected` and call `Select`
    // again.
    _tabs[i]->SetSelected(i == index);
  }
  const SubscriptionShopItem& item = _shop->VipSubscriptionItems().at(index);
  if (item.FreeTrialDaysDuration) {
    _subscribeButtonText->SetText("ui.vip.button.free_trial", {FormatTrialDays(*item.FreeTrialDaysDuration)});
  } else {
    _subscribeButtonText->SetText("ui.vip.button.subscribe");
  }
  // Any period type other than yearly is shown as monthly.
  if (item.Period.Type == data::PeriodType::Yearly) {
    ShowYearly(item);
  } else {
    ShowMonthly(item);
  }
}

std::string VipOfferPopup::FormatTrialDays(int days) const {
  std::string_view wordKey = _localization->ChoosePluralKey(
      days, "ui.gifts.separator.duration_days_one", "ui.gifts.separator.duration_days_few",
      "ui.gifts.separator.duration_days_many", "ui.gifts.separator.duration_days_other");
  return std::to_string(days) + " " + _localization->GetTranslation(std::string(wordKey));
}

std::string VipOfferPopup::FormatPrice(const SubscriptionShopItem& item, int instalments) const {
  std::optional<std::int64_t> hundredths;
  if (item.Price) {
    // A price of 50 in 12 instalments gives (5000 + 6) / 12 = 417 hundredths, where plain division
    // would give 416. With one instalment, the added half is 0 and the price stays exact. `100LL`
    // makes the multiplication 64 bits wide.
    hundredths = (*item.Price * 100LL + instalments / 2) / instalments;  // rounded to the nearest
  }
  return _localization->LocalizeDecimalPoint(GetPriceString(hundredths, SubscriptionShopItem::Currency));
}

// Returns plain text, so that a translated price can in turn be the value of a placeholder in
// another translation.
std::string VipOfferPopup::Translate(const std::string& key, const std::string& value) const {
  return FillPlaceholders(_localization->GetTranslation(key), {{"0", value}});
}

void VipOfferPopup::ShowYearly(const SubscriptionShopItem& item) const {
  constexpr int MonthsPerYear = 12;
  // The large price is a twelfth of the yearly one, for comparison with monthly subscriptions. The
  // full amount goes into `_yearlyPrice`.
  std::string pricePerMonth = FormatPrice(item, /*instalments=*/MonthsPerYear);
  _yearlyPrice->SetActive(true);
  _monthlyPrice->SetText("ui.vip.text.subscription_monthly_price", {pricePerMonth});
  if (item.FreeTrialDaysDuration) {
    std::string pricePerYear = Translate("ui.vip.text.subscription_yearly_price", FormatPrice(item));
    _yearlyPrice->SetText("ui.vip.caption.payment_after_free_trial", {pricePerYear});  // "Then … a year"
  } else {
    std::string payment = _localization->GetTranslation("ui.vip.text.yearly_payment") + " " + FormatPrice(item);
    _yearlyPrice->SetText("ui.vip.text.subscription_yearly_price", {payment});  // "In one payment: … a year"
  }
  ShowMonthlyPriceForComparison();
}

void VipOfferPopup::ShowMonthlyPriceForComparison() const {
  json::Date now{std::chrono::seconds(_time->ServerTimestampSeconds())};
  auto isMonthly = [now](const SubscriptionShopItem& item) {
    return item.Period.DecideMontlyOrYearly(now) == data::SubscriptionPeriodUnit::Month;
  };
  const auto& items = _shop->VipSubscriptionItems();
  // Takes the first monthly item in the shop's order. If there is none, the comparison is hidden.
  auto monthly = std::ranges::find_if(items, isMonthly);
  _oldMonthlyPrice->SetActive(monthly != items.end());
  if (monthly != items.end()) {
    _oldMonthlyPrice->SetText("ui.vip.text.subscription_monthly_price", {FormatPrice(*monthly)});
  }
}

void VipOfferPopup::ShowMonthly(const SubscriptionShopItem& item) const {
  // Clears what `ShowYearly` may have shown for the tab selected before.
  _oldMonthlyPrice->SetActive(false);
  _monthlyPrice->SetText("ui.vip.text.subscription_monthly_price", {FormatPrice(item)});
  std::string pricePerMonth = Translate("ui.vip.text.subscription_monthly_price", FormatPrice(item));
  _yearlyPrice->SetActive(item.FreeTrialDaysDuration.has_value());
  _yearlyPrice->SetText("ui.vip.caption.payment_after_free_trial", {pricePerMonth});
}

}  // namespace client
