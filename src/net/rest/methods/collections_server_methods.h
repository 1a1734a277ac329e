#pragma once

#include "net/rest/rest_caller.h"

namespace data {
enum class CollectionItemType;
struct CollectionsResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads, buys and equips collectible emoji, phrases and hats.
class CollectionsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::CollectionsResponse>> GetCollections(CancellationToken token = {});
  Task<RequestResult> Purchase(data::CollectionItemType itemType, std::string itemId);
  Task<RequestResult> SetHat(std::string hatId);  // an empty id takes the hat off

 private:
  Task<RequestResult> FindPurchaseOutcome(std::string itemId);

  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
