#pragma once

#include "client.h"
#include "engine/scene/graphics.h"
#include "net/rest/methods/avatars_server_methods.h"
#include "util/operation_result.h"

namespace client {

/// Lets the player choose a picture of the device, and a part of it. Who changes their mind leaves a failure with the
/// key LoadTextureCancelled, of which nobody need be told.
class IImagesInteractor {
 public:
  virtual ~IImagesInteractor() = default;

  virtual Task<OperationResultOf<Sprite>> PickImage() = 0;
  virtual Task<OperationResultOf<AvatarCropData>> Crop(Sprite image) = 0;
};

}  // namespace client
