/*
 * Fills the view of a discounted pack from two sources. The offer gives the style and the end
 * time, and the shop item gives the picture, discount, bonus, rewards and prices. The view does
 * not close itself: a tap on reject raises Closed, and the end of the countdown calls the function
 * passed to Show.
 */
#include "payment_offer.h"

#include "economy/shop/shop_catalogue.h"
#include "services/pictures/images_loader.h"
#include "services/texts/localization_service.h"

namespace client {

std::string FormatDiscount(const ResourceShopItem& item) { return std::to_string(item.Discount) + "%<br>Off!"; }

PaymentOffer::PaymentOffer() {
  _frame->RejectClicked.Add(this, [this] { Closed.Raise(); });
}

void PaymentOffer::Show(const data::PaymentOfferResponse& offer, const ResourceShopItem& item,
                        std::function<void()> onExpired) {
  _frame->ShowOffer(offer);  // applies the style; the countdown replaces the buttons
  _frame->Timer().SetFormat(GetTimerFormat());
  _frame->ShowCountdown(offer.ExpirationDate, std::move(onExpired));
  Start(_shopItemImage->Show([&](CancellationToken token) { return _images->Load(item.PhotoUrl, token); }));
  _discount->SetText(FormatDiscount(item));
  _vipLook->ApplyItems(item.IsVip ? "Active" : "Disable");
  _bonusPercent->SetText("+" + std::to_string(item.PurchaseBonusPercent) + "%");
  ShowReward(item);
  ShowPrice(item);
}

std::string PaymentOffer::GetTimerFormat() const {
  // With the translations "h", "m" and "s", the format is "{0:02}h {1:02}m {2:02}s", so 1 hour, 5
  // minutes and 9 seconds read "01h 05m 09s".
  return "{0:02}" + _localization->GetTranslation("ui.leagues.text.hours") + " {1:02}" +
         _localization->GetTranslation("ui.leagues.text.minutes") + " {2:02}" +
         _localization->GetTranslation("ui.leagues.text.seconds");
}

void PaymentOffer::ShowReward(const ResourceShopItem& item) const {
  const auto& rewards = item.IsVip ? item.VipResources : item.Resources;
  // Both lists need an entry before front() is called. If either is empty, neither reward view is
  // updated. For an item that is not VIP, both views show the same reward.
  if (!item.Resources.empty() && !rewards.empty()) {
    _oldReward->ShowFullReward(item.Resources.front());
    _reward->ShowFullReward(rewards.front());
  }
}

void PaymentOffer::ShowPrice(const ResourceShopItem& item) const {
  bool mustSignInToStore = _shop->IsSignInRequired();
  auto formatPrice = [this](std::optional<std::int64_t> price) {
    return _localization->LocalizeDecimalPoint(GetPriceString(price, ResourceShopItem::Currency));
  };
  _notAuthorizedInStoreHint->SetActive(mustSignInToStore);
  // The old price appears only next to a real new price, so it is hidden both without a discount
  // and while the player must sign in.
  _oldPrice->SetActive(!mustSignInToStore && item.IsDiscounted());
  _oldPrice->SetText(formatPrice(item.OldPriceInMinorUnits()));
  if (mustSignInToStore) {
    // This is a translation key, whereas the price below is finished text and goes through
    // SetTextRaw.
    _newPrice->SetText("ui.shop.button.buy_remark");
  } else {
    _newPrice->SetTextRaw(formatPrice(item.PriceInMinorUnits()));
  }
}

}  // namespace client
