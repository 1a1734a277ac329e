#include "avatar_component.h"

#include "engine/core/random.h"

namespace client {

void AvatarComponent::SetOwner(std::int64_t playerId) {
  _ownerHash = static_cast<std::uint32_t>(HashOf(std::to_string(playerId)));
  _background->SetFill(_backgrounds->at(*_ownerHash % _backgrounds->size()));
  SetPlaceholderVisible(_url.empty() || _animal->IsActive());  // also updates the animal if it replaces a missing photo
}

/// Shows or hides the placeholder, which is an animal chosen by the player's id.
void AvatarComponent::SetPlaceholderVisible(bool isVisible) {
  if (isVisible && _ownerHash) {
    std::size_t animalHash = *_ownerHash / 7;  // makes the animal independent of the background
    _animal->SetPicture(_pictures->FindPicture("face_" + _animals->at(animalHash % _animals->size())));
  }
  _animal->SetActive(isVisible);
}

void AvatarComponent::SetAvatar(const std::string& url, const std::string& hatId, bool isUrlFull) {
  if (_hatId != hatId) {
    _hatId = hatId;
    if (_withHat) {
      UpdateHat();
    }
  }
  bool shouldRestorePlaceholder = url.empty();  // ClearAvatar() may have hidden it
  if (_url != url || shouldRestorePlaceholder) {
    _url = url;
    Start(Load(isUrlFull));
  }
}

/// Loads the photo. Shows the placeholder only if this takes a while, so that it doesn't flash before every photo.
Task<> AvatarComponent::Load(bool isUrlFull) {
  SetPlaceholderVisible(_url.empty());
  if (_url.empty()) {
    _picture->Clear();
    co_return;
  }
  Task<bool> showTask = _picture->Show([&](const CancellationToken& token) {
    return isUrlFull ? _loader->GetAvatar(_url, token) : _loader->GetAvatar(_url, _size, token);
  });
  if (!showTask.IsDone()) {
    Start(ShowPlaceholderIfSlow(_url));
  }
  bool isShown = co_await std::move(showTask);  // throws if another photo has replaced this one
  if (!isShown) {
    _url.clear();  // so that the next call tries again
  }
  SetPlaceholderVisible(!isShown);
}

Task<> AvatarComponent::ShowPlaceholderIfSlow(std::string url) {
  constexpr double PlaceholderDelaySeconds = 1.5;
  co_await Delay(PlaceholderDelaySeconds);
  if (_url == url && !_picture->GetPicture()) {
    SetPlaceholderVisible(true);
  }
}

void AvatarComponent::UpdateHat() {
  if (_decorDisplayer) {
    _decorDisplayer->SetDecor(_hatId);
  }
}

void AvatarComponent::ClearAvatar() {
  SetAvatar("");
  _animal->SetActive(false);
  UpdateHat();  // SetAvatar() removes the hat only if `_withHat` is true
}

}  // namespace client
