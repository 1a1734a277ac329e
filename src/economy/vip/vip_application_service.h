#pragma once

#include "data/vip.h"
#include "engine/core/scope.h"
#include "runtime/ivip_status.h"
#include "util/rate_limiter.h"

namespace client {

class CollectionsService;
class IItemsShop;
class IVipOffers;
class SocialSocketActions;
class TimeService;
template <class Model>
class DataPipe;

/// Knows whether the player is a VIP, to the second. When that changes, all that depends on it is loaded anew.
/// What was not told comes with the collections, which are asked for after each connection.
class VipApplicationService : public Service, public IVipStatus {
 public:
  /// The server has told it, changed or not.
  Event<> VipStatusUpdated;

  /// None until it is known.
  const std::optional<data::PlayerVipStatusResponse>& VipStatus() const { return _status; }

  bool IsActive() const override;
  void OpenManualVipOffer() override;

  void OnStart() override;
  void OnTick() override;

 private:
  void Accept(const data::PlayerVipStatusResponse& status);
  Task<> UpdateVip();

  Inject<SocialSocketActions> _social;
  Inject<CollectionsService> _collections;
  Inject<DataPipe<data::PlayerVipStatusResponse>> _pipe;
  Inject<TimeService> _time;
  Inject<IItemsShop> _shop;
  InjectIfAny<IVipOffers> _offers;
  std::optional<data::PlayerVipStatusResponse> _status;
  RateLimiter _questions{5};
  bool _hasChanged = false;  // so that all else has to be loaded
  bool _isUpdating = false;
};

}  // namespace client
