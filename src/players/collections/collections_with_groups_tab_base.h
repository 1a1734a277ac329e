#pragma once

#include "collections_tab_base.h"
#include "collections_with_groups.h"

namespace client {

/// A page with collection items that are divided into groups. `T` is the component that shows an `Item`.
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
  }

  Child<CollectionsWithGroups> _view{"view"};
};

}  // namespace client
