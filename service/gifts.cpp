#include "gifts.h"

#include <algorithm>
#include <limits>

#include "data/chats.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

constexpr int SecondsPerDay = 24 * 3600;

struct Shelf {
  std::optional<int> days;  // none for what stays
  bool canSendMessage;
  const char* look;
  struct Gift {
    const char* id;
    int tickets;
  };
  std::vector<Gift> gifts;
};

const Shelf Shelves[] = {
    {7, true, "Blue", {{"rose", 20}, {"coffee", 30}, {"teddy", 45}}},
    {30, true, "Violet", {{"cake", 90}, {"unicorn", 120}, {"rocket", 150}}},
    {{}, false, "Gold", {{"crown", 500}, {"diamond", 700}, {"castle", 1000}}},
};

std::pair<const Shelf*, const Shelf::Gift*> Find(const std::string& id) {
  for (const Shelf& shelf : Shelves) {
    for (const Shelf::Gift& gift : shelf.gifts) {
      if (gift.id == id) {
        return {&shelf, &gift};
      }
    }
  }
  throw Refusal(client::ResultKeys::CollectionsShopItemNotFound);
}

}  // namespace

Gifts::Gifts(Service& service) : _service(service) {
  service.database.Run(R"(
    create table if not exists gifts (
      player integer not null references players on delete cascade,
      time integer not null,
      sender integer not null references players on delete cascade,
      gift text not null,
      ends integer,
      primary key (player, time)) without rowid)");
  for (const Shelf& shelf : Shelves) {
    for (const Shelf::Gift& gift : shelf.gifts) {
      std::string name = "gift-" + std::string(gift.id);
      service.drawings[name] = name;
    }
  }
}

std::string Gifts::ImageOf(const std::string& gift) const {
  return _service.url + "/collections/gift-" + gift + ".webp";
}

data::GiftShop Gifts::GetShop() const {
  data::GiftShop shop;
  for (const Shelf& shelf : Shelves) {
    data::GiftShopGroup& group = shop.Groups.emplace_back();
    if (shelf.days) {
      group.DurationSeconds = *shelf.days * SecondsPerDay;
    }
    group.CanSendMessage = shelf.canSendMessage;
    group.TileType = shelf.look;
    for (const Shelf::Gift& gift : shelf.gifts) {
      data::ShopGift& item = group.Gifts.emplace_back();
      item.GiftId = gift.id;
      item.ImageUrl = ImageOf(gift.id);
      item.TicketsPrice = gift.tickets;
    }
  }
  return shop;
}

void Gifts::Send(std::int64_t from, std::int64_t to, const std::string& id) {
  auto [shelf, gift] = Find(id);
  _service.accounts.GetCard(to);  // refuses if there is none
  if (from == to) {
    throw Refusal(client::ResultKeys::PlayerDoesNotExist);
  }
  data::GiftedGift given;
  given.GiftId = id;
  given.ImageUrl = ImageOf(id);
  _service.database.AtOnce([&, shelf = shelf, gift = gift] {
    if (!Accounts::IsMadeUp(from)) {
      _service.accounts.Pay(from, data::Currency::Tickets, -gift->tickets, data::ResourcesUpdateReason::ShopPurchase);
    }
    auto last = _service.database.Find<std::int64_t>("select max(time) from gifts where player = ?", to);
    given.GiftedAtTimestamp = std::max(_service.situation.Milliseconds(), last.value_or(0) + 1);
    if (shelf->days) {
      given.ExpirationTimestamp = given.GiftedAtTimestamp + std::int64_t{*shelf->days} * SecondsPerDay * 1000;
    }
    _service.database.Run("insert into gifts values (?, ?, ?, ?, ?)", to, given.GiftedAtTimestamp, from, id,
                          given.ExpirationTimestamp);
  });
  _service.social.Call(to, "Gifts_NewGift", given);
  _service.chats.Add(from, to, data::ChatMessageType::Gift,
                     data::GiftPayload{.GiftId = id,
                                       .GiftedAtTimestamp = given.GiftedAtTimestamp,
                                       .ExpirationTimestamp = given.ExpirationTimestamp,
                                       .TileType = shelf->look});
  if (shelf->canSendMessage) {
    _service.chats.Allow(from, to);
  }
  ShowAtTable({from, to, id, given.ImageUrl, shelf->look});
}

/// All who sit there see it. Who is made up may sit at several.
void Gifts::ShowAtTable(const data::GameGift& gift) const {
  auto hasBoth = [&](const Room& room) { return room.Find(gift.FromPlayerId) && room.Find(gift.ToPlayerId); };
  for (const Room* room : _service.rooms.FindAll<Room>(hasBoth)) {
    for (const Sitter& sitter : room->Sitters()) {
      room->GetHub().Call(sitter.Id(), "Game_Gift", gift);
    }
  }
}

data::GetGiftsResponse Gifts::GetAll(std::int64_t player, int count, std::int64_t before) const {
  constexpr int MostAtOnce = 100;
  data::GetGiftsResponse answer;
  for (auto& [time, sender, id, ends] :
       _service.database.Get<std::int64_t, std::int64_t, std::string, std::optional<std::int64_t>>(
           "select time, sender, gift, ends from gifts where player = ? and time < ? and (ends is null or ends > ?) "
           "order by time desc limit ?",
           player, before, _service.situation.Milliseconds(), std::clamp(count, 1, MostAtOnce))) {
    data::GiftedGiftFromPlayer& gift = answer.Gifts.emplace_back();
    gift.GiftId = id;
    gift.ImageUrl = ImageOf(id);
    gift.GiftedAtTimestamp = time;
    gift.ExpirationTimestamp = ends;
    gift.FromPlayer = _service.accounts.GetCard(sender);
  }
  return answer;
}

void AddGifts(Service& service) {
  Api& api = service.api;
  Gifts& gifts = service.gifts;
  api.Add("GET /gifts/shop", [&](const Call&) { return gifts.GetShop(); });
  api.Add("GET /gifts/list", [&](const Call& call) {
    std::int64_t before = call.Get("offsetTimestamp").empty() ? std::numeric_limits<std::int64_t>::max()
                                                              : call.GetNumber("offsetTimestamp");
    return gifts.GetAll(call.GetNumber("playerId"), static_cast<int>(call.GetNumber("count")), before);
  });
  api.Add("POST /gifts/send",
          [&](const Call& call) { gifts.Send(call.player, call.GetNumber("toPlayerId"), call.Get("giftId")); });
}

}  // namespace service
