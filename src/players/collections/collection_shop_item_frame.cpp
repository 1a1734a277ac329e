#include "collection_shop_item_frame.h"

#include "util/text_helper.h"

namespace client {

void CollectionShopItemFrame::ShowItem(const BaseCollectionItem& item) {
  constexpr std::size_t MaxLength = 5;
  bool isVip = item.GroupType == data::CollectionGroupType::Vip;
  SetFlag("VipGroup", isVip);
  SetFlag("VipColor", isVip || (!item.IsPurchased && item.IsUnlocked));
  SetFlag("Unlocked", item.IsUnlocked);
  SetFlag("Purchased", item.IsPurchased);
  SetFlag("Locked", !item.IsPurchased);
  BuyButton->SetActive(!item.IsPurchased);
  // There is nothing to do with a phrase that the player already owns.
  SetInteractable(!item.IsPurchased || item.ItemType != data::CollectionItemType::Phrase);
  if (item.IsForVipOnly()) {
    _price->SetText("ui.collection.button.buy_vip");
  } else {
    _price->SetTextRaw(item.TicketsPrice ? ToShortCurrencyString(*item.TicketsPrice, MaxLength, data::Currency::Tickets)
                                         : "");
  }
}

}  // namespace client
