#pragma once

#include "client.h"
#include "data/configs.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

namespace client {

class LocalizationService;
class RestService;

/// Downloads the latest translations. Retries until it succeeds.
class LocalizationUpdater : public Service {
 public:
  /// Updates the translations if `config` names a different version.
  Task<> CheckForUpdates(std::optional<data::AppLocalizationResponse> config);

  /// Does nothing while another update is running.
  Task<> TryUpdateLocalization(data::LocalizationInfo info);

 private:
  static constexpr double RetrySeconds = 3;

  Inject<RestService> _rest;
  Inject<LocalizationService> _localization;
  AtomicBool _updateInProgress;
};

}  // namespace client
