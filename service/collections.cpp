#include "data/collections.h"

#include <re2/re2.h>

#include <algorithm>

#include "engine/core/base64.h"
#include "engine/core/file.h"
#include "pictures.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// Each group starts with its id, followed by its items and their prices in tickets. Items with a price of 0 are free
/// for all players, and items with a dash can't be bought. The picture of the first item also represents the group.
constexpr const char* Smiles = R"(
faces:
  hello 0 · happy 0 · laugh 0 · cool 0 · sad 0 · angry 0 · wink 2 · sleepy 2 · think 3 ·
  shocked 3 · party 5 · clown 5 · devil 8 · robot 8
animals:
  cat 3 · dog 3 · monkey 4 · panda 5 · fox 5 · unicorn 10
signs:
  yes 0 · no 0 · clap 3 · luck 4 · fire 4 · heart 5 · bomb 6 · cup 12
vip:
  king - · queen - · diamond - · rocket -
)";

constexpr const char* Hats = R"(
classics:
  top_hat 10 · sun_hat 5 · graduate 5 · cap 5
brave:
  rescuer 10 · soldier 10
nature:
  blossom 3 · sunflower 3 · leaf 4 · mushroom 6
party:
  bow 4 · balloon 4 · pumpkin 8 · tree 8
vip:
  crown - · star -
)";

constexpr const char* Phrases = R"(
all:
  hello 0 · good_luck 0 · good_game 0 · thanks 0 · sorry 0 · one_more 0 · hurry 3 · nice_move 3 ·
  oh_no 3 · i_knew_it 4 · lucky 4 · are_you_sleeping 5 · no_chance 6 · revenge 8
)";

struct CatalogItem {
  std::string id;                     // for example smile-cat
  std::optional<std::int64_t> price;  // in tickets; empty if the item can't be bought
};

struct Group {
  std::string id;
  std::vector<CatalogItem> items;

  data::CollectionGroupType Type() const {
    return id == "vip" ? data::CollectionGroupType::Vip : data::CollectionGroupType::Default;
  }
};

/// Parses a list of groups such as `Smiles`. `kind` is the prefix of the item ids, for example "smile".
std::vector<Group> ReadGroups(const std::string& kind, std::string_view text) {
  const RE2 headerOrItem(R"((\w+)(?::| (\d+|-)))");  // such as "animals:" or "cat 3"
  constexpr std::string_view NotForSale = "-";
  std::vector<Group> groups;
  std::string id;
  std::string price;
  re2::StringPiece rest(text.data(), text.size());
  while (RE2::FindAndConsume(&rest, headerOrItem, &id, &price)) {
    bool isGroupHeader = price.empty();  // FindAndConsume clears `price` if the text has none
    if (isGroupHeader) {
      groups.push_back({.id = id});
      continue;
    }
    CatalogItem& item = groups.back().items.emplace_back();
    item.id = kind + '-' + id;
    if (price != NotForSale) {
      item.price = std::stoll(price);
    }
  }
  return groups;
}

void ReplaceAll(std::string& text, std::string_view placeholder, std::string_view value) {
  std::size_t position = text.find(placeholder);
  while (position != std::string::npos) {
    text.replace(position, placeholder.size(), value);
    position = text.find(placeholder, position + value.size());
  }
}

/// Returns a two-second Lottie animation in which the picture sways, grows and jumps. `png` is the content of the
/// picture's file. The animation is a quarter larger than the picture, to leave room for the movement.
std::string MakeSwayingLottieAnimation(const draw::Picture& picture, const std::string& png) {
  constexpr const char* Template = R"({"v":"5.5.7","fr":30,"ip":0,"op":60,"w":%size,"h":%size,
"assets":[{"id":"smile","w":%width,"h":%height,"u":"","p":"data:image/png;base64,%png","e":1}],
"layers":[{"ty":2,"refId":"smile","ind":1,"ip":0,"op":60,"st":0,"sr":1,"ks":{"o":{"a":0,"k":100},"a":{"a":0,"k":[%pivotX,%pivotY,0]},
"r":{"a":1,"k":[%rotation]},
"s":{"a":1,"k":[%scale]},
"p":{"a":1,"k":[%position]}}}]})";
  // The first frame of each movement, and the values at its start and end, in degrees, percent or pixels.
  constexpr const char* Rotation =
      R"({"t":0,"s":[0],"e":[-12],%easing},{"t":15,"s":[-12],"e":[12],%easing},{"t":40,"s":[12],"e":[0],%easing},{"t":60,"s":[0]})";
  constexpr const char* Scale =
      R"({"t":0,"s":[100,100,100],"e":[108,108,100],%easing},{"t":20,"s":[108,108,100],"e":[100,100,100],%easing},{"t":60,"s":[100,100,100]})";
  constexpr const char* Position =
      R"({"t":0,"s":[%middle,%middle,0],"e":[%middle,%raised,0],%easing},{"t":20,"s":[%middle,%raised,0],"e":[%middle,%middle,0],%easing},{"t":60,"s":[%middle,%middle,0]})";
  int size = std::max(picture.Width(), picture.Height()) * 5 / 4;
  const std::pair<const char*, std::string> values[] = {
      {"%rotation", Rotation},
      {"%scale", Scale},
      {"%position", Position},
      {"%size", std::to_string(size)},
      {"%width", std::to_string(picture.Width())},
      {"%height", std::to_string(picture.Height())},
      {"%pivotX", std::to_string(picture.Width() / 2)},
      {"%pivotY", std::to_string(picture.Height() / 2)},
      {"%middle", std::to_string(size / 2)},
      {"%raised", std::to_string(size * 48 / 100)},  // only slightly, so that the top isn't cut off
      {"%easing", R"("i":{"x":[0.5],"y":[1]},"o":{"x":[0.5],"y":[0]})"},
      {"%png", core::ToBase64(png)}};
  std::string animation = Template;
  for (const auto& [placeholder, value] : values) {
    ReplaceAll(animation, placeholder, value);
  }
  return animation;
}

