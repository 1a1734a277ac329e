#include "collections_server_methods.h"

#include "data/collections.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::CollectionsResponse>> CollectionsServerMethods::GetCollections(CancellationToken token) {
  return _rest->Get<data::CollectionsResponse>("/collections/getCollections", token);
}

Task<RequestResult> CollectionsServerMethods::Purchase(data::CollectionItemType itemType, std::string itemId,
                                                       CancellationToken) {
  return _rest->Ensure(Path("/collections/purchase").With("itemType", itemType).With("itemId", itemId),
                       {ResultKeys::CollectionsPlayerAlreadyOwnsItem});
}

Task<RequestResult> CollectionsServerMethods::SetHat(std::string hatId, CancellationToken) {
  return _rest->Ensure(Path("/collections/setHat").With("hatId", hatId));
}

}  // namespace client
