#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <ranges>

#include "data/collections.h"

namespace client {

/// An item that players can collect. All views of an item share one object, so that a purchase shows up in all of them.
struct BaseCollectionItem {
  std::string Id;  // unique among the items of its type
  std::optional<std::int64_t> TicketsPrice;
  bool IsPurchased = false;
  bool IsUnlocked = false;  // the player may use it
  bool CanPurchase = false;
  data::CollectionItemType ItemType = data::CollectionItemType::Undefined;
  data::CollectionGroupType GroupType = data::CollectionGroupType::Default;

  /// VIP items are visible to everyone, because anyone can become a VIP.
  bool IsVisibleInShop() const { return IsUnlocked || CanPurchase || GroupType == data::CollectionGroupType::Vip; }

  bool IsForVipOnly() const { return GroupType == data::CollectionGroupType::Vip && !CanPurchase; }

  /// True if the player may use the item only because they are a VIP. Free items count as purchased.
  bool IsUnlockedByVip() const { return IsUnlocked && !IsPurchased; }
};

struct SmileCollectionItem : BaseCollectionItem {
  std::string GroupId;
  std::string NameKey;
  std::string AnimationUrl;
  std::string ImageUrl;
};

/// A hat that players wear on their avatar.
struct DecorCollectionItem : BaseCollectionItem {
  std::string GroupId;
  std::string NameKey;
  std::string ImageUrl;
};

struct PhraseCollectionItem : BaseCollectionItem {
  std::string PhraseKey;
};

struct CollectionsItemsGroup {
  std::string Id;
  std::string NameKey;
  std::string ImageUrl;
  data::CollectionGroupType Type = data::CollectionGroupType::Default;
};

/// Sorts items from the lowest to the highest price. Items without a price come first, and items with equal prices keep
/// their order.
template <class T>
std::vector<std::shared_ptr<T>> SortedByPrice(const std::vector<std::shared_ptr<T>>& items) {
  // Does not use std::stable_sort, because it causes a deprecation warning.
  std::multimap<std::optional<std::int64_t>, std::shared_ptr<T>> itemsByPrice;
  for (const auto& item : items) {
    itemsByPrice.emplace(item->TicketsPrice, item);
  }
  auto sorted = itemsByPrice | std::views::values;
  return {sorted.begin(), sorted.end()};
}

/// All items of one type, in the server's order.
template <class T>
struct CollectionsList {
  using Items = std::vector<std::shared_ptr<T>>;

  Items All;

  std::shared_ptr<T> TryGet(const std::string& id) const {
    auto found = std::ranges::find(All, id, [](const auto& item) -> const std::string& { return item->Id; });
    return found == All.end() ? nullptr : *found;
  }

  Items Unlocked() const {
    return Select([](const T& item) { return item.IsUnlocked; });
  }
  Items VisibleInShop() const { return Select(&T::IsVisibleInShop); }

 protected:
  Items Select(const std::function<bool(const T&)>& isWanted) const {
    Items selected;
    std::ranges::copy_if(All, std::back_inserter(selected), [&](const auto& item) { return isWanted(*item); });
    return selected;
  }
};

/// All items of one type, such as hats, together with the groups that they belong to.
template <class T>
struct CollectionsWithGroupList : CollectionsList<T> {
  std::vector<CollectionsItemsGroup> Groups;

  std::vector<CollectionsItemsGroup> GroupsVisibleInShop() const { return GroupsOf(this->VisibleInShop()); }
  std::vector<CollectionsItemsGroup> GroupsWithUnlockedItems() const { return GroupsOf(this->Unlocked()); }

 private:
  std::vector<CollectionsItemsGroup> GroupsOf(const typename CollectionsList<T>::Items& items) const {
    std::vector<CollectionsItemsGroup> groups;
    std::ranges::copy_if(Groups, std::back_inserter(groups), [&](const CollectionsItemsGroup& group) {
      return std::ranges::any_of(items, [&](const auto& item) { return item->GroupId == group.Id; });
    });
    return groups;
  }
};

/// All the items that players can collect, and which of them the local player owns.
struct CollectionsData {
  CollectionsList<PhraseCollectionItem> Phrases;
  CollectionsWithGroupList<SmileCollectionItem> Smiles;
  CollectionsWithGroupList<DecorCollectionItem> Decor;

  CollectionsData() = default;

  /// Leaves out groups and items that have a duplicate id, or that are so new that their names are not translated yet.
  /// If VIP is disabled, also leaves out VIP groups.
  CollectionsData(const data::CollectionsResponse& response, bool isVipEnabled,
                  const std::function<bool(const std::string& key)>& isTranslated);

  std::shared_ptr<BaseCollectionItem> TryGetItem(data::CollectionItemType type, const std::string& id) const;
};

}  // namespace client
