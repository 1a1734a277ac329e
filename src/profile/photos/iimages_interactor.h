#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "util/operation_result.h"

namespace client {

/// Lets the player pick a picture from the device, and select the part of it that becomes the avatar. If they cancel,
/// the result has the key LoadTextureCancelled, which should not be shown as an error.
class IImagesInteractor {
 public:
  virtual ~IImagesInteractor() = default;

  virtual Task<OperationResultOf<Sprite>> PickImage() = 0;

  /// Returns the selected part. The image itself stays as it is, because the server crops it.
  virtual Task<OperationResultOf<AvatarCropData>> Crop(Sprite image) = 0;
};

}  // namespace client
