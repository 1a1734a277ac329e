#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct AvatarUpdateResult;
struct PhotoLikesResponse;
struct PhotosLikesPreviewResponse;
struct UploadImageResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;
class SocialServerMethods;

/// A square crop of a photo, in fractions of the photo's width and height.
struct AvatarCropData {
  float X = 0;
  float Y = 0;
  float Size = 1;

  JSON(Named("x", X), Named("y", Y), Named("size", Size))
};

/// Manages the player's photos and avatar, and likes for the photos of all players.
class AvatarsServerMethods : public Service {
 public:
  // `avatarData` and `photoData` are the contents of an image file. `lastKnownAvatar` and `lastKnownPhotoId` are the
  // values before the call. If the response is lost, comparing them with the profile shows whether the call succeeded.

  Task<RequestResultOf<data::AvatarUpdateResult>> ChangeAvatarAsync(std::string avatarData, AvatarCropData cropData,
                                                                    std::string lastKnownAvatar,
                                                                    net::UploadProgress uploadProgress = {});
  Task<RequestResultOf<data::AvatarUpdateResult>> SelectAvatarAsync(int photoId, AvatarCropData cropData,
                                                                    std::string lastKnownAvatar);
  Task<RequestResultOf<data::UploadImageResponse>> AddPhotoAsync(std::string photoData, int lastKnownPhotoId,
                                                                 net::UploadProgress uploadProgress = {});

  Task<RequestResult> DeletePhotoAsync(int photoId);
  Task<RequestResult> SetAvatarLikeAsync(int avatarId);
  Task<RequestResult> RemoveAvatarLikeAsync(int avatarId);
  Task<RequestResultOf<data::PhotoLikesResponse>> GetPhotoLikes(int photoId, int count,
                                                                std::optional<std::int64_t> lastLikeTimestamp = {},
                                                                CancellationToken token = {});
  Task<RequestResultOf<data::PhotosLikesPreviewResponse>> GetPhotosLikesPreview(std::int64_t playerId,
                                                                                CancellationToken token = {});
  Task<RequestResult> DeleteAvatarAsync();

 private:
  Task<RequestResultOf<data::AvatarUpdateResult>> FindNewAvatar(std::string lastKnownAvatar);
  Task<RequestResultOf<data::UploadImageResponse>> FindNewPhoto(int lastKnownPhotoId);

  Inject<AuthorizedRestService> _rest;
  Inject<SocialServerMethods> _socialServer;
};

}  // namespace client
