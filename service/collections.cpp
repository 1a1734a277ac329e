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

/// A line for each group, whose picture is that of its first item, and below it its items: id, price in tickets. What
/// costs nothing everybody has; of what has no price there is a minus.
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

struct Piece {
  std::string id;  // as in smile-cat
  std::optional<std::int64_t> price;
};

struct Group {
  std::string id;
  std::vector<Piece> pieces;

  data::CollectionGroupType Type() const {
    return id == "vip" ? data::CollectionGroupType::Vip : data::CollectionGroupType::Default;
  }
};

std::vector<Group> ReadGroups(const std::string& kind, std::string_view text) {
  std::vector<Group> groups;
  std::string id;
  std::string price;
  for (re2::StringPiece rest(text.data(), text.size());
       RE2::FindAndConsume(&rest, R"((\w+)(?::| (\d+|-)))", &id, &price);) {
    if (price.empty()) {
      groups.push_back({id, {}});
    } else {
      groups.back().pieces.push_back(
          {kind + '-' + id, price == "-" ? std::nullopt : std::optional<std::int64_t>(std::stoll(price))});
    }
  }
  return groups;
}

/// Lets a picture nod, grow and jump, for two seconds. `png` has its file. For that there is room around it, so clients
/// show the film larger than the picture by a quarter.
std::string MakeFilm(const draw::Picture& picture, const std::string& png) {
  constexpr const char* Film = R"({"v":"5.5.7","fr":30,"ip":0,"op":60,"w":%1,"h":%1,
"assets":[{"id":"smile","w":%2,"h":%3,"u":"","p":"data:image/png;base64,%4","e":1}],
"layers":[{"ty":2,"refId":"smile","ind":1,"ip":0,"op":60,"st":0,"sr":1,"ks":{"o":{"a":0,"k":100},"a":{"a":0,"k":[%5,%6,0]},
"r":{"a":1,"k":[{"t":0,"s":[0],"e":[-12],%e},{"t":15,"s":[-12],"e":[12],%e},{"t":40,"s":[12],"e":[0],%e},{"t":60,"s":[0]}]},
"s":{"a":1,"k":[{"t":0,"s":[100,100,100],"e":[108,108,100],%e},{"t":20,"s":[108,108,100],"e":[100,100,100],%e},{"t":60,"s":[100,100,100]}]},
"p":{"a":1,"k":[{"t":0,"s":[%7,%7,0],"e":[%7,%8,0],%e},{"t":20,"s":[%7,%8,0],"e":[%7,%7,0],%e},{"t":60,"s":[%7,%7,0]}]}}}]})";
  int size = std::max(picture.Width(), picture.Height()) * 5 / 4;
  const std::pair<const char*, std::string> values[] = {
      {"%1", std::to_string(size)},
      {"%2", std::to_string(picture.Width())},
      {"%3", std::to_string(picture.Height())},
      {"%5", std::to_string(picture.Width() / 2)},
      {"%6", std::to_string(picture.Height() / 2)},
      {"%7", std::to_string(size / 2)},
      {"%8", std::to_string(size * 48 / 100)},  // so that no crown is cut off
      {"%e", R"("i":{"x":[0.5],"y":[1]},"o":{"x":[0.5],"y":[0]})"},
      {"%4", core::ToBase64(png)}};
  std::string film = Film;
  for (const auto& [name, value] : values) {
    for (std::size_t at; (at = film.find(name)) != std::string::npos;) {
      film.replace(at, 2, value);
    }
  }
  return film;
}

/// What players wear and say. The pictures are among those of the client.
class Collections {
 public:
  explicit Collections(Service& service) : _service(service) {
    service.database.Run(R"(
      create table if not exists collected (
        player integer not null references players on delete cascade,
        item text not null,
        primary key (player, item)) without rowid)");
    for (const auto& [kind, groups] : {std::pair("smile", &_smiles), {"hat", &_hats}}) {
      for (const Group& group : *groups) {
        service.drawings[GroupFile(kind, group)] = group.pieces.front().id;
        for (const Piece& piece : group.pieces) {
          service.drawings[piece.id] = piece.id;
          if (piece.price == 0 && groups == &_smiles) {
            service.smiles.push_back(piece.id);
          }
        }
      }
    }
  }

  data::CollectionsResponse GetAll(std::int64_t player) const {
    data::PlayerVipStatusResponse vip = _service.vips.GetStatus(player);
    std::set<std::string> owned;
    for (auto& [item] : _service.database.Get<std::string>("select item from collected where player = ?", player)) {
      owned.insert(std::move(item));
    }
    data::CollectionsResponse all{.VipStatus = vip};
    auto add = [&](const std::vector<Group>& groups, auto& collection, const std::string& kind) {
      for (const Group& group : groups) {
        collection.Groups.push_back(
            {group.id, "collection.group." + group.id, Url(GroupFile(kind, group) + ".webp"), group.Type()});
        for (const Piece& piece : group.pieces) {
          auto& item = collection.Items.emplace_back();
          Fill(item, piece, group, owned, vip.IsActive);
          item.NameKey = KeyOf(piece);
          item.GroupId = group.id;
        }
      }
    };
    add(_smiles, all.Smiles, "smile");
    add(_hats, all.Decor, "hat");
    for (data::SmileCollectionItemResponse& smile : all.Smiles.Items) {
      smile.PreviewImage = Url(smile.Id + ".webp");
      smile.Animation = Url(smile.Id + ".json");
    }
    for (data::HatCollectionItemResponse& hat : all.Decor.Items) {
      hat.Image = Url(hat.Id + ".webp");
    }
    // The offer of VIP puts it on the player's face. As nobody has it or can buy it, no collection shows it.
    all.Decor.Items.push_back(
        {{.Id = "decor_vip_frame_vip"}, "collection.hat.crown", _hats.front().id, Url("hat-crown.webp")});
    for (const Piece& piece : _phrases.front().pieces) {
      auto& phrase = all.Phrases.Items.emplace_back();
      Fill(phrase, piece, _phrases.front(), owned, vip.IsActive);
      phrase.PhraseKey = KeyOf(piece);
    }
    return all;
  }

