/*
 * Keeps one end time per player and compares it with the clock on each read, so a status runs out
 * without any write or call of OnChanged.
 */
#include "vips.h"

#include <algorithm>

namespace service {

Vips::Vips(Database& database, const ServiceSettings& settings, const data::PhotosProfileLimit& photos)
    : _database(database), _settings(settings), _photos(photos) {
  database.Run(R"(
    create table if not exists vips (
      player integer primary key references players on delete cascade,
      until integer not null))");
}

data::PlayerVipStatusResponse Vips::GetStatus(std::int64_t player) const {
  data::PlayerVipStatusResponse status{.PurchaseBonusPercent = PurchaseBonusPercent,
                                       .ProfilePhotoBonusCount = _photos.VipLimit - _photos.DefaultLimit};
  if (auto until = _database.Find<std::int64_t>("select until from vips where player = ?", player)) {
    status.ActiveBeforeTimestamp = *until;
    status.IsActive = _settings.NowSeconds() < *until;
  }
  return status;
}

void Vips::Extend(std::int64_t player, std::int64_t seconds) {
  std::int64_t now = _settings.NowSeconds();
  // Remaining time is kept, and expired time is not. At 1000, adding 200 turns an end of 1500 into
  // 1700, but an end of 600 into 1200.
  std::int64_t until = std::max(GetStatus(player).ActiveBeforeTimestamp.value_or(0), now) + seconds;
  _database.Run("insert or replace into vips values (?, ?)", player, until);
  // Comes after the write, so that listeners read the new status.
  OnChanged(player);
}

}  // namespace service
