#pragma once

#include <cstdint>

namespace data {
enum class Currency;
}

namespace client {

/// The ways that lead to the shop.
class IShopDoors {
 public:
  virtual ~IShopDoors() = default;

  /// Opens it where a currency is sold.
  virtual void OpenShop(data::Currency currency) = 0;

  /// Says that something is too dear, and what the player can do.
  virtual void ShowNotEnough(data::Currency currency, std::int64_t targetAmount) = 0;
};

}  // namespace client
