#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "util/operation_result.h"

namespace client {

/// Lets the player pick a picture from the device and crop it. If they cancel, the result has the key
/// LoadTextureCancelled, which should not be shown as an error.
class IImagesInteractor {
 public:
  virtual ~IImagesInteractor() = default;

  virtual Task<OperationResultOf<Sprite>> PickImage() = 0;
  virtual Task<OperationResultOf<AvatarCropData>> Crop(Sprite image) = 0;
};

}  // namespace client
