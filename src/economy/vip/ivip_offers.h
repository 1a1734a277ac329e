#pragma once

#include "client.h"
#include "data/vip.h"
#include "engine/core/task.h"

namespace client {

/// Offers VIP subscriptions to players.
class IVipOffers {
 public:
  virtual ~IVipOffers() = default;

  /// Reloads the offers, which depend on the VIP status.
  virtual Task<> UpdateOffers() = 0;

  /// Shows the VIP offer at the player's request. `status` is empty if it is not known yet.
  virtual void ShowVipOffer(const std::optional<data::PlayerVipStatusResponse>& status) = 0;
};

}  // namespace client
