#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct UserEvent;
struct UserEventsResult;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Takes the client's own analytics, beside the API of the same server. The player sees nothing of it, also if it
/// fails.
class AnalServerMethods : public Service {
 public:
  Task<RequestResultOf<data::UserEventsResult>> BatchEvents(std::vector<data::UserEvent> events);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
