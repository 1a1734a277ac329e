#pragma once

#include "data/player_profile.h"
#include "photo_tile_component.h"
#include "photo_view_screen.h"
#include "ui/widgets/localized_text.h"

namespace client {

class AvatarService;
class ConfigsKeeper;
class IImagesInteractor;
class IVipStatus;
class RoomStateService;

/// The photos of a profile. One's own can be added here, and changed in the viewer that a tap on a photo opens.
class PhotosBlockComponent : public Component, public IPhotoViewEventsHandler {
 public:
  PhotosBlockComponent();

  /// A new picture has become the avatar, and so the whole profile has changed.
  Event<> AvatarChanged;

  /// Lets the player choose a photo and cut the avatar out of it.
  Task<> ChangeAvatar();

  void SetValue(std::int64_t playerId, const data::PlayerProfileSchema& profile, bool isSelfProfile);
  void ClearPhotos();

  /// Does nothing if the avatar is none of the photos.
  void OpenAvatarPhoto();
  bool HasAvatarPhoto() const;

  void OnPhotoDeleted(SharedPhoto photo) override { Start(DeletePhoto(std::move(photo))); }
  void OnPhotoSetAsAvatar(SharedPhoto photo) override { Start(SelectAvatar(std::move(photo))); }
  void OnPhotoRemovedAsAvatar() override { Start(DeleteAvatar()); }

  void OnDestroy() override { CloseViewer(); }

 private:
  using Tiles = std::vector<PhotoTileComponent*>;

  int Limit() const;
  void UpdatePhotosCount();
  void UpdateSelectedAvatarPhoto();
  void SetAvatarPhoto(std::optional<int> photoId);
  PhotoTileComponent& AddTile();
  Tiles::const_iterator FindTile(std::optional<int> photoId) const;
  void Open(const PhotoTileComponent* tile);
  void ShowInViewer();
  void CloseViewer();

  Task<> UploadPhotoAsAvatarOrNewPhoto();
  Task<> UploadNewPhoto();
  Task<> UploadPhoto(Sprite image);
  Task<> DeletePhoto(SharedPhoto photo);
  Task<> SelectAvatar(SharedPhoto photo);
  Task<> DeleteAvatar();

  Inject<AvatarService> _avatarService;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<IImagesInteractor> _images;
  Inject<IUIController> _uiController;
  Inject<LocalizationService> _localization;
  Inject<RoomStateService> _roomStateService;
  InjectIfAny<IVipStatus> _vip;
  Child<Node> _grid{"photos"};
  Child<Button> _addPhotoButton{"addPhoto"};
  Child<Button> _morePhotosWithVipButton{"morePhotosWithVip"};
  Child<LocalizedText> _limitReachedText{"limitReached"};
  Child<Text> _photosCountText{"photosCount"};
  Child<Node> _noPhotos{"noPhotos"};
  Tiles _tiles;  // of all photos that the server has, in its order
  std::int64_t _playerId = 0;
  bool _isSelfProfile = false;
  bool _isVip = false;
  bool _areLikesVisible = false;
  std::optional<data::PhotosProfileLimit> _limit;
  std::optional<int> _avatarPhotoId;
  Ref<PhotoViewScreen> _photoViewScreen;
};

}  // namespace client
