/*
 * Builds the client's lists of smiles, hats and phrases from a server response and looks items up
 * by type and id. Smiles and hats are collected group by group, so an item gets in only if its
 * group is accepted, while phrases have no groups and are checked one by one. The filters run
 * once, during construction, so a change in translations or VIP support needs a new object.
 */
#include "collections_data.h"

namespace client {

namespace {

using KeyPredicate = std::function<bool(const std::string& key)>;

void FillCommonMembers(BaseCollectionItem& item, const data::CollectionItemResponse& response,
                       data::CollectionItemType type) {
  item.Id = response.Id;
  item.TicketsPrice = response.TicketsPrice;
  item.IsPurchased = response.IsPurchased.value_or(false);
  item.IsUnlocked = response.IsUnlocked.value_or(false);
  item.CanPurchase = response.CanPurchase;
  item.ItemType = type;
  item.GroupType = response.GroupType;
}

std::shared_ptr<SmileCollectionItem> MakeItem(const data::SmileCollectionItemResponse& response) {
  auto smile = std::make_shared<SmileCollectionItem>();
  FillCommonMembers(*smile, response, data::CollectionItemType::Smile);
  smile->AnimationUrl = response.Animation;
  smile->ImageUrl = response.PreviewImage;
  return smile;
}

std::shared_ptr<PhraseCollectionItem> MakeItem(const data::PhraseCollectionItemResponse& response) {
  auto phrase = std::make_shared<PhraseCollectionItem>();
  FillCommonMembers(*phrase, response, data::CollectionItemType::Phrase);
  // Must follow FillCommonMembers, which copies a missing price as no value. Here it becomes 0, so
  // the phrase counts as affordable, whereas a smile without a price stays without one and can't
  // be bought with tickets.
  phrase->TicketsPrice = response.TicketsPrice.value_or(0);
  phrase->PhraseKey = response.PhraseKey;
  return phrase;
}

std::shared_ptr<DecorCollectionItem> MakeItem(const data::HatCollectionItemResponse& response) {
  auto hat = std::make_shared<DecorCollectionItem>();
  FillCommonMembers(*hat, response, data::CollectionItemType::Hat);
  hat->TicketsPrice = response.TicketsPrice.value_or(0);
  hat->ImageUrl = response.Image;
  return hat;
}

template <class T, class Response>
void FillGroup(CollectionsWithGroupList<T>& list, const std::vector<Response>& items, const std::string& groupId,
               const KeyPredicate& isTranslated) {
  for (const Response& response : items) {
    // TryGet searches the items of all groups added so far, not just this one. If an id occurs in
    // two accepted groups, the item stays in the group that the response lists first.
    if (response.GroupId == groupId && isTranslated(response.NameKey) && !list.TryGet(response.Id)) {
      std::shared_ptr<T> item = MakeItem(response);
      item->GroupId = groupId;
      item->NameKey = response.NameKey;
      list.All.push_back(std::move(item));
    }
  }
}

template <class T, class Response>
void FillGroups(CollectionsWithGroupList<T>& list, const data::CollectionWithGroupsResponse<Response>& response,
                bool isVipEnabled, const KeyPredicate& isTranslated) {
  for (const data::CollectionGroupResponse& group : response.Groups) {
    bool isSupported = group.Type == data::CollectionGroupType::Default ||
                       (group.Type == data::CollectionGroupType::Vip && isVipEnabled);
    // Compares only with accepted groups. If an untranslated group is followed by a translated one
    // with the same id, the second is still added.
    bool isNew = std::ranges::find(list.Groups, group.Id, &CollectionsItemsGroup::Id) == list.Groups.end();
    if (isSupported && isNew && isTranslated(group.NameKey)) {
      FillGroup(list, response.Items, group.Id, isTranslated);
      // A group is added even if none of its items passed the filters. GroupsOf later hides groups
      // without matching items.
      list.Groups.push_back({group.Id, group.NameKey, group.Preview, group.Type});
    }
  }
}

}  // namespace

CollectionsData::CollectionsData(const data::CollectionsResponse& response, bool isVipEnabled,
                                 const KeyPredicate& isTranslated) {
  FillGroups(Smiles, response.Smiles, isVipEnabled, isTranslated);
  FillGroups(Decor, response.Decor, isVipEnabled, isTranslated);
  for (const data::PhraseCollectionItemResponse& item : response.Phrases.Items) {
    if (isTranslated(item.PhraseKey) && !Phrases.TryGet(item.Id)) {
      Phrases.All.push_back(MakeItem(item));
    }
  }
}

std::shared_ptr<BaseCollectionItem> CollectionsData::TryGetItem(data::CollectionItemType type,
                                                                const std::string& id) const {
  // The type picks the list, since two types may use the same id. The result is the list's own
  // object, so changes to it show up in the list, and it is null for an unknown id or type.
  switch (type) {
    case data::CollectionItemType::Smile:
      return Smiles.TryGet(id);
    case data::CollectionItemType::Phrase:
      return Phrases.TryGet(id);
    case data::CollectionItemType::Hat:
      return Decor.TryGet(id);
    default:
      return nullptr;
  }
}

}  // namespace client
