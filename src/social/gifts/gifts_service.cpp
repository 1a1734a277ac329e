/*
 * Pages through received gifts, caches the shop, and sends gifts. LoadGifts() starts a list, and
 * LoadMoreGifts() continues it from the position that LoadPage() keeps in _allGiftsLoaded and
 * _lastGiftTimestamp. There is one such position for all players, so LoadMoreGifts() must follow a
 * LoadGifts() call for the same player. Listeners learn about a sent gift through GiftSent.
 */
#include "gifts_service.h"

#include "net/rest/methods/gifts_server_methods.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"

namespace client {

Task<OperationResultOf<GiftsService::Gifts>> GiftsService::LoadGifts(std::int64_t playerId, int giftCount,
                                                                     CancellationToken token) {
  return LoadPage(playerId, giftCount, /*lastGiftTimestamp=*/{}, token);
}

Task<OperationResultOf<GiftsService::Gifts>> GiftsService::LoadMoreGifts(std::int64_t playerId, int giftCount,
                                                                         CancellationToken token) {
  if (_allGiftsLoaded) {
    co_return {{.Success = true}};
  }
  co_return co_await LoadPage(playerId, giftCount, _lastGiftTimestamp, token);
}

Task<OperationResultOf<GiftsService::Gifts>> GiftsService::LoadPage(std::int64_t playerId, int giftCount,
                                                                    std::optional<std::int64_t> lastGiftTimestamp,
                                                                    CancellationToken token) {
  auto response = co_await _server->GetGifts(playerId, giftCount, lastGiftTimestamp, token);
  // A failure leaves the position unchanged, so a retry requests the same page again.
  if (!response.Success()) {
    co_return OperationResult();
  }
  // Only an empty page marks the end, so a short last page is still followed by one more request.
  _allGiftsLoaded = response.Item.Gifts.empty();
  if (!_allGiftsLoaded) {
    _lastGiftTimestamp = response.Item.Gifts.back().GiftedAtTimestamp;
  }
  co_return {{.Success = true}, std::move(response.Item.Gifts)};
}

Task<OperationResultOf<GiftsService::Shop>> GiftsService::LoadGiftShop(CancellationToken token) {
  bool shouldReload = _giftShopRateLimiter.TryCapturePerformAction();  // true once in five minutes
  // Without a cache, the server is asked whatever the limiter says, so a failed first load can be
  // repeated at once.
  if (_giftShopCache && !shouldReload) {
    co_return {{.Success = true}, *_giftShopCache};
  }
  auto response = co_await _server->GetShop(token);
  if (!response.Success()) {
    co_return OperationResult();
  }
  _giftShopCache = std::move(response.Item.Groups);
  co_return {{.Success = true}, *_giftShopCache};
}

Task<bool> GiftsService::SendGift(const data::PlayerPublic& player, const data::ShopGift& gift,
                                  const data::GiftShopGroup& group) {
  // A new key gives an empty entry, and a finished task is replaced, so the same gift can be sent
  // again later.
  std::optional<Task<bool>>& purchase = _purchases[{player.Id, gift.GiftId}];
  bool isRunning = purchase && !purchase->IsDone();
  if (!isRunning) {
    purchase = SendGiftAndNotify(player, gift, group);
  }
  return *purchase;
}

// Takes copies, because the caller's objects may be gone when the server answers.
Task<bool> GiftsService::SendGiftAndNotify(data::PlayerPublic player, data::ShopGift gift, data::GiftShopGroup group) {
  RequestResult result = co_await _server->SendGift(player.Id, gift.GiftId, _profile->PlayerProfile().Id);
  if (!result.Success()) {
    co_return false;
  }
  data::GiftPayload payload{.GiftId = gift.GiftId,
                            .GiftedAtTimestamp = _time->ServerTimestampMs(),
                            .ImageUrl = gift.ImageUrl,
                            .TileType = group.TileType};
  if (group.DurationSeconds) {
    // Timestamps are in milliseconds: a gift that lasts 60 seconds expires 60,000 after
    // GiftedAtTimestamp.
    payload.ExpirationTimestamp = payload.GiftedAtTimestamp + *group.DurationSeconds * 1000;
  }
  _uiController->EnqueueResultPopup({.Success = true, .Key = "gift_sent_successfully"});
  GiftSent.Raise(player, payload);
  co_return true;
}

}  // namespace client
