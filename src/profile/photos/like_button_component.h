#pragma once

#include "engine/ui/controls.h"
#include "photos_service.h"
#include "util/rate_limiter.h"

namespace client {

class SoundsAndVibrations;

/// Tells how many like a photo, and whether the player does. A tap changes that.
class LikeButtonComponent : public Component {
 public:
  LikeButtonComponent();

  /// `isAtOnce` shows a photo after another one, of which nothing is to be seen moving.
  void SetValue(SharedPhoto photo, bool isAtOnce = false);

  /// Never takes a like back.
  void SetLike();

  void OnEnable() override { UpdateState(true); }

 private:
  void ToggleLike();
  Task<> Send(bool isLiked);
  void UpdateState(bool isAtOnce);

  Inject<PhotosService> _photos;
  Inject<SoundsAndVibrations> _sounds;
  Child<Text> _likesCountText{"likesCount"};
  Child<Button> _likeButton{"like"};
  Child<Animator> _likeAnimator{"animator"};
  Setting<bool> _preserveLikesCountWhenZero{"preservesZero"};
  RateLimiter _likeRateLimiter{1};
  SharedPhoto _photo;
};

}  // namespace client
