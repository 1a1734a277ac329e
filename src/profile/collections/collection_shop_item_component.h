#pragma once

#include "collection_pictures.h"
#include "engine/ui/controls.h"
#include "ui/widgets/localized_text.h"

namespace client {

class IShopDoors;
class IUIController;
class IVipStatus;
class PlayerProfileService;
class SoundsAndVibrations;

/// The card of something to collect: its name, its price, and the button that buys it. A tap selects it.
class CollectionShopItemFrame : public Toggle {
 public:
  void ShowItem(const BaseCollectionItem& item);
  void SetFlag(std::string_view flag, bool isOn) { _animator->Set(flag, isOn); }

  Child<Button> BuyButton{"buy"};
  Child<LocalizedText> Title{"title"};

 private:
  Child<Animator> _animator{"animator"};
  Child<LocalizedText> _price{"price"};
};

/// Something that can be bought for tickets. One of those in a list is selected at the most.
class CollectionShopItemComponent : public Component {
 protected:
  CollectionShopItemComponent();

  /// Shows it as it is now, and not selected.
  void SetItem(std::shared_ptr<BaseCollectionItem> item);

  bool IsSelected() const { return _frame->IsOn(); }
  void Deselect() { _frame->Set(false); }

  virtual void OnSelected(bool /*isSelected*/) {}
  virtual void OnPurchased(const BaseCollectionItem& /*item*/) {}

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

class SmileShopItem : public CollectionShopItemComponent {
 public:
  void Show(const std::shared_ptr<SmileCollectionItem>& smile);

 private:
  void OnSelected(bool isSelected) override;
  Task<> ShowAnimation();

  Child<SmileDisplayer> _smile{"smile"};
  Child<SmileAnimationDisplayer> _animation{"animation"};
  std::string _id;
};

class PhraseShopItem : public CollectionShopItemComponent {
 public:
  /// An own phrase has nothing to be selected for.
  void Show(const std::shared_ptr<PhraseCollectionItem>& phrase);

 private:
  Child<LocalizedText> _text{"text"};
};

}  // namespace client
