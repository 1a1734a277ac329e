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
  /// `avatarData` is a picture in a file's bytes.
  Task<RequestResultOf<data::AvatarUpdateResult>> ChangeAvatarAsync(std::string avatarData, AvatarCropData cropData,
                                                                    net::SentShare sentShare = {});
  Task<RequestResultOf<data::UploadImageResponse>> AddPhotoAsync(
      std::string photoData, std::function<Task<RequestResultOf<data::UploadImageResponse>>()> find,
      net::SentShare sentShare = {});
  Task<RequestResult> DeletePhotoAsync(int photoId, CancellationToken token = {});
  Task<RequestResultOf<data::AvatarUpdateResult>> SelectAvatarAsync(int photoId, AvatarCropData cropData,
                                                                    CancellationToken token = {});
  Task<RequestResult> SetAvatarLikeAsync(int avatarId, CancellationToken token = {});
  Task<RequestResult> RemoveAvatarLikeAsync(int avatarId, CancellationToken token = {});
  Task<RequestResultOf<data::PhotoLikesResponse>> GetPhotoLikes(int photoId, int count,
                                                                std::optional<std::int64_t> lastLikeTimestamp = {},
                                                                CancellationToken token = {});
  Task<RequestResultOf<data::PhotosLikesPreviewResponse>> GetPhotosLikesPreview(std::int64_t playerId,
                                                                                CancellationToken token = {});
  Task<RequestResult> DeleteAvatarAsync(CancellationToken token = {});

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
