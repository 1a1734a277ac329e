#pragma once

#include "engine/core/scope.h"
#include "iimages_interactor.h"

namespace device {
class PictureFiles;
}  // namespace device

namespace client {

class IUIController;

class ImagesInteractor : public Service, public IImagesInteractor {
 public:
  Task<OperationResultOf<Sprite>> PickImage() override;
  Task<OperationResultOf<AvatarCropData>> Crop(Sprite image) override;

 private:
  Inject<device::PictureFiles> _files;
  Inject<IUIController> _uiController;
};

}  // namespace client
