#include "avatar_component.h"

#include "engine/core/random.h"

namespace client {

void AvatarComponent::SetOwner(std::int64_t playerId) {
  _owner = static_cast<std::uint32_t>(HashOf(std::to_string(playerId)));
  _back->SetFill(_backs->at(*_owner % _backs->size()));
  ShowAnimal(_url.empty() || _animal->IsActive());  // which may stand in for a photo
}

/// Only who is seen as an animal needs its picture.
void AvatarComponent::ShowAnimal(bool isShown) {
  if (isShown && _owner) {
    _animal->SetPicture(_pictures->FindPicture("face_" + _animals->at(*_owner / 7 % _animals->size())));
  }
  _animal->SetActive(isShown);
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

/// The animal waits for a while, lest one face turns into another.
Task<> AvatarComponent::Load(bool isUrlFull) {
  ShowAnimal(_url.empty());
  if (_url.empty()) {
    _picture->Clear();
    co_return;
  }
  Task<bool> show = _picture->Show([&](const CancellationToken& token) {
    return isUrlFull ? _loader->GetAvatar(_url, token) : _loader->GetAvatar(_url, _size, token);
  });
  if (!show.IsDone()) {
    Start(StandIn(_url));
  }
  bool isShown = co_await std::move(show);
  if (!isShown) {
    _url.clear();  // so that it may be tried again
  }
  ShowAnimal(!isShown);
}

Task<> AvatarComponent::StandIn(std::string url) {
  constexpr double Patience = 1.5;
  co_await Delay(Patience);
  if (_url == url && !_picture->GetPicture()) {
    ShowAnimal(true);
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
