/*
 * Shows a like at once, before the server answers, and settles it when the last open request for
 * that photo ends. Overlapping requests share one entry in _pendingLikes, keyed by photo Id. The
 * two queries at the end only pass on the response and whether it succeeded.
 */
#include "photos_service.h"

#include "net/rest/methods/avatars_server_methods.h"
#include "services/analytics/anal_service.h"

namespace client {

Task<> PhotosService::SetLiked(SharedPhoto photo, bool isLiked) {
  if (photo->IsLiked == isLiked) {
    co_return;
  }
  auto [entry, isFirstRequest] = _pendingLikes.try_emplace(photo->Id);
  PendingLike& pendingLike = entry->second;
  // Later requests find IsLiked already changed by ApplyLike, so only the first can take it as the
  // server's state.
  if (isFirstRequest) {
    pendingLike.isLikedOnServer = photo->IsLiked;
  }
  ++pendingLike.requestCount;
  ApplyLike(photo, isLiked);
  RequestResult result =
      co_await (isLiked ? _avatars->SetAvatarLikeAsync(photo->Id) : _avatars->RemoveAvatarLikeAsync(photo->Id));
  if (result.Success()) {
    pendingLike.isLikedOnServer = isLiked;
  }
  --pendingLike.requestCount;
  if (pendingLike.requestCount == 0) {  // otherwise, a later request determines the result
    // If a photo with 4 likes is liked and quickly unliked, it shows 5, then 4. If only the unlike
    // fails, this restores 5.
    ApplyLike(photo, pendingLike.isLikedOnServer);
    _pendingLikes.erase(photo->Id);
  }
  if (result.Success() && isLiked) {
    _analytics->LogLike();
  }
}

void PhotosService::ApplyLike(const SharedPhoto& photo, bool isLiked) {
  // Keeps Likes from being counted twice when the settled state is already shown.
  if (photo->IsLiked != isLiked) {
    photo->IsLiked = isLiked;
    photo->Likes += isLiked ? 1 : -1;
    LikeChanged.Raise(photo);
  }
}

Task<OperationResultOf<data::PhotoLikesResponse>> PhotosService::GetPhotoLikes(
    int photoId, int count, std::optional<std::int64_t> lastLikeTimestamp, CancellationToken token) {
  auto result = co_await _avatars->GetPhotoLikes(photoId, count, lastLikeTimestamp, token);
  co_return {{.Success = result.Success()}, std::move(result.Item)};
}

Task<OperationResultOf<data::PhotosLikesPreviewResponse>> PhotosService::GetPlayerPhotosLikesPreview(
    std::int64_t playerId, CancellationToken token) {
  auto result = co_await _avatars->GetPhotosLikesPreview(playerId, token);
  co_return {{.Success = result.Success()}, std::move(result.Item)};
}

}  // namespace client
