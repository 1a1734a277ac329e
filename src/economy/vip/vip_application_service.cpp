#include "vip_application_service.h"

#include "ivip_offers.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/server_methods.h"
#include "players/collections/collections_service.h"
#include "runtime/iitems_shop.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"

namespace client {

VipApplicationService::VipApplicationService()
    : _hatRefresher([this] { return _serverMethods->Auth->GetCurrentPlayer(); },
                    [this](const auto& player) { _profileUpdates->AcceptData(EquippedHat{player.Item.HatId}); }) {}

void VipApplicationService::OnStart() {
  _social->VipUpdated.Add(this, [this] { _needsUpdate = true; });
  _vipStatusUpdates->RegisterCommand<data::PlayerVipStatusResponse>(this, &VipApplicationService::ApplyStatus);
}

bool VipApplicationService::IsActive() const {
  return _status && _status->ActiveBeforeTimestamp && _time->ServerTimestampSeconds() < *_status->ActiveBeforeTimestamp;
}

/// Reloads the VIP status if it is outdated, for example because the subscription has expired. Repeats this until the
/// server's status is up to date.
void VipApplicationService::OnTick() {
  bool isOutdated = _status && _status->IsActive != IsActive();
  bool shouldReload = (_needsUpdate || isOutdated) && !_isUpdating;
  if (!shouldReload || !_requestLimiter.TryCapturePerformAction()) {
    return;
  }
  if (_needsUpdate) {
    _needsUpdate = false;
    Start(ReloadAfterVipChange());
  } else {
    Start(_shop->LoadShop());  // the response includes the VIP status
  }
}

/// Stores the VIP status. If it has changed, requests an update of everything that depends on it, unless such an update
/// is already running.
void VipApplicationService::ApplyStatus(const data::PlayerVipStatusResponse& status) {
  bool isChanged = _status && _status->IsActive != status.IsActive;
  _status = status;
  if (isChanged && !_isUpdating) {
    _needsUpdate = true;
  }
  VipStatusUpdated.Raise();
}

Task<> VipApplicationService::ReloadAfterVipChange() {
  AtomicBool::Guard updating(_isUpdating);
  if (_offers) {
    Start(_offers->UpdateOffers());
  }
  Start(_hatRefresher.Refresh());
  co_await WhenAll(_collections->UpdatePlayerCollections(), _shop->LoadShop());  // both also return the VIP status
}

void VipApplicationService::OpenManualVipOffer() {
  if (_offers) {
    _offers->ShowVipOffer(_status);
  }
}

}  // namespace client
