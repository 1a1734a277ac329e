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
  /// Updates the translations if `config` contains a different version number.
  Task<> CheckForUpdates(std::optional<data::AppLocalizationResponse> config);

  /// Downloads and applies these translations, unless another update is already running.
  Task<> TryUpdateLocalization(data::LocalizationInfo info);

 private:
  static constexpr double RetrySeconds = 3;

  Inject<RestService> _rest;
  Inject<LocalizationService> _localization;
  AtomicBool _updateInProgress;
};

}  // namespace client
