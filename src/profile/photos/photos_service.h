#pragma once

#include <map>

#include "client.h"
#include "data/avatars.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

namespace client {

class AnalService;
class AvatarsServerMethods;

/// A photo that several views share, so that all of them show its changes.
using SharedPhoto = std::shared_ptr<data::ProfilePhoto>;

/// Likes photos, and loads the players who like them.
class PhotosService : public Service {
 public:
  /// Raised when the player likes or unlikes a photo, and when such a change is reverted because the request failed.
  Event<SharedPhoto> LikeChanged;

  /// Updates `photo` immediately, and reverts the change if the request fails. The request continues even if the photo
  /// is no longer shown.
  Task<> SetLiked(SharedPhoto photo, bool isLiked);

  /// Returns a page of likes. For the next page, pass the timestamp of the last like.
  Task<OperationResultOf<data::PhotoLikesResponse>> GetPhotoLikes(int photoId, int count,
                                                                  std::optional<std::int64_t> lastLikeTimestamp = {},
                                                                  CancellationToken token = {});

  /// For each photo of a player, returns some of the players who like it.
  Task<OperationResultOf<data::PhotosLikesPreviewResponse>> GetPlayerPhotosLikesPreview(std::int64_t playerId,
                                                                                        CancellationToken token = {});

 private:
  /// The running requests to like or unlike a photo.
  struct PendingLike {
    int requestCount = 0;
    bool isLikedOnServer = false;  // according to the last response
  };

  void ApplyLike(const SharedPhoto& photo, bool isLiked);

  std::map<int, PendingLike> _pendingLikes;  // by photo id
  Inject<AvatarsServerMethods> _avatars;
  Inject<AnalService> _analytics;
};

}  // namespace client
