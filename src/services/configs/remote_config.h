#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/store_services.h"

namespace client {

/// Feature flags from Firebase, which can differ for each player. All flags are false until they have loaded, and on
/// devices without Firebase.
class RemoteConfig : public Service {
 public:
  bool PredictedAsChurn() const { return Get("isPredictedAsChurn"); }
  bool PredictedAsSpend() const { return Get("isPredictedAsSpend"); }
  bool IsUkrainianLanguageAllowed() const { return Get("IsUkrainianLanguageAllowed"); }
  bool IsDebugLoggingSwitchAllowed() const { return Get("IsDebugLoggingSwitchAllowed"); }

  /// Waits until the flags have loaded or failed to load.
  Task<> WaitUntilInitialized() const { return _initialization; }

  /// Writes the flags to the log.
  void PrintValues() const;

 private:
  static constexpr double CacheSeconds = 30 * 60;

  void OnStart() override { _initialization = Initialize(); }
  Task<> Initialize();
  bool Get(const std::string& key) const;

  InjectOptional<device::StoreFlags> _flags;
  std::map<std::string, std::string> _values;
  Task<> _initialization;
};

}  // namespace client
