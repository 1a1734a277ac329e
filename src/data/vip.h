#pragma once

#include "engine/json/json.h"

namespace data {

enum class VipStatusState {
  Active = 0,
  PendingCancel = 1,  // it goes on until the end of what is paid
  Cancelled = 2,
  DeletedByPlatform = 3,
};

struct PlayerVipStatusSubscription {
  VipStatusState Status = VipStatusState::Active;
  std::optional<std::int64_t> NextBillingTimestamp;  // in seconds

  JSON(As<ByName>(Status), NextBillingTimestamp)
};

struct PlayerVipStatusResponse {
  bool IsActive = false;
  std::optional<std::int64_t> ActiveBeforeTimestamp;  // in seconds; it decides, by the time of the server
  int PurchaseBonusPercent = 0;
  int ProfilePhotoBonusCount = 0;
  std::optional<PlayerVipStatusSubscription> Subscription;

  JSON(IsActive, ActiveBeforeTimestamp, PurchaseBonusPercent, ProfilePhotoBonusCount, Subscription)
};

}  // namespace data
