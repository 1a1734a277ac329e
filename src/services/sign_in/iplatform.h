#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

class IItemsShop;

/// The store for which the client was built.
class IPlatform {
 public:
  virtual ~IPlatform() = default;

  /// None where it has no catalogue yet.
  virtual IItemsShop* Shop() const = 0;

  /// Asks the player to rate the game. Tells whether the store has done so.
  virtual Task<bool> ShowRateUsDialog() = 0;

  /// Gets ready to sell, and loads the catalogue.
  virtual Task<> Initialize() = 0;
};

}  // namespace client
