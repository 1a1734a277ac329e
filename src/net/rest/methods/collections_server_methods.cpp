/*
 * Loads the collections, buys items and sets the hat. If the outcome of a purchase is unclear, the
 * collections are loaded again to see whether the player owns the item now.
 */
#include "collections_server_methods.h"

#include "data/collections.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::CollectionsResponse>> CollectionsServerMethods::GetCollections(CancellationToken token) {
  return _rest->Get<data::CollectionsResponse>("/collections/getCollections", token);
}

Task<RequestResult> CollectionsServerMethods::Purchase(data::CollectionItemType itemType, std::string itemId) {
  return _rest->SendOnceOrFindOutcome(
      {.url = Path("/collections/purchase").With("itemType", itemType).With("itemId", itemId),
       .alreadyDoneErrors = {ResultKeys::CollectionsPlayerAlreadyOwnsItem}},
      [=, this] { return FindPurchaseOutcome(itemId); });
}

Task<RequestResult> CollectionsServerMethods::FindPurchaseOutcome(std::string itemId) {
  auto collections = co_await GetCollections();
  if (!collections.Success()) {
    co_return collections.WithoutItem();
  }
  // `IsPurchased` is optional, and an item without it counts as not purchased.
  auto hasPurchase = [&itemId](const auto& collection) {
    return std::ranges::any_of(collection.Items, [&itemId](const data::CollectionItemResponse& item) {
      return item.Id == itemId && item.IsPurchased.value_or(false);
    });
  };
  // The item's type is not passed to this method, so the id is looked up in all three lists.
  bool isOwned = hasPurchase(collections.Item.Smiles) || hasPurchase(collections.Item.Phrases) ||
                 hasPurchase(collections.Item.Decor);
  co_return isOwned ? RequestResult::CreateSuccess() : ChangeNotMadeError();
}

// All hats share one key, because each call replaces the hat set by the one before.
Task<RequestResult> CollectionsServerMethods::SetHat(std::string hatId) {
  return _rest->SendIdempotent({.url = Path("/collections/setHat").With("hatId", hatId), .coalescingKey = "hat"});
}

}  // namespace client
