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

/// Gifts from player to player: what there is to give, what somebody has got, and how one gives. Who has a page of
/// gifts loaded waits for it before the next.
class GiftsService : public Service {
 public:
  using Gifts = std::vector<data::GiftedGiftFromPlayer>;
  using Shop = std::vector<data::GiftShopGroup>;

  // What a player has got, page by page. After the last one comes an empty one.
  Task<OperationResultOf<Gifts>> LoadGifts(std::int64_t playerId, int giftCount, CancellationToken token = {});
  Task<OperationResultOf<Gifts>> LoadMoreGifts(std::int64_t playerId, int giftCount, CancellationToken token = {});

  /// Asks the server once in five minutes, as long as that has worked.
  Task<OperationResultOf<Shop>> LoadGiftShop(CancellationToken token = {});

  /// Gives something from this shelf of the shop, and says so when the other player has it.
  Task<bool> Give(data::PlayerPublic player, data::ShopGift gift, data::GiftShopGroup shelf);

  Event<data::PlayerPublic, data::GiftPayload> GiftSent;

  Task<OperationResult> SendGift(std::int64_t playerId, std::string giftId);

 private:
  Task<OperationResultOf<Gifts>> LoadPage(std::int64_t playerId, int giftCount, std::optional<std::int64_t> after,
                                          CancellationToken token);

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
