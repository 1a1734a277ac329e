#include "player_sign_in.h"

#include "data/legacy_save.h"
#include "data/player.h"
#include "engine/core/file.h"
#include "engine/device/folders.h"
#include "engine/device/protected_store.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/methods/social_server_methods.h"
#include "net/rest/server_methods.h"
#include "preloader_screen_auth_button.h"
#include "runtime/crash_reports.h"
#include "runtime/fingerprint.h"
#include "runtime/iplayer_storage_service.h"
#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"
#include "services/saves/device_storage_service.h"
#include "services/sign_in/auth_provider.h"
#include "services/sign_in/auth_service.h"
#include "services/sounds/sounds_and_vibrations.h"
#include "startup_error_popup.h"
#include "ui/framework/configurable_dialog.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// Returns true if the token of an older client version doesn't belong to any account. Other errors may be temporary.
bool IsLegacyTokenInvalid(const RequestResult& result) {
  std::string key = result.Error ? result.Error->Key : "";
  return key.starts_with("auth_provider_") || key == ResultKeys::LegacyTransferInvalidJwtToken ||
         key == ResultKeys::LegacyTransferInvalidJwtTokenNoPlayerId || key == ResultKeys::LegacyBackendEntryNotFound;
}

}  // namespace

void PlayerSignIn::ShowError() { _uiController->EnqueuePopup<StartupErrorPopup>(); }

void PlayerSignIn::SetButtonsVisible(bool areVisible) {
  if (_screen) {
    if (areVisible) {
      _screen->SetProviders(_authService->GetAvailableAuthProviders());
    }
    _screen->SetAuthorizationState(areVisible);
  }
}

void PlayerSignIn::ShowProgress(PreloaderScreen::ProgressState state) {
  if (_screen) {
    _screen->SetProgressState(state);
  }
}

Task<> PlayerSignIn::OpenSecrets() {
  std::optional<bool> useKeyring;
  while (!co_await _secrets->Open(useKeyring)) {
    useKeyring = co_await AskToOpenKeyring();
  }
}

/// Returns false if the player prefers to use another account.
Task<bool> PlayerSignIn::AskToOpenKeyring() {
  auto answer = std::make_shared<CompletionSource<bool>>(this);
  ConfigurableDialog::Show(
      *_uiController, {.HeaderTextKey = "ui.keyring.title",
                       .BodyTextKey = "ui.keyring.text",
                       .ShowCloseButton = false,
                       .Buttons = {{.TextKey = "ui.modal.button.yes", .OnClickAction = [answer] { answer->Set(true); }},
                                   {.TextKey = "ui.keyring.button.other_account",
                                    .Color = ColoredButtonColor::Grey,
                                    .OnClickAction = [answer] { answer->Set(false); }}}});
  co_return co_await answer->Wait();
}

/// Remembers that the client has been launched on this device. Returns true if this is the first time.
bool PlayerSignIn::RecordLaunch() {
  bool isFirstLaunch = _deviceStorage->Value().FirstLaunch;
  if (isFirstLaunch) {
    _analytics->LogFirstLaunch();
    _deviceStorage->Set(&data::DeviceSave::FirstLaunch, false);
  }
  return isFirstLaunch;
}

Task<PlayerSignIn::SignInResult> PlayerSignIn::SignInAutomatically() {
  bool isFirstLaunch = RecordLaunch();
  if (std::string token = _playerStorage->Token(); !token.empty()) {
    co_return data::TokenResponse{.Token = token, .RefreshToken = _playerStorage->RefreshToken()};
  }
  std::string legacyToken = FindUnusedLegacyToken();
  if (!legacyToken.empty()) {
    auto result = co_await RequestWithLegacyToken(legacyToken);
    if (!result.IsRejected()) {
      co_return HandleTokenResponse(result);
    }
  } else if (isFirstLaunch) {  // not after a rejected token, because that player already has an account
    co_return co_await SignInAsGuest();
  }
  SetButtonsVisible(true);
  co_return std::nullopt;
}

/// Returns the token that an older client version has saved. Returns an empty string if it has already been used.
std::string PlayerSignIn::FindUnusedLegacyToken() const {
  std::string token = ReadLegacyToken();
  const std::string& userId = _playerStorage->PlayerSave().UsedLegacyAccessTokenUserId;
  bool isUsed = token == _playerStorage->UsedLegacyAccessToken() && !userId.empty() && userId != data::NoLegacyUser;
  return isUsed ? "" : token;
}

