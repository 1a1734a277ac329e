#include <algorithm>
#include <charconv>
#include <cmath>

#include "data/avatars.h"
#include "engine/core/random.h"
#include "pictures.h"
#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

constexpr int LeastSide = 100;
constexpr std::pair<std::string_view, int> Sizes[] = {{"s", 128}, {"m", 256}, {"l", 1024}};
constexpr Limits ForUploads{.aMinute = 30, .size = data::MaxPhotoBytesSize + 50'000};

/// The square that a player has chosen, in fractions of the photo: of its height for Y, else of its width.
struct CropData {
  double X = 0;
  double Y = 0;
  double Size = 1;

  JSON(X, Y, Size)
};

struct AvatarChoice {
  std::int64_t PhotoId = 0;
  service::CropData CropData;

  JSON(PhotoId, CropData)
};

/// The parts of a form by their names.
std::map<std::string, std::string, std::less<>> ReadForm(const net::HttpContent& form) {
  std::map<std::string, std::string, std::less<>> parts;
  std::string_view type = form.type;
  std::string border = "--" + std::string(type.substr(std::min(type.find("boundary=") + 9, type.size())));
  std::string_view rest = form.bytes;
  for (std::size_t end; (end = rest.find("\r\n" + border)) != std::string::npos; rest.remove_prefix(end + 2)) {
    std::string_view part = rest.substr(0, end);
    std::size_t name = part.find(" name=\"") + 7;
    std::size_t content = part.find("\r\n\r\n") + 4;
    if (name >= 7 && content >= 4) {
      parts.emplace(part.substr(name, part.find('"', name) - name), part.substr(content));
    }
  }
  return parts;
}

double NumberIn(std::string_view text) {
  double number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

class Photos {
 public:
  explicit Photos(Service& service) : _service(service), _database(service.database) {
    _database.Run("create table if not exists pictures (name text, size text, bytes blob, primary key (name, size))");
    _database.Run(R"(
      create table if not exists photos (
        id integer primary key autoincrement,
        player integer not null references players on delete cascade,
        picture text not null,
        is_avatar integer not null default 0))");
    _database.Run(R"(
      create table if not exists likes (
        photo integer not null references photos on delete cascade,
        player integer not null references players on delete cascade,
        time integer not null,
        primary key (photo, player)) without rowid)");
    _database.Run(  // whose photo was deleted when that did not take the avatar with it
        "update players set avatar = '' where avatar != '' and not is_made_up "
        "and not exists (select 1 from photos where player = players.id and is_avatar)");
    // Pictures go with what shows them, also when an account is removed for good.
    _database.Run(
        "create trigger if not exists photo_removed after delete on photos begin "
        "delete from pictures where name = old.picture; end");
    _database.Run(
        "create trigger if not exists avatar_removed after delete on players begin "
        "delete from pictures where name = old.avatar; end");
    if (!_database.Find<int>("select id from photos limit 1")) {
      _database.AtOnce([this] { MakeUpPhotos(); });
    }
  }

  /// A picture of the size that a name like m.webp asks for.
  net::Reply Show(std::string_view picture, std::string_view file) {
    auto size = std::ranges::find(Sizes, file.substr(0, file.find('.')), &std::pair<std::string_view, int>::first);
    if (size == std::end(Sizes)) {
      return {.status = 404};
    }
    auto bytes =
        _database.Find<std::string>("select bytes from pictures where name = ? and size = ?", picture, size->first);
    if (!bytes && picture.starts_with('a')) {
      bytes = _faces.GetFile(static_cast<std::size_t>(Call::Number(picture.substr(1)) & 0xFFFF), size->second);
    }
    return bytes && !bytes->empty() ? net::Reply{.body = *bytes, .headers = {{"Content-Type", "image/webp"}}}
                                    : net::Reply{.status = 404};
  }

  data::UploadImageResponse Add(std::int64_t player, std::string_view bytes) {
    if (bytes.size() > data::MaxPhotoBytesSize) {
      throw Refusal(Keys::AvatarFileSizeTooBig);
    }
    auto photo = draw::Picture::Decode(std::as_bytes(std::span(bytes)));
    if (!photo) {
      throw Refusal(Keys::AvatarWrongFileFormat);
    }
    if (std::min(photo->Width(), photo->Height()) < LeastSide) {
      throw Refusal(Keys::AvatarImageSizeTooSmall);
    }
    const data::PhotosProfileLimit& limits = _service.configs.photos;
    if (_database.Find<int>("select count(*) from photos where player = ?", player) >=
        (_service.vips.IsVip(player) ? limits.VipLimit : limits.DefaultLimit)) {
      throw Refusal(Keys::AvatarUnableToUpload);
    }
    std::string picture = Keep(*photo, {0, 0, photo->Width(), photo->Height()});
    _database.Run("insert into photos (player, picture) values (?, ?)", player, picture);
    return {_service.accounts.pictures + picture, static_cast<int>(_database.LastId())};
  }

  data::AvatarUpdateResult Choose(std::int64_t player, const AvatarChoice& choice) {
    auto bytes = _database.Find<std::string>(
        "select bytes from photos join pictures on name = picture where id = ? and player = ? and size = 'l'",
        choice.PhotoId, player);
    auto photo = bytes ? draw::Picture::Decode(std::as_bytes(std::span(*bytes))) : nullptr;
    if (!photo) {
      throw Refusal(Keys::AvatarDoesNotBelongToPlayer);
    }
    const CropData& crop = choice.CropData;
    // Numbers from outside may be of any size, or none at all.
    auto fit = [](double pixels, int least, int most) {
      return static_cast<int>(std::fmin(std::fmax(pixels, least), most));
    };
    int side = fit(crop.Size * photo->Width(), LeastSide, std::min(photo->Width(), photo->Height()));
    Part part{fit(crop.X * photo->Width(), 0, photo->Width() - side),
              fit(crop.Y * photo->Height(), 0, photo->Height() - side), side, side};
    Wear(player, Keep(*photo, part), choice.PhotoId);
    return {_service.accounts.GetCard(player).AvatarUrl};
  }

  void Wear(std::int64_t player, const std::string& picture, std::int64_t photo) {
    _database.AtOnce([&] {
      _database.Run("delete from pictures where name = (select avatar from players where id = ?)", player);
      _database.Run("update players set avatar = ? where id = ?", picture, player);
      _database.Run("update photos set is_avatar = (id = ?) where player = ?", photo, player);
    });
  }

  void Delete(std::int64_t player, std::int64_t photo) {
    _database.AtOnce([&] {
      if (_database.Find<int>("select is_avatar from photos where id = ? and player = ?", photo, player).value_or(0)) {
        Wear(player, "", 0);
      }
      if (!_database.Run("delete from photos where id = ? and player = ?", photo, player)) {
        throw Refusal(Keys::AvatarDoesNotExist);
      }
    });
  }

  data::PhotoLikesResponse GetLikes(std::int64_t photo, std::int64_t count, std::optional<std::int64_t> before = {}) {
    constexpr std::int64_t MostAtOnce = 100;
    data::PhotoLikesResponse likes;
    for (auto [player, time] :
         _database.Get<std::int64_t, std::int64_t>("select player, time from likes where photo = ?1 and (?2 is null or "
                                                   "time < ?2) order by time desc limit ?3",
                                                   photo, before, std::clamp<std::int64_t>(count, 1, MostAtOnce))) {
      likes.Likes.push_back({_service.accounts.GetCard(player), time});
    }
    return likes;
  }

 private:
  void MakeUpPhotos() {
    for (int i = 0; i < 4; ++i) {
      _database.Run(
          "insert into photos (player, picture) select id, 'a' || abs(random() % 1000) from players "
          "where is_made_up and random() % 2");
    }
    for (int i = 0; i < 8; ++i) {
      _database.Run(
          "insert or ignore into likes select id, 1 + abs(random() % ?), ? - abs(random() % 1000000000) from photos",
          Accounts::MadeUpPlayers, _service.situation.Milliseconds());
    }
  }

  std::string Keep(const draw::Picture& picture, const Part& part) {
    std::string name = "p" + core::NewId();  // those of animals begin with an a
    for (const auto& [size, longest] : Sizes) {
      _database.Run("insert into pictures values (?, ?, ?)", name, size, MakeFile(picture, part, longest));
    }
    return name;
  }

  Service& _service;
  Database& _database;
  Faces _faces;
};

}  // namespace

void AddPhotos(Service& service) {
  auto photos = std::make_shared<Photos>(service);
  Api& api = service.api;
  Database& database = service.database;

  api.AddBeside("GET /pictures/{}/{}", ForAnybody,
                [=](const Call& call) { return photos->Show(call.places[0], call.places[1]); });
  api.Add("POST /avatars/addPhoto", ForUploads,
          [=](const Call& call) { return photos->Add(call.player, ReadForm(call.Content())["photo"]); });
  api.Add("POST /avatars/changeAvatar", ForUploads, [=](const Call& call) {
    auto form = ReadForm(call.Content());
    CropData crop{NumberIn(form["cropData.x"]), NumberIn(form["cropData.y"]), NumberIn(form["cropData.size"])};
    return photos->Choose(call.player, {photos->Add(call.player, form["avatar"]).PhotoId, crop});
  });
  api.Add("POST /avatars/selectAvatar",
          [=](const Call& call, const AvatarChoice& choice) { return photos->Choose(call.player, choice); });
  api.Add("POST /avatars/deleteAvatar", [=](const Call& call) { photos->Wear(call.player, "", 0); });
  api.Add("POST /avatars/deletePhoto",
          [=](const Call& call) { photos->Delete(call.player, call.GetNumber("photoId")); });

  api.Add("POST /avatars/likes/set", [&](const Call& call) {
    // No two at the same time, as pages of likes begin after one of them.
    if (!database.Run("insert or ignore into likes select id, ?, max(?, (select coalesce(max(time), 0) + 1 from likes "
                      "where photo = id)) from photos where id = ?",
                      call.player, service.situation.Milliseconds(), call.GetNumber("avatarId"))) {
      bool isThere = database.Find<int>("select 1 from photos where id = ?", call.GetNumber("avatarId")).has_value();
      throw Refusal(isThere ? Keys::AvatarLikeDoesNotSet : Keys::AvatarDoesNotExist);
    }
  });
  api.Add("POST /avatars/likes/remove", [&](const Call& call) {
    if (!database.Run("delete from likes where player = ? and photo = ?", call.player, call.GetNumber("avatarId"))) {
      throw Refusal(Keys::AvatarLikeDoesNotRemoved);
    }
  });
  api.Add("GET /avatars/likes/photo", [=](const Call& call) {
    std::string before = call.Get("lastLikeTimestamp");
    return photos->GetLikes(call.GetNumber("photoId"), call.GetNumber("count"),
                            before.empty() ? std::nullopt : std::optional(Call::Number(before)));
  });
  api.Add("GET /avatars/likes/preview", [=, &database](const Call& call) {
    data::PhotosLikesPreviewResponse response;
    for (auto [photo] :
         database.Get<std::int64_t>("select id from photos where player = ?", call.GetNumber("playerId"))) {
      data::PhotoLikesPreview& preview = response.Previews.emplace_back();
      preview.PhotoId = static_cast<int>(photo);
      for (data::PhotoLikeResponse& like : photos->GetLikes(photo, 3).Likes) {
        preview.LikedPlayers.push_back(std::move(like.Player));
      }
    }
    return response;
  });
}

}  // namespace service
