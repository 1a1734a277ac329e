#include "anal_server_methods.h"

#include "data/analytics.h"
#include "net/rest/authorized_rest_service.h"

namespace client {

/// Quiet, as a player has not asked for it, and would see a toast for each attempt while there is no connection.
Task<RequestResultOf<data::UserEventsResult>> AnalServerMethods::BatchEvents(std::vector<data::UserEvent> events,
                                                                             CancellationToken token) {
  data::UserEventsResult answer;
  RestCall call{.url = "https://" + _rest->Host() + "/analytics/batchEvents",
                .method = "POST",
                .body = json::ToText(data::UserEventsBatch{std::move(events)}, json::Plain),
                .isQuiet = true};
  call.read = [&answer](const std::string& body) {
    return body.empty() ? "" : json::ReadText(body, json::RestAnswers, json::TypeOf<data::UserEventsResult>, &answer);
  };
  RequestResultOf<data::UserEventsResult> result = co_await _rest->Send(std::move(call), token);
  result.Item = std::move(answer);
  co_return result;
}

}  // namespace client
