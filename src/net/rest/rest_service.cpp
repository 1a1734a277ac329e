#include "rest_service.h"

#include <algorithm>
#include <chrono>

#include "captcha.h"
#include "data/presets.h"
#include "data/technical_works.h"
#include "engine/core/log.h"
#include "engine/draw/picture.h"
#include "engine/json/enumerator.h"
#include "log_priorities.h"
#include "quarn_headers.h"
#include "rest_http_client.h"
#include "runtime/app_runtime_config.h"
#include "runtime/iapplication_services.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "url.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr double ProbeDelaySeconds = 0.1;  // the head start of each server over the next, less preferred one

/// True if this error key means that the server has ended the player's session.
bool EndsSession(const std::string& key) {
  return key == ResultKeys::BadJwtToken || key == ResultKeys::RefreshTokenNotFound ||
         key == ResultKeys::RefreshTokenSessionDeactivated;
}

/// True if the captcha's site key can be inserted into an HTML page without escaping.
bool IsSiteKey(std::string_view key) {
  auto isAllowed = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
  return !key.empty() && std::ranges::all_of(key, isAllowed);
}

/// True if a request was rejected without an error key, for example by a proxy that blocks large photos.
bool IsUnexplainedRejection(const RequestResult& result) {
  using enum RequestStatus;
  bool isRejected = result.Status == ClientError || result.Status == BadRequest || result.Status == NotFound ||
                    (result.Status == Forbidden && !(result.Forbid && result.Forbid->ForbidReason));
  return isRejected && (!result.Error || result.Error->Key.empty());
}

LogLevel ToLogLevel(data::LogPriority priority) {
  if (priority == data::LogPriority::Error) {
    return LogLevel::Error;
  }
  return priority == data::LogPriority::Warning ? LogLevel::Warning : LogLevel::Info;
}

}  // namespace

std::string RestService::ApiUrl() const { return HostUrl() + "/api/" + _config->Environment().ApiVersion; }

std::string RestService::MainHost() const { return _config->Environment().Hosts.at(0); }

std::string RestService::MainApiUrl() const {
  return "https://" + MainHost() + "/api/" + _config->Environment().ApiVersion;
}

/// Shared by the requests that test which servers respond. The first server to respond is chosen.
struct RestService::HostSearch {
  CompletionSource<std::string> host;
  std::size_t pendingProbes;
};

Task<> RestService::ProbeHost(std::string host, double delaySeconds, std::shared_ptr<HostSearch> search,
                              CancellationToken token) {
  co_await Delay(delaySeconds);
  std::string url = "https://" + host + "/api/" + _config->Environment().ApiVersion + "/time/currentTime";
  RestResponse response = co_await _http->Send({.url = url}, token);
  --search->pendingProbes;
  auto time = json::FromText<data::ServerTimeResponse>(response.body, json::RestResponses);
  bool isGameServer = response.result.Success() && time && HasContent(*time);
  if (isGameServer) {
    search->host.Set(host);
  } else if (search->pendingProbes == 0) {
    search->host.Set("");  // ignored if another server has responded
  }
}

Task<> RestService::ChooseHost(CancellationToken token) {
  const std::vector<std::string>& hosts = _config->Environment().Hosts;
  auto search = std::make_shared<HostSearch>();
  search->pendingProbes = hosts.size();
  for (std::size_t i = 0; i < hosts.size(); ++i) {
    Start(ProbeHost(hosts[i], ProbeDelaySeconds * static_cast<double>(i), search, token));
  }
  _host = co_await search->host.Wait();
  if (_host.empty()) {
    std::string hostList;
    for (const std::string& host : hosts) {
      hostList += (hostList.empty() ? "" : ", ") + host;
    }
    LogError("Failed to choose host from: {0}, defaulting to first.", hostList);
    _host = MainHost();
  } else {
    LogInfo("Chosen host is: {0}", _host);
  }
  HostChosen.Raise(_host);
}

/// Sends the request. If the server demands a captcha, lets the player solve it, and repeats the request with the
/// solution.
Task<RestResponse> RestService::SendWithCaptcha(RestRequest request, bool canShowCaptcha) {
  RestResponse response = co_await _http->Send(request);
  bool isCaptchaRequired = response.result.Status == RequestStatus::RateLimitExceededWithCaptcha;
  if (!canShowCaptcha || !isCaptchaRequired || !IsSiteKey(response.result.CaptchaSiteKey)) {
    co_return response;
  }
  std::string captchaToken = co_await _captcha->Solve(response.result.CaptchaSiteKey);
  if (captchaToken.empty()) {
    co_return response;
  }
  request.headers.emplace_back(QuarnHeaders::Captcha, std::move(captchaToken));
  co_return co_await _http->Send(std::move(request));
}

