#include "player_sign_in.h"

#include "data/legacy_save.h"
#include "data/player.h"
#include "engine/core/file.h"
#include "engine/device/folders.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/social_server_methods.h"
#include "net/rest/server_methods.h"
#include "preloader_screen_auth_button.h"
#include "runtime/crash_reports.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/tarsel_device_info.h"
#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"
#include "services/saves/device_storage_service.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "startup_error_popup.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// Whether the token of an older client leads to nobody. The server also gives reasons for troubles of its own.
bool IsWorthless(const RequestResult& result) {
  std::string key = result.Error ? result.Error->Key : "";
  return key.starts_with("auth_provider_") || key == ResultKeys::LegacyTransferInvalidJwtToken ||
         key == ResultKeys::LegacyTransferInvalidJwtTokenNoPlayerId || key == ResultKeys::LegacyBackendEntryNotFound;
}

}  // namespace

void PlayerSignIn::ShowError() { _uiController->EnqueuePopup<StartupErrorPopup>(); }

void PlayerSignIn::ShowButtons(bool isOpen) {
  if (_screen) {
    if (isOpen) {
      _screen->SetProviders(_authService->GetAvailableAuthProviders());
    }
    _screen->SetAuthorizationState(isOpen);
  }
}

void PlayerSignIn::ShowProgress(PreloaderScreen::ProgressState state) {
  if (_screen) {
    _screen->SetProgressState(state);
  }
}

/// Tells whether this is the first one on this device.
bool PlayerSignIn::BeginFirstLaunch() {
  bool isFirst = _deviceStorage->Value().FirstLaunch;
  if (isFirst) {
    _analService->LogFirstLaunch();
    _deviceStorage->Set(&data::DeviceSave::FirstLaunch, false);
  }
  return isFirst;
}

Task<PlayerSignIn::Answer> PlayerSignIn::Remembered() {
  bool isFirstLaunch = BeginFirstLaunch();
  if (std::string token = _playerStorage->Token(); !token.empty()) {
    co_return data::TokenResponse{.Token = token, .RefreshToken = _playerStorage->RefreshToken()};
  }
  if (std::string token = FindLegacyToken(); !token.empty()) {
    auto result = co_await AskWithLegacyToken(token);
    if (!result.IsRefusal()) {
      co_return Take(result);
    }
  } else if (isFirstLaunch) {
    co_return co_await AsGuest();
  }
  ShowButtons(true);
  co_return std::nullopt;
}

/// None that has led to a player before.
std::string PlayerSignIn::FindLegacyToken() const {
  std::string token = ReadLegacyToken();
  const std::string& user = _playerStorage->Saved().UsedLegacyAccessTokenUserId;
  bool isUsed = token == _playerStorage->UsedLegacyAccessToken() && !user.empty() && user != data::NoLegacyUser;
  return isUsed ? "" : token;
}

/// The file belongs to the older client and stays as it is.
std::string PlayerSignIn::ReadLegacyToken() const {
  try {
    std::optional<std::string> text = ReadFile(_folders->data / data::LegacySave::FileName);
    if (text) {
      auto save = json::FromText<data::LegacySave>(*text, json::Plain);
      if (save) {
        return save->AccessToken;
      }
      LogError("SaveData.json can't be read: {0}", save.error);
    }
  } catch (const std::exception&) {
    LogFailure(std::current_exception());
  }
  return "";
}

/// Whom the server refuses for a while is still who he was, and a new account would take the place of his own. So he
/// gets one only after a minute of that.
Task<PlayerSignIn::Answer> PlayerSignIn::AsGuest() {
  constexpr int MostTries = 12;
  constexpr double SecondsBetweenTries = 5;
  ShowButtons(false);
  ShowProgress(PreloaderScreen::ProgressState::Auth);
  for (int tries = 0; tries < MostTries; ++tries) {
    std::optional<RequestResultOf<data::TokenResponse>> result = co_await AskAsBefore();
    if (!result) {
      break;
    }
    if (!result->IsRefusal()) {
      co_return Take(*result);
    }
    co_await Delay(SecondsBetweenTries);
  }
  const std::string& deviceId = _deviceInfo->GetDeviceId();
  co_return co_await (deviceId.empty() ? Authorize("guest", "guest") : Authorize("fingerprint", deviceId));
}

/// With the session of the last time, or the token of an older client. Gives nothing if neither leads to anybody.
Task<std::optional<RequestResultOf<data::TokenResponse>>> PlayerSignIn::AskAsBefore() {
  if (!_playerStorage->Token().empty() && !_playerStorage->RefreshToken().empty()) {
    RequestResultOf<data::TokenResponse> result = co_await _authorizedRest->TryRefreshTokenIfNeeded(true);
    result.Item = {.Token = _playerStorage->Token(), .RefreshToken = _playerStorage->RefreshToken()};
    _isKnownPlayerBack = result.Success();
    co_return result;
  }
  if (std::string token = FindLegacyToken(); !token.empty()) {
    auto result = co_await AskWithLegacyToken(token);
    if (!IsWorthless(result)) {
      co_return result;
    }
  }
  co_return std::nullopt;
}

