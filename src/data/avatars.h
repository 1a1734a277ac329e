#pragma once

#include "player.h"

namespace data {

inline constexpr std::size_t MaxPhotoBytesSize = 1'048'576;

/// A photo in a player's gallery.
struct ProfilePhoto {
  int Id = 0;
  std::string PhotoUrl;  // base URL; the client appends the size
  int Likes = 0;
  bool IsLiked = false;  // by the local player

  JSON(Id, PhotoUrl, Likes, IsLiked)
};

/// The maximum number of photos in a gallery.
struct PhotosProfileLimit {
  int DefaultLimit = 0;
  int VipLimit = 0;

  JSON(DefaultLimit, VipLimit)
};

struct UploadImageResponse {
  std::string BaseUrl;
  int PhotoId = 0;

  JSON(BaseUrl, PhotoId)
};

struct AvatarUpdateResult {
  std::string AvatarBaseUrl;

  JSON(AvatarBaseUrl)
};

struct PhotoLikeResponse {
  PlayerPublic Player;
  std::int64_t LikeTimestamp = 0;  // cursor for the next page

  JSON(Player, LikeTimestamp)
};

struct PhotoLikesResponse {
  std::vector<PhotoLikeResponse> Likes;

  JSON(Likes)
};

struct PhotoLikesPreview {
  int PhotoId = 0;
  std::vector<PlayerPublic> LikedPlayers;

  JSON(PhotoId, LikedPlayers)
};

struct PhotosLikesPreviewResponse {
  std::vector<PhotoLikesPreview> Previews;

  JSON(Previews)
};

}  // namespace data
