/*
 * Switches one emoji between a still picture and its animation, which replace each other.
 * SetReaction() and OnEnable() both try to start the animation of a new message, so it plays once
 * the id is known and the node is shown, in whichever order that happens.
 */
#include "smile_collection_message.h"

namespace client {

SmileCollectionMessage::SmileCollectionMessage() {
  _toggleButton->Clicked.Add(this, &SmileCollectionMessage::Toggle);
  _animation->AnimationPlayer().OnAnimationFinished.Add(this, &SmileCollectionMessage::ShowPreview);
}

void SmileCollectionMessage::SetReaction(const std::string& smileId, bool isNew) {
  if (smileId == _smileId && !isNew) {
    return;  // don't interrupt the animation
  }
  _smileId = smileId;
  _isNew = isNew;
  ShowPreview();
  PlayIfNew();
}

void SmileCollectionMessage::PlayIfNew() {
  if (_isNew && GetNode().IsShown()) {
    Start(PlayAnimation());
  }
}

void SmileCollectionMessage::ShowPreview() {
  _animation->Clear();
  _smile->SetSmile(_smileId);
}

void SmileCollectionMessage::Toggle() {
  if (_animation->AnimationPlayer().IsPlaying()) {
    ShowPreview();
  } else {
    Start(PlayAnimation());
  }
}

Task<> SmileCollectionMessage::PlayAnimation() {
  if (co_await _animation->SetAnimation(_smileId)) {
    // Cleared only after SetAnimation() succeeds, so that otherwise the next OnEnable() tries
    // again.
    _isNew = false;
    _smile->SetSmile("");
    _animation->AnimationPlayer().PlayAnimation();
  }
}

}  // namespace client
