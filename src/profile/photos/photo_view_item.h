#pragma once

#include "photos_service.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class IAvatarsLoader;

/// A page of the photo viewer. Keeps its picture loaded only while the page is visible or next to the visible one.
class PhotoViewItem : public Component {
 public:
  void Show(const SharedPhoto& photo);
  void SetPictureNeeded(bool isNeeded);

  /// Raised when IsMissing() changes, for example because the owner has deleted the photo.
  Event<> MissingChanged;
  bool IsMissing() const { return _missingNotice->IsActive(); }

  const SharedPhoto& Photo() const { return _photo; }
  RemotePicture& Image() const { return *_picture; }

 private:
  Task<> Load();
  void SetMissing(bool isMissing);

  Inject<IAvatarsLoader> _loader;
  Child<RemotePicture> _picture{"picture"};
  Child<Node> _missingNotice{"missing"};
  SharedPhoto _photo;
  bool _isPictureNeeded = false;
};

}  // namespace client