/// The smiles, hats and phrases that players can collect. Their pictures come from the client's assets.
class Collections {
 public:
  explicit Collections(Service& service) : _service(service) {
    service.database.Run(R"(
      create table if not exists collected (
        player integer not null references players on delete cascade,
        item text not null,
        primary key (player, item)) without rowid)");
    AddPictures("smile", _smiles);
    AddPictures("hat", _hats);
    for (const Group& group : _smiles) {
      for (const CatalogItem& smile : group.items) {
        if (smile.price == 0) {
          service.freeReactions.push_back(smile.id);
        }
      }
    }
  }

  data::CollectionsResponse GetAll(std::int64_t player) const {
    data::PlayerVipStatusResponse vipStatus = _service.vips.GetStatus(player);
    Owner owner{.isVip = vipStatus.IsActive};
    for (auto& [item] : _service.database.Get<std::string>("select item from collected where player = ?", player)) {
      owner.items.insert(std::move(item));
    }
    data::CollectionsResponse response{.VipStatus = vipStatus};
    FillCollection(response.Smiles, "smile", _smiles, owner);
    for (data::SmileCollectionItemResponse& smile : response.Smiles.Items) {
      smile.PreviewImage = Url(smile.Id + ".webp");
      smile.Animation = Url(smile.Id + ".json");
    }
    FillCollection(response.Decor, "hat", _hats, owner);
    for (data::HatCollectionItemResponse& hat : response.Decor.Items) {
      hat.Image = Url(hat.Id + ".webp");
    }
    // The VIP offer shows this hat on the player's avatar. Nobody can own it, so the client doesn't list it.
    response.Decor.Items.push_back(
        {{.Id = "decor_vip_frame_vip"}, "collection.hat.crown", _hats.front().id, Url("hat-crown.webp")});
    for (const CatalogItem& catalogItem : _phrases.front().items) {
      auto& phrase = response.Phrases.Items.emplace_back();
      FillItem(phrase, catalogItem, _phrases.front(), owner);
      phrase.PhraseKey = GetNameKey(catalogItem);
    }
    return response;
  }

  void Buy(std::int64_t player, const std::string& id) {
    const CatalogItem* catalogItem = Find(id);
    if (!catalogItem || !catalogItem->price) {
      throw ApiError(Keys::CollectionsShopItemNotFound);
    }
    _service.database.Transaction([&] {
      // Free items belong to everybody from the start.
      bool isNew =
          catalogItem->price > 0 && _service.database.Run("insert or ignore into collected values (?, ?)", player, id);
      if (!isNew) {
        throw ApiError(Keys::CollectionsPlayerAlreadyOwnsItem);
      }
      _service.accounts.AdjustBalance(player, data::Currency::Tickets, -*catalogItem->price,
                                      data::ResourcesUpdateReason::ShopPurchaseCollections);
    });
  }

  bool CanUse(std::int64_t player, const std::string& id) const {
    const CatalogItem* catalogItem = Find(id);
    if (!catalogItem) {
      return false;
    }
    if (catalogItem->price == 0 || _service.vips.IsVip(player)) {
      return true;
    }
    return _service.database.Find<int>("select 1 from collected where player = ? and item = ?", player, id).has_value();
  }

  void SetHat(std::int64_t player, const std::string& hat) {
    if (!hat.empty() && !CanUse(player, hat)) {
      throw ApiError(Keys::CollectionsPlayerDoesNotOwnsItem);
    }
    _service.database.Run("update players set hat = ? where id = ?", hat, player);
  }

