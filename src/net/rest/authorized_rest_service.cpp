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
  return key == ResultKeys::BadJwtToken || key == ResultKeys::RefreshTokenNotFound ||
         key == ResultKeys::RefreshTokenSessionDeactivated || key == ResultKeys::PlayerDoesNotExist;
}

}  // namespace

const std::string& AuthorizedRestService::Host() const { return _rest->Host(); }

void AuthorizedRestService::SetToken(std::string token, std::string refreshToken) {
  if (!_refreshToken.empty() && refreshToken != _refreshToken) {
    _rest->ChangePlayer();
    _refreshing.reset();
  }
  Keep(std::move(token), std::move(refreshToken));
}

void AuthorizedRestService::Keep(std::string token, std::string refreshToken) {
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
  call.player = _rest->Player();
  co_await TryRefreshTokenIfNeeded();
  std::string used = Authorization();
  RequestResult result = co_await _rest->Send(call, used, token);
  if (result.Status == RequestStatus::Unauthorized) {
    if (used == Authorization()) {  // else another call has got a new one meanwhile
      co_await TryRefreshTokenIfNeeded(true);
    }
    call.isRepeated = true;
    result = co_await _rest->Send(std::move(call), Authorization(), token);
  }
  co_return result;
}

Task<RequestResult> AuthorizedRestService::TryRefreshTokenIfNeeded(bool force) {
  if (!_refreshing || (_refreshing->IsDone() && _pause.CanPerformAction())) {
    _refreshing = RefreshToken(force);
  }
  Task<RequestResult> refreshing = *_refreshing;
  co_return co_await std::move(refreshing);
}

Task<std::string> AuthorizedRestService::GetToken() {
  co_await TryRefreshTokenIfNeeded();
  co_return _token;
}

Task<RequestResult> AuthorizedRestService::RefreshToken(bool force) {
  try {
    int player = _rest->Player();
    bool isNeeded = !_token.empty() && !_refreshToken.empty() && (force || co_await IsAboutToEnd());
    if (player != _rest->Player()) {
      co_return RequestResult::CreateCancelled();
    }
    co_return isNeeded ? co_await AskForToken() : RequestResult::CreateSuccess();
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
    co_return RequestResult::CreateUnanswered({});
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

/// A server in trouble may refuse everybody for a while. So a refusal without a reason takes nobody his tokens, nor
/// out of a game.
Task<RequestResult> AuthorizedRestService::AskForToken() {
  LogInfo("Refreshing token");
  std::string sent = _refreshToken;
  auto result = co_await _rest->Ensure<data::TokenResponse>(
      {.url = "/auth/refresh",
       .body = json::ToText(data::RefreshTokenRequest{_token, sent}, json::Plain),
       .isUnseen = true,
       .expectedKeys = {ResultKeys::PlayerDoesNotExist},
       .player = _rest->Player()});
  bool isRejection = IsRejection(result);
  std::string kept = _playerStorage->RefreshToken();
  bool isOut = isRejection && kept.empty();  // by the logout that has come with this answer
  if (result.Status == RequestStatus::Cancelled || (kept != sent && !isOut)) {
    co_return RequestResult::CreateCancelled();  // another player has signed in meanwhile
  }
  if (result.Success()) {
    Keep(result.Item.Token, result.Item.RefreshToken);
    co_return result;
  }
  Log(isRejection ? LogLevel::Warning : LogLevel::Error, "Error refreshing token");
  if (isRejection) {
    ForgetTokens();
    if (!isOut) {  // not every call that is answered so ends the session
      _application->Logout();
    }
  } else if (result.IsAnswered) {  // once the line is back, all has to come at once
    _pause.ForceCapturePerformAction();
  }
  co_return result;
}

void AuthorizedRestService::ForgetTokens() {
  SetToken("", "");
  if (_playerStorage->UsedLegacyAccessToken().empty()) {
    _playerStorage->Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, data::NoLegacyUser);
  }
}

}  // namespace client
