#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

/// The catalogue of items sold in this build's store.
class IItemsShop {
 public:
  virtual ~IItemsShop() = default;

  virtual Task<> LoadShop(CancellationToken token = {}) = 0;
};

}  // namespace client
