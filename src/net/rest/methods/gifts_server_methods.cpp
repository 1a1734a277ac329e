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
  return _rest->Get<data::GetGiftsResponse>(path.WithOptional("offsetTimestamp", offsetTimestamp), token);
}

Task<RequestResultOf<data::GiftShop>> GiftsServerMethods::GetShop(CancellationToken token) {
  return _rest->Get<data::GiftShop>("/gifts/shop", token);
}

/// If the same gift is being sent to the same player, or has just been sent, waits first. Otherwise, FindGiftOutcome
/// could not tell the two gifts apart, because it compares the time when they were sent.
Task<RequestResult> GiftsServerMethods::SendGift(std::int64_t playerId, std::string giftId, std::int64_t fromPlayerId) {
  constexpr int ClockToleranceMs = 1000;                               // the server time is accurate only to the second
  constexpr int MsBetweenDistinguishableGifts = 2 * ClockToleranceMs;  // the time of each gift may be off
  constexpr double PollSeconds = 0.1;
  constexpr std::int64_t Never = std::numeric_limits<std::int64_t>::max();
  std::string url = Path("/gifts/send").With("toPlayerId", playerId).With("giftId", giftId);
  std::int64_t& nextSendTime = _nextSendTimes[url];
  while (_time->UptimeMs() < nextSendTime) {
    co_await Delay(PollSeconds);
  }
  nextSendTime = Never;  // until the response arrives
  std::int64_t minTimestampMs = _time->ServerTimestampMs() - ClockToleranceMs;
  RequestResult result = co_await _rest->SendOnceOrFindOutcome(
      {.url = url}, [=, this] { return FindGiftOutcome(playerId, giftId, fromPlayerId, minTimestampMs); });
  nextSendTime = _time->UptimeMs() + MsBetweenDistinguishableGifts;
  co_return result;
}

Task<RequestResult> GiftsServerMethods::FindGiftOutcome(std::int64_t playerId, std::string giftId,
                                                        std::int64_t fromPlayerId, std::int64_t minTimestampMs) {
  constexpr int Count = 20;
  auto gifts = co_await GetGifts(playerId, Count);
  if (!gifts.Success()) {
    co_return gifts.WithoutItem();
  }
  bool isSent = std::ranges::any_of(gifts.Item.Gifts, [&](const data::GiftedGiftFromPlayer& gift) {
    return gift.GiftId == giftId && gift.FromPlayer.Id == fromPlayerId && gift.GiftedAtTimestamp >= minTimestampMs;
  });
  co_return isSent ? RequestResult::CreateSuccess() : ChangeNotMadeError();
}

}  // namespace client
