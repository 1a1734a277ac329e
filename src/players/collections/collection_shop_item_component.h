#pragma once

#include "collection_shop_item_frame.h"

namespace client {

class IShopNavigator;
class IUIController;
class IVipStatus;
class PlayerProfileService;
class SoundsAndVibrations;

/// A collection item that can be bought with tickets. At most one item in a list is selected.
class CollectionShopItemComponent : public Component {
 protected:
  CollectionShopItemComponent();

  /// Shows the item and deselects the card.
  void SetItem(std::shared_ptr<BaseCollectionItem> item);

  bool IsSelected() const { return _frame->IsOn(); }
  void Deselect() { _frame->Set(false); }

  virtual void OnSelected(bool /*isSelected*/) {}

  Inject<CollectionsService> _collections;
  Child<CollectionShopItemFrame> _frame{"frame"};

 private:
  void RefreshItem() { SetItem(_item); }
  void OnToggle(bool isOn);
  void DeselectOtherItems();
  Task<> Purchase();
  bool CanBuy(const BaseCollectionItem& item) const;
  void OfferMissingResource(const BaseCollectionItem& item);

  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<SoundsAndVibrations> _sounds;
  InjectOptional<IVipStatus> _vip;
  InjectOptional<IShopNavigator> _shopNavigator;
  std::shared_ptr<BaseCollectionItem> _item;
};

}  // namespace client
