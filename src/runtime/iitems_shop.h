#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

/// The catalogue of items that are for sale in this build's app store.
class IItemsShop {
 public:
  virtual ~IItemsShop() = default;

  virtual Task<> LoadShop() = 0;
};

}  // namespace client
