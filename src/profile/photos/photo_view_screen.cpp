/*
 * Runs the full-screen viewer around _centredIndex and _centredPhoto, which the buttons, the menu
 * and the likes all refer to. SetValue must come before ShowPhotos, because it stores the start
 * index and the handler for the menu. ShowPhotos then matches the pages to the list and moves to
 * that index, while later page turns arrive through OnScrolled. Both use UpdateActivePhotoState to
 * bring the controls in line with the centred page. Menu choices go to the handler, which may
 * answer by calling ShowPhotos with a changed list.
 */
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
    constexpr float NearDistance = 2.5f;
    // The sign only tells the side, so -2 and 2 both keep the picture, while 2.5 already releases
    // it.
    panel->Find<PhotoViewItem>()->SetPictureNeeded(std::abs(distance) < NearDistance);
  });
  _pointerController->DoubleTapped.Add(this, &PhotoViewScreen::DoubleTapLike);
  // Relies on UpdateActivePhotoState to deactivate this button at index 0, where the unsigned
  // subtraction would wrap around.
  _previousButton->Clicked.Add(this, [this] { _photos->GoToPanel(_centredIndex - 1); });
  _nextButton->Clicked.Add(this, [this] { _photos->GoToPanel(_centredIndex + 1); });
  _openMenuButton->Clicked.Add(this, [this] { _photoViewFloatingMenu->ToggleFloatingMenu(); });
  _photoViewFloatingMenu->AvatarChosen.Add(this,
                                           [this] { _photoViewEventsHandler->OnPhotoSetAsAvatar(_centredPhoto); });
  _photoViewFloatingMenu->AvatarRemoved.Add(this, [this] { _photoViewEventsHandler->OnPhotoRemovedAsAvatar(); });
  _photoViewFloatingMenu->PhotoDeleted.Add(this, [this] { _photoViewEventsHandler->OnPhotoDeleted(_centredPhoto); });
  _likesPreviewComponent->Opened.Add(this, [this] { _likesDialog->OpenDialog(_centredPhoto->Id); });
}

void PhotoViewScreen::SetValue(std::int64_t playerId, std::size_t selectedIndex, bool isSelfProfile,
                               bool areLikesVisible, IPhotoViewEventsHandler& handler) {
  // Blocks clicks for a moment. If the player double-clicks a thumbnail, the second click must not turn the page.
  MakeNode(*GetScope(), "DialogShield", *this);
  // Only stored for now, since the pages to scroll to are created in ShowPhotos.
  _centredIndex = selectedIndex;
  _photoViewEventsHandler = &handler;
  _openMenuButton->SetActive(isSelfProfile && !_roomStateService->IsInRoom());
  if (isSelfProfile) {  // only the local player can change their avatar here
    auto updateLoading = [this] { _loadingPanel->SetActive(_avatarService->IsChangingAvatarInProgress()); };
    _avatarService->AvatarChanging.Add(this, updateLoading);
    // Covers an avatar change that was already running before the viewer subscribed.
    updateLoading();
  }
  _likesPreviewComponent->SetActive(areLikesVisible);
  if (areLikesVisible) {
    _likesPreviewComponent->Initialize(playerId);
  }
}

void PhotoViewScreen::ShowPhotos(const std::vector<SharedPhoto>& photos, std::optional<int> avatarPhotoId) {
  _avatarPhotoId = avatarPhotoId;
  KeepPhotoCentredAfterReload(photos);
  // Pages are reused, and only the difference is removed or added at the end. Going from 5 photos
  // to 4 drops the last page, whichever photo was deleted, and the loop below then reassigns the
  // rest.
  while (_photos->Count() > photos.size()) {
    _photos->RemoveLastPanel();
  }
  while (_photos->Count() < photos.size()) {
    _photos->AddPanel<PhotoViewItem>().MissingChanged.Add(this, &PhotoViewScreen::UpdateLikesVisibility);
  }
  for (std::size_t i = 0; i < photos.size(); ++i) {
    PageAt(i).Show(photos[i]);
  }
  if (!photos.empty()) {
    // If the last of 5 photos is deleted, index 4 is lowered to 3.
    _photos->GoToPanel(std::min(_centredIndex, photos.size() - 1), /*seconds=*/0);
    _centredIndex = _photos->CentredPanel();
    // Needed even if the index is unchanged, because another photo may now be there. OnScrolled
    // would skip that case.
    UpdateActivePhotoState();
  }
}

