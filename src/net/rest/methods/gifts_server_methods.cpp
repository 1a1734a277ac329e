#include "gifts_server_methods.h"

#include "data/gifts.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "runtime/time_service.h"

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

/// An equal one waits until this has come to its end, and a moment more, so that their times tell them from each other.
Task<RequestResult> GiftsServerMethods::SendGift(std::int64_t playerId, std::string giftId, std::int64_t from) {
  constexpr int Slack = 1000;  // as the clock of the server is known to a second
  std::string url = Path("/gifts/send").With("toPlayerId", playerId).With("giftId", giftId);
  std::int64_t& nextTime = _nextTimes[url];
  while (_time->UptimeMs() < nextTime) {
    co_await Delay(0.1);
  }
  nextTime = std::numeric_limits<std::int64_t>::max();
  std::int64_t since = _time->ServerTimestampMs() - Slack;
  RequestResult result =
      co_await _rest->DoOnce({.url = url}, [=, this] { return FindSent(playerId, giftId, from, since); });
  nextTime = _time->UptimeMs() + 2 * Slack;
  co_return result;
}

Task<RequestResult> GiftsServerMethods::FindSent(std::int64_t playerId, std::string giftId, std::int64_t from,
                                                 std::int64_t since) {
  constexpr int Count = 20;
  auto gifts = co_await GetGifts(playerId, Count);
  bool isThere = std::ranges::any_of(gifts.Item.Gifts, [&](const data::GiftedGiftFromPlayer& gift) {
    return gift.GiftId == giftId && gift.FromPlayer.Id == from && gift.GiftedAtTimestamp >= since;
  });
  co_return !gifts.Success() || isThere ? RequestResult(std::move(gifts)) : NotDone();
}

}  // namespace client
