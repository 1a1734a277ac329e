#include "vip_application_service.h"

#include "ivip_offers.h"
#include "net/hubs/social_socket_actions.h"
#include "players/collections/collections_service.h"
#include "runtime/iitems_shop.h"
#include "runtime/time_service.h"
#include "util/data_pipe.h"

namespace client {

void VipApplicationService::OnStart() {
  _social->VipUpdated.Add(this, &VipApplicationService::UpdateVip);
  _pipe->RegisterCommand<data::PlayerVipStatusResponse>(this, &VipApplicationService::Accept);
}

bool VipApplicationService::IsActive() const {
  return _status && _status->ActiveBeforeTimestamp && _time->ServerTimestampSeconds() < *_status->ActiveBeforeTimestamp;
}

/// When the status has run out, or not begun as the server said, the server is asked until it agrees with the clock.
void VipApplicationService::OnTick() {
  if (_status && _status->IsActive != IsActive() && _questions.TryCapturePerformAction()) {
    Start(_shop->LoadShop());
  }
}

void VipApplicationService::Accept(const data::PlayerVipStatusResponse& status) {
  bool isChanged = _status && _status->IsActive != status.IsActive;
  _status = status;
  VipStatusUpdated.Raise();
  if (isChanged) {
    Start(UpdateVip());
  }
}

Task<> VipApplicationService::UpdateVip() {
  Task<> offers = _offers ? _offers->UpdateOffers() : Task<>();
  Task<> collections = _collections->UpdatePlayerCollections();
  Task<> shop = _shop->LoadShop();
  try {
    co_await std::move(collections);
    co_await std::move(shop);
    if (_offers) {
      co_await std::move(offers);
    }
  } catch (const std::exception& failure) {
    LogError("Failed to handle VIP update: {0}", failure.what());
  }
}

void VipApplicationService::OpenManualVipOffer() {
  if (_offers) {
    _offers->ShowVipOffer(_status);
  }
}

}  // namespace client
