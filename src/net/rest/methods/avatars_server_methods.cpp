#include "avatars_server_methods.h"

#include "data/player_profile.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "social_server_methods.h"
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
                                                                                        std::string avatarBefore,
                                                                                        net::SentShare sentShare) {
  std::vector<net::FormPart> form{{"avatar", std::move(avatarData), "avatar.png", std::move(sentShare)},
                                  {"cropData.x", AsBody(cropData.X)},
                                  {"cropData.y", AsBody(cropData.Y)},
                                  {"cropData.size", AsBody(cropData.Size)}};
  return _rest->DoOnce<data::AvatarUpdateResult>(
      {.url = "/avatars/changeAvatar", .form = std::move(form), .shown = avatarBefore},
      [=, this] { return FindAvatar(avatarBefore); });
}

Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::SelectAvatarAsync(int photoId,
                                                                                        AvatarCropData cropData,
                                                                                        std::string avatarBefore) {
  return _rest->DoOnce<data::AvatarUpdateResult>(
      {.url = "/avatars/selectAvatar", .body = AsBody(Selection{photoId, cropData}), .shown = avatarBefore},
      [=, this] { return FindAvatar(avatarBefore); });
}

/// Each avatar has an address of its own.
Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::FindAvatar(std::string before) {
  std::optional<data::PlayerProfileSchema> profile = co_await _profiles->GetSelfProfile();
  if (!profile) {
    co_return RequestResult::CreateTimeout();
  }
  if (profile->AvatarUrl.empty() || profile->AvatarUrl == before) {
    co_return NotDone();
  }
  co_return RequestResultOf<data::AvatarUpdateResult>::CreateSuccess({profile->AvatarUrl});
}

Task<RequestResultOf<data::UploadImageResponse>> AvatarsServerMethods::AddPhotoAsync(std::string photoData,
                                                                                     int newestBefore,
                                                                                     net::SentShare sentShare) {
  std::vector<net::FormPart> form{{"photo", std::move(photoData), "photo.jpeg", std::move(sentShare)}};
  return _rest->DoOnce<data::UploadImageResponse>(
      {.url = "/avatars/addPhoto", .form = std::move(form), .shown = std::to_string(newestBefore)},
      [=, this] { return FindPhoto(newestBefore); });
}

Task<RequestResultOf<data::UploadImageResponse>> AvatarsServerMethods::FindPhoto(int newestBefore) {
  std::optional<data::PlayerProfileSchema> profile = co_await _profiles->GetSelfProfile();
  if (!profile) {
    co_return RequestResult::CreateTimeout();
  }
  auto newest = std::ranges::max_element(profile->Photos, {}, &data::ProfilePhoto::Id);
  if (newest == profile->Photos.end() || newest->Id <= newestBefore) {
    co_return NotDone();
  }
  co_return RequestResultOf<data::UploadImageResponse>::CreateSuccess({newest->PhotoUrl, newest->Id});
}

Task<RequestResult> AvatarsServerMethods::DeletePhotoAsync(int photoId) {
  return _rest->Ensure(
      {.url = Path("/avatars/deletePhoto").With("photoId", photoId), .doneKeys = {ResultKeys::AvatarDoesNotExist}});
}

Task<RequestResult> AvatarsServerMethods::SetAvatarLikeAsync(int avatarId) {
  return _rest->Ensure({.url = Path("/avatars/likes/set").With("avatarId", avatarId),
                        .doneKeys = {ResultKeys::AvatarLikeDoesNotSet},
                        .matter = "like " + std::to_string(avatarId)});
}

Task<RequestResult> AvatarsServerMethods::RemoveAvatarLikeAsync(int avatarId) {
  return _rest->Ensure({.url = Path("/avatars/likes/remove").With("avatarId", avatarId),
                        .doneKeys = {ResultKeys::AvatarLikeDoesNotRemoved},
                        .matter = "like " + std::to_string(avatarId)});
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

Task<RequestResult> AvatarsServerMethods::DeleteAvatarAsync() {
  return _rest->Ensure({.url = "/avatars/deleteAvatar", .doneKeys = {ResultKeys::AvatarDoesNotExist}});
}

}  // namespace client
