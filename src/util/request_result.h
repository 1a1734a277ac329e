#pragma once

#include "data/error_response.h"
#include "data/player_forbid_response.h"

namespace client {

enum class RequestStatus {
  ClientError = 0,
  ServerError = 1,
  Forbidden = 2,
  Success = 3,
  Timeout = 4,
  Unauthorized = 5,
  DeserializationError = 6,
  NotFound = 7,
  BadRequest = 8,
  RateLimitExceeded = 9,
  RateLimitExceededWithCaptcha = 10,
  Cancelled = 11,
};

/// How a call of the server has ended.
struct RequestResult {
  RequestStatus Status = RequestStatus::ClientError;
  std::optional<data::ErrorResponse> Error;
  std::optional<data::PlayerForbidResponse> Forbid;
  std::string CaptchaSiteKey;
  bool IsAnswered = true;  // by a server; else nothing has come
  bool MayBeDone = false;  // though this is no success: the server has got the call, and its answer is lost

  bool Success() const { return Status == RequestStatus::Success; }

  /// Whether the server has said no. Any other failure is one on the way there, and may be over the next time.
  bool IsRefusal() const {
    using enum RequestStatus;
    bool isForbidden = Status == Forbidden && Forbid && Forbid->ForbidReason;
    return IsAnswered && (Status == ClientError || Status == BadRequest || Status == Unauthorized ||
                          Status == NotFound || isForbidden);
  }

  bool HasError(std::string_view key) const { return Error && Error->Key == key; }

  /// What is counted of a failure.
  std::string Reason() const { return Error ? Error->Key + ": " + Error->Message : ": "; }

  static RequestResult CreateSuccess() { return {.Status = RequestStatus::Success}; }
  static RequestResult CreateClientError(data::ErrorResponse error) {
    return {.Status = RequestStatus::ClientError, .Error = std::move(error)};
  }
  static RequestResult CreateUnanswered(data::ErrorResponse error) {
    return {.Status = RequestStatus::ClientError, .Error = std::move(error), .IsAnswered = false};
  }
  static RequestResult CreateBadRequest(data::ErrorResponse error) {
    return {.Status = RequestStatus::BadRequest, .Error = std::move(error)};
  }
  static RequestResult CreatePlayerForbidden(data::PlayerForbidResponse forbid) {
    return {.Status = RequestStatus::Forbidden, .Forbid = std::move(forbid)};
  }
  static RequestResult CreateRateLimitExceededWithCaptcha(std::string siteKey) {
    return {.Status = RequestStatus::RateLimitExceededWithCaptcha, .CaptchaSiteKey = std::move(siteKey)};
  }
  static RequestResult CreateRateLimitExceeded() { return {.Status = RequestStatus::RateLimitExceeded}; }
  static RequestResult CreateServerError() { return {.Status = RequestStatus::ServerError}; }
  static RequestResult CreateTimeout() { return {.Status = RequestStatus::Timeout}; }
  static RequestResult CreateUnauthorized() { return {.Status = RequestStatus::Unauthorized}; }
  static RequestResult CreateDeserializationError() { return {.Status = RequestStatus::DeserializationError}; }
  static RequestResult CreateNotFound() { return {.Status = RequestStatus::NotFound}; }
  static RequestResult CreateCancelled() { return {.Status = RequestStatus::Cancelled}; }
};

/// How a call of the server has ended, with its answer.
template <class T>
struct RequestResultOf : RequestResult {
  T Item{};

  RequestResultOf() = default;

  /// A failure, or a success without an item.
  RequestResultOf(RequestResult result) : RequestResult(std::move(result)) {}

  static RequestResultOf CreateSuccess(T item) {
    RequestResultOf result = RequestResult::CreateSuccess();
    result.Item = std::move(item);
    return result;
  }

  /// None if the call has failed.
  const T* TryGetItem() const { return Success() ? &Item : nullptr; }
};

}  // namespace client
