#include "photos_block_component.h"

#include "avatar_service.h"
#include "data/configs.h"
#include "iimages_interactor.h"
#include "room/room_state_service.h"
#include "runtime/ivip_status.h"
#include "services/configs/configs_keeper.h"
#include "services/texts/localization_service.h"
#include "ui/widgets/busy.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

namespace {

/// Waits for a change, and says if it has come through. Who has closed the profile meanwhile hears that, too, as this
/// belongs to the service.
template <class Result>
Task<Result> Announce(AvatarService& service, Task<Result> change, std::string key) {
  Result result = co_await std::move(change);
  if (result.Success) {
    service.Home()->Get<IUIController>().EnqueueResultPopup({.Success = true, .Key = key});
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
  _limit = profile.PhotosProfileLimit;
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
  for (PhotoTileComponent* tile : std::exchange(_tiles, {})) {
    tile->Destroy();
  }
  _avatarPhotoId.reset();
  _noPhotos->SetActive(false);
  for (const Component* own :
       std::initializer_list<Component*>{&*_photosCountText, &*_addPhotoButton, &*_morePhotosWithVipButton}) {
    own->SetActive(false);
  }
}

int PhotosBlockComponent::Limit() const {
  data::PhotosProfileLimit limits = _limit.value_or(data::PhotosProfileLimit());
  return _isVip ? limits.VipLimit : limits.DefaultLimit;
}

void PhotosBlockComponent::UpdatePhotosCount() {
  if (!_isSelfProfile) {
    return;
  }
  int count = static_cast<int>(_tiles.size());
  data::PhotosProfileLimit limits = _limit.value_or(data::PhotosProfileLimit());
  int limit = Limit();
  _photosCountText->SetActive(true);
  _photosCountText->SetText(std::to_string(count) + "/" + (_limit ? std::to_string(limit) : ""));

  bool isInRoom = _roomStateService->IsInRoom();
  _addPhotoButton->SetActive(count < limit && !isInRoom);
  const data::FeaturesConfig* features = _configsKeeper->FeaturesConfig();
  bool canHaveVip = _vip && features && features->StableFeatures.VipEnabled && !_isVip;
  int more = limits.VipLimit - count;
  _morePhotosWithVipButton->SetActive(canHaveVip && count >= limit && more > 0 && !isInRoom);
  _noPhotos->SetActive(count == 0 && isInRoom);  // elsewhere there is the button to add one
  std::string_view key = _localization->ChoosePluralKey(
      more, "quantity.profile.text.photo_slots_one", "quantity.profile.text.photo_slots_few",
      "quantity.profile.text.photo_slots_many", "quantity.profile.text.photo_slots_other");
  std::string slots = FillNamed(_localization->GetTranslation(key), {{"value", std::to_string(more)}});
  _limitReachedText->SetText("ui.profile.button.vip_extra_photo_slots", {{"num_of_photo_slots", slots}});
}

PhotoTileComponent& PhotosBlockComponent::AddTile() {
  auto& tile = Make<PhotoTileComponent>(*_grid);
  tile.Opened.Add(this, &PhotosBlockComponent::Open);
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
    Open(*FindTile(_avatarPhotoId));
  }
}

void PhotosBlockComponent::Open(const PhotoTileComponent* tile) {
  const auto* dialog = GetNode().FindAbove<ScreenBase>();  // which may lie over others than usual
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

Task<> PhotosBlockComponent::UploadPhotoAsAvatarOrNewPhoto() {
  Busy busy({&*_addPhotoButton});
  co_await (_tiles.empty() ? ChangeAvatar() : UploadNewPhoto());
}

/// The picture of which the avatar is a part becomes one of the photos. Who has no room for it learns that first.
Task<> PhotosBlockComponent::ChangeAvatar() {
  if (_limit && static_cast<int>(_tiles.size()) >= Limit()) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::AvatarUnableToUpload});
    co_return;
  }
  OperationResult result =
      co_await Announce(*_avatarService, _avatarService->ChangeAvatarAsync(), ResultKeys::AvatarChanged);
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

/// The new photo is shown at once, before all others.
Task<> PhotosBlockComponent::UploadPhoto(Sprite image) {
  Ref<PhotoTileComponent> tile = &AddTile();
  auto sentShare = std::make_shared<std::atomic<float>>(0.0f);
  tile->SetPhotoToUpload(image, sentShare);
  tile->GetNode().SetIndex(_morePhotosWithVipButton->GetNode().Index() + 1);
  int newest = 0;
  for (const PhotoTileComponent* known : _tiles) {
    newest = std::max(newest, known->Photo()->Id);
  }
  auto result = co_await Announce(*_avatarService, _avatarService->AddPhotoAsync(image, newest, sentShare),
                                  ResultKeys::PhotoUploaded);
  if (result.Success && FindTile(result.Item.PhotoId) == _tiles.end()) {  // else the profile was loaded meanwhile
    tile->SetProfilePhoto(std::make_shared<data::ProfilePhoto>(
        data::ProfilePhoto{.Id = result.Item.PhotoId, .PhotoUrl = result.Item.BaseUrl}));
    _tiles.insert(_tiles.begin(), tile.Get());
  } else {
    tile->Destroy();
  }
  UpdatePhotosCount();
}

/// The photo goes at once, and comes back to its place if the server refuses. The profile may have been loaded anew
/// meanwhile.
Task<> PhotosBlockComponent::DeletePhoto(SharedPhoto photo) {
  auto found = FindTile(photo->Id);
  if (found == _tiles.end()) {
    co_return;
  }
  Ref<PhotoTileComponent> tile = *found;
  auto place = static_cast<std::size_t>(found - _tiles.begin());
  bool isAvatar = photo->Id == _avatarPhotoId;
  _tiles.erase(found);
  tile->SetActive(false);
  ShowInViewer();
  OperationResult result = co_await Announce(*_avatarService, _avatarService->DeletePhotoAsync(photo->Id, isAvatar),
                                             ResultKeys::PhotoDeleted);
  if (result.Success) {
    if (photo->Id == _avatarPhotoId) {
      SetAvatarPhoto({});
      _uiController->EnqueueResultPopup({.Success = true, .Key = ResultKeys::AvatarRemoved});
    }
    if (auto again = FindTile(photo->Id); again != _tiles.end()) {
      (*again)->Destroy();
      _tiles.erase(again);
    }
  } else {
    LogError("Failed to delete photo");
    if (tile) {
      tile->SetActive(true);
      _tiles.insert(_tiles.begin() + static_cast<std::ptrdiff_t>(std::min(place, _tiles.size())), tile.Get());
    }
  }
  ShowInViewer();
  UpdatePhotosCount();
  if (_tiles.empty()) {
    CloseViewer();
  }
}

Task<> PhotosBlockComponent::SelectAvatar(SharedPhoto photo) {
  OperationResult result =
      co_await Announce(*_avatarService, _avatarService->SelectAvatarAsync(*photo), ResultKeys::AvatarChanged);
  if (result.Success) {
    SetAvatarPhoto(photo->Id);
    CloseViewer();
  } else if (result.Key != ResultKeys::LoadTextureCancelled) {
    _uiController->EnqueueResultPopup(result);
  }
}

Task<> PhotosBlockComponent::DeleteAvatar() {
  OperationResult result =
      co_await Announce(*_avatarService, _avatarService->DeleteAvatarAsync(), ResultKeys::AvatarRemoved);
  if (result.Success) {
    SetAvatarPhoto({});
    CloseViewer();
  } else {
    _uiController->EnqueueResultPopup(result);
  }
}

}  // namespace client
