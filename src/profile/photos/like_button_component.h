#pragma once

#include "engine/ui/controls.h"
#include "photos_service.h"
#include "util/rate_limiter.h"

namespace client {

class SoundsAndVibrations;

/// Shows how many players like a photo, and whether the local player is one of them. A tap adds or removes the local
/// player's like.
class LikeButtonComponent : public Component {
 public:
  LikeButtonComponent();

  /// `isImmediate` skips the animation, for example when another photo is shown.
  void SetValue(SharedPhoto photo, bool isImmediate = false);

  /// Likes the photo after a double tap, for which TapEffect plays the sound. Does nothing if the player already likes
  /// the photo.
  void SetLike();

  void OnEnable() override { UpdateState(/*isImmediate=*/true); }

 private:
  void ToggleLike();
  Task<> Send(bool isLiked);
  void UpdateState(bool isImmediate);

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
