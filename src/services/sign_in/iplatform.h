#pragma once

#include "client.h"
#include "engine/core/task.h"

namespace client {

class IItemsShop;

/// The app store that this build of the client is made for.
class IPlatform {
 public:
  virtual ~IPlatform() = default;

  /// Returns the store's in-app purchases, or null if it has none.
  virtual IItemsShop* Shop() const = 0;

  /// Asks the player to rate the game. Returns false if the store's dialog fails.
  virtual Task<bool> ShowRateUsDialog() = 0;

  /// Initializes the store's services, and loads the available purchases.
  virtual Task<> Initialize() = 0;
};

}  // namespace client
