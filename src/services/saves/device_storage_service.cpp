#include "device_storage_service.h"

#include "engine/device/folders.h"

namespace client {

std::filesystem::path DeviceStorageService::FileName() const { return _folders->data / "device.json"; }

}  // namespace client
