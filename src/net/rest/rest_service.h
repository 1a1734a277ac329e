#pragma once

#include <map>
#include <set>

#include "rest_caller.h"

namespace draw {
class Picture;
}  // namespace draw

namespace client {

class AppRuntimeConfig;
class IApplicationServices;
class ICaptcha;
class ILogPriorities;
class IUIController;
class RestHttpClient;
class TimeService;
struct RestResponse;
struct RestRequest;

/// Sends requests to the API. Handles errors for all callers: logs them and, if necessary, shows a toast or the ban
/// screen, or logs the player out.
class RestService : public Service, public RestCaller {
 public:
  /// Chooses an API server from the list in this build: the first one to respond, or the first in the list if none
  /// responds.
  Task<> ChooseHost(CancellationToken token = {});
  Event<std::string> HostChosen;

  const std::string& Host() const { return _host; }  // empty until one is chosen
  std::string HostUrl() const { return "https://" + _host; }
  std::string ApiUrl() const;

  // The first API server in the build's list, even if another one was chosen.
  std::string MainHost() const;
  std::string MainApiUrl() const;

  /// Sends a call with this Authorization header. Throws std::logic_error if `call.url` has no host and no server has
  /// been chosen yet.
  Task<RequestResult> Send(RestCall call, std::string authorization, CancellationToken token);

  // The sign-in number changes whenever another player signs in. ChangePlayer() cancels all calls of the previous
  // player.
  int SignInNumber() const { return _signInNumber; }
  void ChangePlayer() { ++_signInNumber; }

  /// Call this when data has changed on the server. Queries that are still running will be repeated, but only those
  /// whose URL contains `path`.
  void InvalidateQueries(const std::string& path = "") { ++_changeCounts[path]; }

  /// Returns how often data has changed that a query to this URL may return. While the number stays the same, so does
  /// the response.
  int CountChanges(const std::string& url) const;

  /// Raised when it is still unknown after all retries whether a change has succeeded.
  Event<> ChangeOutcomeUnknown;

  /// Downloads a file from any server. Errors are neither logged nor shown to the player.
  Task<RestResponse> Download(std::string url, CancellationToken token = {});

  /// Downloads a picture, with retries if the connection fails. Returns null if there is no valid picture at this URL.
  Task<std::shared_ptr<const draw::Picture>> GetTexture(std::string url, CancellationToken token = {});

 protected:
  Task<RequestResult> Send(RestCall call, CancellationToken token) override { return Send(std::move(call), "", token); }

 private:
  struct HostSearch;

  bool IsFromPreviousPlayer(const RestCall& call) const {
    return call.signInNumber != 0 && call.signInNumber != _signInNumber;
  }
  Task<> ProbeHost(std::string host, double delaySeconds, std::shared_ptr<HostSearch> search, CancellationToken token);
  Task<RestResponse> SendWithCaptcha(RestRequest request, bool canShowCaptcha);
  Task<RestResponse> SendByKind(const RestCall& call, RestRequest request, CancellationToken token);
  static void ParseResponse(const RestCall& call, RestResponse& response);
  static bool ContainsError(const std::vector<std::string_view>& keys, const RequestResult& result);
  void HandleError(const RequestResult& result, const RestCall& call, int recentFailures, bool isPlayerWaiting);
  void HandleFailedQuery(const RequestResult& result, const std::string& url, int recentFailures, bool isPlayerWaiting);
  void HandleForbidden(const data::PlayerForbidResponse& forbid);
  void OfferRestart();
  std::optional<LogLevel> ChooseLogLevel(const RequestResult& result) const;
  void LogResponse(const RestCall& call, std::size_t bodySize, const RequestResult& result) const;

  // Retries, implemented in rest_retries.cpp
  struct Failures {
    int count = 0;
    double lastTime = 0;
    std::optional<double> toastTime;  // when the last toast about these failures was shown
  };
  struct UnconfirmedCall {
    decltype(RestCall::findOutcome) findOutcome;
    double time;
    std::string formHash;
  };
  static double BackoffSeconds(int failureCount);
  void DiscardOldFailures();
  void ForgetOldToast(const std::string& url);
  Task<int> BackOff(std::string url, CancellationToken token);
  Task<RestResponse> QueryLatestData(RestRequest request, CancellationToken token);
  Task<RestResponse> SendChange(RestCall call, RestRequest request);
  std::optional<UnconfirmedCall> TakeUnconfirmedCall(const std::string& callKey, const std::string& formHash);
  Task<RestResponse> SendOrRecover(RestCall call, RestRequest request);
  Task<RestResponse> ResolveOutcome(RestCall call, RestRequest request, RestResponse response);
  Task<RestResponse> SendInOrder(RestCall call, RestRequest request);

  Inject<AppRuntimeConfig> _config;
  Inject<RestHttpClient> _http;
  Inject<TimeService> _time;
  InjectLazy<IApplicationServices> _application;
  InjectLazy<IUIController> _ui;
  InjectLazy<ICaptcha> _captcha;
  InjectLazy<ILogPriorities> _logPriorities;
  std::string _host;
  int _signInNumber = 1;                                  // increases with each player who signs in
  std::map<std::string, int> _changeCounts;               // of the data on the server, by the path of its queries
  std::map<std::string, Failures> _failures;              // of recent queries, by URL
  std::set<std::pair<std::string, int>> _pendingChanges;  // (key, id); of each key, the first is being sent
  int _lastChangeId = 0;
  std::map<std::string, UnconfirmedCall> _unconfirmedCalls;  // by URL and content
};

}  // namespace client