  void Buy(std::int64_t player, const std::string& id) {
    const Piece* piece = Find(id);
    if (!piece || !piece->price) {
      throw Refusal(Keys::CollectionsShopItemNotFound);
    }
    _service.database.AtOnce([&] {
      if (piece->price == 0 || !_service.database.Run("insert or ignore into collected values (?, ?)", player, id)) {
        throw Refusal(Keys::CollectionsPlayerAlreadyOwnsItem);
      }
      _service.accounts.Pay(player, data::Currency::Tickets, -*piece->price,
                            data::ResourcesUpdateReason::ShopPurchaseCollections);
    });
  }

  bool Owns(std::int64_t player, const std::string& id) const {
    const Piece* piece = Find(id);
    return piece && (piece->price == 0 || _service.vips.IsVip(player) ||
                     _service.database.Find<int>("select 1 from collected where player = ? and item = ?", player, id));
  }

  void Wear(std::int64_t player, const std::string& hat) {
    if (!hat.empty() && !Owns(player, hat)) {
      throw Refusal(Keys::CollectionsPlayerDoesNotOwnsItem);
    }
    _service.database.Run("update players set hat = ? where id = ?", hat, player);
  }

  net::Reply Show(const std::string& file) {
    std::size_t point = file.rfind('.');
    std::string id = file.substr(0, point);
    auto drawing = _service.drawings.find(id);
    if (point == std::string::npos || drawing == _service.drawings.end()) {
      return {.status = 404};
    }
    std::string& made = _files[file];
    if (made.empty()) {
      std::string path = "made/pictures/" + drawing->second + ".png";
      std::ranges::replace(path, '-', '_');
      auto picture = draw::Picture::Load(path);
      if (!picture) {
        return {.status = 404};
      }
      // Around a hat there is room for a face. The picture of a group is the hat alone.
      bool isWhole = id.find("-group-") == std::string::npos;
      Part part = isWhole ? Part{0, 0, picture->Width(), picture->Height()} : PaintedPart(*picture);
      made = file.ends_with(".json") ? MakeFilm(*picture, core::ReadFile(path).value_or(""))
                                     : MakeFile(*picture, part, std::max(picture->Width(), picture->Height()));
    }
    return {.body = made, .headers = {{"Content-Type", file.ends_with(".json") ? "application/json" : "image/webp"}}};
  }

 private:
  static std::string GroupFile(const std::string& kind, const Group& group) { return kind + "-group-" + group.id; }

  static std::string KeyOf(const Piece& piece) {
    std::string key = "collection." + piece.id;
    std::ranges::replace(key, '-', '.');
    return key;
  }

  std::string Url(const std::string& file) const { return _service.url + "/collections/" + file; }

  static void Fill(data::CollectionItemResponse& item, const Piece& piece, const Group& group,
                   const std::set<std::string>& owned, bool isVip) {
    bool isOwned = piece.price == 0 || owned.contains(piece.id);
    item.Id = piece.id;
    item.TicketsPrice = piece.price;
    item.IsPurchased = isOwned;
    item.IsUnlocked = isOwned || isVip;
    item.GroupType = group.Type();
    item.CanPurchase = piece.price.has_value();
  }

  const Piece* Find(const std::string& id) const {
    for (const std::vector<Group>* groups : {&_smiles, &_hats, &_phrases}) {
      for (const Group& group : *groups) {
        auto found = std::ranges::find(group.pieces, id, &Piece::id);
        if (found != group.pieces.end()) {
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
  std::map<std::string, std::string> _files;  // that somebody has wanted
};

}  // namespace

void AddCollections(Service& service) {
  auto collections = std::make_shared<Collections>(service);
  service.owns = [=](std::int64_t player, const std::string& item) { return collections->Owns(player, item); };
  Api& api = service.api;
  api.AddBeside("GET /collections/{}", ForAnybody,
                [=](const Call& call) { return collections->Show(std::string(call.places[0])); });
  api.Add("GET /collections/getCollections", [=](const Call& call) { return collections->GetAll(call.player); });
  api.Add("POST /collections/purchase", [=](const Call& call) { collections->Buy(call.player, call.Get("itemId")); });
  api.Add("POST /collections/setHat", [=](const Call& call) { collections->Wear(call.player, call.Get("hatId")); });
}

}  // namespace service
