#pragma once

#include "player.h"

namespace data {

struct Gift {
  std::string GiftId;
  std::string ImageUrl;

  JSON(GiftId, ImageUrl)
};

struct ShopGift : Gift {
  int TicketsPrice = 0;

  JSON(Base<Gift>(this), TicketsPrice)
};

/// A gift that a player has received.
struct GiftedGift : Gift {
  std::int64_t GiftedAtTimestamp = 0;
  std::optional<std::int64_t> ExpirationTimestamp;  // none if the gift is permanent

  JSON(Base<Gift>(this), GiftedAtTimestamp, ExpirationTimestamp)
};

struct GiftedGiftFromPlayer : GiftedGift {
  PlayerPublic FromPlayer;

  JSON(Base<GiftedGift>(this), FromPlayer)
};

struct GetGiftsResponse {
  std::vector<GiftedGiftFromPlayer> Gifts;

  JSON(Gifts)
};

/// A group of gifts in the shop that have the same duration and look.
struct GiftShopGroup {
  std::optional<std::int64_t> DurationSeconds;  // none if the gifts are permanent
  bool CanSendMessage = false;
  std::string TileType;  // selects the look of the gifts
  std::vector<ShopGift> Gifts;

  JSON(DurationSeconds, CanSendMessage, TileType, Gifts)
};

struct GiftShop {
  std::vector<GiftShopGroup> Groups;

  JSON(Groups)
};

}  // namespace data
