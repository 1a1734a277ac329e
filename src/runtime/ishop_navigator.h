#pragma once

#include <cstdint>

namespace data {
enum class Currency;
}

namespace client {

/// Opens the shop from anywhere in the client.
class IShopNavigator {
 public:
  virtual ~IShopNavigator() = default;

  /// Opens the shop at the section that sells `currency`.
  virtual void OpenShop(data::Currency currency) = 0;

  /// Tells the player that they cannot afford something, and offers packs that cover the missing amount. `targetAmount`
  /// is the total balance that they need.
  virtual void ShowNotEnoughResource(data::Currency currency, std::int64_t targetAmount) = 0;
};

}  // namespace client
