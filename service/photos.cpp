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

constexpr int MinSide = 100;
constexpr std::pair<std::string_view, int> Sizes[] = {{"s", 128}, {"m", 256}, {"l", 1024}};
constexpr RouteOptions UploadRoute{.callsPerMinute = 30, .maxBodyBytes = data::MaxPhotoBytesSize + 50'000};

/// The square that the player has selected. Y is a fraction of the photo's height, X and Size are fractions of its
/// width.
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

/// Parses a multipart form and returns its parts by name.
std::map<std::string, std::string, std::less<>> ReadForm(const net::HttpContent& form) {
  std::map<std::string, std::string, std::less<>> parts;
  std::string_view type = form.type;
  std::string boundary = "--" + std::string(type.substr(std::min(type.find("boundary=") + 9, type.size())));
  std::string_view rest = form.bytes;
  for (std::size_t end; (end = rest.find("\r\n" + boundary)) != std::string::npos; rest.remove_prefix(end + 2)) {
    std::string_view part = rest.substr(0, end);
    std::size_t name = part.find(" name=\"") + 7;
    std::size_t content = part.find("\r\n\r\n") + 4;
    if (name >= 7 && content >= 4) {
      parts.emplace(part.substr(name, part.find('"', name) - name), part.substr(content));
    }
  }
  return parts;
}

double ParseDouble(std::string_view text) {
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
    _database.Run(  // removes avatars that an older version left behind when their photo was deleted
        "update players set avatar = '' where avatar != '' and not is_made_up "
        "and not exists (select 1 from photos where player = players.id and is_avatar)");
    // Delete pictures together with the photos and players that use them, even when an account expires.
    _database.Run(
        "create trigger if not exists photo_removed after delete on photos begin "
        "delete from pictures where name = old.picture; end");
    _database.Run(
        "create trigger if not exists avatar_removed after delete on players begin "
        "delete from pictures where name = old.avatar; end");
    if (!_database.Find<int>("select id from photos limit 1")) {
      _database.Transaction([this] { CreateBotPhotos(); });
    }
  }

  /// Returns a picture. The file name selects its size: s.webp, m.webp or l.webp.
  net::Reply ServePicture(std::string_view picture, std::string_view file) {
    auto size = std::ranges::find(Sizes, file.substr(0, file.find('.')), &std::pair<std::string_view, int>::first);
    if (size == std::end(Sizes)) {
      return {.status = 404};
    }
    auto bytes =
        _database.Find<std::string>("select bytes from pictures where name = ? and size = ?", picture, size->first);
    if (!bytes && picture.starts_with('a')) {
      bytes = _defaultAvatars.GetFile(static_cast<std::size_t>(Call::ParseNumber(picture.substr(1)) & 0xFFFF),
                                      size->second);
    }
    return bytes && !bytes->empty() ? net::Reply{.body = *bytes, .headers = {{"Content-Type", "image/webp"}}}
                                    : net::Reply{.status = 404};
  }

  data::UploadImageResponse Add(std::int64_t player, std::string_view bytes) {
    if (bytes.size() > data::MaxPhotoBytesSize) {
      throw ApiError(Keys::AvatarFileSizeTooBig);
    }
    auto photo = draw::Picture::Decode(std::as_bytes(std::span(bytes)));
    if (!photo) {
      throw ApiError(Keys::AvatarWrongFileFormat);
    }
    if (std::min(photo->Width(), photo->Height()) < MinSide) {
      throw ApiError(Keys::AvatarImageSizeTooSmall);
    }
    const data::PhotosProfileLimit& limits = _service.configs.photos;
    if (_database.Find<int>("select count(*) from photos where player = ?", player) >=
        (_service.vips.IsVip(player) ? limits.VipLimit : limits.DefaultLimit)) {
      throw ApiError(Keys::AvatarUnableToUpload);
    }
    std::string picture = Store(*photo, {0, 0, photo->Width(), photo->Height()});
    _database.Run("insert into photos (player, picture) values (?, ?)", player, picture);
    return {_service.accounts.picturesUrl + picture, static_cast<int>(_database.LastId())};
  }

  data::AvatarUpdateResult SelectAvatar(std::int64_t player, const AvatarChoice& choice) {
    auto bytes = _database.Find<std::string>(
        "select bytes from photos join pictures on name = picture where id = ? and player = ? and size = 'l'",
        choice.PhotoId, player);
    auto photo = bytes ? draw::Picture::Decode(std::as_bytes(std::span(*bytes))) : nullptr;
    if (!photo) {
      throw ApiError(Keys::AvatarDoesNotBelongToPlayer);
    }
    const CropData& crop = choice.CropData;
    // The client may send any number, even NaN.
    auto fit = [](double pixels, int min, int max) { return static_cast<int>(std::fmin(std::fmax(pixels, min), max)); };
    int side = fit(crop.Size * photo->Width(), MinSide, std::min(photo->Width(), photo->Height()));
    PixelRect part{fit(crop.X * photo->Width(), 0, photo->Width() - side),
                   fit(crop.Y * photo->Height(), 0, photo->Height() - side), side, side};
    SetAvatar(player, Store(*photo, part), choice.PhotoId);
    return {_service.accounts.GetPublicInfo(player).AvatarUrl};
  }

  void SetAvatar(std::int64_t player, const std::string& picture, std::int64_t photo) {
    _database.Transaction([&] {
      _database.Run("delete from pictures where name = (select avatar from players where id = ?)", player);
      _database.Run("update players set avatar = ? where id = ?", picture, player);
      _database.Run("update photos set is_avatar = (id = ?) where player = ?", photo, player);
    });
  }

  void Delete(std::int64_t player, std::int64_t photo) {
    _database.Transaction([&] {
      if (_database.Find<int>("select is_avatar from photos where id = ? and player = ?", photo, player).value_or(0)) {
        SetAvatar(player, "", 0);
      }
      if (!_database.Run("delete from photos where id = ? and player = ?", photo, player)) {
        throw ApiError(Keys::AvatarDoesNotExist);
      }
    });
  }

  data::PhotoLikesResponse GetLikes(std::int64_t photo, std::int64_t count, std::optional<std::int64_t> before = {}) {
    constexpr std::int64_t MaxPageSize = 100;
    data::PhotoLikesResponse likes;
    for (auto [player, time] :
         _database.Get<std::int64_t, std::int64_t>("select player, time from likes where photo = ?1 and (?2 is null or "
                                                   "time < ?2) order by time desc limit ?3",
                                                   photo, before, std::clamp<std::int64_t>(count, 1, MaxPageSize))) {
      likes.Likes.push_back({_service.accounts.GetPublicInfo(player), time});
    }
    return likes;
  }

 private:
  void CreateBotPhotos() {
    for (int i = 0; i < 4; ++i) {
      _database.Run(
          "insert into photos (player, picture) select id, 'a' || abs(random() % 1000) from players "
          "where is_made_up and random() % 2");
    }
    for (int i = 0; i < 8; ++i) {
      _database.Run(
          "insert or ignore into likes select id, 1 + abs(random() % ?), ? - abs(random() % 1000000000) from photos",
          Accounts::BotCount, _service.settings.NowMilliseconds());
    }
  }

  std::string Store(const draw::Picture& picture, const PixelRect& part) {
    std::string name = "p" + core::NewId();  // names of default avatars start with an a
    for (const auto& [size, maxSide] : Sizes) {
      _database.Run("insert into pictures values (?, ?, ?)", name, size, EncodeWebP(picture, part, maxSide));
    }
    return name;
  }

  Service& _service;
  Database& _database;
  DefaultAvatars _defaultAvatars;
};

}  // namespace

