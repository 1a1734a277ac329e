#include "images_interactor.h"

#include "engine/core/file.h"
#include "engine/device/user_files.h"
#include "engine/draw/photo_size.h"
#include "image_cropper.h"
#include "runtime/iui_controller.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr int MostPixels = 4 << 20;  // more are of no use, as all that is sent has to fit into a megabyte
constexpr std::uintmax_t MostBytes = 200 << 20;

OperationResultOf<Sprite> Load(const std::string& path) {
  std::error_code error;
  std::uintmax_t size = std::filesystem::file_size(path, error);
  if (!error && size > MostBytes) {
    return OperationResult{.Key = ResultKeys::AvatarFileSizeTooBig};
  }
  std::string file;
  try {
    file = ReadFile(path).value_or("");
  } catch (const std::filesystem::filesystem_error& failure) {  // as the player may not read it
    LogWarning("{0}", failure.what());
  }
  auto bytes = std::as_bytes(std::span(file));
  if (Sprite photo = draw::Picture::DecodePhoto(bytes, MostPixels)) {
    return {{.Success = true}, photo};
  }
  return OperationResult{.Key = draw::IsPhotoTooLarge(bytes) ? ResultKeys::AvatarFileSizeTooBig
                                                             : ResultKeys::BadAvatarImage};
}

}  // namespace

Task<OperationResultOf<Sprite>> ImagesInteractor::PickImage() {
  std::string path = co_await _files->Choose(device::FileType::Picture);
  if (path.empty()) {
    co_return OperationResult{.Key = ResultKeys::LoadTextureCancelled};
  }
  LogInfo("Image path: {0}", path);
  auto image = co_await OnWorker([path] { return Load(path); });
  if (!image.Success) {
    LogWarning("Couldn't load texture from {0}", path);
  }
  co_return image;
}

Task<OperationResultOf<AvatarCropData>> ImagesInteractor::Crop(Sprite image) {
  std::optional<AvatarCropData> crop = co_await _uiController->PushScreen<ImageCropper>()->Choose(image);
  if (!crop) {
    co_return OperationResult{.Key = ResultKeys::LoadTextureCancelled};
  }
  LogInfo("Crop data: {0} {1} {2}", crop->X, crop->Y, crop->Size);
  co_return {{.Success = true}, *crop};
}

}  // namespace client
