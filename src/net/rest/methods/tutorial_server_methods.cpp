/*
 * Loads the tutorial configuration and reports completed steps, both through
 * AuthorizedRestService.
 */
#include "tutorial_server_methods.h"

#include "data/tutorial.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::TutorialConfigResponse>> TutorialServerMethods::GetTutorialConfig(CancellationToken token) {
  return _rest->Get<data::TutorialConfigResponse>("/tutorial/config", token);
}

// Reduces the result to a bool, so the caller can't tell why a call failed. Repeating a completed
// step counts as done, and running queries are not invalidated.
Task<bool> TutorialServerMethods::CompleteStep(std::string step) {
  RequestResult result =
      co_await _rest->SendIdempotent({.url = Path("/tutorial/completeStep").With("step", step),
                                      .hasVisibleEffect = false,
                                      .alreadyDoneErrors = {ResultKeys::TutorialStepAlreadyCompleted}});
  co_return result.Success();
}

}  // namespace client
