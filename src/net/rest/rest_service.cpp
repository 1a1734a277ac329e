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

constexpr double ProbeDelay = 0.1;  // from one server to the next

/// The server has ended the session.
bool EndsSession(const std::string& key) {
  return key == ResultKeys::BadJwtToken || key == ResultKeys::RefreshTokenNotFound ||
         key == ResultKeys::RefreshTokenSessionDeactivated;
}

/// Whether the key can be written into a page as it is, without changing that.
bool IsSiteKey(std::string_view key) {
  auto isGood = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
  return !key.empty() && std::ranges::all_of(key, isGood);
}

/// A refusal without a reason, as from a proxy that lets no large photo through.
bool IsUnexplained(const RequestResult& result) {
  using enum RequestStatus;
  bool isRefusal = result.Status == ClientError || result.Status == BadRequest || result.Status == NotFound ||
                   (result.Status == Forbidden && !(result.Forbid && result.Forbid->ForbidReason));
  return isRefusal && (!result.Error || result.Error->Key.empty());
}

}  // namespace

std::string RestService::ApiUrl() const { return HostUrl() + "/api/" + _config->Environment().ApiVersion; }

std::string RestService::MainHost() const { return _config->Environment().Hosts.at(0); }

std::string RestService::MainApiUrl() const {
  return "https://" + MainHost() + "/api/" + _config->Environment().ApiVersion;
}

/// What the questions to several servers share: the first answer decides.
struct RestService::Choice {
  CompletionSource<std::string> host;
  std::size_t left;
};

Task<> RestService::Try(std::string host, double delay, std::shared_ptr<Choice> choice, CancellationToken token) {
  co_await Delay(delay);
  std::string url = "https://" + host + "/api/" + _config->Environment().ApiVersion + "/time/currentTime";
  RestAnswer answer = co_await _http->Send({.url = url}, token);
  --choice->left;
  auto time = json::FromText<data::ServerTimeResponse>(answer.body, json::RestAnswers);
  if (answer.result.Success() && time && IsWhole(*time)) {
    choice->host.Set(host);
  } else if (choice->left == 0) {
    choice->host.Set("");
  }
}

Task<> RestService::ChooseHost(CancellationToken token) {
  const std::vector<std::string>& hosts = _config->Environment().Hosts;
  auto choice = std::make_shared<Choice>();
  choice->left = hosts.size();
  for (std::size_t i = 0; i < hosts.size(); ++i) {
    Start(Try(hosts[i], ProbeDelay * static_cast<double>(i), choice, token));
  }
  _host = co_await choice->host.Wait();
  if (_host.empty()) {
    std::string all;
    for (const std::string& host : hosts) {
      all += (all.empty() ? "" : ", ") + host;
    }
    LogError("Failed to choose host from: {0}, defaulting to first.", all);
    _host = MainHost();
  } else {
    LogInfo("Chosen host is: {0}", _host);
  }
  HostChosen.Raise(_host);
}

/// Sends it, and once more if somebody has to solve a captcha first.
Task<RestAnswer> RestService::Transfer(RestRequest request, bool mayNeedCaptcha, CancellationToken token) {
  RestAnswer answer = co_await _http->Send(request, token);
  if (mayNeedCaptcha && answer.result.Status == RequestStatus::RateLimitExceededWithCaptcha &&
      IsSiteKey(answer.result.CaptchaSiteKey)) {
    std::string proof = co_await _captcha->Solve(answer.result.CaptchaSiteKey);
    if (!proof.empty()) {
      request.headers.emplace_back(QuarnHeaders::Captcha, std::move(proof));
      answer = co_await _http->Send(std::move(request), token);
    }
  }
  co_return answer;
}

bool RestService::Has(const std::vector<std::string_view>& keys, const RequestResult& result) {
  return result.Error && std::ranges::find(keys, result.Error->Key) != keys.end();
}

/// An answer that tells nothing leaves open whether a deed is done.
void RestService::Read(const RestCall& call, RestAnswer& answer) {
  std::string error = answer.result.Success() && call.read ? call.read(answer.body) : "";
  if (!error.empty()) {
    LogError("The answer of {0} is unreadable: {1}", ForLog(call.url), error);
    answer.result = RequestResult::CreateDeserializationError();
    answer.result.MayBeDone = call.kind == RestCall::Kind::Deed;
  }
}

Task<RequestResult> RestService::Send(RestCall call, std::string authorization, CancellationToken token) {
  using enum RestCall::Kind;
  if (IsOver(call)) {
    co_return RequestResult::CreateCancelled();
  }
  if (call.url.starts_with('/')) {
    if (_host.empty()) {
      throw std::logic_error("Host is not set! Call ChooseHost first.");
    }
    call.url = ApiUrl() + call.url;
  }
  bool isAwaited = !call.isQuiet && ((call.kind != Question && !call.isUnseen) || _ui->IsPlayerActing());
  std::size_t bodySize = call.body ? call.body->size() : 0;
  int failuresBefore = call.kind == Question ? CountFailures(call.url) : 0;
  RestRequest request{.url = call.url,
                      .method = call.method,
                      .authorization = std::move(authorization),
                      .body = std::move(call.body),
                      .form = std::move(call.form)};
  if (failuresBefore > 0) {
    co_await WaitAfterFailures(call.url, token);
  }
  RestAnswer answer = co_await (call.kind == Question ? AskUntilNew(std::move(request), token)
                                : call.kind == Wish   ? WishInTurn(call, std::move(request))
                                                      : ChangeUntilKnown(call, std::move(request)));
  if (IsOver(call)) {
    co_return RequestResult::CreateCancelled();
  }
  if (call.kind == Question) {
    Read(call, answer);
  }
  if (call.kind == Deed && IsUnexplained(answer.result)) {
    answer.result.Error = data::ErrorResponse{.Key = ResultKeys::UnexpectedError};  // the player waits for it
  }
  if (!answer.result.Success() && !Has(call.expectedKeys, answer.result)) {
    HandleError(answer.result, call, failuresBefore, isAwaited);
  }
  if (!call.isQuiet) {
    LogResponse(call, bodySize, answer.result);
  }
  co_return std::move(answer.result);
}

