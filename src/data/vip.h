#pragma once

#include "engine/json/json.h"

namespace data {

enum class VipStatusState {
  Active = 0,
  PendingCancel = 1,  // stays active until the end of the paid period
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
  std::optional<std::int64_t> ActiveBeforeTimestamp;  // in seconds, by server time; more up to date than IsActive
  int PurchaseBonusPercent = 0;
  int ProfilePhotoBonusCount = 0;
  std::optional<PlayerVipStatusSubscription> Subscription;

  JSON(IsActive, ActiveBeforeTimestamp, PurchaseBonusPercent, ProfilePhotoBonusCount, Subscription)
};

}  // namespace data
