/*
 * Loads a picture that the player chooses in the device's file dialog, and opens a cropping screen
 * that returns the selected part. A cancelled choice is returned as a failed result.
 */
#pragma once

#include "engine/core/scope.h"
#include "iimages_interactor.h"

namespace device {
class FilePicker;
}  // namespace device

namespace client {

class IUIController;

class ImagesInteractor : public Service, public IImagesInteractor {
 public:
  Task<OperationResultOf<Sprite>> PickImage() override;
  Task<OperationResultOf<AvatarCropData>> Crop(Sprite image) override;

 private:
  Task<> CancelAtNextTap(CancellationSource cancellation);

  Inject<device::FilePicker> _filePicker;
  Inject<IUIController> _uiController;
  Inject<Stage> _stage;
};

}  // namespace client
