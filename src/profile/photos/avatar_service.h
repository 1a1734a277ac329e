#pragma once

#include <functional>

#include "client.h"
#include "data/avatars.h"
#include "engine/core/scope.h"
#include "engine/net/http.h"
#include "engine/scene/graphics.h"
#include "util/atomic_bool.h"
#include "util/data_pipe.h"
#include "util/operation_result.h"

namespace data {
struct PlayerProfileData;
}  // namespace data

namespace client {

class AvatarsServerMethods;
class IAvatarsLoader;
class IImagesInteractor;
class IUIController;
class PlayerProfileService;

/// Changes the player's photos and avatar on the server. The avatar is cropped from one of the photos. Also updates the
/// local profile when the avatar changes.
class AvatarService : public Service {
 public:
  /// True while the avatar is being changed. Further changes fail until this one finishes.
  bool IsChangingAvatarInProgress() const { return static_cast<bool>(_isChangingAvatar); }

  /// Raised when an avatar change starts or ends.
  Event<> AvatarChanging;

  /// The upload progress of the current avatar change.
  const net::UploadProgress& UploadProgress() const { return _uploadProgress; }

  /// Lets the player pick a picture from the device and crop it.
  Task<OperationResult> ChangeAvatarAsync();

  /// Lets the player crop their new avatar from `photo`, unless they close the photo viewer before it has loaded.
  Task<OperationResult> SelectAvatarAsync(data::ProfilePhoto photo);

  Task<OperationResult> DeleteAvatarAsync();

  /// True while photos or the avatar are being changed. A profile that is loaded in the meantime may be outdated.
  bool IsChangingPhotos() const { return _runningPhotoChanges.use_count() > 1 || IsChangingAvatarInProgress(); }

  /// `lastKnownPhotoId` is the id of the newest photo before the upload. If the response is lost, a newer photo on the
  /// server means that the upload succeeded.
  Task<OperationResultOf<data::UploadImageResponse>> AddPhotoAsync(Sprite photo, int lastKnownPhotoId,
                                                                   net::UploadProgress uploadProgress = {});

  /// Deleting the photo that the avatar was cropped from also removes the avatar.
  Task<OperationResult> DeletePhotoAsync(int photoId, bool isAvatar);

  /// Returns a JPEG that is small enough to upload.
  static std::string EncodePhoto(Sprite photo);

 private:
  /// IsChangingPhotos() returns true until the returned object is destroyed.
  std::shared_ptr<void> BeginPhotoChange() const { return _runningPhotoChanges; }

  /// Calls `change`, or returns a failure if the avatar is already being changed. If `change` throws, returns a failure
  /// with `errorKey`.
  Task<OperationResult> RunExclusively(std::function<Task<OperationResult>()> change, std::string errorKey);
  Task<OperationResult> ChangeAvatarInternalAsync();
  Task<OperationResult> SelectAvatarInternalAsync(data::ProfilePhoto photo);
  Task<OperationResult> DeleteAvatarInternalAsync();

  Inject<AvatarsServerMethods> _avatars;
  Inject<PlayerProfileService> _profile;
  Inject<IAvatarsLoader> _loader;
  Inject<IImagesInteractor> _images;
  Inject<IUIController> _uiController;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  AtomicBool _isChangingAvatar;
  const std::shared_ptr<void> _runningPhotoChanges = std::make_shared<char>();  // each running change holds a reference
  net::UploadProgress _uploadProgress;
};

}  // namespace client
