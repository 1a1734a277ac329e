#pragma once

#include "rest_caller.h"
#include "util/rate_limiter.h"

namespace client {

class IApplicationServices;
class IPlayerStorageService;
class RestService;
class TimeServerMethods;
class TimeService;

/// Calls the API for the player who is signed in. Refreshes the token shortly before it expires, once for all waiting
/// calls. If the server still responds with "unauthorized", refreshes the token and retries the call once.
class AuthorizedRestService : public Service, public RestCaller {
 public:
  /// Sets the tokens after a sign-in, and saves them for the next start.
  void SetToken(std::string token, std::string refreshToken);

  /// Returns the result of the refresh, or a success if none was needed. Calls during a refresh, or within a few
  /// seconds after a server error, get the same result.
  Task<RequestResult> TryRefreshTokenIfNeeded(bool force = false);
  static constexpr bool ForceRefresh = true;  // even if the token has not expired

  /// Logs whether there are tokens, but not the tokens themselves.
  void PrintTokensToConsole() const;

  /// Returns a valid token for a hub, or an empty string if nobody is signed in.
  Task<std::string> GetToken();

  const std::string& Host() const;

 protected:
  /// Adds the player's token. `call.url` may belong to another server of the game; only https is allowed, so the token
  /// is always encrypted.
  Task<RequestResult> Send(RestCall call, CancellationToken token) override;

 private:
  void SaveTokens(std::string token, std::string refreshToken);
  Task<RequestResult> RefreshToken(bool force);
  Task<bool> IsTokenExpiring();
  Task<RequestResult> RequestToken();
  void ClearTokens();
  std::string Authorization() const { return _token.empty() ? "" : "Bearer " + _token; }

  Inject<IPlayerStorageService> _playerStorage;
  Inject<TimeService> _time;
  Inject<TimeServerMethods> _timeServerMethods;
  Inject<RestService> _rest;
  InjectLazy<IApplicationServices> _application;
  std::string _token;
  std::string _refreshToken;
  std::optional<std::int64_t> _expiration;          // in seconds since 1970
  std::optional<Task<RequestResult>> _refreshTask;  // the latest refresh, running or completed
  RateLimiter _serverErrorCooldown{3};  // seconds to wait after a server error, because hubs retry immediately
};

}  // namespace client
