#include "localization_updater.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "localization_service.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"

namespace client {

/// Waits for a moment of chance first, lest all clients ask at once.
Task<> LocalizationUpdater::CheckForUpdates(std::optional<data::AppLocalizationResponse> config) {
  constexpr int MostSeconds = 4;
  if (!config || !config->Content) {
    LogInfo("No localization info in app config");
    co_return;
  }
  co_await Delay(Random().Integer(0, MostSeconds + 1));
  co_await TryUpdateLocalization(*config->Content);
}

Task<> LocalizationUpdater::TryUpdateLocalization(data::LocalizationInfo info) {
  AtomicBool::Run run(_updateInProgress);
  if (!run) {
    co_return;
  }
  std::string before = _localization->Version();
  if (before == info.Version) {
    LogInfo("Localization already is up to date");
    co_return;
  }
  LogInfo("Updating localization...");
  RestAnswer csv;
  while (!(csv = co_await _rest->Download(info.LocalizationUrl, Lifetime())).HasContent()) {
    LogError("Failed to get localization");
    co_await Delay(RetrySeconds);
  }
  if (_localization->UpdateAndSave(csv.body, info.Version)) {
    LogInfo("Localization updated: {0} -> {1}", before, info.Version);
  }
}

}  // namespace client
