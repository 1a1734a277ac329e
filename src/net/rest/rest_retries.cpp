// Implements the part of RestService that retries calls, and handles lost and outdated responses.

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"
#include "rest_http_client.h"
#include "rest_service.h"
#include "url.h"
#include "util/result_keys.h"
#include "util/task_helper.h"

namespace client {

namespace {

std::string HashOfForm(const std::vector<net::FormPart>& form) {
  std::string hash;
  for (const net::FormPart& part : form) {
    hash += std::to_string(std::hash<std::string>()(part.bytes)) + ' ';
  }
  return hash;
}

/// Lets `ResolveOutcome` look for the outcome of a call without sending the call again.
RestResponse CreateLostResponse() {
  RestResponse response;
  response.result = RequestResult::CreateTimeout();
  response.result.IsOutcomeUnknown = true;
  return response;
}

/// Returns a key that groups changes. Changes with the same key are sent one after another.
std::string OrderKeyOf(const RestCall& call) {
  std::string path = call.url.substr(0, call.url.find('?'));
  return (call.coalescingKey.empty() ? path : call.coalescingKey) + ' ' + std::to_string(call.signInNumber);
}

/// Returns true if the retry shows whether the original call has succeeded. If `findOutcome` returns any other error
/// than the two below, the search itself was rejected, for example by a proxy.
bool IsConclusive(const RestCall& call, const RequestResult& retryResult) {
  if (retryResult.Success()) {
    return true;
  }
  bool isSearch = static_cast<bool>(call.findOutcome);
  bool wasChangeNotMade = retryResult.HasError(ChangeNotMadeError().Error->Key);
  bool hasEnteredRoom = retryResult.HasError(ResultKeys::PlayerAlreadyInRoom);
  return retryResult.IsRejected() && (!isSearch || wasChangeNotMade || hasEnteredRoom);
}

/// Adds a change to the list of pending changes, and removes it at the end of the scope.
class PendingChange {
 public:
  using List = std::set<std::pair<std::string, int>>;  // (key, id)

  PendingChange(List& list, std::string key, int id) : _list(list), _entry(list.emplace(std::move(key), id).first) {}
  PendingChange(const PendingChange&) = delete;
  PendingChange& operator=(const PendingChange&) = delete;
  ~PendingChange() { _list.erase(_entry); }

  // Whether another change with the same key is pending.
  bool HasOlder() const { return _entry != _list.begin() && std::prev(_entry)->first == _entry->first; }
  bool HasNewer() const {
    auto next = std::next(_entry);
    return next != _list.end() && next->first == _entry->first;
  }

