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

/// The square that is cut out of a photo, as shares of its width and height.
struct AvatarCropData {
  float X = 0;
  float Y = 0;
  float Size = 1;

  JSON(Named("x", X), Named("y", Y), Named("size", Size))
};

/// The photos of the player, and who likes them.
class AvatarsServerMethods : public Service {
 public:
  // Pictures are a file's bytes. By the avatar or the newest photo that was there before one knows the new one.

  Task<RequestResultOf<data::AvatarUpdateResult>> ChangeAvatarAsync(std::string avatarData, AvatarCropData cropData,
                                                                    std::string avatarBefore);
  Task<RequestResultOf<data::AvatarUpdateResult>> SelectAvatarAsync(int photoId, AvatarCropData cropData,
                                                                    std::string avatarBefore);
  Task<RequestResultOf<data::UploadImageResponse>> AddPhotoAsync(std::string photoData, int newestBefore);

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
  Task<RequestResultOf<data::AvatarUpdateResult>> FindAvatar(std::string before);
  Task<RequestResultOf<data::UploadImageResponse>> FindPhoto(int newestBefore);

  Inject<AuthorizedRestService> _rest;
  Inject<SocialServerMethods> _profiles;
};

}  // namespace client
