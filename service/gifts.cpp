/*
 * Sells gifts from a fixed catalogue and keeps those that players received in the database. Send
 * checks the request, charges the sender and stores the gift in one transaction, and only then
 * tells the receiver, their chat and the tables where both sit. GetAll reads the stored rows back
 * and leaves out the expired ones. The catalogue's ids tie all this together, as they appear in
 * the rows, the picture names and the requests.
 */
#include "gifts.h"

#include <algorithm>
#include <limits>

#include "data/chats.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

constexpr int SecondsPerDay = 24 * 3600;

// What all gifts of one shop section have in common. The tile type is only passed on to the
// clients, in the shop, the chat message and the notice at the table.
struct GiftGroup {
  std::optional<int> days;  // until the gift expires; empty if it never does
  bool canSendMessage;
  const char* tileType;
  struct Gift {
    const char* id;
    int tickets;
  };
  std::vector<Gift> gifts;
};

// Stored gifts refer to these ids. If one is renamed or removed, GetAll still returns the old
// gifts, but the constructor no longer registers their picture.
const GiftGroup GiftGroups[] = {
    {7, true, "Blue", {{"rose", 20}, {"coffee", 30}, {"teddy", 45}}},
    {30, true, "Violet", {{"cake", 90}, {"unicorn", 120}, {"rocket", 150}}},
    {{}, false, "Gold", {{"crown", 500}, {"diamond", 700}, {"castle", 1000}}},
};

// Refers to the group instead of copying it. That works because GiftGroups lives as long as the
// program.
struct CatalogGift {
  const GiftGroup& group;
  int tickets;
};

/// Throws ApiError if there is no such gift.
CatalogGift GetCatalogGift(const std::string& id) {
  for (const GiftGroup& group : GiftGroups) {
    for (const GiftGroup::Gift& gift : group.gifts) {
      if (gift.id == id) {
        return {group, gift.tickets};
      }
    }
  }
  throw ApiError(client::ResultKeys::CollectionsShopItemNotFound);
}

}  // namespace

Gifts::Gifts(Service& service) : _service(service) {
  // The key allows one gift per player and timestamp, which is why Send needs MakeUniqueTimestamp.
  // It also keeps a player's gifts in order of time, as GetAll reads them. An empty `ends` means
  // that the gift never expires.
  service.database.Run(R"(
    create table if not exists gifts (
      player integer not null references players on delete cascade,
      time integer not null,
      sender integer not null references players on delete cascade,
      gift text not null,
      ends integer,
      primary key (player, time)) without rowid)");
  for (const GiftGroup& giftGroup : GiftGroups) {
    for (const GiftGroup::Gift& gift : giftGroup.gifts) {
      // Must match the name that GetImageUrl builds: the rose is registered as "gift-rose" and
      // requested as "gift-rose.webp".
      std::string picture = "gift-" + std::string(gift.id);
      service.assetsByUrlName[picture] = picture;  // for GetImageUrl
    }
  }
}

std::string Gifts::GetImageUrl(const std::string& gift) const {
  return _service.url + "/collections/gift-" + gift + ".webp";
}

data::GiftShop Gifts::GetShop() const {
  data::GiftShop shop;
  for (const GiftGroup& giftGroup : GiftGroups) {
    data::GiftShopGroup& group = shop.Groups.emplace_back();
    // Without days, the duration stays unset. A week becomes 7 * 86400 = 604800 seconds.
    if (giftGroup.days) {
      group.DurationSeconds = *giftGroup.days * SecondsPerDay;
    }
    group.CanSendMessage = giftGroup.canSendMessage;
    group.TileType = giftGroup.tileType;
    for (const GiftGroup::Gift& gift : giftGroup.gifts) {
      data::ShopGift& item = group.Gifts.emplace_back();
      item.GiftId = gift.id;
      item.ImageUrl = GetImageUrl(gift.id);
      item.TicketsPrice = gift.tickets;
    }
  }
  return shop;
}

