#pragma once

#include "like_button_component.h"
#include "ui/states/states.h"
#include "ui/widgets/remote_picture.h"
#include "upload_ring.h"

namespace client {

class IAvatarsLoader;

/// A photo of a gallery.
class PhotoTileComponent : public Component {
 public:
  PhotoTileComponent();

  Event<PhotoTileComponent*> Opened;

  const SharedPhoto& Photo() const { return _photo; }  // none while it is on its way to the server

  void SetProfilePhoto(SharedPhoto photo);
  void SetPhotoToUpload(Sprite image, net::SentShare sentShare);
  void SetSelectedAsAvatar(bool isSelected) { _look->ApplyItems(isSelected ? "avatar" : "normal"); }

 private:
  Task<> LoadPhoto();
  void SetBusy(bool isBusy);

  Inject<IAvatarsLoader> _loader;
  Child<States> _look{"look"};
  Child<Button> _openPhoto{"openPhoto"};
  Child<RemotePicture> _picture{"picture"};
  Child<Node> _loadingIndicator{"loader"};
  Child<UploadRing> _uploadRing{"uploadRing"};
  Child<LikeButtonComponent> _like{"like"};
  SharedPhoto _photo;
};

}  // namespace client
