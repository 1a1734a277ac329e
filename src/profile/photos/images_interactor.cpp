#include "images_interactor.h"

#include "engine/core/file.h"
#include "engine/device/picture_files.h"
#include "image_cropper.h"
#include "runtime/iui_controller.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr int MostPixels = 4 << 20;  // more are of no use, as all that is sent has to fit into a megabyte
constexpr std::uintmax_t MostBytes = 200 << 20;

Sprite Load(const std::string& path) {
  std::error_code error;
  if (std::filesystem::file_size(path, error) > MostBytes || error) {
    return nullptr;
  }
  std::optional<std::string> bytes = ReadFile(path);
  return bytes ? draw::Picture::DecodePhoto(std::as_bytes(std::span(*bytes)), MostPixels) : nullptr;
}

}  // namespace

Task<OperationResultOf<Sprite>> ImagesInteractor::PickImage() {
  std::string path = co_await _files->Choose();
  if (path.empty()) {
    co_return OperationResult{.Key = ResultKeys::LoadTextureCancelled};
  }
  LogInfo("Image path: {0}", path);
  Sprite image = co_await OnWorker([path] { return Load(path); });
  if (!image) {
    LogWarning("Couldn't load texture from {0}", path);
    co_return OperationResult{.Key = ResultKeys::BadAvatarImage};
  }
  co_return {{.Success = true}, image};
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
