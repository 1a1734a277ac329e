#pragma once

#include "like_button_component.h"
#include "photo_likes_dialog.h"
#include "photo_likes_preview_component.h"
#include "photo_pointer_controller.h"
#include "photo_view_floating_menu.h"
#include "ui/framework/dialog_base.h"

namespace client {

class AvatarService;
class RoomStateService;

/// Does what the player wants in the viewer. It has to close the viewer before it ends.
class IPhotoViewEventsHandler {
 public:
  virtual ~IPhotoViewEventsHandler() = default;

  virtual void OnPhotoDeleted(SharedPhoto photo) = 0;
  virtual void OnPhotoSetAsAvatar(SharedPhoto photo) = 0;
  virtual void OnPhotoRemovedAsAvatar() = 0;
};

/// The photos of a player, one of them as large as the screen.
class PhotoViewScreen : public DialogBase {
 public:
  PhotoViewScreen();

  void SetValue(std::int64_t playerId, std::size_t selectedPhoto, bool isSelfProfile, bool areLikesVisible,
                IPhotoViewEventsHandler& handler);

  /// Also when some have come or gone while it is open.
  void ShowPhotos(const std::vector<SharedPhoto>& photos, std::optional<int> avatarPhotoId);

  HandleBackButtonResult HandleBackButton() override;

 private:
  void OnScrolled();
  void UpdateActivePhotoState();
  void ShowLikes();
  void DoubleTapLike(Point place);

  Inject<AvatarService> _avatarService;
  Inject<RoomStateService> _roomStateService;
  Child<PhotoPointerController> _pointerController{"pointers"};
  Child<Pager> _photos{"photos"};
  Child<LocalizedText> _photosCountText{"photosCount"};
  Child<Node> _avatarLabel{"avatarLabel"};
  Child<Button> _openMenu{"openMenu"};
  Child<Button> _previous{"previous"};
  Child<Button> _next{"next"};
  Child<LikeButtonComponent> _likeButtonComponent{"like"};
  Child<PhotoLikesPreviewComponent> _likesPreviewComponent{"likesPreview"};
  Child<PhotoLikesDialog> _likesDialog{"likesDialog"};
  Child<PhotoViewFloatingMenu> _photoViewFloatingMenu{"menu"};
  Child<Node> _loadingPanel{"loading"};
  IPhotoViewEventsHandler* _photoViewEventsHandler = nullptr;
  SharedPhoto _centredPhoto;
  std::size_t _centred = 0;
  std::optional<int> _avatarPhotoId;
};

}  // namespace client
