#pragma once

#include "client.h"
#include "data/sign_in.h"
#include "engine/core/scope.h"
#include "preloader_screen.h"
#include "util/request_result.h"

namespace device {
struct Folders;
}  // namespace device

namespace client {

class AnalService;
class AuthProvider;
class IPlayerStorageService;
class ServerMethods;
class TarselDeviceInfo;

/// What a server gives to a player whom it knows now.
struct SignedIn {
  std::string Token;
  std::string RefreshToken;
  bool AccountRestored = false;
};

/// Lets a player sign in: as who has been here before, with an older client too, as a guest, or through another
/// company. There is no answer when something is left to the player: the buttons of the first screen, or an error, are
/// open then.
class PlayerSignIn : public Service {
 public:
  using Answer = std::optional<SignedIn>;

  /// Signs in with what this device remembers of the player.
  Task<Answer> Remembered(bool isFirstLaunch);
  Task<Answer> AsGuest();
  Task<Answer> With(Ref<AuthProvider> provider);

  void ShowError();
  void ShowButtons(bool isOpen);

 private:
  std::string ReadLegacyToken() const;
  Task<Answer> WithLegacyToken(std::string token);
  void RememberLegacyToken(const std::string& token, const std::string& userId);
  Task<Answer> Authorize(std::string provider, std::string token);
  Task<RequestResultOf<data::TokenResponse>> AskForTokens(std::string provider, std::string token);

  Inject<IUIController> _uiController;
  Inject<ServerMethods> _serverMethods;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<device::Folders> _folders;
  Inject<TarselDeviceInfo> _deviceInfo;
  Inject<AnalService> _analService;
  Ref<PreloaderScreen> _screen = _uiController->GetScreen<PreloaderScreen>();
};

}  // namespace client