Task<RequestResultOf<data::TokenResponse>> PlayerSignIn::AskWithLegacyToken(std::string token) {
  auto result = co_await AskForTokens("legacy", token);
  if (result.Success()) {
    _playerStorage->SetUsedLegacyAccessToken(token);
    _playerStorage->Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, std::to_string(result.Item.PlayerId));
  }
  co_return result;
}

Task<PlayerSignIn::Answer> PlayerSignIn::With(Ref<AuthProvider> provider) {
  std::string name = provider->Name();
  Ref<PreloaderScreenAuthButton> button = _screen->FindButton(name);
  _screen->SetAuthButtonsActive(false);
  button->ShowLoader();
  _analService->LogLoginButtonClicked(name);
  auto token = co_await provider->TryGetToken();
  if (token.Success) {
    co_return co_await Authorize(name, token.Item);
  }
  _uiController->EnqueueResultPopup(token);
  _analService->LogLoginFailed(name, token.Key + ": " + token.Message);
  if (_screen) {
    button->ShowError();
    _screen->SetAuthButtonsActive(true);
  }
  co_return std::nullopt;
}

Task<PlayerSignIn::Answer> PlayerSignIn::Authorize(std::string provider, std::string token) {
  co_return Take(co_await AskForTokens(provider, token));
}

/// Leaves it to the player how to go on if there are no tokens.
PlayerSignIn::Answer PlayerSignIn::Take(const RequestResultOf<data::TokenResponse>& result) {
  if (result.Success()) {
    return result.Item;
  }
  if (result.Status == RequestStatus::RateLimitExceededWithCaptcha) {
    ShowButtons(true);
  } else {
    ShowError();
  }
  return std::nullopt;
}

Task<RequestResultOf<data::TokenResponse>> PlayerSignIn::AskForTokens(std::string provider, std::string token) {
  ShowProgress(PreloaderScreen::ProgressState::Auth);
  Ref<PreloaderScreenAuthButton> button = _screen ? _screen->FindButton(provider) : nullptr;
  if (!button) {
    ShowButtons(false);
  }
  auto result = co_await _serverMethods->Auth->SignIn(provider, token);
  if (button && result.Success()) {
    button->ShowSuccess();
  }
  if (!result.Success() && result.Status != RequestStatus::RateLimitExceededWithCaptcha) {
    _analService->LogLoginFailed(provider, result.Reason());
    LogError("Error receiving token, error: {0}", result.Reason());
  }
  co_return result;
}

Task<bool> PlayerSignIn::LoadPlayer(data::TokenResponse tokens) {
  ShowButtons(false);
  _authorizedRest->SetToken(tokens.Token, tokens.RefreshToken);
  RequestResult refresh = co_await _authorizedRest->TryRefreshTokenIfNeeded();
  if (!refresh.Success()) {
    _analService->LogLoginFailed("RefreshToken", "Failed to refresh token");
    if (refresh.Status == RequestStatus::Unauthorized) {
      ShowButtons(true);
    } else {
      ShowError();
    }
    co_return false;
  }
  ShowProgress(PreloaderScreen::ProgressState::FetchUser);
  auto asked = _serverMethods->Social->GetPlayerProfileStatusId();
  auto player = co_await _serverMethods->Auth->GetCurrentPlayer();
  auto status = co_await std::move(asked);
  if (player.Success()) {
    Accept(player.Item);
    _profilePipe->AcceptData(PlayerProfileStatus{status.Item});
  } else {
    OnNoPlayer(player);
  }
  co_return player.Success();
}

/// Whose session was refused without a reason leaves nothing to another one.
void PlayerSignIn::Accept(const data::CurrentPlayer& player) {
  LogInfo("Self User: {0} [{1}]", player.Name, player.Id);
  std::int64_t before = _playerStorage->Saved().PlayerId;
  if (before != 0 && before != player.Id) {
    _playerStorage->Clear();
    _sounds->Start();
  }
  _playerStorage->Set(&data::PlayerSave::PlayerId, player.Id);
  _profilePipe->AcceptData(player);
  std::string id = std::to_string(player.Id);
  _crashReports->SetUser(id);
  _analService->LogLoginSuccess(id);
  _analService->SetUserId(id);
  if (_screen) {
    _screen->SetPlayerId(player.Id);
  }
}

/// Only the server may send a player back to the sign-in, from where the way to an account may be lost. Who has just
/// come from there would only get there again.
void PlayerSignIn::OnNoPlayer(const RequestResult& result) {
  LogInfo("Failed to authorize!");
  if (result.IsRefusal() && !_isKnownPlayerBack) {
    ShowButtons(true);
  } else {
    _analService->LogLoginFailed("GetCurrentPlayer", "Failed to get current player");
    ShowError();
  }
}

}  // namespace client
