#include "anal_server_methods.h"

#include "data/analytics.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

/// Quiet, as a player has not asked for it, and would see a toast for each attempt while there is no connection.
Task<RequestResultOf<data::UserEventsResult>> AnalServerMethods::BatchEvents(std::vector<data::UserEvent> events) {
  std::string body = json::ToText(data::UserEventsBatch{std::move(events)}, json::Plain);
  return _rest->Ensure<data::UserEventsResult>({.url = "https://" + _rest->Host() + "/analytics/batchEvents",
                                                .body = std::move(body),
                                                .isQuiet = true,
                                                .isUnseen = true});
}

}  // namespace client
