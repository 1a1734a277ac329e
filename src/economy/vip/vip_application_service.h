#pragma once

#include "data/vip.h"
#include "engine/core/scope.h"
#include "runtime/ivip_status.h"
#include "util/atomic_bool.h"
#include "util/rate_limiter.h"
#include "util/refresher.h"

namespace data {
struct PlayerProfileData;
}

namespace client {

class CollectionsService;
class IItemsShop;
class IVipOffers;
class ServerMethods;
class SocialSocketActions;
class TimeService;
template <class Model>
class DataPipe;

/// Tracks whether the player is a VIP. When the status changes, reloads everything that depends on it. If this happens
/// while the client is disconnected, the new status arrives after the reconnect, together with the collections.
class VipApplicationService : public Service, public IVipStatus {
 public:
  VipApplicationService();

  /// Raised whenever the server sends the VIP status, even if it has not changed.
  Event<> VipStatusUpdated;

  /// Empty until the server has sent the status.
  const std::optional<data::PlayerVipStatusResponse>& VipStatus() const { return _status; }

  bool IsActive() const override;
  void OpenManualVipOffer() override;

  void OnStart() override;
  void OnTick() override;

 private:
  void ApplyStatus(const data::PlayerVipStatusResponse& status);
  Task<> ReloadAfterVipChange();

  Inject<SocialSocketActions> _social;
  Inject<ServerMethods> _serverMethods;
  Inject<CollectionsService> _collections;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<DataPipe<data::PlayerVipStatusResponse>> _vipStatusUpdates;
  Inject<TimeService> _time;
  Inject<IItemsShop> _shop;
  InjectOptional<IVipOffers> _offers;
  std::optional<data::PlayerVipStatusResponse> _status;
  RateLimiter _requestLimiter{5};
  bool _needsUpdate = false;  // everything that depends on the status must be reloaded
  AtomicBool _isUpdating;
  Refresher _hatRefresher;  // only VIPs can wear hats that they haven't bought
};

}  // namespace client
