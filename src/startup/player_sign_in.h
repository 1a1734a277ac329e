#pragma once

#include "client.h"
#include "data/sign_in.h"
#include "engine/core/scope.h"
#include "preloader_screen.h"
#include "util/request_result.h"

namespace data {
struct CurrentPlayer;
struct PlayerProfileData;
}  // namespace data

namespace device {
class ProtectedStore;
struct Folders;
}  // namespace device

namespace client {

class AnalService;
class AuthProvider;
class AuthorizedRestService;
class AuthService;
class CrashReports;
class DeviceStorageService;
class Fingerprint;
class IPlayerStorageService;
class ServerMethods;
class SoundsAndVibrations;
template <class Model>
class DataPipe;

/// Signs the player in with a saved session, as a guest, or with a sign-in provider. If that fails, the methods return
/// nullopt and show an error or the sign-in buttons.
class PlayerSignIn : public Service {
 public:
  using SignInResult = std::optional<data::TokenResponse>;

  /// Opens the store with the player's tokens. If the keyring holds an account, but is locked or has been replaced by
  /// another account, lets the player choose between them.
  Task<> OpenSecrets();

  /// Uses a saved session or token. Signs new players in as guests.
  Task<SignInResult> SignInAutomatically();
  Task<SignInResult> SignInAsGuest();
  Task<SignInResult> SignInWith(WeakRef<AuthProvider> provider);

  /// Loads the player's profile with these tokens. Returns true on success.
  Task<bool> LoadPlayer(data::TokenResponse tokens);

  void ShowProgress(PreloaderScreen::ProgressState state);
  void ShowError();

 private:
  Task<bool> AskToOpenKeyring();
  void SetButtonsVisible(bool areVisible);
  bool RecordLaunch();
  std::string ReadLegacyToken() const;
  std::string FindUnusedLegacyToken() const;
  Task<std::optional<RequestResultOf<data::TokenResponse>>> RestoreSession();
  Task<RequestResultOf<data::TokenResponse>> RequestWithLegacyToken(std::string token);
  Task<SignInResult> Authorize(std::string provider, std::string token);
  SignInResult HandleTokenResponse(const RequestResultOf<data::TokenResponse>& result);
  Task<RequestResultOf<data::TokenResponse>> RequestTokens(std::string provider, std::string token);
  void OnPlayerLoaded(const data::CurrentPlayer& player);
  void OnPlayerLoadFailed(const RequestResult& result);

  Inject<IUIController> _uiController;
  Inject<ServerMethods> _serverMethods;
  Inject<AuthService> _authService;
  Inject<AuthorizedRestService> _authorizedRest;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<DeviceStorageService> _deviceStorage;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<CrashReports> _crashReports;
  Inject<device::Folders> _folders;
  Inject<device::ProtectedStore> _secrets;
  Inject<Fingerprint> _fingerprint;
  Inject<AnalService> _analytics;
  Inject<SoundsAndVibrations> _sounds;
  bool _isSessionRestored = false;  // true if SignInAsGuest has refreshed the saved session
  WeakRef<PreloaderScreen> _screen = _uiController->GetScreen<PreloaderScreen>();
};

}  // namespace client
