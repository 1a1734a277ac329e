#pragma once

#include "net/rest/rest_caller.h"

namespace data {
enum class Currency;
enum class ShopPlatform;
struct ContextShopResponse;
struct ShopResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads the items that the shop sells.
class ShopServerMethods : public Service {
 public:
  /// `shopName` is the name of this build's app store, such as "google_play".
  Task<RequestResultOf<data::ShopResponse>> GetShop(std::string shopName, CancellationToken token = {});

  /// Returns items that provide the missing `amount` of a currency. Errors are not shown to the player.
  Task<RequestResultOf<data::ContextShopResponse>> GetContextShopItems(data::ShopPlatform shopPlatform,
                                                                       data::Currency currency, std::int64_t amount);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