/// Reads the token that an older client version has saved. Never modifies the file, because it belongs to that version.
std::string PlayerSignIn::ReadLegacyToken() const {
  try {
    std::optional<std::string> text = ReadFile(_folders->data / data::LegacySave::FileName);
    if (text) {
      auto save = json::FromText<data::LegacySave>(*text, json::Plain);
      if (save) {
        return save->AccessToken;
      }
      LogError("Can't read SaveData.json: {0}", save.error);
    }
  } catch (const std::exception&) {
    LogException(std::current_exception());
  }
  return "";
}

/// Restores the previous session. If there is none, creates a guest account. If the server rejects the session, first
/// retries for a minute in case that is a mistake, because a new account would replace the player's old one.
Task<PlayerSignIn::SignInResult> PlayerSignIn::SignInAsGuest() {
  constexpr int AttemptsBeforeNewAccount = 12;
  constexpr double RetrySeconds = 5;
  constexpr double MaxDeviceIdWaitSeconds = 5;
  SetButtonsVisible(false);
  ShowProgress(PreloaderScreen::ProgressState::Auth);
  for (int attempt = 0; attempt < AttemptsBeforeNewAccount; ++attempt) {
    std::optional<RequestResultOf<data::TokenResponse>> session = co_await RestoreSession();
    if (!session) {
      break;
    }
    if (!session->IsRejected()) {
      co_return HandleTokenResponse(*session);
    }
    co_await Delay(RetrySeconds);
  }
  co_await WhenAny(_fingerprint->WaitForFirstLoad(), Delay(MaxDeviceIdWaitSeconds));
  const std::string& deviceId = _fingerprint->GetDeviceId();
  if (deviceId.empty()) {
    co_return co_await Authorize("guest", "guest");  // creates a new account each time
  }
  co_return co_await Authorize("fingerprint", deviceId);  // always signs in to the same account
}

/// Signs in with the saved session, or else with the token that an older client version has saved. Returns nullopt if
/// there is neither a session nor a valid token.
Task<std::optional<RequestResultOf<data::TokenResponse>>> PlayerSignIn::RestoreSession() {
  if (!_playerStorage->Token().empty() && !_playerStorage->RefreshToken().empty()) {
    RequestResultOf<data::TokenResponse> result =
        co_await _authorizedRest->TryRefreshTokenIfNeeded(AuthorizedRestService::ForceRefresh);
    _isSessionRestored = result.Success();
    result.Item = {.Token = _playerStorage->Token(), .RefreshToken = _playerStorage->RefreshToken()};
    co_return result;
  }
  std::string legacyToken = FindUnusedLegacyToken();
  if (!legacyToken.empty()) {
    auto result = co_await RequestWithLegacyToken(legacyToken);
    if (!IsLegacyTokenInvalid(result)) {
      co_return result;
    }
  }
  co_return std::nullopt;
}

/// Remembers a token that was accepted, so that it does not sign the player in again after they have logged out.
Task<RequestResultOf<data::TokenResponse>> PlayerSignIn::RequestWithLegacyToken(std::string token) {
  auto result = co_await RequestTokens("legacy", token);
  if (result.Success()) {
    _playerStorage->SetUsedLegacyAccessToken(token);
    _playerStorage->Set(&data::PlayerSave::UsedLegacyAccessTokenUserId, std::to_string(result.Item.PlayerId));
  }
  co_return result;
}

Task<PlayerSignIn::SignInResult> PlayerSignIn::SignInWith(WeakRef<AuthProvider> provider) {
  std::string name = provider->Name();
  WeakRef<PreloaderScreenAuthButton> button = _screen->FindButton(name);
  _screen->SetAuthButtonsActive(false);
  button->ShowLoader();
  _analytics->LogLoginButtonClicked(name);
  auto tokenResult = co_await provider->TryGetToken();
  if (tokenResult.Success) {
    co_return co_await Authorize(name, tokenResult.Item);
  }
  _uiController->EnqueueResultPopup(tokenResult);
  _analytics->LogLoginFailed(name, tokenResult.Key + ": " + tokenResult.Message);
  if (_screen) {
    button->ShowError();
    _screen->SetAuthButtonsActive(true);
  }
  co_return std::nullopt;
}