void Gifts::Send(std::int64_t from, std::int64_t to, const std::string& giftId) {
  // The lookup comes first, so an unknown id throws before anything is charged or stored.
  const CatalogGift catalogGift = GetCatalogGift(giftId);
  const GiftGroup& group = catalogGift.group;
  _service.accounts.RequirePlayer(to);
  if (from == to) {
    throw ApiError(client::ResultKeys::PlayerDoesNotExist);
  }
  data::GiftedGift sentGift;
  sentGift.GiftId = giftId;
  sentGift.ImageUrl = GetImageUrl(giftId);
  // The payment and the row belong together, so that nobody pays for a gift that isn't stored. If
  // the sender can't pay, the exception skips the insert and all the notifications below.
  _service.database.Transaction([&] {
    if (!Accounts::IsBot(from)) {  // bots earn no tickets, so they give for free
      _service.accounts.AdjustBalance(from, data::Currency::Tickets, -catalogGift.tickets,
                                      data::ResourcesUpdateReason::ShopPurchase);
    }
    sentGift.GiftedAtTimestamp = MakeUniqueTimestamp(to);
    // The 64-bit factor is needed, because 30 days are 2,592,000,000 milliseconds, more than a
    // 32-bit integer can hold.
    if (group.days) {
      sentGift.ExpirationTimestamp = sentGift.GiftedAtTimestamp + std::int64_t{*group.days} * SecondsPerDay * 1000;
    }
    _service.database.Run("insert into gifts values (?, ?, ?, ?, ?)", to, sentGift.GiftedAtTimestamp, from, giftId,
                          sentGift.ExpirationTimestamp);
  });
  _service.social.Call(to, "Gifts_NewGift", sentGift);
  _service.chats.Deliver(from, to, data::ChatMessageType::Gift,
                         data::GiftPayload{.GiftId = giftId,
                                           .GiftedAtTimestamp = sentGift.GiftedAtTimestamp,
                                           .ExpirationTimestamp = sentGift.ExpirationTimestamp,
                                           .TileType = group.tileType});
  // Applies to the Blue and Violet groups, but not to Gold.
  if (group.canSendMessage) {
    _service.chats.AllowOneMoreMessage(from, to);
  }
  ShowAtTables({from, to, giftId, sentGift.ImageUrl, group.tileType});
}

/// Returns the current time, or a later one if the player already has a gift with that timestamp.
std::int64_t Gifts::MakeUniqueTimestamp(std::int64_t player) const {
  // Expired gifts count too, as their rows still occupy the key. If the last gift has the time
  // 1000 and the clock also says 1000, the new one gets 1001. The same rule keeps the order if the
  // clock was set back.
  auto last = _service.database.Find<std::int64_t>("select max(time) from gifts where player = ?", player);
  return std::max(_service.settings.NowMilliseconds(), last.value_or(0) + 1);
}

/// Notifies everybody at each table where both the sender and the receiver sit. There can be several, because bots can
/// play at more than one table.
void Gifts::ShowAtTables(const data::GameGift& gift) const {
  // A table counts only if it knows both players.
  auto hasBoth = [&](const Room& room) { return room.Find(gift.FromPlayerId) && room.Find(gift.ToPlayerId); };
  for (const Room* room : _service.rooms.FindAll<Room>(hasBoth)) {
    for (const RoomPlayer& roomPlayer : room->Players()) {
      if (!roomPlayer.hasLeft) {
        room->GetHub().Call(roomPlayer.Id(), "Game_Gift", gift);
      }
    }
  }
}

data::GetGiftsResponse Gifts::GetAll(std::int64_t player, int count, std::int64_t before) const {
  constexpr int MaxPageSize = 100;
  // The limit is forced into the range from 1 to 100, so 0 gives one gift and 500 gives a hundred.
  // To get the next page, a client passes the time of the last gift it has; as times are unique
  // per player, no gift is skipped or repeated.
  auto rows = _service.database.Get<std::int64_t, std::int64_t, std::string, std::optional<std::int64_t>>(
      "select time, sender, gift, ends from gifts where player = ? and time < ? and (ends is null or ends > ?) "
      "order by time desc limit ?",
      player, before, _service.settings.NowMilliseconds(), std::clamp(count, 1, MaxPageSize));
  data::GetGiftsResponse response;
  for (const auto& [time, sender, id, expirationTime] : rows) {
    data::GiftedGiftFromPlayer& gift = response.Gifts.emplace_back();
    gift.GiftId = id;
    gift.ImageUrl = GetImageUrl(id);
    gift.GiftedAtTimestamp = time;
    gift.ExpirationTimestamp = expirationTime;
    gift.FromPlayer = _service.accounts.GetPublicInfo(sender);
  }
  return response;
}

// The handlers refer to service.gifts, which has to exist as long as the routes are in use.
void AddGiftRoutes(Service& service) {
  Api& api = service.api;
  Gifts& gifts = service.gifts;
  api.Add("GET /gifts/shop", [&](const Call&) { return gifts.GetShop(); });
  // Without an offset, the largest possible timestamp stands in for it, so the list starts with
  // the newest gift.
  api.Add("GET /gifts/list", [&](const Call& call) {
    std::optional<std::int64_t> before = call.FindNumber("offsetTimestamp");
    return gifts.GetAll(call.GetNumber("playerId"), static_cast<int>(call.GetNumber("count")),
                        before.value_or(std::numeric_limits<std::int64_t>::max()));
  });
  // The sender is the player who makes the call, not a parameter, so nobody can spend another
  // player's tickets.
  api.Add("POST /gifts/send",
          [&](const Call& call) { gifts.Send(call.player, call.GetNumber("toPlayerId"), call.Get("giftId")); });
}

}  // namespace service
