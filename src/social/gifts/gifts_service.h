#pragma once

#include <map>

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

/// Loads the gift shop and the gifts that players have received, and sends gifts. Wait for each page of gifts before
/// requesting the next one.
class GiftsService : public Service {
 public:
  using Gifts = std::vector<data::GiftedGiftFromPlayer>;
  using Shop = std::vector<data::GiftShopGroup>;

  // These load the gifts that a player has received, page by page. They return an empty page when there are no more.
  Task<OperationResultOf<Gifts>> LoadGifts(std::int64_t playerId, int giftCount, CancellationToken token = {});
  Task<OperationResultOf<Gifts>> LoadMoreGifts(std::int64_t playerId, int giftCount, CancellationToken token = {});

  /// Requests the shop from the server at most every five minutes. Returns cached data in between.
  Task<OperationResultOf<Shop>> LoadGiftShop(CancellationToken token = {});

  /// Sends a gift, and shows a popup when it has been sent. `group` is the shop group that contains the gift. If the
  /// same gift is still being sent, only waits for it, because the player may have closed the shop and tried again.
  Task<bool> SendGift(const data::PlayerPublic& player, const data::ShopGift& gift, const data::GiftShopGroup& group);

  Event<data::PlayerPublic, data::GiftPayload> GiftSent;

 private:
  Task<OperationResultOf<Gifts>> LoadPage(std::int64_t playerId, int giftCount,
                                          std::optional<std::int64_t> lastGiftTimestamp, CancellationToken token);
  Task<bool> SendGiftAndNotify(data::PlayerPublic player, data::ShopGift gift, data::GiftShopGroup group);

  Inject<GiftsServerMethods> _server;
  Inject<PlayerProfileService> _profile;
  Inject<TimeService> _time;
  Inject<IUIController> _uiController;
  bool _allGiftsLoaded = false;
  std::optional<std::int64_t> _lastGiftTimestamp;
  std::map<std::pair<std::int64_t, std::string>, std::optional<Task<bool>>> _purchases;  // by player and gift id
  std::optional<Shop> _giftShopCache;
  RateLimiter _giftShopRateLimiter{5 * 60};
};

}  // namespace client
