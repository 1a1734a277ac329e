#pragma once

#include "client.h"
#include "data/player_save.h"
#include "util/json_storage.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

/// Stores the settings that apply to all players on this device, in device.json.
class DeviceStorageService : public JsonStorageOf<data::DeviceSave> {
 public:
  std::filesystem::path FileName() const override;
  void Load() override;

 protected:
  data::DeviceSave GetDefaultValue() const override { return {.FirstLaunch = true}; }

 private:
  Inject<device::Folders> _folders;
};

}  // namespace client