/// Keeps the same photo in the centre if the photos have been reloaded in another order.
void PhotoViewScreen::KeepPhotoCentredAfterReload(const std::vector<SharedPhoto>& photos) {
  if (!_centredPhoto) {
    return;
  }
  auto samePhoto = std::ranges::find(photos, _centredPhoto->Id, [](const SharedPhoto& photo) { return photo->Id; });
  // After a deletion the index stays, so the next photo moves in: with B deleted from A, B, C at
  // index 1, C is shown.
  if (samePhoto == photos.end()) {
    return;
  }
  // Without a reload, a photo that could not be deleted may be back at the current index. Keeping the index shows it.
  bool wasReloaded = *samePhoto != _centredPhoto;  // a reload creates new objects
  if (wasReloaded) {
    _centredIndex = static_cast<std::size_t>(samePhoto - photos.begin());
  }
}

PhotoViewItem& PhotoViewScreen::PageAt(std::size_t index) const {
  // The index must be less than Count().
  return *_photos->GetNode().Children()[index]->Find<PhotoViewItem>();
}

void PhotoViewScreen::OnScrolled() {
  if (_photos->Count() == 0) {
    return;
  }
  std::size_t previousIndex = _centredIndex;
  _centredIndex = _photos->CentredPanel();
  if (_centredIndex != previousIndex) {
    UpdateActivePhotoState();
  }
}

void PhotoViewScreen::UpdateActivePhotoState() {
  _centredPhoto = PageAt(_centredIndex).Photo();
  std::string number = std::to_string(_centredIndex + 1) + "/" + std::to_string(_photos->Count());
  _photosCountText->SetText("ui.profile.title.photo_number", {number});
  _previousButton->SetActive(_centredIndex > 0);
  _nextButton->SetActive(_centredIndex + 1 < _photos->Count());
  _likeButtonComponent->SetValue(_centredPhoto, /*isImmediate=*/true);
  _likesPreviewComponent->UpdateLikesPreview(_centredPhoto);
  // An empty _avatarPhotoId equals no Id, so without an avatar photo no page gets the label.
  bool isAvatar = _centredPhoto->Id == _avatarPhotoId;
  _avatarLabel->SetActive(isAvatar);
  _photoViewFloatingMenu->SetSelectedAvatarState(isAvatar);
  UpdateLikesVisibility();
}

/// Hides the likes if the photo could not be loaded.
void PhotoViewScreen::UpdateLikesVisibility() {
  // Any page can trigger this, but only the centred one counts. While ShowPhotos is shortening the
  // list, the old index can lie past the end.
  if (_centredIndex < _photos->Count()) {
    GetNode().FindInTree("likes")->SetActive(!PageAt(_centredIndex).IsMissing());
  }
}

void PhotoViewScreen::DoubleTapLike(Point position) {
  constexpr float MaxAngle = 20;
  if (PageAt(_centredIndex).IsMissing()) {
    return;
  }
  Node& page = PageAt(_centredIndex).GetNode();
  Node& effect = Make<TapEffect>(page);
  // Converts the tap from stage to page coordinates, then measures it from the page's centre. With
  // the centre at (300, 200), a tap at (320, 150) on the page gives (20, -50).
  effect.SetPosition(page.ToStage().Inverse()(position) - page.Area().Centre());
  effect.SetRotation(Random().Number(-MaxAngle, MaxAngle));
  _likeButtonComponent->SetLike();
}

HandleBackButtonResult PhotoViewScreen::HandleBackButton() {
  // An open likes dialog takes the back button first, and the viewer stays open.
  if (!_likesDialog->IsOpen()) {
    return ScreenBase::HandleBackButton();
  }
  _likesDialog->HideDialog();
  return HandleBackButtonResult::Block;
}

}  // namespace client
