/*
 * Describes the collectible items and their catalogue as they are exchanged in JSON. A common item
 * base carries price and ownership, and each kind of item derives from it to add what is needed to
 * show it. Two templates wrap the items in lists, one of them with groups, and the catalogue at
 * the end joins one list per kind. Phrases use the template without groups, and their items have
 * no group id.
 */
#pragma once

#include "vip.h"

namespace data {

/// The kinds of items that a player can collect.
enum class CollectionItemType { Undefined = -1, Smile = 0, Phrase = 1, Hat = 2 };

enum class CollectionGroupType { Default = 0, Vip = 1 };

struct CollectionGroupResponse {
  std::string Id;
  std::string NameKey;
  std::string Preview;  // URL of a picture
  CollectionGroupType Type = CollectionGroupType::Default;

  JSON(Id, NameKey, Preview, As<ByName>(Type))
};

struct CollectionItemResponse {
  std::string Id;
  std::optional<std::int64_t> TicketsPrice;  // none if not for sale
  // None is a third state beside true and false, so test for a value before reading it.
  std::optional<bool> IsPurchased;
  std::optional<bool> IsUnlocked;
  CollectionGroupType GroupType = CollectionGroupType::Default;
  bool CanPurchase = false;

  JSON(Id, TicketsPrice, IsPurchased, IsUnlocked, As<ByName>(GroupType), CanPurchase)
};

struct SmileCollectionItemResponse : CollectionItemResponse {
  std::string NameKey;
  std::string GroupId;
  std::string Animation;     // URL of a Lottie file
  std::string PreviewImage;  // URL of a picture

  // The base has its own field list and is passed on as a whole; only the fields added here are
  // named.
  JSON(Base<CollectionItemResponse>(this), NameKey, GroupId, Animation, PreviewImage)
};

struct PhraseCollectionItemResponse : CollectionItemResponse {
  std::string PhraseKey;

  JSON(Base<CollectionItemResponse>(this), PhraseKey)
};

struct HatCollectionItemResponse : CollectionItemResponse {
  std::string NameKey;
  std::string GroupId;
  std::string Image;

  JSON(Base<CollectionItemResponse>(this), NameKey, GroupId, Named("webpImage", Image))
};

template <class T>
struct CollectionResponse {
  std::vector<T> Items;

  JSON(Items)
};

template <class T>
struct CollectionWithGroupsResponse {
  std::vector<T> Items;
  std::vector<CollectionGroupResponse> Groups;

  JSON(Items, Groups)
};

/// The catalogue of all collections.
struct CollectionsResponse {
  CollectionWithGroupsResponse<SmileCollectionItemResponse> Smiles;
  CollectionResponse<PhraseCollectionItemResponse> Phrases;
  CollectionWithGroupsResponse<HatCollectionItemResponse> Decor;
  std::optional<PlayerVipStatusResponse> VipStatus;

  // The member is called Decor, but its JSON key is "hats", so renaming the member leaves the
  // format unchanged.
  JSON(Smiles, Phrases, Named("hats", Decor), VipStatus)
};

}  // namespace data
