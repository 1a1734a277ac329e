/*
 * Keeps a like button in step with the photo it was given. Taps and double taps both end in
 * Send(), which blocks the button while the request runs. Send() doesn't update the display
 * itself: that happens when the photos service raises LikeChanged for this photo.
 */
#include "like_button_component.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "util/text_helper.h"

namespace client {

LikeButtonComponent::LikeButtonComponent() {
  _likeButton->Clicked.Add(this, &LikeButtonComponent::ToggleLike);
  _photos->LikeChanged.Add(this, [this](const SharedPhoto& photo) {
    if (photo == _photo) {
      UpdateState(/*isImmediate=*/false);
    }
  });
}

void LikeButtonComponent::SetValue(SharedPhoto photo, bool isImmediate) {
  if (_photo && _photo->Id != photo->Id) {  // the rate limit applies to each photo separately
    _likeButton->SetInteractable(true);
    _likeRateLimiter.Reset();
  }
  _photo = std::move(photo);
  UpdateState(isImmediate);
}

void LikeButtonComponent::ToggleLike() {
  if (!_photo || !_likeRateLimiter.CanPerformAction()) {
    return;
  }
  bool shouldLike = !_photo->IsLiked;
  if (shouldLike) {
    _sounds->VibrateBriefly(device::VibrationStyle::Success);
    _sounds->Play(SoundType::PhotoViewOnAddLikeToPhoto);
  } else {
    _sounds->Play(SoundType::GeneralButton);
  }
  Start(Send(shouldLike));
}

void LikeButtonComponent::SetLike() {
  // A double tap doesn't go through the button, so the button's disabled state has to be checked
  // here.
  if (_photo && _likeButton->IsInteractable() && _likeRateLimiter.CanPerformAction()) {
    Start(Send(/*isLiked=*/true));
  }
}

/// Disables the button until the server has responded. The rate limiter then blocks it a little longer.
Task<> LikeButtonComponent::Send(bool isLiked) {
  // SetValue() may switch to another photo during the request. It has then already enabled the
  // button and reset the limiter, and this response must not block the new photo.
  int photoId = _photo->Id;
  _likeButton->SetInteractable(false);
  co_await _photos->SetLiked(_photo, isLiked);
  if (_photo->Id == photoId) {
    _likeButton->SetInteractable(true);
    _likeRateLimiter.ForceCapturePerformAction();
  }
}

void LikeButtonComponent::UpdateState(bool isImmediate) {
  // OnEnable() may run before a photo has been set.
  if (!_photo) {
    return;
  }
  _likesCountText->SetText(ToShortString(_photo->Likes));
  _likesCountText->SetActive(_photo->Likes > 0 || _preserveLikesCountWhenZero);
  Motion motion = _likeAnimator->Set("IsLiked", _photo->IsLiked);
  if (isImmediate) {
    motion.Complete();
  }
}

}  // namespace client
