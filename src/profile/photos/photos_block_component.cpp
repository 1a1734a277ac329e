#include "photos_block_component.h"

#include "avatar_service.h"
#include "data/configs.h"
#include "iimages_interactor.h"
#include "room/room_state_service.h"
#include "runtime/ivip_status.h"
#include "services/configs/configs_keeper.h"
#include "services/texts/localization_service.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

namespace {

/// Waits for `change`, and shows a popup if it succeeds. The coroutine ends with its owner, the service, so the popup
/// appears even if the profile has been closed.
template <class Result>
Task<Result> ShowPopupOnSuccess(AvatarService& owner, Task<Result> change, std::string key) {
  Result result = co_await std::move(change);
  if (result.Success) {
    owner.GetScope()->Get<IUIController>().EnqueueResultPopup({.Success = true, .Key = key});
  }
  co_return result;
}

}  // namespace

PhotosBlockComponent::PhotosBlockComponent() {
  _addPhotoButton->Clicked.Add(this, [this] { Start(UploadPhotoAsAvatarOrNewPhoto()); });
  _morePhotosWithVipButton->Clicked.Add(this, [this] { _vip->OpenManualVipOffer(); });
}

void PhotosBlockComponent::SetValue(std::int64_t playerId, const data::PlayerProfileSchema& profile,
                                    bool isSelfProfile) {
  ClearPhotos();
  _playerId = playerId;
  _isSelfProfile = isSelfProfile;
  _isVip = profile.IsVip;
  _photoLimits = profile.PhotosProfileLimit;
  _avatarPhotoId = profile.AvatarPhotoId;
  _areLikesVisible = profile.PhotoLikesVisible.value_or(false);
  for (const data::ProfilePhoto& photo : profile.Photos) {
    PhotoTileComponent& tile = AddTile();
    tile.SetProfilePhoto(std::make_shared<data::ProfilePhoto>(photo));
    _tiles.push_back(&tile);
  }
  SetActive(_isSelfProfile || !_tiles.empty());
  UpdatePhotosCount();
  UpdateSelectedAvatarPhoto();
  ShowInViewer();
}

void PhotosBlockComponent::ClearPhotos() {
  for (PhotoTileComponent* tile : _tiles) {
    tile->Destroy();
  }
  _tiles.clear();
  _avatarPhotoId.reset();
  _noPhotos->SetActive(false);
  _photosCountText->SetActive(false);
  _addPhotoButton->SetActive(false);
  _morePhotosWithVipButton->SetActive(false);
}

int PhotosBlockComponent::MaxPhotos() const {
  data::PhotosProfileLimit limits = _photoLimits.value_or(data::PhotosProfileLimit());
  return _isVip ? limits.VipLimit : limits.DefaultLimit;
}

/// Shows the number of photos and the buttons to add more. Only the owner sees them.
void PhotosBlockComponent::UpdatePhotosCount() {
  if (!_isSelfProfile) {
    return;
  }
  int count = static_cast<int>(_tiles.size());
  int maxPhotos = MaxPhotos();
  bool isFull = count >= maxPhotos;
  _photosCountText->SetActive(true);
  std::string limit = _photoLimits ? std::to_string(maxPhotos) : "";  // if it is unknown, shows only "3/"
  _photosCountText->SetText(std::to_string(count) + "/" + limit);

  bool isInRoom = _roomStateService->IsInRoom();
  _addPhotoButton->SetActive(!isFull && !isInRoom);
  int extraSlots = _photoLimits.value_or(data::PhotosProfileLimit()).VipLimit - count;
  bool canGetMoreWithVip = CanBuyVip() && extraSlots > 0;
  _morePhotosWithVipButton->SetActive(isFull && canGetMoreWithVip && !isInRoom);
  _noPhotos->SetActive(count == 0 && isInRoom);  // otherwise the button to add one is visible
  ShowExtraVipSlots(extraSlots);
}

bool PhotosBlockComponent::CanBuyVip() const {
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  bool isVipEnabled = features && features->StableFeatures.VipEnabled;
  return _vip && isVipEnabled && !_isVip;
}

