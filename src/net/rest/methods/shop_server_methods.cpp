/*
 * Loads shop items in two ways: the full list for a named store, and a selection for a currency
 * and an amount. Both are quiet queries that change nothing here.
 */
#include "shop_server_methods.h"

#include "data/shop.h"
#include "engine/core/text.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

namespace client {

Task<RequestResultOf<data::ShopResponse>> ShopServerMethods::GetShop(std::string shopName, CancellationToken token) {
  // The store name is encoded because it sits in the middle of the path.
  return _rest->Query<data::ShopResponse>(
      {.url = "/shop/" + PercentEncode(shopName) + "/shop-items", .method = "GET", .isQuiet = true}, token);
}

Task<RequestResultOf<data::ContextShopResponse>> ShopServerMethods::GetContextShopItems(data::ShopPlatform shopPlatform,
                                                                                        data::Currency currency,
                                                                                        std::int64_t amount) {
  // Aggregate initialization depends on the field order of the request: platform, currency,
  // amount.
  data::GetContextShopRequest request{shopPlatform, currency, amount};
  return _rest->Query<data::ContextShopResponse>(
      {.url = "/contextShop/getShopItems", .body = ToJsonBody(request), .isQuiet = true});
}

}  // namespace client
