#include "localization_updater.h"

#include "engine/core/log.h"
#include "localization_service.h"
#include "net/rest/rest_http_client.h"
#include "net/rest/rest_service.h"

namespace client {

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
  while (true) {
    RestAnswer csv = co_await _rest->Download(info.LocalizationUrl, Lifetime());
    if (csv.HasContent() && _localization->UpdateAndSave(csv.body, info.Version)) {
      LogInfo("Localization updated: {0} -> {1}", before, info.Version);
      co_return;
    }
    LogError("Failed to get localization");
    co_await Delay(RetrySeconds);
  }
}

}  // namespace client