Task<PlayerSignIn::SignInResult> PlayerSignIn::Authorize(std::string provider, std::string token) {
  auto result = co_await RequestTokens(provider, token);
  co_return HandleTokenResponse(result);
}

/// Returns the tokens from the response. If the request failed, shows an error or the sign-in buttons, so that the
/// player can try again.
PlayerSignIn::SignInResult PlayerSignIn::HandleTokenResponse(const RequestResultOf<data::TokenResponse>& result) {
  if (result.Success()) {
    return result.Item;
  }
  bool isCaptchaUnsolved = result.Status == RequestStatus::RateLimitExceededWithCaptcha;
  if (isCaptchaUnsolved) {
    SetButtonsVisible(true);
  } else {
    ShowError();
  }
  return std::nullopt;
}

Task<RequestResultOf<data::TokenResponse>> PlayerSignIn::RequestTokens(std::string provider, std::string token) {
  ShowProgress(PreloaderScreen::ProgressState::Auth);
  WeakRef<PreloaderScreenAuthButton> providerButton = _screen ? _screen->FindButton(provider) : nullptr;
  if (!providerButton) {  // for example, when signing in as a guest
    SetButtonsVisible(false);
  }
  auto result = co_await _serverMethods->Auth->SignIn(provider, token);
  if (providerButton && result.Success()) {
    providerButton->ShowSuccess();
  }
  if (!result.Success() && result.Status != RequestStatus::RateLimitExceededWithCaptcha) {
    _analytics->LogLoginFailed(provider, result.Reason());
    LogError("Error receiving token, error: {0}", result.Reason());
  }
  co_return result;
}

Task<bool> PlayerSignIn::LoadPlayer(data::TokenResponse tokens) {
  SetButtonsVisible(false);
  _authorizedRest->SetToken(tokens.Token, tokens.RefreshToken);
  RequestResult refresh = co_await _authorizedRest->TryRefreshTokenIfNeeded();
  if (!refresh.Success()) {
    _analytics->LogLoginFailed("RefreshToken", "Failed to refresh token");
    bool isSessionRejected = refresh.Status == RequestStatus::Unauthorized;  // other errors may be temporary
    if (isSessionRejected) {
      SetButtonsVisible(true);
    } else {
      ShowError();
    }
    co_return false;
  }
  ShowProgress(PreloaderScreen::ProgressState::FetchUser);
  auto statusTask = _serverMethods->Social->GetPlayerProfileStatusId();
  auto player = co_await _serverMethods->Auth->GetCurrentPlayer();
  auto status = co_await std::move(statusTask);
  if (player.Success()) {
    OnPlayerLoaded(player.Item);
    _profileUpdates->AcceptData(PlayerProfileStatus{status.Item});  // updates PlayerProfileService
  } else {
    OnPlayerLoadFailed(player);
  }
  co_return player.Success();
}

/// Applies the player's profile. If a different player was signed in before, also deletes that player's saved data.
void PlayerSignIn::OnPlayerLoaded(const data::CurrentPlayer& player) {
  LogInfo("Self User: {0} [{1}]", player.Name, player.Id);
  std::int64_t previousPlayerId = _playerStorage->PlayerSave().PlayerId;
  if (previousPlayerId != 0 && previousPlayerId != player.Id) {
    _playerStorage->Clear();  // keeps the tokens, which are those of the new player
    _sounds->Start();         // applies the default volume
  }
  _playerStorage->Set(&data::PlayerSave::PlayerId, player.Id);
  _profileUpdates->AcceptData(player);  // updates PlayerProfileService
  std::string id = std::to_string(player.Id);
  _crashReports->SetUser(id);
  _analytics->LogLoginSuccess(id);
  _analytics->SetUserId(id);
  if (_screen) {
    _screen->SetPlayerId(player.Id);
  }
}

/// Shows the sign-in buttons only if the server has rejected the session. After a temporary error, another sign-in
/// could replace a session that is the only access to the player's guest account.
void PlayerSignIn::OnPlayerLoadFailed(const RequestResult& result) {
  LogInfo("Failed to authorize!");
  // If a guest sign-in has restored this session, another guest sign-in would only restore it again.
  bool canSignInAgain = result.IsRejected() && !_isSessionRestored;
  if (canSignInAgain) {
    SetButtonsVisible(true);
  } else {
    _analytics->LogLoginFailed("GetCurrentPlayer", "Failed to get current player");
    ShowError();
  }
}

}  // namespace client
