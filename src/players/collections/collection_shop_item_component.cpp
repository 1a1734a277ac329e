#include "collection_shop_item_component.h"

#include "collections_service.h"
#include "engine/ui/list.h"
#include "runtime/ishop_doors.h"
#include "runtime/iui_controller.h"
#include "runtime/ivip_status.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "ui/widgets/busy.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

CollectionShopItemComponent::CollectionShopItemComponent() {
  _frame->Changed.Add(this, &CollectionShopItemComponent::OnToggle);
  _frame->BuyButton->Clicked.Add(this, &CollectionShopItemComponent::Purchase);
}

void CollectionShopItemComponent::SetItem(std::shared_ptr<BaseCollectionItem> item) {
  _frame->Set(false);
  _item = std::move(item);
  _frame->ShowItem(*_item);
}

void CollectionShopItemComponent::OnToggle(bool isOn) {
  _frame->SetFlag("Selected", isOn);
  _frame->BuyButton->GetNode().SetTouched(isOn);  // before that it is a part of the card
  OnSelected(isOn);
  if (auto* list = isOn ? GetNode().FindAbove<List>() : nullptr) {
    list->ForEach<CollectionShopItemComponent>([this](CollectionShopItemComponent& other, std::size_t) {
      if (&other != this) {
        other.Deselect();
      }
    });
  }
}

/// The card may show another item by the time that the server answers.
Task<> CollectionShopItemComponent::Purchase() {
  std::shared_ptr<BaseCollectionItem> item = _item;
  if (!IsAffordable(*item)) {
    co_return;
  }
  Busy busy({&*_frame->BuyButton});
  bool isBought = co_await _collections->Buy(item->ItemType, item->Id);
  if (isBought) {
    _sounds->Play(SoundType::CollectionItemPurchased);
    if (item->Id == _item->Id) {
      SetItem(_item);  // which is another object if all has been loaded anew
    }
  }
}

/// Says what is missing, if it is not.
bool CollectionShopItemComponent::IsAffordable(const BaseCollectionItem& item) const {
  if (item.IsForVipOnly()) {
    if (_vip) {
      _vip->OpenManualVipOffer();
    }
    return false;
  }
  if (!item.TicketsPrice || _profile->PlayerProfile().Wallet.Tickets >= *item.TicketsPrice) {
    return item.TicketsPrice.has_value();
  }
  if (_shop) {
    _shop->ShowNotEnough(data::Currency::Tickets, *item.TicketsPrice);
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::PlayerNotEnoughTickets});
  }
  return false;
}

}  // namespace client
