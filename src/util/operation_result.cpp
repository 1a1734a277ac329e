/*
 * Reduces the result of a request to a success flag, a key and a message. ExplainFailure picks the
 * key for two statuses itself and leaves the others to ToOperationResult.
 */
#include "operation_result.h"

#include "client.h"
#include "engine/core/text.h"
#include "request_result.h"
#include "result_keys.h"

namespace client {

std::string OperationResult::ToText() const {
  return Format("Success: {0}, Key: {1}, Message: {2}", {Success, Key, Message});
}

OperationResult ToOperationResult(const RequestResult& result) {
  // An error sent along with these statuses is dropped, so the message stays empty.
  if (result.Status == RequestStatus::Timeout || result.Status == RequestStatus::ServerError) {
    return {.Key = ResultKeys::ServerError};
  }
  // Copied, because `result` is const and its strings are moved out below.
  data::ErrorResponse error = result.Error.value_or(data::ErrorResponse());
  return {.Success = result.Success(), .Key = std::move(error.Key), .Message = std::move(error.Message)};
}

OperationResult ExplainFailure(const RequestResult& result) {
  if (result.Status == RequestStatus::RateLimitExceeded) {
    return {.Key = ResultKeys::RateLimitExceeded};
  }
  if (result.Status == RequestStatus::Unauthorized) {
    return {.Key = ResultKeys::ServerError};  // a token refresh did not help, so the player can only try again
  }
  return ToOperationResult(result);
}

}  // namespace client
