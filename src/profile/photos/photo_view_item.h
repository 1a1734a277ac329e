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

  const SharedPhoto& Photo() const { return _photo; }
  RemotePicture& Image() const { return *_picture; }

 private:
  void Load();

  Inject<IAvatarsLoader> _loader;
  Child<RemotePicture> _picture{"picture"};
  SharedPhoto _photo;
  bool _isNear = false;
};

}  // namespace client
