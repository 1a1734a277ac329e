#pragma once

#include "data/game_messages.h"
#include "data/gifts.h"

namespace service {

struct Service;

/// The gift shop, and the gifts that players have received.
class Gifts {
 public:
  explicit Gifts(Service& service);

  data::GiftShop GetShop() const;

  /// Buys a gift and gives it to another player. Throws ApiError if the sender can't pay.
  void Send(std::int64_t from, std::int64_t to, const std::string& giftId);

  /// Returns up to `count` unexpired gifts that the player received before the timestamp `before`, newest first.
  data::GetGiftsResponse GetAll(std::int64_t player, int count, std::int64_t before) const;

  /// Returns the URL of the gift's picture. It is only valid until the service restarts.
  std::string GetImageUrl(const std::string& gift) const;

 private:
  std::int64_t MakeUniqueTimestamp(std::int64_t player) const;
  void ShowAtTables(const data::GameGift& gift) const;

  Service& _service;
};

}  // namespace service
