#pragma once

#include <functional>

#include "data/avatars.h"
#include "data/vip.h"
#include "database.h"
#include "service_settings.h"

namespace service {

/// Stores which players are VIPs, and when their VIP status ends.
class Vips {
 public:
  Vips(Database& database, const ServiceSettings& settings, const data::PhotosProfileLimit& photos);

  /// Called when the VIP status of a player has changed.
  std::function<void(std::int64_t player)> OnChanged = [](std::int64_t) {};

  data::PlayerVipStatusResponse GetStatus(std::int64_t player) const;
  bool IsVip(std::int64_t player) const { return GetStatus(player).IsActive; }

  /// Extends the player's VIP status, or shortens it if `seconds` is negative.
  void Extend(std::int64_t player, std::int64_t seconds);

  static constexpr int PurchaseBonusPercent = 25;

 private:
  Database& _database;
  const ServiceSettings& _settings;
  const data::PhotosProfileLimit& _photos;
};

}  // namespace service
