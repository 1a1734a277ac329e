#pragma once

#include "rest_caller.h"
#include "util/rate_limiter.h"

namespace client {

class IApplicationServices;
class IPlayerStorageService;
class RestService;
class TimeServerMethods;
class TimeService;

/// Calls the API for the player who is signed in. It gets a new token shortly before the present one ends, once for all
/// who call then, and repeats a call once that the server has taken for unauthorized.
class AuthorizedRestService : public Service, public RestCaller {
 public:
  /// Takes the tokens of a sign-in, and keeps them for the next start.
  void SetToken(std::string token, std::string refreshToken);

  /// Ends with what the server has said to the wish for a new token, or with a success if there was no need of one.
  /// Who comes while this goes on, or soon after the server has failed, gets the same answer.
  Task<RequestResult> TryRefreshTokenIfNeeded(bool force = false);

  /// Tells the log whether there are tokens.
  void PrintTokensToConsole() const;

  /// The token for a hub, or an empty text if nobody is signed in.
  Task<std::string> GetToken();

  const std::string& Host() const;

 protected:
  /// Calls at the path, also of another server of the game: no token goes to an address without https.
  Task<RequestResult> Send(RestCall call, CancellationToken token) override;

 private:
  void Keep(std::string token, std::string refreshToken);
  Task<RequestResult> RefreshToken(bool force);
  Task<bool> IsAboutToEnd();
  Task<RequestResult> AskForToken();
  void ForgetTokens();
  std::string Authorization() const { return _token.empty() ? "" : "Bearer " + _token; }

  Inject<IPlayerStorageService> _playerStorage;
  Inject<TimeService> _time;
  Inject<TimeServerMethods> _timeServerMethods;
  Inject<RestService> _rest;
  InjectLater<IApplicationServices> _application;
  std::string _token;
  std::string _refreshToken;
  std::optional<std::int64_t> _expiration;         // in seconds since 1970
  std::optional<Task<RequestResult>> _refreshing;  // the last one
  RateLimiter _pause{3};                           // for a server that has failed, as hubs ask again at once
};

}  // namespace client
