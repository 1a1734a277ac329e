#pragma once

#include <functional>

#include "data/avatars.h"
#include "data/vip.h"
#include "database.h"
#include "situation.h"

namespace service {

/// Who is a VIP, and until when.
class Vips {
 public:
  Vips(Database& database, const Situation& situation, const data::PhotosProfileLimit& photos);

  /// Tells players that something has changed.
  std::function<void(std::int64_t player)> Changed = [](std::int64_t) {};

  data::PlayerVipStatusResponse GetStatus(std::int64_t player) const;
  bool IsVip(std::int64_t player) const { return GetStatus(player).IsActive; }

  /// Adds to the time that is left, or takes from it.
  void Extend(std::int64_t player, std::int64_t seconds);

  static constexpr int PurchaseBonusPercent = 25;

 private:
  Database& _database;
  const Situation& _situation;
  const data::PhotosProfileLimit& _photos;
};

}  // namespace service
