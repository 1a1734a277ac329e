#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct TutorialConfigResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Knows which steps there are to learn, and remembers those that are done.
class TutorialServerMethods : public Service {
 public:
  Task<RequestResultOf<data::TutorialConfigResponse>> GetTutorialConfig(CancellationToken token = {});
  Task<bool> CompleteStep(std::string step);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