bool RestService::ContainsError(const std::vector<std::string_view>& keys, const RequestResult& result) {
  return result.Error && std::ranges::find(keys, result.Error->Key) != keys.end();
}

/// Parses the body of a successful response. If that fails, ResolveOutcome looks for the result of a non-idempotent
/// call. An idempotent call is not repeated, because it would only get the same response.
void RestService::ParseResponse(const RestCall& call, RestResponse& response) {
  if (!response.result.Success() || !call.parseBody) {
    return;
  }
  std::string error = call.parseBody(response.body);
  if (!error.empty()) {
    LogError("Can't read the response from {0}: {1}", RedactUrl(call.url), error);
    response.result = RequestResult::CreateDeserializationError();
    response.result.IsOutcomeUnknown = call.kind == RestCall::Kind::NonIdempotent;
  }
}

/// Only queries can be cancelled. The server may already have made a change, so its outcome must be found out.
Task<RestResponse> RestService::SendByKind(const RestCall& call, RestRequest request, CancellationToken token) {
  using enum RestCall::Kind;
  if (call.kind == Query) {
    return QueryLatestData(std::move(request), std::move(token));
  }
  if (call.kind == Idempotent) {
    return SendInOrder(call, std::move(request));  // the retry of an older change must not overwrite a newer one
  }
  return SendChange(call, std::move(request));  // a non-idempotent change, such as a purchase
}

Task<RequestResult> RestService::Send(RestCall call, std::string authorization, CancellationToken token) {
  using enum RestCall::Kind;
  if (IsFromPreviousPlayer(call)) {
    co_return RequestResult::CreateCancelled();
  }
  if (call.url.starts_with('/')) {
    if (_host.empty()) {
      throw std::logic_error("Host is not set! Call ChooseHost first.");
    }
    call.url = ApiUrl() + call.url;
  }
  bool isVisibleChange = call.kind != Query && call.hasVisibleEffect;
  bool isPlayerWaiting = !call.isQuiet && (isVisibleChange || _ui->HasRecentInput());
  std::size_t bodySize = call.body ? call.body->size() : 0;
  int recentFailures = 0;
  if (call.kind == Query) {
    ForgetOldToast(call.url);
    recentFailures = co_await BackOff(call.url, token);
  }
  RestRequest request{.url = call.url,
                      .method = call.method,
                      .authorization = std::move(authorization),
                      .body = std::move(call.body),
                      .form = std::move(call.form)};
  RestResponse response = co_await SendByKind(call, std::move(request), token);
  if (IsFromPreviousPlayer(call)) {
    co_return RequestResult::CreateCancelled();
  }
  if (call.kind == Query) {  // responses to changes have already been parsed, to find out their outcome
    ParseResponse(call, response);
  }
  // Without a key, no error is shown. A failed purchase must be shown, and quiet calls leave this to their callers.
  bool needsKey = call.kind == NonIdempotent || call.isQuiet;
  if (needsKey && IsUnexplainedRejection(response.result)) {
    response.result.Error = data::ErrorResponse{.Key = ResultKeys::UnexpectedError};
  }
  if (!response.result.Success() && !ContainsError(call.handledErrors, response.result)) {
    HandleError(response.result, call, recentFailures, isPlayerWaiting);
  }
  if (!call.isQuiet) {
    LogResponse(call, bodySize, response.result);
  }
  co_return std::move(response.result);
}

