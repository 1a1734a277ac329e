#pragma once

#include <functional>

#include "client.h"
#include "runtime/iapplication_services.h"

namespace client {

class IGameplayScope;
class IPlayerStorageService;
class IUIController;

/// Resets and quits the client, switches accounts, and locks players out, for example after a ban.
class ApplicationServices : public Service, public IApplicationServices {
 public:
  /// Actions that only the Application can perform.
  struct Callbacks {
    std::function<void()> reset;
    std::function<void()> quit;
  };
  explicit ApplicationServices(Callbacks callbacks) : _callbacks(std::move(callbacks)) {}

  void Reset() override { _callbacks.reset(); }
  void Logout() override { SwitchAccount("", ""); }  // without tokens, the player has to sign in again
  void SwitchAccount(const std::string& token, const std::string& refreshToken) override;
  void ShowBanScreen(const data::PlayerBanResponse& ban) override;
  void HandleForbidResponse(const data::PlayerForbidResponse& forbid) override;
  void AddQuitListener(Object& owner, std::function<Task<>()> listener) override;
  void Quit() override;

 private:
  struct QuitListener {
    WeakRef<Object> owner;
    std::function<Task<>()> onQuit;
  };

  Task<> NotifyQuitListeners();
  Task<> QuitAfterListeners();

  Callbacks _callbacks;
  Inject<IPlayerStorageService> _playerStorageService;
  InjectLazy<IUIController> _uiController;
  InjectLazy<IGameplayScope> _gameplayScope;
  std::vector<QuitListener> _quitListeners;
  bool _isQuitting = false;
};

}  // namespace client