  /// Returns a picture, or its animation if the file name ends with .json.
  net::Reply ServeFile(const std::string& file) {
    std::size_t dot = file.rfind('.');
    std::string id = file.substr(0, dot);
    auto asset = _service.assetsByUrlName.find(id);
    if (dot == std::string::npos || asset == _service.assetsByUrlName.end()) {
      return {.status = 404};
    }
    bool isAnimation = file.ends_with(".json");
    std::string& content = _fileCache[file];
    if (content.empty()) {
      std::string path = "made/pictures/" + asset->second + ".png";
      std::ranges::replace(path, '-', '_');  // as in the names of the assets
      auto picture = draw::Picture::Load(path);
      if (!picture) {
        return {.status = 404};
      }
      content = isAnimation ? MakeSwayingLottieAnimation(*picture, core::ReadFile(path).value_or(""))
                            : EncodePicture(*picture, id);
    }
    return {.body = content, .headers = {{"Content-Type", isAnimation ? "application/json" : "image/webp"}}};
  }

 private:
  /// The items that a player has bought. VIPs can use all other items, too.
  struct Owner {
    std::set<std::string> items{};
    bool isVip = false;
  };

  void AddPictures(const std::string& kind, const std::vector<Group>& groups) {
    for (const Group& group : groups) {
      _service.assetsByUrlName[GroupFile(kind, group)] = group.items.front().id;
      for (const CatalogItem& item : group.items) {
        _service.assetsByUrlName[item.id] = item.id;
      }
    }
  }

  static std::string EncodePicture(const draw::Picture& picture, const std::string& id) {
    PixelRect part{0, 0, picture.Width(), picture.Height()};
    bool isGroup = id.find("-group-") != std::string::npos;
    if (isGroup) {
      part = FindVisibleRect(picture);  // hat pictures leave space for a face, which a group's picture doesn't need
    }
    return EncodeWebP(picture, part, std::max(picture.Width(), picture.Height()));
  }

  static std::string GroupFile(const std::string& kind, const Group& group) { return kind + "-group-" + group.id; }

  static std::string GetNameKey(const CatalogItem& catalogItem) {
    std::string key = "collection." + catalogItem.id;
    std::ranges::replace(key, '-', '.');
    return key;
  }

  std::string Url(const std::string& file) const { return _service.url + "/collections/" + file; }

  void FillCollection(auto& collection, const std::string& kind, const std::vector<Group>& groups,
                      const Owner& owner) const {
    for (const Group& group : groups) {
      collection.Groups.push_back(
          {group.id, "collection.group." + group.id, Url(GroupFile(kind, group) + ".webp"), group.Type()});
      for (const CatalogItem& catalogItem : group.items) {
        auto& item = collection.Items.emplace_back();
        FillItem(item, catalogItem, group, owner);
        item.NameKey = GetNameKey(catalogItem);
        item.GroupId = group.id;
      }
    }
  }

  static void FillItem(data::CollectionItemResponse& item, const CatalogItem& catalogItem, const Group& group,
                       const Owner& owner) {
    bool isOwned = catalogItem.price == 0 || owner.items.contains(catalogItem.id);
    item.Id = catalogItem.id;
    item.TicketsPrice = catalogItem.price;
    item.IsPurchased = isOwned;
    item.IsUnlocked = isOwned || owner.isVip;
    item.GroupType = group.Type();
    item.CanPurchase = catalogItem.price.has_value();
  }

  const CatalogItem* Find(const std::string& id) const {
    for (const std::vector<Group>* groups : {&_smiles, &_hats, &_phrases}) {
      for (const Group& group : *groups) {
        auto found = std::ranges::find(group.items, id, &CatalogItem::id);
        if (found != group.items.end()) {
          return &*found;
        }
      }
    }
    return nullptr;
  }

  Service& _service;
  const std::vector<Group> _smiles = ReadGroups("smile", Smiles);
  const std::vector<Group> _hats = ReadGroups("hat", Hats);
  const std::vector<Group> _phrases = ReadGroups("phrase", Phrases);
  std::map<std::string, std::string> _fileCache;
};

}  // namespace

void AddCollectionRoutes(Service& service) {
  auto collections = std::make_shared<Collections>(service);
  service.canUseItem = [=](std::int64_t player, const std::string& item) { return collections->CanUse(player, item); };
  // VIPs can wear hats that they haven't bought. These disappear when the status ends, and return with it.
  service.accounts.playerInfoProviders.emplace_back([=](data::PlayerPublic& playerInfo) {
    if (!playerInfo.HatId.empty() && !collections->CanUse(playerInfo.Id, playerInfo.HatId)) {
      playerInfo.HatId.clear();
    }
  });
  Api& api = service.api;
  api.AddAtRoot("GET /collections/{}", PublicRoute,
                [=](const Call& call) { return collections->ServeFile(std::string(call.pathParameters[0])); });
  api.Add("GET /collections/getCollections", [=](const Call& call) { return collections->GetAll(call.player); });
  api.Add("POST /collections/purchase", [=](const Call& call) { collections->Buy(call.player, call.Get("itemId")); });
  api.Add("POST /collections/setHat", [=](const Call& call) { collections->SetHat(call.player, call.Get("hatId")); });
}

}  // namespace service
