#pragma once

#include "data/game_messages.h"
#include "data/gifts.h"

namespace service {

struct Service;

/// What players give to each other, and where they buy it.
class Gifts {
 public:
  explicit Gifts(Service& service);

  data::GiftShop GetShop() const;

  /// Refuses it to those who can't pay.
  void Send(std::int64_t from, std::int64_t to, const std::string& gift);

  /// What a player has got and still has: the newest first, and older than this time.
  data::GetGiftsResponse GetAll(std::int64_t player, int count, std::int64_t before) const;

  /// The address of its picture, which is another one after each start of the service.
  std::string ImageOf(const std::string& gift) const;

 private:
  void ShowAtTable(const data::GameGift& gift) const;

  Service& _service;
};

}  // namespace service
