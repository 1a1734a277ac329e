#pragma once

#include <functional>

#include "client.h"
#include "runtime/iapplication_services.h"

namespace client {

class IGameplayScope;
class IPlayerStorageService;
class IUIController;

/// Asks the application to begin anew or to end, and turns players away.
class ApplicationServices : public Service, public IApplicationServices {
 public:
  /// What only the application itself can do.
  struct Requests {
    std::function<void()> reset;
    std::function<void()> quit;
  };
  explicit ApplicationServices(Requests requests) : _requests(std::move(requests)) {}

  void Reset() override { _requests.reset(); }
  void Logout() override { SwitchAccount("", ""); }
  void SwitchAccount(const std::string& token, const std::string& refreshToken) override;
  void ShowBanScreen(const data::PlayerBanResponse& ban) override;
  void HandleForbidResponse(const data::PlayerForbidResponse& forbid) override;
  void AddQuitListener(Object& owner, std::function<Task<>()> listener) override;
  void Quit() override;

 private:
  struct QuitListener {
    Ref<Object> owner;
    std::function<Task<>()> listen;
  };

  Task<> TellQuitListeners();
  Task<> QuitAfterListeners();

  Requests _requests;
  Inject<IPlayerStorageService> _playerStorageService;
  InjectLater<IUIController> _uiController;
  InjectLater<IGameplayScope> _gameplay;
  std::vector<QuitListener> _quitListeners;
  bool _isQuitting = false;
};

}  // namespace client
