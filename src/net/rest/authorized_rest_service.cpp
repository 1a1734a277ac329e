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

/// The tokens are worth nothing any more.
bool IsRejection(const RequestResult& result) {
  std::string key = result.Error ? result.Error->Key : "";
  return result.Status == RequestStatus::Unauthorized || key == ResultKeys::BadJwtToken ||
         key == ResultKeys::RefreshTokenNotFound || key == ResultKeys::RefreshTokenSessionDeactivated ||
         key == ResultKeys::PlayerDoesNotExist;
}

}  // namespace

const std::string& AuthorizedRestService::Host() const { return _rest->Host(); }

void AuthorizedRestService::SetToken(std::string token, std::string refreshToken) {
  _playerStorage->SetTokens(token, refreshToken);
  _token = std::move(token);
  _refreshToken = std::move(refreshToken);
  _expiration = GetTokenExpiration(_token);
  PrintTokensToConsole();
}

void AuthorizedRestService::PrintTokensToConsole() const {
  LogInfo("Access token: {0}, refresh token: {1}", !_token.empty(), !_refreshToken.empty());
}

Task<RequestResult> AuthorizedRestService::Send(RestCall call, CancellationToken token) {
  co_await TryRefreshTokenIfNeeded();
  std::string used = Authorization();
  RequestResult result = co_await _rest->Send(call, used, token);
  if (result.Status == RequestStatus::Unauthorized) {
    if (used == Authorization()) {  // else another call has got a new one meanwhile
      co_await TryRefreshTokenIfNeeded(true);
    }
    result = co_await _rest->Send(std::move(call), Authorization(), token);
  }
  co_return result;
}

Task<bool> AuthorizedRestService::TryRefreshTokenIfNeeded(bool force) {
  if (_refreshing && !_refreshing->IsDone()) {
    Task<bool> refreshing = *_refreshing;
    co_await std::move(refreshing);
    co_return true;
  }
  _refreshing = RefreshToken(force);
  Task<bool> refreshing = *_refreshing;
  co_return co_await std::move(refreshing);
}

Task<std::string> AuthorizedRestService::GetToken() {
  co_await TryRefreshTokenIfNeeded();
  co_return _token;
}

Task<bool> AuthorizedRestService::RefreshToken(bool force) {
  try {
    bool isNeeded = !_token.empty() && !_refreshToken.empty() && (force || co_await IsAboutToEnd());
    co_return !isNeeded || co_await AskForToken();
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
    co_return false;
  }
}

Task<bool> AuthorizedRestService::IsAboutToEnd() {
  co_await _timeServerMethods->SyncServerTimeIfNeeded();
  if (!_expiration) {
    LogError("Error getting token expiration time");
    co_return false;
  }
  std::int64_t now = _time->ServerTimestampSeconds();
  std::int64_t left = *_expiration - now;
  if (left <= TimeToTokenExpirationForRefresh) {
    LogInfo("Current server time: {0} Token expiration time: {1} Seconds before token expiration: {2}", now,
            *_expiration, left);
  }
  co_return left <= TimeToTokenExpirationForRefresh;
}

/// A server that has just begun may refuse everybody for a moment, and a guest may lose his account with the tokens. So
/// a refusal without a reason has to last.
Task<bool> AuthorizedRestService::AskForToken() {
  constexpr int MostTries = 3;
  constexpr double SecondsBetweenTries = 2;
  LogInfo("Refreshing token");
  std::string sent = _refreshToken;
  std::string body = json::ToText(data::RefreshTokenRequest{_token, sent}, json::Plain);
  const RestCall call{.url = "/auth/refresh",
                      .body = std::move(body),
                      .isUnseen = true,
                      .expectedKeys = {ResultKeys::PlayerDoesNotExist}};
  auto result = co_await _rest->Ensure<data::TokenResponse>(call);
  auto isRefused = [&] { return result.Status == RequestStatus::Unauthorized && sent == _refreshToken; };
  for (int tries = 1; isRefused() && tries < MostTries; ++tries) {
    co_await Delay(SecondsBetweenTries);
    result = co_await _rest->Ensure<data::TokenResponse>(call);
  }
  bool isRejection = IsRejection(result);
  std::string kept = _playerStorage->RefreshToken();
  bool isOut = isRejection && kept.empty();  // by the logout that has come with this answer
  if (sent != _refreshToken || (kept != sent && !isOut)) {
    co_return false;  // another player has signed in meanwhile
  }
  if (result.Success()) {
    SetToken(result.Item.Token, result.Item.RefreshToken);
    co_return true;
  }
  Log(isRejection ? LogLevel::Warning : LogLevel::Error, "Error refreshing token");
  if (isRejection) {
    ForgetTokens();
    if (!isOut) {  // not every call that is answered so ends the session
      _application->Logout();
    }
  }
  co_return false;
}

void AuthorizedRestService::ForgetTokens() {
  SetToken("", "");
  if (_playerStorage->UsedLegacyAccessToken().empty()) {
    _playerStorage->Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, "-1");
  }
}

}  // namespace client
