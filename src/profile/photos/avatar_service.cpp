/*
 * Changes the local player's avatar and photos on the server, and passes a new avatar on to
 * _profileUpdates. The avatar changes go through RunExclusively, which lets one run at a time and
 * raises AvatarChanging before and after it. Adding and deleting photos bypasses it and holds a
 * guard from BeginPhotoChange instead, so these can overlap with an avatar change.
 */
#include "avatar_service.h"

#include "iimages_interactor.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "photo_view_screen.h"
#include "services/pictures/iavatars_loader.h"
#include "services/player/player_profile_service.h"
#include "util/request_result.h"
#include "util/result_keys.h"

namespace client {

Task<OperationResult> AvatarService::ChangeAvatarAsync() {
  return RunExclusively([this] { return ChangeAvatarInternalAsync(); }, /*errorKey=*/"");
}

Task<OperationResult> AvatarService::SelectAvatarAsync(data::ProfilePhoto photo) {
  return RunExclusively([this, photo] { return SelectAvatarInternalAsync(photo); }, ResultKeys::UnexpectedError);
}

Task<OperationResult> AvatarService::DeleteAvatarAsync() {
  return RunExclusively([this] { return DeleteAvatarInternalAsync(); }, ResultKeys::UnexpectedError);
}

Task<OperationResult> AvatarService::RunExclusively(std::function<Task<OperationResult>()> change,
                                                    std::string errorKey) {
  // A second change is refused at once rather than queued, and raises no event.
  if (!_isChangingAvatar.Claim()) {
    co_return {.Key = ResultKeys::OperationAlreadyInProgress};
  }
  // Each change gets a new counter, so a dialog doesn't show the progress of the previous upload.
  _uploadProgress = std::make_shared<std::atomic<float>>(0.0f);
  AvatarChanging.Raise();
  // This result remains if the change throws. The exception is logged and goes no further, so the
  // release below is still reached.
  OperationResult result{.Key = errorKey};
  try {
    result = co_await change();
  } catch (...) {
    LogException(std::current_exception());
  }
  // Released before the event, because PrivateProfileDialog asks in its handler whether a change
  // is in progress and would otherwise keep showing the upload.
  _isChangingAvatar.Release();
  AvatarChanging.Raise();
  co_return result;
}

Task<OperationResult> AvatarService::ChangeAvatarInternalAsync() {
  auto image = co_await _images->PickImage();
  // Picking and cropping return their own results, which go to the caller unchanged and end the
  // operation before anything is uploaded.
  if (!image.Success) {
    co_return image;
  }
  auto crop = co_await _images->Crop(image.Item);
  if (!crop.Success) {
    co_return crop;
  }
  // Encoding can take several passes, so it runs on a worker instead of holding up the caller's
  // thread. The whole photo is encoded, and the crop is sent beside it.
  std::string file = co_await RunOnWorker([photo = image.Item] { return EncodePhoto(photo); });
  auto result = co_await _avatars->ChangeAvatarAsync(
      std::move(file), crop.Item, /*lastKnownAvatar=*/_profile->PlayerProfile().Avatar, _uploadProgress);
  if (result.Success()) {
    _profileUpdates->AcceptData(result.Item);
  }
  co_return ToOperationResult(result.WithoutItem());
}

Task<OperationResult> AvatarService::SelectAvatarInternalAsync(data::ProfilePhoto photo) {
  Sprite image = co_await _loader->GetAvatar(photo.PhotoUrl, AvatarSize::Large, {});
  if (!image) {
    co_return {.Success = false};
  }
  // Checked after the download, during which the player may have left the viewer, and before the
  // crop opens.
  if (!_uiController->IsScreenOpen<PhotoViewScreen>()) {
    co_return {.Key = ResultKeys::LoadTextureCancelled};  // closing the viewer cancels the change
  }
  auto crop = co_await _images->Crop(image);
  if (!crop.Success) {
    co_return crop;
  }
  // The server already has this photo, so its id and the crop are enough and nothing is encoded or
  // uploaded.
  auto result = co_await _avatars->SelectAvatarAsync(photo.Id, crop.Item,
                                                     /*lastKnownAvatar=*/_profile->PlayerProfile().Avatar);
  if (!result.Success()) {
    co_return ToOperationResult(result.WithoutItem());
  }
  _profileUpdates->AcceptData(result.Item);
  co_return {.Success = true, .Key = ResultKeys::AvatarChanged};
}

Task<OperationResult> AvatarService::DeleteAvatarInternalAsync() {
  RequestResult result = co_await _avatars->DeleteAvatarAsync();
  if (result.Success()) {
    // A default result stands for having no avatar.
    _profileUpdates->AcceptData(data::AvatarUpdateResult());
  }
  co_return ToOperationResult(result);
}

Task<OperationResultOf<data::UploadImageResponse>> AvatarService::AddPhotoAsync(Sprite photo, int lastKnownPhotoId,
                                                                                net::UploadProgress uploadProgress) {
  // Lives until the coroutine ends, even by an exception, and so covers both the encoding and the
  // upload.
  std::shared_ptr<void> guard = BeginPhotoChange();
  std::string file = co_await RunOnWorker([photo] { return EncodePhoto(photo); });
  auto result = co_await _avatars->AddPhotoAsync(std::move(file), lastKnownPhotoId, std::move(uploadProgress));
  if (!result.Success()) {
    // A failed request may come without an error, and then the key is empty.
    co_return OperationResult{.Key = result.Error ? result.Error->Key : ""};
  }
  co_return {{.Success = true}, std::move(result.Item)};
}

Task<OperationResult> AvatarService::DeletePhotoAsync(int photoId, bool isAvatar) {
  std::shared_ptr<void> guard = BeginPhotoChange();
  // This must be a copy from before the request. If the player deletes avatar A and switches to B
  // while the request runs, the comparison below fails and B is kept.
  std::string avatar = _profile->PlayerProfile().Avatar;
  RequestResult result = co_await _avatars->DeletePhotoAsync(photoId);
  if (result.Success() && isAvatar && avatar == _profile->PlayerProfile().Avatar) {  // unless it has changed since
    _profileUpdates->AcceptData(data::AvatarUpdateResult());
  }
  co_return ToOperationResult(result);
}

/// Shrinks the photo until the file is small enough. A crop still fits, because it is relative to the photo's size.
/// Scaling both sides by `ratio` shrinks the file more than necessary, so one pass is usually enough.
std::string AvatarService::EncodePhoto(Sprite photo) {
  constexpr int Quality = 95;
  std::string file = photo->ToJpeg(Quality);
  while (file.size() > data::MaxPhotoBytesSize) {
    float ratio = static_cast<float>(data::MaxPhotoBytesSize) / static_cast<float>(file.size());
    // A file of twice the limit gives a ratio of 0.5, so 4000 x 3000 becomes 2000 x 1500, a
    // quarter of the pixels. The minimum of 1 keeps a very narrow photo from losing a side to
    // rounding.
    auto scale = [ratio](int side) { return std::max(static_cast<int>(ratio * static_cast<float>(side)), 1); };
    photo = photo->Scaled(scale(photo->Width()), scale(photo->Height()));
    file = photo->ToJpeg(Quality);
  }
  return file;
}

}  // namespace client
