/*
 * Turns the state of an item into animator flags, the visibility of the buy button and a price
 * label. It sets each of them on every call, so a card can be reused for another item.
 */
#include "collection_shop_item_frame.h"

#include "util/text_helper.h"

namespace client {

void CollectionShopItemFrame::ShowItem(const BaseCollectionItem& item) {
  constexpr std::size_t MaxPriceLength = 5;
  bool isVip = item.GroupType == data::CollectionGroupType::Vip;
  SetFlag("VipGroup", isVip);
  // A purchasable item of a default group that is unlocked but not purchased gets the VIP color
  // without the VIP group flag.
  SetFlag("VipColor", isVip || item.IsUnlockedByVip());
  SetFlag("Unlocked", item.IsUnlocked);
  SetFlag("Purchased", item.IsPurchased);
  BuyButton->SetActive(!item.IsPurchased);
  bool isPurchasedPhrase = item.IsPurchased && item.ItemType == data::CollectionItemType::Phrase;
  SetInteractable(!isPurchasedPhrase);  // there is nothing left to do with it here
  if (item.IsForVipOnly()) {
    _price->SetText("ui.collection.button.buy_vip");
  } else if (item.TicketsPrice) {
    _price->SetTextRaw(ToShortCurrencyString(*item.TicketsPrice, MaxPriceLength, data::Currency::Tickets));
  } else {
    _price->SetTextRaw("");
  }
}

}  // namespace client
