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
class PlayerProfileService;

/// Changes the player's own pictures: the photos in the profile, and the avatar, which is a part of one of them. The
/// profile learns of each new avatar here.
class AvatarService : public Service {
 public:
  /// One change of the avatar goes on at a time, wherever it was begun. Others fail meanwhile.
  bool IsChangingAvatarInProgress() const { return static_cast<bool>(_isChangingAvatar); }

  /// A change has begun or ended.
  Event<> AvatarChanging;

  /// How much of the new avatar has been sent, during a change.
  const net::SentShare& SentShare() const { return _sentShare; }

  /// The player chooses a picture of the device, and a part of it.
  Task<OperationResult> ChangeAvatarAsync();

  /// The player chooses a part of one of the photos.
  Task<OperationResult> SelectAvatarAsync(data::ProfilePhoto photo);

  Task<OperationResult> DeleteAvatarAsync();

  /// Whether the profile that the server tells of may be another one soon.
  bool IsChangingPhotos() const { return _runningPhotoChanges.use_count() > 1 || IsChangingAvatarInProgress(); }

  /// `newest` is the last photo that the profile has.
  Task<OperationResultOf<data::UploadImageResponse>> AddPhotoAsync(Sprite photo, int newest,
                                                                   net::SentShare sentShare = {});

  /// With the photo that is the avatar this goes, too.
  Task<OperationResult> DeletePhotoAsync(int photoId, bool isAvatar);

  /// A JPEG that is small enough to be sent.
  static std::string EncodePhoto(Sprite photo);

 private:
  using Change = Task<OperationResult> (AvatarService::*)(data::ProfilePhoto photo);

  Task<OperationResult> RunAlone(Change change, data::ProfilePhoto photo, std::string failureKey);
  Task<OperationResult> ChangeAvatarInternalAsync(data::ProfilePhoto);
  Task<OperationResult> SelectAvatarInternalAsync(data::ProfilePhoto photo);
  Task<OperationResult> DeleteAvatarInternalAsync(data::ProfilePhoto);

  Inject<AvatarsServerMethods> _avatars;
  Inject<PlayerProfileService> _profile;
  Inject<IAvatarsLoader> _loader;
  Inject<IImagesInteractor> _images;
  Inject<DataPipe<data::PlayerProfileData>> _pipe;
  AtomicBool _isChangingAvatar;
  const std::shared_ptr<void> _runningPhotoChanges = std::make_shared<char>();  // each of them holds it
  net::SentShare _sentShare;
};

}  // namespace client
