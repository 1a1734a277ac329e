#pragma once

#include "rest_caller.h"
#include "util/rate_limiter.h"

namespace client {

class IApplicationServices;
class IPlayerStorageService;
class RestService;
class TimeServerMethods;
class TimeService;

/// Sends API requests with the signed-in player's token. Refreshes the token shortly before it expires. If the server
/// still responds with "unauthorized", refreshes the token and retries the request once.
class AuthorizedRestService : public Service, public RestCaller {
 public:
  /// Sets the tokens after a sign-in, and saves them for the next launch.
  void SetToken(std::string token, std::string refreshToken);

  /// Returns success if no refresh is needed. Only one refresh runs at a time, and all callers get its result. After a
  /// server error, calls return the same error for a few seconds.
  Task<RequestResult> TryRefreshTokenIfNeeded(bool force = false);
  static constexpr bool ForceRefresh = true;  // even if the token has not expired

  /// Logs whether there are tokens, but not the tokens themselves.
  void PrintTokensToConsole() const;

  /// Returns a valid token for a hub, or an empty string if nobody is signed in.
  Task<std::string> GetToken();

  const std::string& Host() const;

 protected:
  /// Sends a call with the player's token. `call.url` may point to another of the game's servers, but must use https,
  /// so that the token is encrypted.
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
  RateLimiter _serverErrorCooldown{3};              // 3 seconds, because hubs retry immediately after an error
};

}  // namespace client
