#include "images_interactor.h"

#include "engine/core/file.h"
#include "engine/device/file_picker.h"
#include "engine/draw/photo_size.h"
#include "engine/scene/stage.h"
#include "image_cropper.h"
#include "runtime/iui_controller.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr int MaxPixels = 4 << 20;  // larger photos would have to be scaled down for the upload anyway
constexpr std::uintmax_t MaxBytes = 200 << 20;

OperationResultOf<Sprite> Load(const std::string& path) {
  std::error_code error;
  std::uintmax_t size = std::filesystem::file_size(path, error);
  if (!error && size > MaxBytes) {
    return OperationResult{.Key = ResultKeys::AvatarFileSizeTooBig};
  }
  std::string file;
  try {
    file = ReadFile(path).value_or("");
  } catch (const std::filesystem::filesystem_error& exception) {  // the player may not have permission to read it
    LogWarning("{0}", exception.what());
  }
  auto bytes = std::as_bytes(std::span(file));
  if (Sprite photo = draw::Picture::DecodePhoto(bytes, MaxPixels)) {
    return {{.Success = true}, photo};
  }
  return OperationResult{.Key = draw::IsPhotoTooLarge(bytes) ? ResultKeys::AvatarFileSizeTooBig
                                                             : ResultKeys::BadAvatarImage};
}

}  // namespace

Task<OperationResultOf<Sprite>> ImagesInteractor::PickImage() {
  CancellationSource cancellation;
  Start(CancelAtNextTap(cancellation));
  std::string path = co_await _filePicker->Choose(device::FileType::Picture, cancellation);
  if (path.empty()) {
    co_return OperationResult{.Key = ResultKeys::LoadTextureCancelled};
  }
  LogInfo("Image path: {0}", path);
  auto image = co_await RunOnWorker([path] { return Load(path); });
  if (!image.Success) {
    LogWarning("Couldn't load texture from {0}", path);
  }
  co_return image;
}

/// Cancels the choice of a file when the player uses the game again, because the game may then cover the file dialog.
Task<> ImagesInteractor::CancelAtNextTap(CancellationSource cancellation) {
  co_await Delay(0.5);  // the player may have opened the dialog with a double click
  _stage->GetPointerInput().Tapped.Add(cancellation.EndGate(), [cancellation] { cancellation.Cancel(); });
}

/// Only lets the player select a part of the image. The server crops it.
Task<OperationResultOf<AvatarCropData>> ImagesInteractor::Crop(Sprite image) {
  std::optional<AvatarCropData> crop = co_await _uiController->PushScreen<ImageCropper>()->SelectCrop(image);
  if (!crop) {
    co_return OperationResult{.Key = ResultKeys::LoadTextureCancelled};
  }
  LogInfo("Crop data: {0} {1} {2}", crop->X, crop->Y, crop->Size);
  co_return {{.Success = true}, *crop};
}

}  // namespace client
