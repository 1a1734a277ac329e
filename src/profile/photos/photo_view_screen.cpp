#include "photo_view_screen.h"

#include "avatar_service.h"
#include "engine/core/random.h"
#include "photo_view_item.h"
#include "room/room_state_service.h"
#include "tap_effect.h"

namespace client {

PhotoViewScreen::PhotoViewScreen() {
  _photos->Scrolled.Add(this, &PhotoViewScreen::OnScrolled);
  _photos->PanelMoved.Add(this, [](Node* panel, float distance) {
    constexpr float Near = 2.5f;
    panel->Find<PhotoViewItem>()->SetNear(std::abs(distance) < Near);
  });
  _pointerController->DoubleTapped.Add(this, &PhotoViewScreen::DoubleTapLike);
  _previous->Clicked.Add(this, [this] { _photos->GoToPanel(_centred - 1); });
  _next->Clicked.Add(this, [this] { _photos->GoToPanel(_centred + 1); });
  _openMenu->Clicked.Add(this, [this] { _photoViewFloatingMenu->ToggleFloatingMenu(); });
  _photoViewFloatingMenu->AvatarChosen.Add(this,
                                           [this] { _photoViewEventsHandler->OnPhotoSetAsAvatar(_centredPhoto); });
  _photoViewFloatingMenu->AvatarRemoved.Add(this, [this] { _photoViewEventsHandler->OnPhotoRemovedAsAvatar(); });
  _photoViewFloatingMenu->PhotoDeleted.Add(this, [this] { _photoViewEventsHandler->OnPhotoDeleted(_centredPhoto); });
  _likesPreviewComponent->Opened.Add(this, [this] { _likesDialog->OpenDialog(_centredPhoto->Id); });
}

void PhotoViewScreen::SetValue(std::int64_t playerId, std::size_t selectedPhoto, bool isSelfProfile,
                               bool areLikesVisible, IPhotoViewEventsHandler& handler) {
  MakeNode(*Home(), "DialogShield", *this);  // or a double click that opens it, and slips, would go on to the next one
  _centred = selectedPhoto;
  _photoViewEventsHandler = &handler;
  _openMenu->SetActive(isSelfProfile && !_roomStateService->IsInRoom());
  if (isSelfProfile) {  // photos of others do not change with it
    auto showLoading = [this] { _loadingPanel->SetActive(_avatarService->IsChangingAvatarInProgress()); };
    _avatarService->AvatarChanging.Add(this, showLoading);
    showLoading();
  }
  _likesPreviewComponent->SetActive(areLikesVisible);
  if (areLikesVisible) {
    _likesPreviewComponent->Initialize(playerId);
  }
}

void PhotoViewScreen::ShowPhotos(const std::vector<SharedPhoto>& photos, std::optional<int> avatarPhotoId) {
  _avatarPhotoId = avatarPhotoId;
  auto anew = std::ranges::find_if(photos, [this](const SharedPhoto& photo) {
    return _centredPhoto && photo != _centredPhoto && photo->Id == _centredPhoto->Id;
  });
  if (anew != photos.end()) {  // the profile was loaded anew, and others may have come before this one
    _centred = static_cast<std::size_t>(anew - photos.begin());
  }
  while (_photos->Count() > photos.size()) {
    _photos->RemovePanel();
  }
  while (_photos->Count() < photos.size()) {
    _photos->AddPanel<PhotoViewItem>().MissingChanged.Add(this, &PhotoViewScreen::ShowLikes);
  }
  for (std::size_t i = 0; i < photos.size(); ++i) {
    _photos->GetNode().Children()[i]->Find<PhotoViewItem>()->Show(photos[i]);
  }
  if (!photos.empty()) {
    _photos->GoToPanel(std::min(_centred, photos.size() - 1), 0);
    _centred = _photos->CentredPanel();
    UpdateActivePhotoState();
  }
}

void PhotoViewScreen::OnScrolled() {
  if (_photos->Count() > 0 && std::exchange(_centred, _photos->CentredPanel()) != _centred) {
    UpdateActivePhotoState();
  }
}

void PhotoViewScreen::UpdateActivePhotoState() {
  _centredPhoto = _photos->GetNode().Children()[_centred]->Find<PhotoViewItem>()->Photo();
  std::string number = std::to_string(_centred + 1) + "/" + std::to_string(_photos->Count());
  _photosCountText->SetText("ui.profile.title.photo_number", {number});
  _previous->SetActive(_centred > 0);
  _next->SetActive(_centred + 1 < _photos->Count());
  _likeButtonComponent->SetValue(_centredPhoto, true);
  _likesPreviewComponent->UpdateLikesPreview(_centredPhoto);
  bool isAvatar = _centredPhoto->Id == _avatarPhotoId;
  _avatarLabel->SetActive(isAvatar);
  _photoViewFloatingMenu->SetSelectedAvatarState(isAvatar);
  ShowLikes();
}

/// Nobody likes what he can't see.
void PhotoViewScreen::ShowLikes() {
  if (_centred < _photos->Count()) {
    bool isMissing = _photos->GetNode().Children()[_centred]->Find<PhotoViewItem>()->IsMissing();
    GetNode().FindBelow("likes")->SetActive(!isMissing);
  }
}

void PhotoViewScreen::DoubleTapLike(Point place) {
  constexpr float MostTurn = 20;
  Node& page = *_photos->GetNode().Children()[_centred];
  if (page.Find<PhotoViewItem>()->IsMissing()) {
    return;
  }
  Node& effect = Make<TapEffect>(page);
  effect.SetPosition(page.ToStage().Inverse()(place) - page.Area().Centre());
  effect.SetTurn(Random().Number(-MostTurn, MostTurn));
  _likeButtonComponent->SetLike();
}

HandleBackButtonResult PhotoViewScreen::HandleBackButton() {
  if (!_likesDialog->IsOpen()) {
    return ScreenBase::HandleBackButton();
  }
  _likesDialog->HideDialog();
  return HandleBackButtonResult::Block;
}

}  // namespace client
