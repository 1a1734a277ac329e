#include "device_storage_service.h"

#include "engine/device/folders.h"

namespace client {

std::filesystem::path DeviceStorageService::FileName() const { return _folders->data / "device.json"; }

/// Marks the fonts as migrated to the latest version. There is nothing to migrate, because the client draws all text
/// itself.
void DeviceStorageService::Load() {
  constexpr int LatestFontsVersion = 1;
  JsonStorageOf::Load();
  Set(&data::DeviceSave::FontsVersion, LatestFontsVersion);
}

}  // namespace client