void PhotosBlockComponent::ShowExtraVipSlots(int extraSlots) {
  std::string_view key = _localization->ChoosePluralKey(
      extraSlots, "quantity.profile.text.photo_slots_one", "quantity.profile.text.photo_slots_few",
      "quantity.profile.text.photo_slots_many", "quantity.profile.text.photo_slots_other");
  std::string slots = FillPlaceholders(_localization->GetTranslation(key), {{"value", std::to_string(extraSlots)}});
  _limitReachedText->SetText("ui.profile.button.vip_extra_photo_slots", {{"num_of_photo_slots", slots}});
}

PhotoTileComponent& PhotosBlockComponent::AddTile() {
  auto& tile = Make<PhotoTileComponent>(*_grid);
  tile.Opened.Add(this, &PhotosBlockComponent::OpenInViewer);
  return tile;
}

PhotosBlockComponent::Tiles::const_iterator PhotosBlockComponent::FindTile(std::optional<int> photoId) const {
  return std::ranges::find_if(_tiles, [&](const PhotoTileComponent* tile) { return tile->Photo()->Id == photoId; });
}

void PhotosBlockComponent::SetAvatarPhoto(std::optional<int> photoId) {
  _avatarPhotoId = photoId;
  UpdateSelectedAvatarPhoto();
  ShowInViewer();
}

void PhotosBlockComponent::UpdateSelectedAvatarPhoto() {
  for (PhotoTileComponent* tile : _tiles) {
    tile->SetSelectedAsAvatar(tile->Photo()->Id == _avatarPhotoId);
  }
}

bool PhotosBlockComponent::HasAvatarPhoto() const { return FindTile(_avatarPhotoId) != _tiles.end(); }

void PhotosBlockComponent::OpenAvatarPhoto() {
  if (HasAvatarPhoto()) {
    OpenInViewer(*FindTile(_avatarPhotoId));
  }
}

void PhotosBlockComponent::OpenInViewer(const PhotoTileComponent* tile) {
  // Opens the viewer in the profile's layer, which can differ from the viewer's default layer.
  const auto* dialog = GetNode().FindAncestor<ScreenBase>();
  _photoViewScreen = _uiController->PushScreen<PhotoViewScreen>({.parent = dialog->GetNode().Parent()});
  auto index = static_cast<std::size_t>(std::ranges::find(_tiles, tile) - _tiles.begin());
  _photoViewScreen->SetValue(_playerId, index, _isSelfProfile, _areLikesVisible, *this);
  ShowInViewer();
}

void PhotosBlockComponent::ShowInViewer() {
  if (_photoViewScreen) {
    std::vector<SharedPhoto> photos;
    std::ranges::transform(_tiles, std::back_inserter(photos), &PhotoTileComponent::Photo);
    _photoViewScreen->ShowPhotos(photos, _avatarPhotoId);
  }
}

void PhotosBlockComponent::CloseViewer() {
  if (_photoViewScreen) {
    _photoViewScreen->Close();
  }
}

/// The player's first photo also becomes their avatar.
Task<> PhotosBlockComponent::UploadPhotoAsAvatarOrNewPhoto() {
  BusyGuard busy = BlockNewPhotos();
  co_await (_tiles.empty() ? ChangeAvatar() : UploadNewPhoto());
}

/// A new avatar also counts as a photo, so this first checks whether the player has reached the photo limit.
Task<> PhotosBlockComponent::ChangeAvatar() {
  bool isFull = _photoLimits && static_cast<int>(_tiles.size()) >= MaxPhotos();
  if (isFull) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::AvatarUnableToUpload});
    co_return;
  }
  OperationResult result = co_await ShowPopupOnSuccess(/*owner=*/*_avatarService, _avatarService->ChangeAvatarAsync(),
                                                       ResultKeys::AvatarChanged);
  if (result.Success) {
    AvatarChanged.Raise();
  } else if (result.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(result);
  }
}

Task<> PhotosBlockComponent::UploadNewPhoto() {
  auto image = co_await _images->PickImage();
  if (image.Success) {
    co_await UploadPhoto(image.Item);
  } else if (image.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(image);
  }
}

/// Returns 0 if there are no photos.
int PhotosBlockComponent::FindNewestPhotoId() const {
  int newestId = 0;
  for (const PhotoTileComponent* tile : _tiles) {
    newestId = std::max(newestId, tile->Photo()->Id);
  }
  return newestId;
}

