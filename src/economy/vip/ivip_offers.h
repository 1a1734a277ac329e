#pragma once

#include "client.h"
#include "data/vip.h"
#include "engine/core/task.h"

namespace client {

/// Offers players to become VIPs.
class IVipOffers {
 public:
  virtual ~IVipOffers() = default;

  /// What is offered depends on the status, and has to be asked for anew.
  virtual Task<> UpdateOffers() = 0;

  /// The player has asked for it. `status` is what is known of the player.
  virtual void ShowVipOffer(const std::optional<data::PlayerVipStatusResponse>& status) = 0;
};

}  // namespace client
