#pragma once

#include "client.h"
#include "engine/core/scope.h"
#include "engine/device/store_services.h"

namespace client {

/// Flags that the store's maker keeps for each player. Until they have come, and where there is no such service, all
/// are false.
class RemoteConfig : public Service {
 public:
  bool PredictedAsChurn() const { return Get("isPredictedAsChurn"); }
  bool PredictedAsSpend() const { return Get("isPredictedAsSpend"); }
  bool IsUkrainianLanguageAllowed() const { return Get("IsUkrainianLanguageAllowed"); }
  bool IsDebugLoggingSwitchAllowed() const { return Get("IsDebugLoggingSwitchAllowed"); }

  /// Ends when they have come, or can't.
  Task<> Initializing() const { return _initializing; }

  /// Writes them to the log.
  void PrintValues() const;

 private:
  static constexpr double CacheSeconds = 30 * 60;

  void OnStart() override { _initializing = Initialize(); }
  Task<> Initialize();
  bool Get(const std::string& key) const;

  InjectIfAny<device::StoreFlags> _flags;
  std::map<std::string, std::string> _values;
  Task<> _initializing;
};

}  // namespace client
