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

/// Loads the gifts that players have received, and sends gifts to other players.
class GiftsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::GetGiftsResponse>> GetGifts(std::int64_t playerId, int count,
                                                         std::optional<std::int64_t> offsetTimestamp = {},
                                                         CancellationToken token = {});
  Task<RequestResultOf<data::GiftShop>> GetShop(CancellationToken token = {});

  /// `fromPlayerId` is the player who is signed in.
  Task<RequestResult> SendGift(std::int64_t playerId, std::string giftId, std::int64_t fromPlayerId);

 private:
  Task<RequestResult> FindGiftOutcome(std::int64_t playerId, std::string giftId, std::int64_t fromPlayerId,
                                      std::int64_t minTimestampMs);

  std::map<std::string, std::int64_t> _nextSendTimes;  // device uptime after which the same gift may be sent again
  Inject<AuthorizedRestService> _rest;
  Inject<TimeService> _time;
};

}  // namespace client
