/*
 * Stores uploaded photos and the square avatars cut from them, serves both as WebP in several
 * sizes, and records who likes which photo. An upload passes through ReadForm to Add, which
 * checks, decodes and stores it; SelectAvatar then crops a copy of the stored photo and makes that
 * the player's avatar. Rows in photos and players refer to image bytes in the pictures table by
 * name, and triggers delete those bytes along with the row. The players table must exist before
 * AddPhotoRoutes runs, because the constructor of Photos updates it and attaches a trigger to it.
 */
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

constexpr int MinSide = 100;  // of photos and avatars, in pixels

/// One of the sizes in which each picture is stored.
struct PictureSize {
  std::string_view name;
  int maxSide;  // in pixels
};

// The names are part of the URLs and of the key in the pictures table, and SelectAvatar's query
// relies on "l" being the largest. Renaming one would make the rows already stored under it
// unreachable.
constexpr PictureSize PictureSizes[] = {{"s", 128}, {"m", 256}, {"l", 1024}};
// The extra 50,000 bytes leave room for the form's boundaries, headers and crop fields around a
// photo of the maximum size. Add checks the size of the photo itself.
constexpr RouteOptions UploadRoute{.callsPerMinute = 30, .maxBodyBytes = data::MaxPhotoBytesSize + 50'000};

/// The square that the player has selected. Y is a fraction of the photo's height; X and Size are fractions of its
/// width.
struct CropData {
  double X = 0;
  double Y = 0;
  // With the defaults, the square starts at the top left and is as wide as the photo. GetCropRect
  // shrinks it if the photo is wider than high.
  double Size = 1;

  JSON(X, Y, Size)
};

struct AvatarChoice {
  std::int64_t PhotoId = 0;
  // The type is qualified because the member has the same name, which would otherwise change its
  // meaning within the struct.
  service::CropData CropData;

  JSON(PhotoId, CropData)
};

/// Returns the text after the first `marker`, or an empty string if there is none.
std::string_view TextAfter(std::string_view text, std::string_view marker) {
  std::size_t position = text.find(marker);
  return position == std::string_view::npos ? std::string_view() : text.substr(position + marker.size());
}

/// Parses a multipart form and returns its parts by name.
std::map<std::string, std::string, std::less<>> ReadForm(const net::HttpContent& form) {
  std::map<std::string, std::string, std::less<>> parts;
  const std::string boundary = "--" + std::string(TextAfter(form.type, "boundary="));
  const std::string separator = "\r\n" + boundary;
  std::string_view rest = TextAfter(form.bytes, boundary);
  std::size_t partEnd = rest.find(separator);
  while (partEnd != std::string_view::npos) {
    std::string_view part = rest.substr(0, partEnd);
    std::string_view name = TextAfter(part, " name=\"");  // the space excludes filename=
    if (!name.empty()) {
      // A blank line separates a part's headers from its content. The views point into the form,
      // so the map stores copies that outlive it.
      parts.emplace(name.substr(0, name.find('"')), TextAfter(part, "\r\n\r\n"));
    }
    rest.remove_prefix(partEnd + separator.size());
    partEnd = rest.find(separator);
  }
  return parts;
}

// Returns 0 for text that is empty, isn't a number or is out of range, because from_chars then
// leaves the number unchanged. Text such as "nan" does parse, so GetCropRect has to cope with it.
double ParseDouble(std::string_view text) {
  double number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

/// Returns the square in pixels, clamped to the photo. The client may send any numbers, even NaN.
PixelRect GetCropRect(const CropData& crop, const draw::Picture& photo) {
  auto clamp = [](double pixels, int min, int max) {
    // Clamping comes before the cast, since casting a double that doesn't fit into an int is
    // undefined. The maximum is applied last, so it wins if it is less than the minimum.
    return static_cast<int>(std::fmin(std::fmax(pixels, min), max));  // unlike std::clamp, replaces NaN with min
  };
  // The side has to be known first, as it limits x and y. For a photo of 1000 x 600 and a crop of
  // X = 0.5, Y = 0.5, Size = 0.8, the side is 800, reduced to 600; x is 500, reduced to 400; and y
  // is 300, reduced to 0.
  int side = clamp(crop.Size * photo.Width(), MinSide, std::min(photo.Width(), photo.Height()));
  int x = clamp(crop.X * photo.Width(), 0, photo.Width() - side);
  int y = clamp(crop.Y * photo.Height(), 0, photo.Height() - side);
  return {x, y, side, side};
}

class Photos {
 public:
  explicit Photos(Service& service) : _service(service), _database(service.database) {
    _database.Run("create table if not exists pictures (name text, size text, bytes blob, primary key (name, size))");
    // With autoincrement, the id of a deleted photo is not reused, so a late request can't hit a
    // newer photo by mistake. Ids start at 1, which lets RemoveAvatar use 0 for no photo.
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
    _database.Run(  // removes avatars that an older version of the service left behind when their photo was deleted
        "update players set avatar = '' where avatar != '' and not is_made_up "
        "and not exists (select 1 from photos where player = players.id and is_avatar)");
    // These triggers delete the pictures of deleted photos and players, including expired accounts.
    _database.Run(
        "create trigger if not exists photo_removed after delete on photos begin "
        "delete from pictures where name = old.picture; end");
    _database.Run(
        "create trigger if not exists avatar_removed after delete on players begin "
        "delete from pictures where name = old.avatar; end");
    if (!_database.Find<int>("select id from photos limit 1")) {
      // A single transaction keeps a failure from leaving a few photos behind, which would make
      // the check above skip the rest at the next start.
      _database.Transaction([this] { CreateBotPhotos(); });
    }
  }

  /// Returns a picture. The file name selects its size: s.webp, m.webp or l.webp.
  net::Reply ServePicture(std::string_view picture, std::string_view file) {
    // Without a dot, find returns npos and the whole file name counts as the size. The extension
    // isn't compared.
    std::string_view sizeName = file.substr(0, file.find('.'));
    auto size = std::ranges::find(PictureSizes, sizeName, &PictureSize::name);
    if (size == std::end(PictureSizes)) {
      return {.status = 404};
    }
    auto bytes =
        _database.Find<std::string>("select bytes from pictures where name = ? and size = ?", picture, size->name);
    // Default avatars have no rows in the pictures table, so a missing name that starts with "a"
    // is produced from its number, such as 12 for "a12". A missing name that starts with "p"
    // belongs to a deleted picture and gets a 404.
    bool isDefaultAvatar = !bytes && picture.starts_with('a');
    if (isDefaultAvatar) {
      std::int64_t number = Call::ParseNumber(picture.substr(1)) & 0xFFFF;  // never negative
      bytes = _defaultAvatars.GetFile(static_cast<std::size_t>(number), size->maxSide);
    }
    if (!bytes || bytes->empty()) {
      return {.status = 404};
    }
    return {.body = *bytes, .headers = {{"Content-Type", "image/webp"}}};
  }

  // Checks the size in bytes before decoding, and the player's limit before storing, so a rejected
  // upload leaves no rows behind.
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
    int maxPhotos = _service.vips.IsVip(player) ? limits.VipLimit : limits.DefaultLimit;
    int photoCount = _database.Find<int>("select count(*) from photos where player = ?", player).value();
    if (photoCount >= maxPhotos) {
      throw ApiError(Keys::AvatarUnableToUpload);
    }
    PixelRect wholePhoto{0, 0, photo->Width(), photo->Height()};
    std::string picture = Store(*photo, wholePhoto);
    _database.Run("insert into photos (player, picture) values (?, ?)", player, picture);
    // LastId refers to the insert above, so no other insert may come between them.
    return {_service.accounts.picturesUrl + picture, static_cast<int>(_database.LastId())};
  }

  // Crops the "l" size, the largest one kept of an upload. The crop still fits that scaled copy
  // because it consists of fractions, not pixels. A photo that doesn't exist, belongs to somebody
  // else or has no stored bytes leads to the same error.
  data::AvatarUpdateResult SelectAvatar(std::int64_t player, const AvatarChoice& choice) {
    auto bytes = _database.Find<std::string>(
        "select bytes from photos join pictures on name = picture where id = ? and player = ? and size = 'l'",
        choice.PhotoId, player);
    auto photo = bytes ? draw::Picture::Decode(std::as_bytes(std::span(*bytes))) : nullptr;
    if (!photo) {
      throw ApiError(Keys::AvatarDoesNotBelongToPlayer);
    }
    SetAvatar(player, Store(*photo, GetCropRect(choice.CropData, *photo)), choice.PhotoId);
    return {_service.accounts.GetPublicInfo(player).AvatarUrl};
  }

  // The old pictures must be deleted before the update: afterwards, the subquery would find the
  // new name and delete the avatar just stored.
  void SetAvatar(std::int64_t player, const std::string& picture, std::int64_t photo) {
    _database.Transaction([&] {
      // The old avatar is a cropped copy, so this doesn't delete the picture of the photo.
      _database.Run("delete from pictures where name = (select avatar from players where id = ?)", player);
      _database.Run("update players set avatar = ? where id = ?", picture, player);
      // Marks the chosen photo and unmarks the player's others in one step. If the photo is 0,
      // none stays marked.
      _database.Run("update photos set is_avatar = (id = ?) where player = ?", photo, player);
    });
  }

  void RemoveAvatar(std::int64_t player) { SetAvatar(player, /*picture=*/"", /*photo=*/0); }

  // The avatar is a separate copy that would outlive its photo, so it is removed here too.
  // RemoveAvatar starts a transaction within this one, so Transaction must support nesting.
  void Delete(std::int64_t player, std::int64_t photo) {
    _database.Transaction([&] {
      auto isAvatar = _database.Find<bool>("select is_avatar from photos where id = ? and player = ?", photo, player);
      if (!isAvatar.has_value()) {
        throw ApiError(Keys::AvatarDoesNotExist);
      }
      if (isAvatar.value()) {
        RemoveAvatar(player);
      }
      // The id is enough here, because the lookup above has already matched the player. The
      // photo's likes go with it through the cascade, and its pictures through the trigger.
      _database.Run("delete from photos where id = ?", photo);
    });
  }

  void Like(std::int64_t player, std::int64_t photo) {
    if (!_database.Find<int>("select 1 from photos where id = ?", photo)) {
      throw ApiError(Keys::AvatarDoesNotExist);
    }
    // If the last like is from 5000 and the clock shows 5000 or, after being set back, 4000, the
    // new like gets 5001.
    auto lastTime = _database.Find<std::int64_t>("select max(time) from likes where photo = ?", photo).value_or(0);
    // Likes of a photo are paginated by timestamp, so no two can have the same.
    std::int64_t time = std::max(_service.settings.NowMilliseconds(), lastTime + 1);
    // The primary key allows one like per player and photo. A repeated like changes no row, so it
    // keeps its old time and is reported as an error.
    bool isNew = _database.Run("insert or ignore into likes values (?, ?, ?)", photo, player, time) > 0;
    if (!isNew) {
      throw ApiError(Keys::AvatarLikeDoesNotSet);
    }
  }

  void Unlike(std::int64_t player, std::int64_t photo) {
    bool existed = _database.Run("delete from likes where player = ? and photo = ?", player, photo) > 0;
    if (!existed) {
      throw ApiError(Keys::AvatarLikeDoesNotRemoved);
    }
  }

  /// Returns the newest likes, or those before the timestamp `before`.
  data::PhotoLikesResponse GetLikes(std::int64_t photo, std::int64_t count, std::optional<std::int64_t> before = {}) {
    constexpr std::int64_t MaxPageSize = 100;
    auto rows = _database.Get<std::int64_t, std::int64_t>(
        "select player, time from likes where photo = ?1 and (?2 is null or time < ?2) order by time desc limit ?3",
        photo, before, std::clamp<std::int64_t>(count, 1, MaxPageSize));
    data::PhotoLikesResponse response;
    for (auto [player, time] : rows) {
      response.Likes.push_back({_service.accounts.GetPublicInfo(player), time});
    }
    return response;
  }

 private:
  /// Doesn't use SQL's random(), because tests need the same numbers in each run.
  void CreateBotPhotos() {
    constexpr int MaxPhotosPerBot = 4;
    core::Random random;
    for (int bot = 1; bot <= Accounts::BotCount; ++bot) {
      for (int photos = random.Integer(0, MaxPhotosPerBot + 1); photos > 0; --photos) {
        // Just the name is stored, without any bytes: ServePicture produces the image on request.
        std::string picture = DefaultAvatars::NameOf(random.Integer(0, 1000));
        _database.Run("insert into photos (player, picture) values (?, ?)", bot, picture);
        AddBotLikes(_database.LastId(), random);
      }
    }
  }

  // Makes eight attempts, but a photo may end up with fewer likes, because a bot drawn twice for
  // it is ignored the second time. A bot may also like its own photo.
  void AddBotLikes(std::int64_t photo, core::Random& random) {
    constexpr int MaxLikes = 8;
    constexpr int MaxAge = 1'000'000'000;  // in milliseconds
    for (int i = 0; i < MaxLikes; ++i) {
      _database.Run("insert or ignore into likes values (?, ?, ?)", photo, random.Integer(1, Accounts::BotCount + 1),
                    _service.settings.NowMilliseconds() - random.Integer(0, MaxAge));
    }
  }

  // Each call creates a new name and stores every size under it. Pictures are replaced by storing
  // new ones, so the bytes behind a name don't change while it exists.
  std::string Store(const draw::Picture& picture, const PixelRect& part) {
    std::string name = "p" + core::NewId();  // names of default avatars start with "a"
    for (const PictureSize& size : PictureSizes) {
      _database.Run("insert into pictures values (?, ?, ?)", name, size.name, EncodeWebP(picture, part, size.maxSide));
    }
    return name;
  }

  Service& _service;
  Database& _database;
  DefaultAvatars _defaultAvatars;
};

}  // namespace

