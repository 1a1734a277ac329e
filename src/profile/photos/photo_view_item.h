#pragma once

#include "photos_service.h"
#include "ui/widgets/remote_picture.h"

namespace client {

class IAvatarsLoader;

/// A page of the viewer. It has its picture only while it is near the middle.
class PhotoViewItem : public Component {
 public:
  void Show(const SharedPhoto& photo);
  void SetNear(bool isNear);

  /// The picture can't be loaded, as that of a photo which the owner has just deleted; or it can, after all.
  Event<> MissingChanged;
  bool IsMissing() const { return _missing->IsActive(); }

  const SharedPhoto& Photo() const { return _photo; }
  RemotePicture& Image() const { return *_picture; }

 private:
  Task<> Load();
  void SetMissing(bool isMissing);

  Inject<IAvatarsLoader> _loader;
  Child<RemotePicture> _picture{"picture"};
  Child<Node> _missing{"missing"};
  SharedPhoto _photo;
  bool _isNear = false;
};

}  // namespace client
