#pragma once

#include <map>

#include "client.h"
#include "data/avatars.h"
#include "engine/core/scope.h"
#include "util/operation_result.h"

namespace client {

class AnalService;
class AvatarsServerMethods;

/// A photo that several views show at the same time. What changes, changes for all of them.
using SharedPhoto = std::shared_ptr<data::ProfilePhoto>;

/// Knows who likes which photo.
class PhotosService : public Service {
 public:
  /// The player has begun or ceased to like it, or the server doesn't want that.
  Event<SharedPhoto> LikeChanged;

  /// Shows at once what the player thinks of a photo, and takes it back if the server refuses. It goes on when nobody
  /// looks at the photo any more.
  Task<> SetLiked(SharedPhoto photo, bool isLiked);

  /// A page of those who like it. The next one begins after the time of the last like.
  Task<OperationResultOf<data::PhotoLikesResponse>> GetPhotoLikes(int photoId, int count,
                                                                  std::optional<std::int64_t> lastLikeTimestamp = {},
                                                                  CancellationToken token = {});

  /// Some of them for each photo of a player.
  Task<OperationResultOf<data::PhotosLikesPreviewResponse>> GetPlayerPhotosLikesPreview(std::int64_t playerId,
                                                                                        CancellationToken token = {});

 private:
  /// What is not decided yet.
  struct Wishes {
    int count = 0;
    bool isLiked = false;  // as far as the server is known to have it
  };

  void Show(const SharedPhoto& photo, bool isLiked);

  std::map<int, Wishes> _wishes;  // by the photo
  Inject<AvatarsServerMethods> _avatars;
  Inject<AnalService> _analService;
};

}  // namespace client
