#pragma once

#include "like_button_component.h"
#include "photo_likes_dialog.h"
#include "photo_likes_preview_component.h"
#include "photo_pointer_controller.h"
#include "photo_view_floating_menu.h"
#include "ui/framework/dialog_base.h"

namespace client {

class AvatarService;
class PhotoViewItem;
class RoomStateService;

/// Carries out the actions that the player chooses in the photo viewer's menu. The handler must close the viewer before
/// being destroyed.
class IPhotoViewEventsHandler {
 public:
  virtual ~IPhotoViewEventsHandler() = default;

  virtual void OnPhotoDeleted(SharedPhoto photo) = 0;
  virtual void OnPhotoSetAsAvatar(SharedPhoto photo) = 0;
  virtual void OnPhotoRemovedAsAvatar() = 0;
};

/// Shows a player's photos in full screen, one at a time.
class PhotoViewScreen : public DialogBase {
 public:
  PhotoViewScreen();

  void SetValue(std::int64_t playerId, std::size_t selectedIndex, bool isSelfProfile, bool areLikesVisible,
                IPhotoViewEventsHandler& handler);

  /// Can be called again while the viewer is open, for example after a photo has been deleted.
  void ShowPhotos(const std::vector<SharedPhoto>& photos, std::optional<int> avatarPhotoId);

  HandleBackButtonResult HandleBackButton() override;

 private:
  void KeepPhotoCentredAfterReload(const std::vector<SharedPhoto>& photos);
  PhotoViewItem& PageAt(std::size_t index) const;
  void OnScrolled();
  void UpdateActivePhotoState();
  void UpdateLikesVisibility();
  void DoubleTapLike(Point position);

  Inject<AvatarService> _avatarService;
  Inject<RoomStateService> _roomStateService;
  Child<PhotoPointerController> _pointerController{"pointers"};
  Child<Pager> _photos{"photos"};
  Child<LocalizedText> _photosCountText{"photosCount"};
  Child<Node> _avatarLabel{"avatarLabel"};
  Child<Button> _openMenuButton{"openMenu"};
  Child<Button> _previousButton{"previous"};
  Child<Button> _nextButton{"next"};
  Child<LikeButtonComponent> _likeButtonComponent{"like"};
  Child<PhotoLikesPreviewComponent> _likesPreviewComponent{"likesPreview"};
  Child<PhotoLikesDialog> _likesDialog{"likesDialog"};
  Child<PhotoViewFloatingMenu> _photoViewFloatingMenu{"menu"};
  Child<Node> _loadingPanel{"loading"};
  IPhotoViewEventsHandler* _photoViewEventsHandler = nullptr;
  SharedPhoto _centredPhoto;
  std::size_t _centredIndex = 0;
  std::optional<int> _avatarPhotoId;
};

}  // namespace client
