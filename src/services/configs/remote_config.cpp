/*
 * Loads the feature flags once at start and copies them into a map, from which the getters read.
 * Whenever loading stops early, the map stays empty and every flag reads as false.
 */
#include "remote_config.h"

namespace client {

Task<> RemoteConfig::Initialize() {
  if (!_flags) {
    co_return;
  }
  // Exceptions end here, so that those who await WaitUntilInitialized go on without flags instead
  // of receiving the error.
  try {
    _flags->SetDefaults({{"isPredictedAsChurn", false},
                         {"isPredictedAsSpend", false},
                         {"IsUkrainianLanguageAllowed", false},
                         {"IsDebugLoggingSwitchAllowed", false}});
    if (!co_await _flags->Fetch(CacheSeconds)) {
      LogError("RemoteConfig_Firebase.Initialize: RemoteConfig fetch failed");
      co_return;
    }
    LogInfo("RemoteConfig_Firebase.Initialize: RemoteConfig fetched successfully");
    // Firebase keeps fetched values apart until they are activated, so Values() is read only after
    // this.
    co_await _flags->Activate();
    _values = _flags->Values();
    for (const auto& [key, value] : _values) {
      LogInfo("RemoteConfig_Firebase.Initialize: {0} = {1}", key, value);
    }
  } catch (const std::exception& exception) {
    LogError("RemoteConfig_Firebase.Initialize: {0}", exception.what());
  }
}

bool RemoteConfig::Get(const std::string& key) const {
  auto found = _values.find(key);
  // Only the word "true" counts, in any case: "True" turns a flag on, while "1" or a missing key
  // leaves it off.
  return found != _values.end() && EqualsIgnoringCase(found->second, "true");
}

void RemoteConfig::PrintValues() const {
  if (_values.empty()) {  // the flags have not loaded, so all of them are false
    LogInfo(
        "PredictedAsChurn = {0}\nPredictedAsSpend = {1}\nIsUkrainianLanguageAllowed = {2}\n"
        "IsDebugLoggingSwitchAllowed = {3}",
        PredictedAsChurn(), PredictedAsSpend(), IsUkrainianLanguageAllowed(), IsDebugLoggingSwitchAllowed());
    return;
  }
  std::string text = "RemoteConfig_Firebase.PrintValues: \n";
  for (const auto& [key, value] : _values) {
    // Puts a comma before every entry but the first, which is recognized by its key.
    text += (key == _values.begin()->first ? "" : ", ") + key + " = " + value + "\n";
  }
  LogInfo(text);
}

}  // namespace client
