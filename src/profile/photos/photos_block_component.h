#pragma once

#include "data/player_profile.h"
#include "photo_tile_component.h"
#include "photo_view_screen.h"
#include "ui/widgets/busy_guard.h"
#include "ui/widgets/localized_text.h"

namespace client {

class AvatarService;
class ConfigsKeeper;
class IImagesInteractor;
class IVipStatus;
class RoomStateService;

/// The photos of a profile. A tap opens a photo in the viewer. Players can add and edit their own photos.
class PhotosBlockComponent : public Component, public IPhotoViewEventsHandler {
 public:
  PhotosBlockComponent();

  /// Raised after a new avatar has been uploaded, because the whole profile must then be reloaded.
  Event<> AvatarChanged;

  /// Lets the player pick a picture and crop it as their new avatar.
  Task<> ChangeAvatar();

  void SetValue(std::int64_t playerId, const data::PlayerProfileSchema& profile, bool isSelfProfile);
  void ClearPhotos();

  /// Disables the button that adds a photo until the returned object is destroyed.
  BusyGuard BlockNewPhotos() { return BusyGuard({&*_addPhotoButton}); }

  /// Does nothing if the avatar is not one of the photos.
  void OpenAvatarPhoto();
  bool HasAvatarPhoto() const;

  void OnPhotoDeleted(SharedPhoto photo) override { Start(DeletePhoto(std::move(photo))); }
  void OnPhotoSetAsAvatar(SharedPhoto photo) override;
  void OnPhotoRemovedAsAvatar() override;

  void OnDestroy() override { CloseViewer(); }

 private:
  using Tiles = std::vector<PhotoTileComponent*>;

  int MaxPhotos() const;
  void UpdatePhotosCount();
  bool CanBuyVip() const;
  void ShowExtraVipSlots(int extraSlots);
  void UpdateSelectedAvatarPhoto();
  void SetAvatarPhoto(std::optional<int> photoId);
  PhotoTileComponent& AddTile();
  Tiles::const_iterator FindTile(std::optional<int> photoId) const;
  int FindNewestPhotoId() const;
  void OpenInViewer(const PhotoTileComponent* tile);
  void ShowInViewer();
  void CloseViewer();

  Task<> UploadPhotoAsAvatarOrNewPhoto();
  Task<> UploadNewPhoto();
  Task<> UploadPhoto(Sprite image);
  Task<> DeletePhoto(SharedPhoto photo);
  void RemoveDeletedPhoto(int photoId);
  Task<> AwaitAvatarChange(Task<OperationResult> change, std::optional<int> newPhotoId, std::string successKey);

  Inject<AvatarService> _avatarService;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<IImagesInteractor> _images;
  Inject<IUIController> _uiController;
  Inject<LocalizationService> _localization;
  Inject<RoomStateService> _roomStateService;
  InjectOptional<IVipStatus> _vip;
  Child<Node> _grid{"photos"};
  Child<Button> _addPhotoButton{"addPhoto"};
  Child<Button> _morePhotosWithVipButton{"morePhotosWithVip"};
  Child<LocalizedText> _limitReachedText{"limitReached"};
  Child<Text> _photosCountText{"photosCount"};
  Child<Node> _noPhotos{"noPhotos"};
  Tiles _tiles;  // one for each photo on the server, in the same order
  std::int64_t _playerId = 0;
  bool _isSelfProfile = false;
  bool _isVip = false;
  bool _areLikesVisible = false;
  std::optional<data::PhotosProfileLimit> _photoLimits;
  std::optional<int> _avatarPhotoId;
  WeakRef<PhotoViewScreen> _photoViewScreen;
};

}  // namespace client
