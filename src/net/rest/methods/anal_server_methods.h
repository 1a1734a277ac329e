#pragma once

#include "net/rest/rest_caller.h"

namespace data {
struct UserEvent;
struct UserEventsResult;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Sends the client's analytics events. Errors are never shown to the player.
class AnalServerMethods : public Service {
 public:
  Task<RequestResultOf<data::UserEventsResult>> BatchEvents(std::vector<data::UserEvent> events);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
