#include "anal_server_methods.h"

#include "data/analytics.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

/// Does not show errors. Otherwise, an offline player would see a toast for every failed attempt.
Task<RequestResultOf<data::UserEventsResult>> AnalServerMethods::BatchEvents(std::vector<data::UserEvent> events) {
  std::string body = json::ToText(data::UserEventsBatch{std::move(events)}, json::Plain);
  return _rest->SendIdempotent<data::UserEventsResult>({.url = "https://" + _rest->Host() + "/analytics/batchEvents",
                                                        .body = std::move(body),
                                                        .isQuiet = true,
                                                        .hasVisibleEffect = false});
}

}  // namespace client
