#include "avatar_service.h"

#include "iimages_interactor.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "services/pictures/iavatars_loader.h"
#include "services/player/player_profile_service.h"
#include "util/request_result.h"
#include "util/result_keys.h"

namespace client {

Task<OperationResult> AvatarService::ChangeAvatarAsync() {
  return RunAlone(&AvatarService::ChangeAvatarInternalAsync, {}, "");
}

Task<OperationResult> AvatarService::SelectAvatarAsync(data::ProfilePhoto photo) {
  return RunAlone(&AvatarService::SelectAvatarInternalAsync, std::move(photo), ResultKeys::UnexpectedError);
}

Task<OperationResult> AvatarService::DeleteAvatarAsync() {
  return RunAlone(&AvatarService::DeleteAvatarInternalAsync, {}, ResultKeys::UnexpectedError);
}

Task<OperationResult> AvatarService::RunAlone(Change change, data::ProfilePhoto photo, std::string failureKey) {
  if (!_isChangingAvatar.Claim()) {
    co_return {.Key = ResultKeys::OperationAlreadyInProgress};
  }
  _sentShare = std::make_shared<std::atomic<float>>(0.0f);
  AvatarChanging.Raise();
  OperationResult result{.Key = failureKey};
  try {
    result = co_await (this->*change)(std::move(photo));
  } catch (...) {
    LogFailure(std::current_exception());
  }
  _isChangingAvatar.Release();
  AvatarChanging.Raise();
  co_return result;
}

Task<OperationResult> AvatarService::ChangeAvatarInternalAsync(data::ProfilePhoto) {
  auto image = co_await _images->PickImage();
  if (!image.Success) {
    co_return image;
  }
  auto crop = co_await _images->Crop(image.Item);
  if (!crop.Success) {
    co_return crop;
  }
  std::string file = co_await OnWorker([photo = image.Item] { return EncodePhoto(photo); });
  auto result =
      co_await _avatars->ChangeAvatarAsync(std::move(file), crop.Item, _profile->PlayerProfile().Avatar, _sentShare);
  if (result.Success()) {
    _pipe->AcceptData(result.Item);
  }
  co_return ToOperationResult(static_cast<const RequestResult&>(result));
}

Task<OperationResult> AvatarService::SelectAvatarInternalAsync(data::ProfilePhoto photo) {
  Sprite image = co_await _loader->GetAvatar(photo.PhotoUrl, AvatarSize::Large, {});
  if (!image) {
    co_return {};
  }
  auto crop = co_await _images->Crop(image);
  if (!crop.Success) {
    co_return crop;
  }
  auto result = co_await _avatars->SelectAvatarAsync(photo.Id, crop.Item, _profile->PlayerProfile().Avatar);
  if (!result.Success()) {
    co_return ToOperationResult(static_cast<const RequestResult&>(result));
  }
  _pipe->AcceptData(result.Item);
  co_return {.Success = true, .Key = ResultKeys::AvatarChanged};
}

Task<OperationResult> AvatarService::DeleteAvatarInternalAsync(data::ProfilePhoto) {
  RequestResult result = co_await _avatars->DeleteAvatarAsync();
  if (result.Success()) {
    _pipe->AcceptData(data::AvatarUpdateResult());
  }
  co_return ToOperationResult(result);
}

Task<OperationResultOf<data::UploadImageResponse>> AvatarService::AddPhotoAsync(Sprite photo, int newest,
                                                                                net::SentShare sentShare) {
  std::shared_ptr<void> running = _runningPhotoChanges;
  std::string file = co_await OnWorker([photo] { return EncodePhoto(photo); });
  auto result = co_await _avatars->AddPhotoAsync(std::move(file), newest, std::move(sentShare));
  if (!result.Success()) {
    co_return OperationResult{.Key = result.Error ? result.Error->Key : ""};
  }
  co_return {{.Success = true}, std::move(result.Item)};
}

Task<OperationResult> AvatarService::DeletePhotoAsync(int photoId, bool isAvatar) {
  std::shared_ptr<void> running = _runningPhotoChanges;
  std::string avatar = _profile->PlayerProfile().Avatar;
  RequestResult result = co_await _avatars->DeletePhotoAsync(photoId);
  if (result.Success() && isAvatar && avatar == _profile->PlayerProfile().Avatar) {  // else there is a new one by now
    _pipe->AcceptData(data::AvatarUpdateResult());
  }
  co_return ToOperationResult(result);
}

/// A picture that is too large loses as much of both sides as its file would have to.
std::string AvatarService::EncodePhoto(Sprite photo) {
  constexpr int Quality = 95;
  std::string file = photo->ToJpeg(Quality);
  while (file.size() > data::MaxPhotoBytesSize) {
    float ratio = static_cast<float>(data::MaxPhotoBytesSize) / static_cast<float>(file.size());
    auto shorten = [ratio](int side) { return std::max(static_cast<int>(ratio * static_cast<float>(side)), 1); };
    photo = photo->Scaled(shorten(photo->Width()), shorten(photo->Height()));
    file = photo->ToJpeg(Quality);
  }
  return file;
}

}  // namespace client
