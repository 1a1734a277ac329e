/*
 * Changes the player's avatar and photos, and reads and changes likes. Uploads and avatar
 * selection go through SendOnceOrFindOutcome: if the outcome is unclear, a callback loads the
 * player's own profile from SocialServerMethods and compares it with the state before the call.
 * Callers must therefore read that state before they start the change. Deletions and likes go
 * through SendIdempotent instead, and name the error which shows that the change is already in
 * place.
 */
#include "avatars_server_methods.h"

#include "data/player_profile.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "social_server_methods.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// A request to use a photo as the avatar.
struct SelectAvatarRequest {
  int PhotoId = 0;
  AvatarCropData CropData;

  JSON(PhotoId, CropData)
};

}  // namespace

Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::ChangeAvatarAsync(
    std::string avatarData, AvatarCropData cropData, std::string lastKnownAvatar, net::UploadProgress uploadProgress) {
  // The parts of a form are a flat list, so the crop is sent as three text parts with dotted
  // names. Only the image has a file name and reports progress.
  std::vector<net::FormPart> form{{"avatar", std::move(avatarData), "avatar.png", std::move(uploadProgress)},
                                  {"cropData.x", ToJsonBody(cropData.X)},
                                  {"cropData.y", ToJsonBody(cropData.Y)},
                                  {"cropData.size", ToJsonBody(cropData.Size)}};
  // The callback may run long after this method has returned, because the method is not a
  // coroutine and its parameters do not outlive it. The lambda must therefore copy
  // `lastKnownAvatar` and not refer to it.
  return _rest->SendOnceOrFindOutcome<data::AvatarUpdateResult>(
      {.url = "/avatars/changeAvatar", .form = std::move(form), .stateBeforeCall = lastKnownAvatar},
      [=, this] { return FindNewAvatar(lastKnownAvatar); });
}

// Sends only the id and the crop, because the photo is already on the server. FindNewAvatar looks
// at nothing but the avatar's URL, so it works for this call as well as for an upload.
Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::SelectAvatarAsync(int photoId,
                                                                                        AvatarCropData cropData,
                                                                                        std::string lastKnownAvatar) {
  return _rest->SendOnceOrFindOutcome<data::AvatarUpdateResult>(
      {.url = "/avatars/selectAvatar",
       .body = ToJsonBody(SelectAvatarRequest{photoId, cropData}),
       .stateBeforeCall = lastKnownAvatar},
      [=, this] { return FindNewAvatar(lastKnownAvatar); });
}

/// Finds out whether the avatar was changed although the response was lost. Each avatar has a different URL, so the URL
/// shows whether it is new.
Task<RequestResultOf<data::AvatarUpdateResult>> AvatarsServerMethods::FindNewAvatar(std::string lastKnownAvatar) {
  std::optional<data::PlayerProfileSchema> profile = co_await _socialServer->GetSelfProfile();
  if (!profile) {
    // Without the profile, the change may or may not have been made, so this must not be reported
    // as ChangeNotMadeError.
    co_return OutcomeUnknownError();
  }
  // If the last known avatar is "a.png", a profile with "b.png" means success, while "a.png" or no
  // avatar at all means that the change was not made.
  if (profile->AvatarUrl.empty() || profile->AvatarUrl == lastKnownAvatar) {
    co_return ChangeNotMadeError();
  }
  co_return RequestResultOf<data::AvatarUpdateResult>::CreateSuccess({profile->AvatarUrl});
}

Task<RequestResultOf<data::UploadImageResponse>> AvatarsServerMethods::AddPhotoAsync(
    std::string photoData, int lastKnownPhotoId, net::UploadProgress uploadProgress) {
  std::vector<net::FormPart> form{{"photo", std::move(photoData), "photo.jpeg", std::move(uploadProgress)}};
  // Photos are compared by id instead of URL. The id is converted because `stateBeforeCall` is
  // text.
  return _rest->SendOnceOrFindOutcome<data::UploadImageResponse>(
      {.url = "/avatars/addPhoto", .form = std::move(form), .stateBeforeCall = std::to_string(lastKnownPhotoId)},
      [=, this] { return FindNewPhoto(lastKnownPhotoId); });
}