 private:
  List& _list;
  List::iterator _entry;
};

/// Returns a key that stays the same if the player repeats the call.
std::string MakeCallKey(const RestCall& call, const RestRequest& request) {
  return std::to_string(call.signInNumber) + ' ' + request.url + ' ' + request.body.value_or("") + ' ' +
         call.stateBeforeCall;
}

}  // namespace

/// Returns how long to wait before the next attempt. The delay doubles with each failure, to reduce the load on the
/// server.
double RestService::BackoffSeconds(int failureCount) {
  constexpr double MinBackoffSeconds = 0.5;
  constexpr int MaxDoublings = 3;
  int doublings = std::min(failureCount - 1, MaxDoublings);
  return std::ldexp(MinBackoffSeconds, doublings);
}

/// Forgets failed queries that have not failed again within a few seconds.
void RestService::DiscardOldFailures() {
  constexpr double RetentionSeconds = 3.5;
  double now = Loop::Current().RealTime.Now();
  std::erase_if(_failures, [now](const auto& entry) {
    return now - entry.second.lastTime > BackoffSeconds(entry.second.count) + RetentionSeconds;
  });
}

/// Allows a new error toast for this URL, unless the previous one has only just appeared.
void RestService::ForgetOldToast(const std::string& url) {
  constexpr double MinToastIntervalSeconds = 1.5;
  auto found = _failures.find(url);
  if (found == _failures.end()) {
    return;
  }
  std::optional<double>& toastTime = found->second.toastTime;
  bool isOld = toastTime && Loop::Current().RealTime.Now() - *toastTime > MinToastIntervalSeconds;
  if (isOld) {
    toastTime.reset();
  }
}

/// Waits before the next query to this URL if the previous ones have failed. Returns how often they have failed.
Task<int> RestService::BackOff(std::string url, CancellationToken token) {
  DiscardOldFailures();
  auto found = _failures.find(url);
  if (found == _failures.end()) {
    co_return 0;
  }
  int count = found->second.count;
  double remainingSeconds = found->second.lastTime + BackoffSeconds(count) - Loop::Current().RealTime.Now();
  if (remainingSeconds > 0) {
    co_await SafeDelay(remainingSeconds, token);
  }
  co_return count;
}

int RestService::CountChanges(const std::string& url) const {
  int count = 0;
  for (const auto& [path, changeCount] : _changeCounts) {
    bool isAffected = url.find(path) != std::string::npos;
    count += isAffected ? changeCount : 0;
  }
  return count;
}

/// Repeats the query if data has changed on the server in the meantime. Otherwise, the outdated response would make the
/// change disappear from the screen.
Task<RestResponse> RestService::QueryLatestData(RestRequest request, CancellationToken token) {
  constexpr int MaxQueries = 10;
  for (int queries = 1;; ++queries) {
    int changeCount = CountChanges(request.url);
    RestResponse response = co_await _http->Send(request, token);
    bool hasDataChanged = changeCount != CountChanges(request.url);
    if (!hasDataChanged || !response.result.Success() || queries == MaxQueries) {
      co_return response;
    }
  }
}

/// Sends a change. If the response is lost, tries to find out whether the change was made.
Task<RestResponse> RestService::SendChange(RestCall call, RestRequest request) {
  if (call.hasVisibleEffect) {
    InvalidateQueries();  // responses that arrive during the change must not make it disappear from the screen
  }
  RestResponse response = co_await SendOrRecover(call, request);
  if (ContainsError(call.alreadyDoneErrors, response.result)) {
    response = {RequestResult::CreateSuccess(), ""};
  }
  if (call.hasVisibleEffect) {
    InvalidateQueries();  // queries sent during the change may still get the old data
  }
  if (response.result.IsOutcomeUnknown) {
    LogWarning("The response was lost, and the outcome is unknown: {0}", RedactUrl(request.url));
    if (call.hasVisibleEffect) {
      ChangeOutcomeUnknown.Raise();
    }
  }
  co_return response;
}

/// If the player repeats a call whose outcome is still unknown, returns the earlier call, and removes it from the list.
/// If the caller did not look for its outcome first, the change could be made twice.
std::optional<RestService::UnconfirmedCall> RestService::TakeUnconfirmedCall(const std::string& callKey,
                                                                             const std::string& formHash) {
  constexpr double RetentionSeconds = 120;  // after that, a repeated call counts as a new one
  double now = Loop::Current().RealTime.Now();
  std::erase_if(_unconfirmedCalls, [now](const auto& entry) { return now - entry.second.time > RetentionSeconds; });
  auto found = _unconfirmedCalls.extract(callKey);
  // A form uploads a photo. Another photo also discards the earlier call, whose findOutcome can't tell them apart.
  bool hasSameForm = found && found.mapped().formHash == formHash;
  if (!hasSameForm) {
    return std::nullopt;
  }
  return std::move(found.mapped());
}

/// If the player repeats a call whose response was lost, first checks whether the earlier call succeeded. This prevents
/// them from paying twice.
Task<RestResponse> RestService::SendOrRecover(RestCall call, RestRequest request) {
  std::string callKey = MakeCallKey(call, request);
  std::string formHash = HashOfForm(request.form);
  std::optional<UnconfirmedCall> earlierCall = TakeUnconfirmedCall(callKey, formHash);
  RestResponse response;
  bool canSend = true;
  if (earlierCall) {
    call.findOutcome = earlierCall->findOutcome;  // compares with the state before the earlier call
    response = co_await ResolveOutcome(call, request, CreateLostResponse());
    // Rejected means that the change was not made, or that the player is already in a room. In the second case, the
    // server rejects the new call, too.
    canSend = response.result.IsRejected();
  }
  if (canSend) {
    response = co_await SendWithCaptcha(request, call.canShowCaptcha);
    ParseResponse(call, response);
    response = co_await ResolveOutcome(call, request, std::move(response));
  }
  if (response.result.IsOutcomeUnknown && call.findOutcome) {
    _unconfirmedCalls[callKey] = {call.findOutcome, Loop::Current().RealTime.Now(), formHash};
  }
  co_return response;
}

/// If the response was lost, asks the server whether the call succeeded. A call without `findOutcome` is idempotent, so
/// it is simply repeated.
Task<RestResponse> RestService::ResolveOutcome(RestCall call, RestRequest request, RestResponse response) {
  constexpr double RetrySeconds = 1;
  constexpr int MaxRetries = 3;
  for (int retries = 0; response.result.IsOutcomeUnknown && retries < MaxRetries; ++retries) {
    co_await Delay(RetrySeconds);
    if (IsFromPreviousPlayer(call)) {
      break;  // findOutcome would return the data of the next player
    }
    RestResponse retryResponse;
    if (call.findOutcome) {
      retryResponse.result = co_await call.findOutcome(call.parsedResponse);
    } else {
      retryResponse = co_await _http->Send(request);
      ParseResponse(call, retryResponse);
    }
    if (IsConclusive(call, retryResponse.result)) {
      response = std::move(retryResponse);
    }
  }
  co_return response;
}

/// Sends changes with the same coalescingKey, or else the same path, one after another, so that the retry of an older
/// change can't overwrite a newer one. With a coalescingKey, a newer change also cancels those that are still waiting.
Task<RestResponse> RestService::SendInOrder(RestCall call, RestRequest request) {
  ++_lastChangeId;
  PendingChange change(_pendingChanges, OrderKeyOf(call), _lastChangeId);
  bool canBeReplaced = !call.coalescingKey.empty();
  while (change.HasOlder()) {
    if (canBeReplaced && change.HasNewer()) {
      co_return {RequestResult::CreateCancelled(), ""};
    }
    co_await NextFrame();
  }
  co_return co_await SendChange(std::move(call), std::move(request));
}

}  // namespace client
