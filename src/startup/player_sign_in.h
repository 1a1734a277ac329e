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
struct Folders;
}  // namespace device

namespace client {

class AnalService;
class AuthProvider;
class AuthorizedRestService;
class AuthService;
class CrashReports;
class DeviceStorageService;
class IPlayerStorageService;
class ServerMethods;
class SoundsAndVibrations;
class TarselDeviceInfo;
template <class Model>
class DataPipe;

/// Lets a player sign in: as who has been here before, with an older client too, as a guest, or through another
/// company. There is no answer when something is left to the player: the buttons of the first screen, or an error, are
/// open then.
class PlayerSignIn : public Service {
 public:
  using Answer = std::optional<data::TokenResponse>;

  /// Signs in with what this device remembers of the player.
  Task<Answer> Remembered();
  Task<Answer> AsGuest();
  Task<Answer> With(Ref<AuthProvider> provider);

  /// Goes on with these tokens. Tells whether the player is known now.
  Task<bool> LoadPlayer(data::TokenResponse tokens);

  void ShowProgress(PreloaderScreen::ProgressState state);
  void ShowError();

 private:
  void ShowButtons(bool isOpen);
  bool BeginFirstLaunch();
  std::string ReadLegacyToken() const;
  std::string FindLegacyToken() const;
  Task<std::optional<RequestResultOf<data::TokenResponse>>> AskAsBefore();
  Task<RequestResultOf<data::TokenResponse>> AskWithLegacyToken(std::string token);
  Task<Answer> Authorize(std::string provider, std::string token);
  Answer Take(const RequestResultOf<data::TokenResponse>& result);
  Task<RequestResultOf<data::TokenResponse>> AskForTokens(std::string provider, std::string token);
  void Accept(const data::CurrentPlayer& player);
  void OnNoPlayer(const RequestResult& result);

  Inject<IUIController> _uiController;
  Inject<ServerMethods> _serverMethods;
  Inject<AuthService> _authService;
  Inject<AuthorizedRestService> _authorizedRest;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<DeviceStorageService> _deviceStorage;
  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  Inject<CrashReports> _crashReports;
  Inject<device::Folders> _folders;
  Inject<TarselDeviceInfo> _deviceInfo;
  Inject<AnalService> _analService;
  Inject<SoundsAndVibrations> _sounds;
  bool _isKnownPlayerBack = false;  // with a new token, by the way of a guest
  Ref<PreloaderScreen> _screen = _uiController->GetScreen<PreloaderScreen>();
};

}  // namespace client
