#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct GetGiftsResponse;
struct GiftShop;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Gifts from player to player.
class GiftsServerMethods : public Service {
 public:
  Task<RequestResultOf<data::GetGiftsResponse>> GetGifts(std::int64_t playerId, int count,
                                                         std::optional<std::int64_t> offsetTimestamp = {},
                                                         CancellationToken token = {});
  Task<RequestResultOf<data::GiftShop>> GetShop(CancellationToken token = {});
  Task<RequestResult> SendGift(std::int64_t playerId, std::string giftId, std::function<Task<RequestResult>()> isDone);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