void AddPhotoRoutes(Service& service) {
  auto photos = std::make_shared<Photos>(service);
  Api& api = service.api;
  Database& database = service.database;

  api.AddAtRoot("GET /pictures/{}/{}", PublicRoute,
                [=](const Call& call) { return photos->ServePicture(call.pathParameters[0], call.pathParameters[1]); });
  api.Add("POST /avatars/addPhoto", UploadRoute,
          [=](const Call& call) { return photos->Add(call.player, ReadForm(call.Content())["photo"]); });
  api.Add("POST /avatars/changeAvatar", UploadRoute, [=](const Call& call) {
    auto form = ReadForm(call.Content());
    CropData crop{ParseDouble(form["cropData.x"]), ParseDouble(form["cropData.y"]), ParseDouble(form["cropData.size"])};
    return photos->SelectAvatar(call.player, {photos->Add(call.player, form["avatar"]).PhotoId, crop});
  });
  api.Add("POST /avatars/selectAvatar",
          [=](const Call& call, const AvatarChoice& choice) { return photos->SelectAvatar(call.player, choice); });
  api.Add("POST /avatars/deleteAvatar", [=](const Call& call) { photos->SetAvatar(call.player, "", 0); });
  api.Add("POST /avatars/deletePhoto",
          [=](const Call& call) { photos->Delete(call.player, call.GetNumber("photoId")); });

  api.Add("POST /avatars/likes/set", [&](const Call& call) {
    // Timestamps must be unique for each photo, because likes are paginated by timestamp.
    if (!database.Run("insert or ignore into likes select id, ?, max(?, (select coalesce(max(time), 0) + 1 from likes "
                      "where photo = id)) from photos where id = ?",
                      call.player, service.settings.NowMilliseconds(), call.GetNumber("avatarId"))) {
      bool exists = database.Find<int>("select 1 from photos where id = ?", call.GetNumber("avatarId")).has_value();
      throw ApiError(exists ? Keys::AvatarLikeDoesNotSet : Keys::AvatarDoesNotExist);
    }
  });
  api.Add("POST /avatars/likes/remove", [&](const Call& call) {
    if (!database.Run("delete from likes where player = ? and photo = ?", call.player, call.GetNumber("avatarId"))) {
      throw ApiError(Keys::AvatarLikeDoesNotRemoved);
    }
  });
  api.Add("GET /avatars/likes/photo", [=](const Call& call) {
    std::string before = call.Get("lastLikeTimestamp");
    return photos->GetLikes(call.GetNumber("photoId"), call.GetNumber("count"),
                            before.empty() ? std::nullopt : std::optional(Call::ParseNumber(before)));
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
