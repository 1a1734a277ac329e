#include "gifts_server_methods.h"

#include "data/gifts.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

namespace client {

Task<RequestResultOf<data::GetGiftsResponse>> GiftsServerMethods::GetGifts(std::int64_t playerId, int count,
                                                                           std::optional<std::int64_t> offsetTimestamp,
                                                                           CancellationToken token) {
  Path path = Path("/gifts/list").With("playerId", playerId).With("count", count);
  return _rest->Get<data::GetGiftsResponse>(path.WithAny("offsetTimestamp", offsetTimestamp), token);
}

Task<RequestResultOf<data::GiftShop>> GiftsServerMethods::GetShop(CancellationToken token) {
  return _rest->Get<data::GiftShop>("/gifts/shop", token);
}

Task<RequestResult> GiftsServerMethods::SendGift(std::int64_t playerId, std::string giftId,
                                                 std::function<Task<RequestResult>()> isDone) {
  return _rest->DoOnce(Path("/gifts/send").With("toPlayerId", playerId).With("giftId", giftId), std::move(isDone));
}

}  // namespace client
