/*
 * Fills a gallery tile either from a stored photo, whose picture is downloaded, or from a local
 * image whose upload is still running, and can later turn the second kind into the first.
 */
#include "photo_tile_component.h"

#include "services/pictures/iavatars_loader.h"

namespace client {

PhotoTileComponent::PhotoTileComponent() {
  _openPhotoButton->Clicked.Add(this, [this] {
    // A tile made for an upload has no photo yet, so a click then does nothing.
    if (_photo) {
      Opened.Raise(this);
    }
  });
}

void PhotoTileComponent::SetProfilePhoto(SharedPhoto photo) {
  _photo = std::move(photo);
  _likeButton->SetValue(_photo, /*isImmediate=*/true);
  _uploadRing->Show(nullptr);
  Start(LoadPhoto());
}

void PhotoTileComponent::SetPhotoToUpload(Sprite image, net::UploadProgress uploadProgress) {
  _picture->SetPicture(std::move(image));
  _likeButton->SetActive(false);
  _uploadRing->Show(std::move(uploadProgress));
}

Task<> PhotoTileComponent::LoadPhoto() {
  SetBusy(true);
  co_await _picture->Show([this](CancellationToken token) {
    return _loader->GetAvatar(_photo->PhotoUrl, AvatarSize::Medium, std::move(token));
  });
  // The result of Show is ignored, so the like button also comes back after a failed load.
  SetBusy(false);
}

void PhotoTileComponent::SetBusy(bool isBusy) {
  _loadingIndicator->SetActive(isBusy);
  _likeButton->SetActive(!isBusy);
}

}  // namespace client