/// Shows an error only if the player is waiting for the result, because many requests run in the background. Ignores
/// timeouts if the call is safe to repeat, and rejected tokens if they are about to be refreshed.
void RestService::HandleError(const RequestResult& result, const RestCall& call, int recentFailures,
                              bool isPlayerWaiting) {
  using enum RestCall::Kind;
  bool isCancelled = result.Status == RequestStatus::Cancelled;
  bool willRefreshToken = result.Status == RequestStatus::Unauthorized && !call.isRetry;
  bool isSafeToRepeat = call.kind == Query || call.kind == Idempotent;
  bool isHarmlessTimeout = result.Status == RequestStatus::Timeout && isSafeToRepeat;
  if (isCancelled || willRefreshToken || isHarmlessTimeout) {
    return;
  }
  if (result.Forbid && result.Forbid->ForbidReason) {
    HandleForbidden(*result.Forbid);
    return;
  }
  std::string errorKey = result.Error ? result.Error->Key : "";
  if (EndsSession(errorKey)) {
    LogInfo("{0} received", errorKey);
    _application->Logout();
    return;
  }
  if (call.kind == Query) {
    HandleFailedQuery(result, call.url, recentFailures, isPlayerWaiting);
  } else if (isPlayerWaiting) {
    _ui->EnqueueResultPopup(ExplainFailure(result));
  }
}

void RestService::HandleForbidden(const data::PlayerForbidResponse& forbid) {
  LogInfo("Player is forbidden");
  std::chrono::milliseconds now(_time->ServerTimestampMs());
  bool hasBanEnded = forbid.EndDate && forbid.EndDate->time_since_epoch() < now;
  if (hasBanEnded) {
    OfferRestart();  // after that, the player can play again
  } else {
    _application->HandleForbidResponse(forbid);
  }
}

/// Shows the StartupErrorPopup, because it has a button that restarts the client.
void RestService::OfferRestart() { _ui->EnqueuePopup<StartupErrorPopup>(); }

/// Counts the failures of a query. Parallel queries count as one. If the query fails repeatedly, shows only one toast.
void RestService::HandleFailedQuery(const RequestResult& result, const std::string& url, int recentFailures,
                                    bool isPlayerWaiting) {
  Failures& failures = _failures[url];
  bool shouldRetrySoon = !result.HasConnection;  // so that everything loads quickly once the client is online again
  failures.count = shouldRetrySoon ? 1 : recentFailures + 1;
  failures.lastTime = Loop::Current().RealTime.Now();
  bool hasToast = failures.toastTime.has_value();
  if (isPlayerWaiting && !hasToast) {
    failures.toastTime = failures.lastTime;
    _ui->EnqueueResultPopup(ExplainFailure(result));
  }
}

/// Returns nullopt if the result should not be logged.
std::optional<LogLevel> RestService::ChooseLogLevel(const RequestResult& result) const {
  using enum RequestStatus;
  if (result.Success()) {
    return LogLevel::Info;
  }
  if (result.Status == Timeout || result.Status == NotFound || result.Status == Cancelled) {
    return LogLevel::Warning;
  }
  std::optional<data::LogPriority> priority;
  if (result.Error) {
    priority = _logPriorities->TryGetErrorPriority(result.Error->Key);
  }
  if (priority == data::LogPriority::Ignore) {
    return std::nullopt;
  }
  return priority ? ToLogLevel(*priority) : LogLevel::Error;
}

void RestService::LogResponse(const RestCall& call, std::size_t bodySize, const RequestResult& result) const {
  std::optional<LogLevel> level = ChooseLogLevel(result);
  if (!level) {
    return;
  }
  std::string_view status = json::NameOf(result.Status);
  std::string error = result.Error ? ": " + result.Error->ToText() : "";
  Log(*level, "[{0}] {1} ({2}), {3} bytes sent{4}", {call.method, RedactUrl(call.url), status, bodySize, error});
}

Task<RestResponse> RestService::Download(std::string url, CancellationToken token) {
  return _http->Send({.url = std::move(url), .isLogged = false}, std::move(token));
}

Task<std::shared_ptr<const draw::Picture>> RestService::GetTexture(std::string url, CancellationToken token) {
  constexpr int MaxTries = 8;  // takes about 20 seconds in total
  RestResponse response = co_await Download(url, token);
  for (int tries = 1; tries < MaxTries && !response.IsSuccess() && !response.IsClientError(); ++tries) {
    co_await Delay(BackoffSeconds(tries), token);
    response = co_await Download(url, token);
  }
  if (!response.IsSuccess()) {
    co_return nullptr;
  }
  auto picture = co_await RunOnWorker(
      [bytes = std::move(response.body)] { return draw::Picture::Decode(std::as_bytes(std::span(bytes))); });
  if (!picture) {
    LogWarning("Can't decode the picture from {0}", RedactUrl(url));
  }
  co_return picture;
}

}  // namespace client
