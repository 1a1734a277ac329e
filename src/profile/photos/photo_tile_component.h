/*
 * Ties one shared photo to the widgets that show it, and passes the tile itself to listeners when
 * it is clicked.
 */
#pragma once

#include "like_button_component.h"
#include "ui/states/states.h"
#include "ui/widgets/remote_picture.h"
#include "upload_ring.h"

namespace client {

class IAvatarsLoader;

/// A photo in the gallery of a profile.
class PhotoTileComponent : public Component {
 public:
  PhotoTileComponent();

  Event<PhotoTileComponent*> Opened;

  const SharedPhoto& Photo() const { return _photo; }  // null during the upload

  void SetProfilePhoto(SharedPhoto photo);
  // Leaves Photo() unchanged, so a new tile needs SetProfilePhoto before code may read its Id.
  void SetPhotoToUpload(Sprite image, net::UploadProgress uploadProgress);
  void SetSelectedAsAvatar(bool isSelected) { _look->ApplyItems(isSelected ? "avatar" : "normal"); }

 private:
  Task<> LoadPhoto();
  void SetBusy(bool isBusy);

  Inject<IAvatarsLoader> _loader;
  Child<States> _look{"look"};
  Child<Button> _openPhotoButton{"openPhoto"};
  Child<RemotePicture> _picture{"picture"};
  Child<Node> _loadingIndicator{"loader"};
  Child<UploadRing> _uploadRing{"uploadRing"};
  Child<LikeButtonComponent> _likeButton{"like"};
  // The viewer receives this same object, so a like changed there is changed here too.
  SharedPhoto _photo;
};

}  // namespace client
