/*
 * Shows one hat of the shop on the player's avatar and starts putting it on or taking it off.
 * Show() supplies the hat. After that, selection changes and profile updates both lead to
 * UpdateState(), which works out the whole look from the hat, the profile and the selection.
 */
#include "hat_shop_item.h"

#include "services/player/player_profile_service.h"

namespace client {

HatShopItem::HatShopItem() {
  _equipButton->Clicked.Add(this, &HatShopItem::OnEquip);
  _profile->ProfileUpdated.Add(this, [this] {
    // A profile update can come before Show(), and IsEquipped() needs a hat.
    if (_hat) {
      UpdateState(IsSelected());
    }
  });
}

void HatShopItem::Show(const std::shared_ptr<DecorCollectionItem>& hat) {
  _hat = hat;  // first, because SetItem() may call OnSelected()
  SetItem(hat);
  _frame->Title->SetText(hat->NameKey);
  _decor->SetDecor(hat->Id);
  // SetItem() leaves the card unselected, so the look is drawn for that state.
  UpdateState(false);
}

bool HatShopItem::IsEquipped() const { return _hat->Id == _profile->PlayerProfile().HatId; }

void HatShopItem::OnEquip() {
  Start(IsEquipped() ? _collections->RemoveHat() : _collections->SetHat(_hat->Id));
  Deselect();
}

void HatShopItem::UpdateState(bool isSelected) {
  const data::PlayerProfileData& player = _profile->PlayerProfile();
  bool isEquipped = IsEquipped();
  _frame->SetFlag("Applied", isEquipped);
  // A former VIP can still take off a hat that is locked again.
  bool isEquipButtonVisible = isSelected && (_hat->IsUnlocked || isEquipped);
  _equipButton->SetActive(isEquipButtonVisible);
  bool isPriceVisible = _hat->CanPurchase && !_hat->IsPurchased;
  // Space is needed only when both are visible, as for a selected, equipped hat that is for sale
  // but not purchased.
  _animator->Set("SpaceForPrice", isEquipButtonVisible && isPriceVisible);
  _equipButton->GetNode().FindInTree<LocalizedText>()->SetText(isEquipped ? "ui.collection.button.decor_take_off"
                                                                          : "ui.collection.button.decor_put_on");
  bool isShownOnAvatar = isSelected || isEquipped;
  _defaultAvatar->SetActive(!isShownOnAvatar);
  _avatar->SetActive(isShownOnAvatar);
  _avatar->SetOwner(player.Id);
  _avatar->SetAvatar(isShownOnAvatar ? player.Avatar : "");
}

}  // namespace client