/// The player waits for a deed, and so hears of it also if there is no answer. Of questions, and of changes that are
/// never shown, he hears only if they are his own: the client asks much by itself, and also asks again. So it does when
/// a token is refused at first.
void RestService::HandleError(const RequestResult& result, const RestCall& call, int failuresBefore, bool isAwaited) {
  if (result.Status == RequestStatus::Cancelled ||
      (result.Status == RequestStatus::Timeout && call.kind != RestCall::Kind::Deed) ||
      (result.Status == RequestStatus::Unauthorized && !call.isRepeated)) {
    return;
  }
  std::string key = result.Error ? result.Error->Key : "";
  if (result.Forbid && result.Forbid->ForbidReason) {
    LogInfo("Player is forbidden");
    std::int64_t now = _time->ServerTimestampMs();
    if (result.Forbid->EndDate && result.Forbid->EndDate->time_since_epoch() < std::chrono::milliseconds(now)) {
      _ui->EnqueuePopup<StartupErrorPopup>();
    } else {
      _application->HandleForbidResponse(*result.Forbid);
    }
  } else if (EndsSession(key)) {
    LogInfo("{0} received", key);
    _application->Logout();
  } else if (call.kind == RestCall::Kind::Question ? NoteFailure(result, call.url, failuresBefore, isAwaited)
                                                   : isAwaited) {
    ShowResultPopup(result);
  }
}

/// Tells whether the player has to hear of it. If it fails again, he has been told the first time.
bool RestService::NoteFailure(const RequestResult& result, const std::string& question, int failuresBefore,
                              bool isAwaited) {
  Failures& failures = _failures[question];
  failures.count = result.IsAnswered ? failuresBefore + 1 : 1;  // once the line is back, all has to come at once
  failures.last = Loop::Current().RealTime.Now();
  if (!isAwaited || failures.told) {
    return false;
  }
  failures.told = failures.last;
  return true;
}

void RestService::ShowResultPopup(const RequestResult& result) {
  if (result.Status == RequestStatus::RateLimitExceeded) {
    _ui->EnqueueResultPopup({.Key = ResultKeys::RateLimitExceeded});
  } else if (result.Status == RequestStatus::Unauthorized) {
    _ui->EnqueueResultPopup({.Key = ResultKeys::ServerError});  // it refuses, but does not say that it is for good
  } else {
    _ui->EnqueueResultPopup(ToOperationResult(result));
  }
}

void RestService::LogResponse(const RestCall& call, std::size_t bodySize, const RequestResult& result) const {
  LogLevel level = LogLevel::Error;
  std::string error = result.Error ? ": " + result.Error->ToText() : "";
  if (result.Success()) {
    level = LogLevel::Info;
  } else if (result.Status == RequestStatus::Timeout || result.Status == RequestStatus::NotFound ||
             result.Status == RequestStatus::Cancelled) {
    level = LogLevel::Warning;
  } else if (auto priority = result.Error ? _logPriorities->TryGetErrorPriority(result.Error->Key) : std::nullopt) {
    if (*priority == data::LogPriority::Ignore) {
      return;
    }
    level = *priority == data::LogPriority::Error     ? LogLevel::Error
            : *priority == data::LogPriority::Warning ? LogLevel::Warning
                                                      : LogLevel::Info;
  }
  std::string_view status = json::NameOf(result.Status);
  Log(level, "[{0}] {1} ({2}), {3} bytes sent{4}", {call.method, ForLog(call.url), status, bodySize, error});
}

Task<RestAnswer> RestService::Download(std::string url, CancellationToken token) {
  return _http->Send({.url = std::move(url), .isLogged = false}, std::move(token));
}

Task<std::shared_ptr<const draw::Picture>> RestService::GetTexture(std::string url, CancellationToken token) {
  constexpr int MostTries = 8;  // within 20 seconds
  Failures failures;
  RestAnswer answer = co_await Download(url, token);
  while (!answer.HasContent() && !answer.IsRefused() && ++failures.count < MostTries) {
    co_await Delay(failures.Pause(), token);
    answer = co_await Download(url, token);
  }
  if (!answer.HasContent()) {
    co_return nullptr;
  }
  auto picture = co_await OnWorker(
      [bytes = std::move(answer.body)] { return draw::Picture::Decode(std::as_bytes(std::span(bytes))); });
  if (!picture) {
    LogWarning("There is no picture at {0}", ForLog(url));
  }
  co_return picture;
}

}  // namespace client
