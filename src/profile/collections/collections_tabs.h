#pragma once

#include "collections_service.h"
#include "engine/ui/list.h"
#include "hat_shop_item.h"
#include "ui/states/states.h"
#include "ui/widgets/toggle_groups.h"

namespace client {

/// A group of smiles or hats, as one of several toggles.
class CollectionItemsGroupPreview : public ToggleGroupPreview<CollectionsItemsGroup> {
 protected:
  void Initialize(const CollectionsItemsGroup& group) override { _displayer->SetGroup(group); }

 private:
  Child<CollectionGroupDisplayer> _displayer{"displayer"};
};

/// The page of one kind of things. It begins anew whenever it is opened, and when the collections have changed.
class CollectionsTabBase : public Component {
 public:
  void OnEnable() override { Refresh(); }

 protected:
  CollectionsTabBase();

  virtual void Refresh() = 0;

  Inject<CollectionsService> _collections;
};

/// Makes the button around it the one that says that all this is free for VIPs.
class FreeWithVip : public Attachment {
 public:
  void OnCreate() override;

  /// It is not shown for what only VIPs get, nor where there are none.
  void ShowFor(data::CollectionGroupType group);

 private:
  Inject<ConfigsKeeper> _configsKeeper;
  InjectIfAny<IVipStatus> _vip;
};

/// Things in groups: a row of groups, and below it what the chosen one has.
class CollectionsWithGroups : public Component {
 public:
  /// Chooses the first group that the player can buy from.
  void Show(const std::vector<CollectionsItemsGroup>& groups);

  Event<CollectionsItemsGroup> GroupSelected;
  Child<List> Items{"items"};

 private:
  void Select(const CollectionsItemsGroup& group);

  InjectIfAny<IVipStatus> _vip;
  Child<States> _look{"look"};
  Child<Scroll> _groupsScroll{"groupsScroll"};
  Child<ToggleSwitcher> _groups{"groups"};
  Child<LocalizedText> _groupsTitle{"groupsTitle"};
  Child<FreeWithVip> _vipStatus{"vipStatus"};
};

/// T is the tile for an Item.
template <class T, class Item>
class CollectionsWithGroupsTabBase : public CollectionsTabBase {
 public:
  CollectionsWithGroupsTabBase() { _view->GroupSelected.Add(this, &CollectionsWithGroupsTabBase::ShowGroupItems); }

 protected:
  virtual const CollectionsWithGroupList<Item>& All() const = 0;

  void Refresh() override { _view->Show(All().GroupsVisibleInShop()); }

 private:
  void ShowGroupItems(const CollectionsItemsGroup& group) {
    auto items = All().VisibleInShop();
    std::erase_if(items, [&](const auto& item) { return item->GroupId != group.Id; });
    _view->Items->template Show<T>(SortedByPrice(items));
    _view->Items->JumpTo(0);
  }

  Child<CollectionsWithGroups> _view{"view"};
};

class HatsCollectionsTab : public CollectionsWithGroupsTabBase<HatShopItem, DecorCollectionItem> {
 protected:
  const CollectionsWithGroupList<DecorCollectionItem>& All() const override {
    return _collections->Collections().Decor;
  }
};

class SmilesCollectionsTab : public CollectionsWithGroupsTabBase<SmileShopItem, SmileCollectionItem> {
 protected:
  const CollectionsWithGroupList<SmileCollectionItem>& All() const override {
    return _collections->Collections().Smiles;
  }
};

class PhrasesCollectionsTab : public CollectionsTabBase {
 protected:
  void Refresh() override;

 private:
  Child<FreeWithVip> _vipStatus{"vipStatus"};
  Child<List> _items{"items"};
};

}  // namespace client
