#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct TutorialConfigResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads the tutorial's configuration, and stores which steps the player has completed.
class TutorialServerMethods : public Service {
 public:
  Task<RequestResultOf<data::TutorialConfigResponse>> GetTutorialConfig(CancellationToken token = {});
  Task<bool> CompleteStep(std::string step);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
