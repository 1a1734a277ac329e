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

/// The catalogue of the shop.
class ShopServerMethods : public Service {
 public:
  Task<RequestResultOf<data::ShopResponse>> GetShop(std::string shopName, CancellationToken token = {});

  /// What would cover an amount that the player lacks. Nobody but the caller learns how this ends.
  Task<RequestResultOf<data::ContextShopResponse>> GetContextShopItems(data::ShopPlatform shopPlatform,
                                                                       data::Currency currency, std::int64_t amount);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
