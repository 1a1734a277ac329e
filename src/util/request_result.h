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

/// The result of a request to the server.
struct RequestResult {
  RequestStatus Status = RequestStatus::ClientError;
  std::optional<data::ErrorResponse> Error;
  std::optional<data::PlayerForbidResponse> Forbid;
  std::string CaptchaSiteKey;
  bool HasConnection = true;      // false if the client is offline; true after a timeout, as the server may be slow
  bool IsOutcomeUnknown = false;  // the server may have handled the request, but the response was lost

  bool Success() const { return Status == RequestStatus::Success; }

  /// True if the server has rejected the request. Other failures may be temporary.
  bool IsRejected() const {
    switch (Status) {
      case RequestStatus::ClientError:
      case RequestStatus::BadRequest:
      case RequestStatus::Unauthorized:
      case RequestStatus::NotFound:
        return HasConnection;
      case RequestStatus::Forbidden:
        return HasConnection && Forbid && Forbid->ForbidReason;
      default:
        return false;
    }
  }

  bool HasError(std::string_view key) const { return Error && Error->Key == key; }

  /// Returns the error for logs and analytics. If there is none, its key and message are empty.
  std::string Reason() const { return Error ? Error->Key + ": " + Error->Message : ": "; }

  static RequestResult CreateSuccess() { return {.Status = RequestStatus::Success}; }
  static RequestResult CreateClientError(data::ErrorResponse error) {
    return {.Status = RequestStatus::ClientError, .Error = std::move(error)};
  }
  static RequestResult CreateNoConnection(data::ErrorResponse error) {
    return {.Status = RequestStatus::ClientError, .Error = std::move(error), .HasConnection = false};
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

/// The result of a request to the server, with the parsed response.
template <class T>
struct RequestResultOf : RequestResult {
  T Item{};

  RequestResultOf() = default;

  /// Creates a failure, or a success without an item.
  RequestResultOf(RequestResult result) : RequestResult(std::move(result)) {}

  static RequestResultOf CreateSuccess(T item) {
    RequestResultOf result = RequestResult::CreateSuccess();
    result.Item = std::move(item);
    return result;
  }

  /// Returns the result without the item, for example to return a failure as a RequestResultOf<U>.
  const RequestResult& WithoutItem() const { return *this; }

  /// Returns null if the request failed.
  const T* TryGetItem() const { return Success() ? &Item : nullptr; }
};

}  // namespace client
