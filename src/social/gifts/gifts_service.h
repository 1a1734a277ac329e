#pragma once

#include "client.h"
#include "data/chats.h"
#include "data/gifts.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"
#include "util/rate_limiter.h"

namespace client {

class GiftsServerMethods;
class IUIController;
class PlayerProfileService;
class TimeService;

/// Loads the gift shop and the gifts that players have received, and sends gifts. Request one page of gifts at a time.
class GiftsService : public Service {
 public:
  using Gifts = std::vector<data::GiftedGiftFromPlayer>;
  using Shop = std::vector<data::GiftShopGroup>;

  // The gifts that a player has received, page by page. The page after the last one is empty.
  Task<OperationResultOf<Gifts>> LoadGifts(std::int64_t playerId, int giftCount, CancellationToken token = {});
  Task<OperationResultOf<Gifts>> LoadMoreGifts(std::int64_t playerId, int giftCount, CancellationToken token = {});

  /// Requests the shop at most every five minutes, and returns the cached one otherwise.
  Task<OperationResultOf<Shop>> LoadGiftShop(CancellationToken token = {});

  /// Sends a gift, and shows a popup if it succeeds. `group` is the shop group that contains the gift.
  Task<bool> SendGiftAndNotify(data::PlayerPublic player, data::ShopGift gift, data::GiftShopGroup group);

  Event<data::PlayerPublic, data::GiftPayload> GiftSent;

  Task<OperationResult> SendGift(std::int64_t playerId, std::string giftId);

 private:
  Task<OperationResultOf<Gifts>> LoadPage(std::int64_t playerId, int giftCount,
                                          std::optional<std::int64_t> lastGiftTimestamp, CancellationToken token);

  Inject<GiftsServerMethods> _server;
  Inject<PlayerProfileService> _profile;
  Inject<TimeService> _time;
  Inject<IUIController> _uiController;
  bool _allGiftsLoaded = false;
  std::optional<std::int64_t> _lastGiftTimestamp;
  std::optional<Shop> _giftShopCache;
  RateLimiter _giftShopRateLimiter{5 * 60};
};

}  // namespace client
