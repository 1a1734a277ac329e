/*
 * Compares the version in the config with the current one, downloads the table if they differ, and
 * hands it to LocalizationService to parse, save and announce. Calls that arrive during an update
 * return without waiting for it.
 */
#include "localization_updater.h"

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "localization_service.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"

namespace client {

/// Waits for a random time before the download, so that clients do not all send their requests at the same time.
Task<> LocalizationUpdater::CheckForUpdates(std::optional<data::AppLocalizationResponse> config) {
  constexpr int MaxDelaySeconds = 4;
  if (!config || !config->Content) {
    LogInfo("No localization info in app config");
    co_return;
  }
  co_await Delay(Random().Integer(0, MaxDelaySeconds + 1));
  co_await TryUpdateLocalization(*config->Content);
}

Task<> LocalizationUpdater::TryUpdateLocalization(data::LocalizationInfo info) {
  // Held across all the waits below, so the retries also count as a running update.
  AtomicBool::Guard guard(_updateInProgress);
  if (!guard) {
    co_return;
  }
  std::string oldVersion = _localization->Version();
  // Only equality matters, so the server can also go back to an earlier table.
  if (oldVersion == info.Version) {
    LogInfo("Localization already is up to date");
    co_return;
  }
  LogInfo("Updating localization...");
  RestResponse csv = co_await _rest->Download(info.LocalizationUrl, Lifetime());
  // Only failed downloads are repeated. A table that UpdateAndSave rejects ends this call.
  while (!csv.IsSuccess()) {
    LogError("Failed to get localization");
    co_await Delay(RetrySeconds);
    csv = co_await _rest->Download(info.LocalizationUrl, Lifetime());
  }
  if (_localization->UpdateAndSave(csv.body, info.Version)) {
    LogInfo("Localization updated: {0} -> {1}", oldVersion, info.Version);
  }
}

}  // namespace client