void AddPhotoRoutes(Service& service) {
  // Each handler that uses this object holds a copy of the pointer, which keeps it alive after
  // this function returns. It refers to the service, which must outlive the handlers.
  auto photos = std::make_shared<Photos>(service);
  Api& api = service.api;
  Database& database = service.database;

  api.AddAtRoot("GET /pictures/{}/{}", PublicRoute, [=](const Call& call) {
    return photos->ServePicture(/*picture=*/call.pathParameters[0], /*file=*/call.pathParameters[1]);
  });
  api.Add("POST /avatars/addPhoto", UploadRoute,
          [=](const Call& call) { return photos->Add(call.player, ReadForm(call.Content())["photo"]); });
  api.Add("POST /avatars/changeAvatar", UploadRoute, [=](const Call& call) {
    auto form = ReadForm(call.Content());
    CropData crop{ParseDouble(form["cropData.x"]), ParseDouble(form["cropData.y"]), ParseDouble(form["cropData.size"])};
    // The upload becomes an ordinary photo first, so it counts towards the player's limit and
    // stays after the avatar changes. If Add throws, the old avatar remains. A missing crop size
    // is read as 0, which GetCropRect raises to the minimum side.
    return photos->SelectAvatar(call.player, {photos->Add(call.player, form["avatar"]).PhotoId, crop});
  });
  api.Add("POST /avatars/selectAvatar",
          [=](const Call& call, const AvatarChoice& choice) { return photos->SelectAvatar(call.player, choice); });
  api.Add("POST /avatars/deleteAvatar", [=](const Call& call) { photos->RemoveAvatar(call.player); });
  api.Add("POST /avatars/deletePhoto",
          [=](const Call& call) { photos->Delete(call.player, call.GetNumber("photoId")); });

  api.Add("POST /avatars/likes/set", [=](const Call& call) { photos->Like(call.player, call.GetNumber("avatarId")); });
  api.Add("POST /avatars/likes/remove",
          [=](const Call& call) { photos->Unlike(call.player, call.GetNumber("avatarId")); });
  api.Add("GET /avatars/likes/photo", [=](const Call& call) {
    return photos->GetLikes(call.GetNumber("photoId"), call.GetNumber("count"), call.FindNumber("lastLikeTimestamp"));
  });
  api.Add("GET /avatars/likes/preview", [=, &database](const Call& call) {
    data::PhotosLikesPreviewResponse response;
    for (auto [photo] :
         database.Get<std::int64_t>("select id from photos where player = ?", call.GetNumber("playerId"))) {
      data::PhotoLikesPreview& preview = response.Previews.emplace_back();
      preview.PhotoId = static_cast<int>(photo);
      // The players can be moved out because the response is a temporary, which the loop keeps
      // alive until it ends. Photos without likes still get a preview with an empty list.
      for (data::PhotoLikeResponse& like : photos->GetLikes(photo, 3).Likes) {
        preview.LikedPlayers.push_back(std::move(like.Player));
      }
    }
    return response;
  });
}

}  // namespace service
