#include "avatars_server_methods.h"

#include "data/avatars.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// A photo that becomes the avatar.
struct Selection {
  int PhotoId = 0;
  AvatarCropData CropData;

  JSON(PhotoId, CropData)
};

}  // namespace

Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::ChangeAvatarAsync(std::string avatarData,
                                                                                        AvatarCropData cropData,
                                                                                        net::SentShare sentShare) {
  std::vector<net::FormPart> form{{"avatar", std::move(avatarData), "avatar.png", std::move(sentShare)},
                                  {"cropData.x", Body(cropData.X)},
                                  {"cropData.y", Body(cropData.Y)},
                                  {"cropData.size", Body(cropData.Size)}};
  return _rest->PostFormData<data::AvatarUpdateResult>("/avatars/changeAvatar", std::move(form));
}

Task<RequestResultOf<data::UploadImageResponse>> AvatarsServerMethods::AddPhotoAsync(
    std::string photoData, std::function<Task<RequestResultOf<data::UploadImageResponse>>()> find,
    net::SentShare sentShare) {
  std::vector<net::FormPart> form{{"photo", std::move(photoData), "photo.jpeg", std::move(sentShare)}};
  return _rest->DoOnce<data::UploadImageResponse>({.url = "/avatars/addPhoto", .form = std::move(form)},
                                                  std::move(find));
}

Task<RequestResult> AvatarsServerMethods::DeletePhotoAsync(int photoId, CancellationToken) {
  return _rest->Ensure(Path("/avatars/deletePhoto").With("photoId", photoId), {ResultKeys::AvatarDoesNotExist});
}

Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::SelectAvatarAsync(int photoId,
                                                                                        AvatarCropData cropData,
                                                                                        CancellationToken token) {
  return _rest->Post<data::AvatarUpdateResult>("/avatars/selectAvatar", Body(Selection{photoId, cropData}), token);
}

Task<RequestResult> AvatarsServerMethods::SetAvatarLikeAsync(int avatarId, CancellationToken) {
  return _rest->Ensure(Path("/avatars/likes/set").With("avatarId", avatarId), {ResultKeys::AvatarLikeDoesNotSet});
}

Task<RequestResult> AvatarsServerMethods::RemoveAvatarLikeAsync(int avatarId, CancellationToken) {
  return _rest->Ensure(Path("/avatars/likes/remove").With("avatarId", avatarId), {ResultKeys::AvatarLikeDoesNotRemoved});
}

Task<RequestResultOf<data::PhotoLikesResponse>> AvatarsServerMethods::GetPhotoLikes(
    int photoId, int count, std::optional<std::int64_t> lastLikeTimestamp, CancellationToken token) {
  std::string last = lastLikeTimestamp ? std::to_string(*lastLikeTimestamp) : "";
  Path path = Path("/avatars/likes/photo").With("photoId", photoId).With("count", count);
  return _rest->Get<data::PhotoLikesResponse>(path.With("lastLikeTimestamp", last), token);
}

Task<RequestResultOf<data::PhotosLikesPreviewResponse>> AvatarsServerMethods::GetPhotosLikesPreview(
    std::int64_t playerId, CancellationToken token) {
  return _rest->Get<data::PhotosLikesPreviewResponse>(Path("/avatars/likes/preview").With("playerId", playerId), token);
}

Task<RequestResult> AvatarsServerMethods::DeleteAvatarAsync(CancellationToken) {
  return _rest->Ensure("/avatars/deleteAvatar");
}

}  // namespace client
