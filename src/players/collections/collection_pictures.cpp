/*
 * Loads collection images and emoji animations. Images are tied to visibility: the URL is
 * remembered while the component is hidden, and the picture is loaded when it is enabled.
 * Animations are tied to a cancellation source, which is replaced whenever the display is cleared.
 */
#include "collection_pictures.h"

#include "collections_service.h"
#include "services/pictures/icollections_loader.h"

namespace client {

void CollectionPicture::SetUrl(const std::string& url) {
  if (_url != url) {
    _url = url;
    Load();
  }
}

void CollectionPicture::Load() {
  // OnEnable() calls this again, so a URL that was set while hidden isn't lost.
  if (_url.empty() || !GetNode().IsShown()) {
    Clear();
  } else {
    Start(Show([this](CancellationToken token) { return _loader->LoadCollectionImage(_url, std::move(token)); }));
  }
}

void SmileDisplayer::SetSmile(const std::string& smileId) {
  auto smile = _collections->Collections().Smiles.TryGet(smileId);
  SetUrl(smile ? smile->ImageUrl : "");
}

Task<bool> SmileAnimationDisplayer::SetAnimation(std::string smileId) {
  // Cancels the earlier call and installs a new source, which the load below then uses. In the
  // opposite order, the new load would cancel itself.
  Clear();
  return Load(std::move(smileId)).WithCancellation(_cancellation);
}

Task<bool> SmileAnimationDisplayer::Load(std::string smileId) {
  auto smile = _collections->Collections().Smiles.TryGet(smileId);
  if (!smile) {
    co_return false;
  }
  // The token cancels the download, and WithCancellation also ignores a result that has just arrived.
  CacheEntryHandle<std::string> animation =
      co_await _loader->LoadCollectionAnimationData(smile->AnimationUrl, _cancellation).WithCancellation(_cancellation);
  if (!animation) {
    co_return false;
  }
  // Clear() has deactivated the player, so it is switched on again once there is something to
  // play.
  _animationPlayer->SetActive(true);
  co_return co_await _animationPlayer->SetAnimation(*animation);
}

void SmileAnimationDisplayer::Clear() {
  // The new source is in place before the old one is cancelled, so code that reacts to the
  // cancellation already finds the new one.
  std::exchange(_cancellation, {}).Cancel();
  _animationPlayer->Stop();
  _animationPlayer->SetActive(false);
}

}  // namespace client
