#pragma once

#include "collection_shop_item_frame.h"

namespace client {

class IShopDoors;
class IUIController;
class IVipStatus;
class PlayerProfileService;
class SoundsAndVibrations;

/// Something that can be bought for tickets. One of those in a list is selected at the most.
class CollectionShopItemComponent : public Component {
 protected:
  CollectionShopItemComponent();

  /// Shows it as it is now, and not selected.
  void SetItem(std::shared_ptr<BaseCollectionItem> item);

  bool IsSelected() const { return _frame->IsOn(); }
  void Deselect() { _frame->Set(false); }

  virtual void OnSelected(bool /*isSelected*/) {}

  Inject<CollectionsService> _collections;
  Child<CollectionShopItemFrame> _frame{"frame"};

 private:
  void OnToggle(bool isOn);
  Task<> Purchase();
  bool IsAffordable(const BaseCollectionItem& item) const;

  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Inject<SoundsAndVibrations> _sounds;
  InjectIfAny<IVipStatus> _vip;
  InjectIfAny<IShopDoors> _shop;
  std::shared_ptr<BaseCollectionItem> _item;
};

}  // namespace client
