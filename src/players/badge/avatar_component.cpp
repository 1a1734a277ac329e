#include "avatar_component.h"

#include "engine/core/random.h"

namespace client {

void AvatarComponent::SetOwner(std::int64_t playerId) {
  auto number = static_cast<std::uint32_t>(HashOf(std::to_string(playerId)));
  _back->SetFill(_backs->at(number % _backs->size()));
  _animal->SetText(_animals->at(number / 7 % _animals->size()));
  _animal->SetActive(_url.empty());
}

void AvatarComponent::SetAvatar(const std::string& url, const std::string& hatId, bool isUrlFull) {
  if (_hatId != hatId) {
    _hatId = hatId;
    if (_withHat) {
      UpdateHat();
    }
  }
  if (_url != url || url.empty()) {  // after nobody's face, too, the animal has to come back
    _url = url;
    Start(Load(isUrlFull));
  }
}

/// The animal waits until it is clear that there is no picture, lest one face turns into another.
Task<> AvatarComponent::Load(bool isUrlFull) {
  _animal->SetActive(_url.empty());
  if (_url.empty()) {
    _picture->Clear();
    co_return;
  }
  bool isShown = co_await _picture->Show([&](const CancellationToken& token) {
    return isUrlFull ? _loader->GetAvatar(_url, token) : _loader->GetAvatar(_url, _size, token);
  });
  if (!isShown) {
    _url.clear();  // so that it may be tried again
    _animal->SetActive(true);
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
  UpdateHat();
}

}  // namespace client
