/*
 * Runs one card of the collection shop: it passes an item to its frame, keeps its list down to one
 * selected card and handles the buy button. A purchase goes through a local check first, which
 * either leads on to the service or ends in an offer of what is missing. The service marks the
 * bought item in place, so the card only has to draw it again.
 */
#include "collection_shop_item_component.h"

#include "collections_service.h"
#include "engine/ui/list.h"
#include "runtime/ishop_navigator.h"
#include "runtime/iui_controller.h"
#include "runtime/ivip_status.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/widgets/busy_guard.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

CollectionShopItemComponent::CollectionShopItemComponent() {
  _frame->Changed.Add(this, &CollectionShopItemComponent::OnToggle);
  _frame->BuyButton->Clicked.Add(this, &CollectionShopItemComponent::Purchase);
}

void CollectionShopItemComponent::SetItem(std::shared_ptr<BaseCollectionItem> item) {
  // Comes before the new item is stored, so that whatever reacts to the deselection still finds
  // the previous one in _item.
  _frame->Set(false);
  _item = std::move(item);
  _frame->ShowItem(*_item);
}

void CollectionShopItemComponent::OnToggle(bool isOn) {
  _frame->SetFlag("Selected", isOn);
  _frame->BuyButton->GetNode().SetTouchable(isOn);  // until the card is selected, a tap here selects it
  OnSelected(isOn);
  if (isOn) {
    DeselectOtherItems();
  }
}

// Deselected cards can't start this again, because OnToggle calls it only for a card that turns
// on.
void CollectionShopItemComponent::DeselectOtherItems() {
  if (auto* list = GetNode().FindAncestor<List>()) {
    list->ForEachVisible<CollectionShopItemComponent>([this](CollectionShopItemComponent& other, std::size_t) {
      if (&other != this) {
        other.Deselect();
      }
    });
  }
}

/// Buys the item that the card shows now. By the time the server responds, the card may show another one.
Task<> CollectionShopItemComponent::Purchase() {
  // This copy shares ownership, so the item outlives a SetItem call or a reload of the collections
  // during the request.
  std::shared_ptr<BaseCollectionItem> item = _item;
  if (!CanBuy(*item)) {
    OfferMissingResource(*item);
    co_return;
  }
  BusyGuard busy({&*_frame->BuyButton});
  bool isBought = co_await _collections->Buy(item->ItemType, item->Id);
  if (isBought) {
    _sounds->Play(SoundType::CollectionItemPurchased);
    // Compares ids, not pointers, because a reload creates a new object for the same item.
    bool isStillShown = item->Id == _item->Id;
    if (isStillShown) {
      RefreshItem();
    }
  }
}

bool CollectionShopItemComponent::CanBuy(const BaseCollectionItem& item) const {
  // An item without a price can't be bought here, and that test must precede the dereference. With
  // a price of 50, a wallet of 50 is enough and 49 is not.
  return !item.IsForVipOnly() && item.TicketsPrice && _profile->PlayerProfile().Wallet.Tickets >= *item.TicketsPrice;
}

/// Offers VIP or tickets, depending on what the player needs to buy the item.
void CollectionShopItemComponent::OfferMissingResource(const BaseCollectionItem& item) {
  // VIP comes first because such an item may have a price too, and tickets alone wouldn't unlock
  // it.
  if (item.IsForVipOnly()) {
    if (_vip) {
      _vip->OpenManualVipOffer();
    }
  } else if (item.TicketsPrice) {
    if (_shopNavigator) {
      _shopNavigator->ShowNotEnoughResource(data::Currency::Tickets, *item.TicketsPrice);
    } else {
      _uiController->EnqueueResultPopup({.Key = ResultKeys::PlayerNotEnoughTickets});
    }
  }
}

}  // namespace client
