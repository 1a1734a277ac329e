#include "device_storage_service.h"

#include "engine/device/folders.h"

namespace client {

std::filesystem::path DeviceStorageService::FileName() const { return _folders->data / "device.json"; }

/// The client draws all text itself, so newer fonts need no more than this.
void DeviceStorageService::Load() {
  constexpr int LatestFontsVersion = 1;
  JsonStorageOf::Load();
  Set(&data::DeviceSave::FontsVersion, LatestFontsVersion);
}

}  // namespace client
