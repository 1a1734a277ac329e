#pragma once

#include <map>

#include "net/rest/rest_caller.h"

namespace data {
struct GetGiftsResponse;
struct GiftShop;
}  // namespace data

namespace client {

class AuthorizedRestService;
class TimeService;

/// Gifts from player to player.
class GiftsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::GetGiftsResponse>> GetGifts(std::int64_t playerId, int count,
                                                         std::optional<std::int64_t> offsetTimestamp = {},
                                                         CancellationToken token = {});
  Task<RequestResultOf<data::GiftShop>> GetShop(CancellationToken token = {});

  /// `from` is the player himself.
  Task<RequestResult> SendGift(std::int64_t playerId, std::string giftId, std::int64_t from);

 private:
  Task<RequestResult> FindSent(std::int64_t playerId, std::string giftId, std::int64_t from, std::int64_t since);

  std::map<std::string, std::int64_t> _nextTimes;  // when one like it may follow, by the uptime of the device
  Inject<AuthorizedRestService> _rest;
  Inject<TimeService> _time;
};

}  // namespace client
