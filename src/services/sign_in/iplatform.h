#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

class IItemsShop;

/// The store that the client was built for.
class IPlatform {
 public:
  virtual ~IPlatform() = default;

  /// Returns null if the store has no catalogue.
  virtual IItemsShop* Shop() const = 0;

  /// Asks the player to rate the game. Returns false if the store's dialog fails.
  virtual Task<bool> ShowRateUsDialog() = 0;

  /// Initializes the services of the store and loads the catalogue.
  virtual Task<> Initialize() = 0;
};

}  // namespace client
