#pragma once

#include "client.h"
#include "data/configs.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

namespace client {

class LocalizationService;
class RestService;

/// Fetches the newest texts, however often that takes.
class LocalizationUpdater : public Service {
 public:
  /// Follows what the configuration of the client says of texts, if it does.
  Task<> CheckForUpdates(std::optional<data::AppLocalizationResponse> config);

  /// Does nothing while another update goes on.
  Task<> TryUpdateLocalization(data::LocalizationInfo info);

 private:
  static constexpr double RetrySeconds = 3;

  Inject<RestService> _rest;
  Inject<LocalizationService> _localization;
  AtomicBool _updateInProgress;
};

}  // namespace client
