#include "device_storage_service.h"

#include "engine/device/folders.h"

namespace client {

std::filesystem::path DeviceStorageService::FileName() const { return _folders->data / "device.json"; }

/// Also marks the fonts as migrated to the latest version, because this client has nothing to migrate.
void DeviceStorageService::Load() {
  constexpr int LatestFontsVersion = 1;
  JsonStorageOf::Load();
  Set(&data::DeviceSave::FontsVersion, LatestFontsVersion);
}

}  // namespace client
