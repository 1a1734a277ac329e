#include "like_button_component.h"

#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "util/text_helper.h"

namespace client {

LikeButtonComponent::LikeButtonComponent() {
  _likeButton->Clicked.Add(this, &LikeButtonComponent::ToggleLike);
  _photos->LikeChanged.Add(this, [this](const SharedPhoto& photo) {
    if (photo == _photo) {
      UpdateState(false);
    }
  });
}

void LikeButtonComponent::SetValue(SharedPhoto photo, bool isAtOnce) {
  if (_photo && _photo->Id != photo->Id) {  // only likes of the same one wait for each other
    _likeButton->SetInteractable(true);
    _likeRateLimiter.Reset();
  }
  _photo = std::move(photo);
  UpdateState(isAtOnce);
}

void LikeButtonComponent::ToggleLike() {
  if (_photo && _likeRateLimiter.CanPerformAction()) {
    if (!_photo->IsLiked) {
      _sounds->Pulse(device::VibrationStyle::Success);
    }
    _sounds->Play(_photo->IsLiked ? SoundType::GeneralButton : SoundType::PhotoViewOnAddLikeToPhoto);
    Start(Send(!_photo->IsLiked));
  }
}

void LikeButtonComponent::SetLike() {
  if (_photo && _likeButton->IsInteractable() && _likeRateLimiter.CanPerformAction()) {
    Start(Send(true));
  }
}

/// The next one for the same photo may follow a while after the server has answered.
Task<> LikeButtonComponent::Send(bool isLiked) {
  int photoId = _photo->Id;
  _likeButton->SetInteractable(false);
  co_await _photos->SetLiked(_photo, isLiked);
  if (_photo->Id == photoId) {
    _likeButton->SetInteractable(true);
    _likeRateLimiter.ForceCapturePerformAction();
  }
}

void LikeButtonComponent::UpdateState(bool isAtOnce) {
  if (!_photo) {
    return;
  }
  _likesCountText->SetText(ToShortString(_photo->Likes));
  _likesCountText->SetActive(_photo->Likes > 0 || _preserveLikesCountWhenZero);
  Motion motion = _likeAnimator->Set("IsLiked", _photo->IsLiked);
  if (isAtOnce) {
    motion.Complete();
  }
}

}  // namespace client
