/*
 * Loads the large picture of a viewer page once the page has a photo and is needed, and otherwise
 * clears it to free the widget.
 */
#include "photo_view_item.h"

#include "services/pictures/iavatars_loader.h"

namespace client {

void PhotoViewItem::Show(const SharedPhoto& photo) {
  // Compares pointers, so a reloaded photo with the same Id is loaded again.
  if (_photo != photo) {
    _photo = photo;
    Start(Load());
  }
}

void PhotoViewItem::SetPictureNeeded(bool isNeeded) {
  if (_isPictureNeeded != isNeeded) {
    _isPictureNeeded = isNeeded;
    Start(Load());
  }
}

Task<> PhotoViewItem::Load() {
  SetMissing(false);
  if (!_isPictureNeeded || !_photo) {
    _picture->Clear();
    co_return;
  }
  bool isShown = co_await _picture->Show([this](CancellationToken token) {
    return _loader->GetAvatar(_photo->PhotoUrl, AvatarSize::Large, std::move(token));
  });
  SetMissing(!isShown);
}

void PhotoViewItem::SetMissing(bool isMissing) {
  // The notice itself stores the state, so listeners hear only of real changes.
  if (IsMissing() != isMissing) {
    _missingNotice->SetActive(isMissing);
    MissingChanged.Raise();
  }
}

}  // namespace client
