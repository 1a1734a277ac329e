#include "authorized_rest_service.h"

#include "data/sign_in.h"
#include "engine/core/log.h"
#include "jwt_helper.h"
#include "rest_service.h"
#include "runtime/iapplication_services.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/time_service.h"
#include "time_server_methods.h"
#include "util/result_keys.h"

namespace client {

namespace {

constexpr std::int64_t TimeToTokenExpirationForRefresh = 60;  // in seconds

/// The errors that mean that the server no longer accepts the tokens.
constexpr std::string_view TokenRejections[] = {ResultKeys::BadJwtToken, ResultKeys::RefreshTokenNotFound,
                                                ResultKeys::RefreshTokenSessionDeactivated,
                                                ResultKeys::PlayerDoesNotExist};

}  // namespace

const std::string& AuthorizedRestService::Host() const { return _rest->Host(); }

void AuthorizedRestService::SetToken(std::string token, std::string refreshToken) {
  // Refreshed tokens of the same session don't come here, because RequestToken passes them to SaveTokens.
  bool endsPreviousSession = !_refreshToken.empty() && refreshToken != _refreshToken;
  if (endsPreviousSession) {
    _rest->ChangePlayer();
    _refreshTask.reset();
  }
  SaveTokens(std::move(token), std::move(refreshToken));
}

void AuthorizedRestService::SaveTokens(std::string token, std::string refreshToken) {
  _playerStorage->SetTokens(token, refreshToken);
  _token = std::move(token);
  _refreshToken = std::move(refreshToken);
  _expiration = GetTokenExpiration(_token);
  PrintTokensToConsole();
}

void AuthorizedRestService::PrintTokensToConsole() const {
  LogInfo("Has access token: {0}, has refresh token: {1}", !_token.empty(), !_refreshToken.empty());
}

Task<RequestResult> AuthorizedRestService::Send(RestCall call, CancellationToken token) {
  call.signInNumber = _rest->SignInNumber();
  co_await TryRefreshTokenIfNeeded();
  std::string sentAuthorization = Authorization();
  RequestResult result = co_await _rest->Send(call, sentAuthorization, token);
  if (result.Status == RequestStatus::Unauthorized) {
    bool wasTokenRefreshedMeanwhile = sentAuthorization != Authorization();
    if (!wasTokenRefreshedMeanwhile) {
      co_await TryRefreshTokenIfNeeded(ForceRefresh);
    }
    call.isRetry = true;  // even if the refresh has failed, because RestService shows the error only after a retry
    result = co_await _rest->Send(std::move(call), Authorization(), token);
  }
  co_return result;
}

Task<RequestResult> AuthorizedRestService::TryRefreshTokenIfNeeded(bool force) {
  // While a refresh is running, or shortly after it has failed, all callers get its result, even if they force one.
  bool isRefreshing = _refreshTask && !_refreshTask->IsDone();
  bool hasJustFailed = _refreshTask && !_serverErrorCooldown.CanPerformAction();
  if (!isRefreshing && !hasJustFailed) {
    _refreshTask = RefreshToken(force);
  }
  Task<RequestResult> refreshTask = *_refreshTask;  // a copy, because SetToken may discard the original
  co_return co_await std::move(refreshTask);
}

Task<std::string> AuthorizedRestService::GetToken() {
  co_await TryRefreshTokenIfNeeded();
  co_return _token;
}

Task<RequestResult> AuthorizedRestService::RefreshToken(bool force) {
  try {
    int signInNumber = _rest->SignInNumber();
    bool hasTokens = !_token.empty() && !_refreshToken.empty();
    bool isRefreshNeeded = hasTokens && (force || co_await IsTokenExpiring());
    if (signInNumber != _rest->SignInNumber()) {
      co_return RequestResult::CreateCancelled();  // a different player has signed in since
    }
    if (!isRefreshNeeded) {
      co_return RequestResult::CreateSuccess();
    }
    co_return co_await RequestToken();
  } catch (const std::exception&) {
    LogException(std::current_exception());
    co_return RequestResult::CreateNoConnection({});  // a temporary error, which doesn't end the session
  }
}

Task<bool> AuthorizedRestService::IsTokenExpiring() {
  co_await _timeServerMethods->SyncServerTimeIfNeeded();
  if (!_expiration) {
    LogError("Error getting token expiration time");
    co_return false;  // Send refreshes the token if the server rejects it
  }
  std::int64_t now = _time->ServerTimestampSeconds();
  std::int64_t remainingSeconds = *_expiration - now;
  bool isExpiring = remainingSeconds <= TimeToTokenExpirationForRefresh;
  if (isExpiring) {
    LogInfo("Current server time: {0} Token expiration time: {1} Seconds before token expiration: {2}", now,
            *_expiration, remainingSeconds);
  }
  co_return isExpiring;
}

/// Requests new tokens. Clears the old ones only if the server explicitly rejects them. Other errors may be temporary,
/// and must not log the player out.
Task<RequestResult> AuthorizedRestService::RequestToken() {
  LogInfo("Refreshing token");
  std::string sentRefreshToken = _refreshToken;
  auto result = co_await _rest->SendIdempotent<data::TokenResponse>(
      {.url = "/auth/refresh",
       .body = json::ToText(data::RefreshTokenRequest{_token, sentRefreshToken}, json::Plain),
       .hasVisibleEffect = false,
       .handledErrors = {std::begin(TokenRejections), std::end(TokenRejections)},
       .signInNumber = _rest->SignInNumber()});
  bool hasSessionEnded = _playerStorage->RefreshToken() != sentRefreshToken;  // by a logout or another sign-in
  if (result.Status == RequestStatus::Cancelled || hasSessionEnded) {
    co_return RequestResult::CreateCancelled();
  }
  if (result.Success()) {
    SaveTokens(result.Item.Token, result.Item.RefreshToken);
    co_return result;
  }
  bool areTokensRejected = std::ranges::any_of(TokenRejections, [&](auto key) { return result.HasError(key); });
  Log(areTokensRejected ? LogLevel::Warning : LogLevel::Error, "Error refreshing token");
  if (areTokensRejected) {
    LogInfo("{0} received", result.Error->Key);
    ClearTokens();
    _application->Logout();
  } else if (result.HasConnection) {  // not after a lost connection, so that reconnecting is quick
    _serverErrorCooldown.ForceCapturePerformAction();
  }
  co_return result;
}

/// Also clears the user id of the legacy token if that token, which is in another store, has been lost.
void AuthorizedRestService::ClearTokens() {
  SetToken("", "");
  if (_playerStorage->UsedLegacyAccessToken().empty()) {
    _playerStorage->Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, data::NoLegacyUser);
  }
}

}  // namespace client