// Relies on new photos getting higher ids than old ones. With a `lastKnownPhotoId` of 7, the
// photos 5, 9 and 7 give photo 9, while 5 and 7 alone give ChangeNotMadeError.
Task<RequestResultOf<data::UploadImageResponse>> AvatarsServerMethods::FindNewPhoto(int lastKnownPhotoId) {
  std::optional<data::PlayerProfileSchema> profile = co_await _socialServer->GetSelfProfile();
  if (!profile) {
    co_return OutcomeUnknownError();
  }
  auto newestPhoto = std::ranges::max_element(profile->Photos, {}, &data::ProfilePhoto::Id);
  // For a player without photos, max_element returns end(), which must be ruled out before `Id` is
  // read.
  if (newestPhoto == profile->Photos.end() || newestPhoto->Id <= lastKnownPhotoId) {
    co_return ChangeNotMadeError();
  }
  co_return RequestResultOf<data::UploadImageResponse>::CreateSuccess({newestPhoto->PhotoUrl, newestPhoto->Id});
}

// A missing photo is reported with the same error as a missing avatar. It counts as "already
// done", because a repeated request may find the photo gone.
Task<RequestResult> AvatarsServerMethods::DeletePhotoAsync(int photoId) {
  return _rest->SendIdempotent({.url = Path("/avatars/deletePhoto").With("photoId", photoId),
                                .alreadyDoneErrors = {ResultKeys::AvatarDoesNotExist}});
}

// Uses the same key as RemoveAvatarLikeAsync, such as "like 42" for avatar 42. Opposite calls for
// one avatar thus belong together, while other avatars have their own keys.
Task<RequestResult> AvatarsServerMethods::SetAvatarLikeAsync(int avatarId) {
  return _rest->SendIdempotent({.url = Path("/avatars/likes/set").With("avatarId", avatarId),
                                .alreadyDoneErrors = {ResultKeys::AvatarLikeDoesNotSet},  // already liked
                                .coalescingKey = "like " + std::to_string(avatarId)});
}

// The key must stay identical to the one in SetAvatarLikeAsync, or the two calls would no longer
// be linked.
Task<RequestResult> AvatarsServerMethods::RemoveAvatarLikeAsync(int avatarId) {
  return _rest->SendIdempotent({.url = Path("/avatars/likes/remove").With("avatarId", avatarId),
                                .alreadyDoneErrors = {ResultKeys::AvatarLikeDoesNotRemoved},  // not liked any more
                                .coalescingKey = "like " + std::to_string(avatarId)});
}

Task<RequestResultOf<data::PhotoLikesResponse>> AvatarsServerMethods::GetPhotoLikes(
    int photoId, int count, std::optional<std::int64_t> lastLikeTimestamp, CancellationToken token) {
  // The server expects this parameter even if it is empty.
  std::string lastTimestamp = lastLikeTimestamp ? std::to_string(*lastLikeTimestamp) : "";
  Path path = Path("/avatars/likes/photo").With("photoId", photoId).With("count", count);
  return _rest->Get<data::PhotoLikesResponse>(path.With("lastLikeTimestamp", lastTimestamp), token);
}

Task<RequestResultOf<data::PhotosLikesPreviewResponse>> AvatarsServerMethods::GetPhotosLikesPreview(
    std::int64_t playerId, CancellationToken token) {
  return _rest->Get<data::PhotosLikesPreviewResponse>(Path("/avatars/likes/preview").With("playerId", playerId), token);
}

// Succeeds as well if there is no avatar to delete.
Task<RequestResult> AvatarsServerMethods::DeleteAvatarAsync() {
  return _rest->SendIdempotent({.url = "/avatars/deleteAvatar", .alreadyDoneErrors = {ResultKeys::AvatarDoesNotExist}});
}

}  // namespace client
