#include "photo_view_item.h"

#include "services/pictures/iavatars_loader.h"

namespace client {

void PhotoViewItem::Show(const SharedPhoto& photo) {
  if (_photo != photo) {
    _photo = photo;
    Load();
  }
}

void PhotoViewItem::SetNear(bool isNear) {
  if (_isNear != isNear) {
    _isNear = isNear;
    Load();
  }
}

void PhotoViewItem::Load() {
  if (_isNear && _photo) {
    Start(_picture->Show([this](CancellationToken token) {
      return _loader->GetAvatar(_photo->PhotoUrl, AvatarSize::Large, std::move(token));
    }));
  } else {
    _picture->Clear();
  }
}

}  // namespace client