/// Uploads a photo, and shows it at the front of the list in the meantime. RestService shows the error if that fails.
Task<> PhotosBlockComponent::UploadPhoto(Sprite image) {
  PhotoTileComponent& tile = AddTile();
  auto uploadProgress = std::make_shared<std::atomic<float>>(0.0f);
  tile.SetPhotoToUpload(image, uploadProgress);
  std::size_t frontIndex = _morePhotosWithVipButton->GetNode().Index() + 1;  // the buttons come before the photos
  tile.GetNode().SetIndex(frontIndex);
  auto result = co_await ShowPopupOnSuccess(/*owner=*/*_avatarService,
                                            _avatarService->AddPhotoAsync(image, FindNewestPhotoId(), uploadProgress),
                                            ResultKeys::PhotoUploaded);
  bool isAlreadyShown = FindTile(result.Item.PhotoId) != _tiles.end();  // if the profile has been reloaded
  if (result.Success && !isAlreadyShown) {
    tile.SetProfilePhoto(std::make_shared<data::ProfilePhoto>(
        data::ProfilePhoto{.Id = result.Item.PhotoId, .PhotoUrl = result.Item.BaseUrl}));
    _tiles.insert(_tiles.begin(), &tile);
  } else {
    tile.Destroy();
  }
  UpdatePhotosCount();
}

/// Hides the photo immediately. If the request fails, shows it again, unless a reload has already done so.
Task<> PhotosBlockComponent::DeletePhoto(SharedPhoto photo) {
  auto found = FindTile(photo->Id);
  if (found == _tiles.end()) {
    co_return;
  }
  PhotoTileComponent& tile = **found;
  std::ptrdiff_t index = found - _tiles.begin();
  bool isAvatar = photo->Id == _avatarPhotoId;
  _tiles.erase(found);
  tile.SetActive(false);
  ShowInViewer();
  OperationResult result = co_await ShowPopupOnSuccess(
      /*owner=*/*_avatarService, _avatarService->DeletePhotoAsync(photo->Id, isAvatar), ResultKeys::PhotoDeleted);
  bool wasReloaded = FindTile(photo->Id) != _tiles.end();
  if (result.Success || wasReloaded) {
    tile.Destroy();
  } else {
    tile.SetActive(true);
    _tiles.insert(_tiles.begin() + std::min(index, std::ssize(_tiles)), &tile);
  }
  if (result.Success) {
    RemoveDeletedPhoto(photo->Id);
  } else {
    LogError("Failed to delete photo");
  }
  ShowInViewer();
  UpdatePhotosCount();
  if (_tiles.empty()) {
    CloseViewer();
  }
}

void PhotosBlockComponent::RemoveDeletedPhoto(int photoId) {
  if (photoId == _avatarPhotoId) {
    SetAvatarPhoto({});
    _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::AvatarRemoved});
  }
  if (auto tile = FindTile(photoId); tile != _tiles.end()) {  // if the profile was reloaded during the request
    (*tile)->Destroy();
    _tiles.erase(tile);
  }
}

void PhotosBlockComponent::OnPhotoSetAsAvatar(SharedPhoto photo) {
  Start(AwaitAvatarChange(_avatarService->SelectAvatarAsync(*photo), photo->Id, ResultKeys::AvatarChanged));
}

void PhotosBlockComponent::OnPhotoRemovedAsAvatar() {
  Start(AwaitAvatarChange(_avatarService->DeleteAvatarAsync(), /*newPhotoId=*/{}, ResultKeys::AvatarRemoved));
}

/// After a success, closes the viewer in which the player has chosen the change, but not one opened since then.
Task<> PhotosBlockComponent::AwaitAvatarChange(Task<OperationResult> change, std::optional<int> newPhotoId,
                                               std::string successKey) {
  WeakRef<PhotoViewScreen> viewer = _photoViewScreen;
  OperationResult result = co_await ShowPopupOnSuccess(/*owner=*/*_avatarService, std::move(change), successKey);
  if (result.Success) {
    SetAvatarPhoto(newPhotoId);
    if (viewer) {
      viewer->Close();
    }
  } else if (result.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(result);
  }
}

}  // namespace client
