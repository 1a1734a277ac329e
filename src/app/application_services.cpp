/*
 * Carries out what ends a player's session: switching accounts, locking the player out and
 * quitting. Play is stopped by ending the gameplay scope, while the reset and the final quit are
 * callbacks that the constructor received. A forbid response leads to a logout, a ban screen or an
 * update dialog, depending on its reason. Quitting runs as a task, so that listeners can finish
 * asynchronous work first.
 */
#include "application_services.h"

#include "data/player_forbid_response.h"
#include "data/sign_in.h"
#include "runtime/igameplay_scope.h"
#include "runtime/iplayer_storage_service.h"
#include "runtime/iui_controller.h"
#include "startup/ban_screen.h"
#include "startup/client_outdated_dialog.h"

namespace client {

void ApplicationServices::SwitchAccount(const std::string& token, const std::string& refreshToken) {
  _gameplayScope->End();  // first, because open settings are saved and sent when they close
  _playerStorageService->SetTokens(token, refreshToken);
  _playerStorageService->Clear();  // keeps the tokens
  Reset();
}

void ApplicationServices::ShowBanScreen(const data::PlayerBanResponse& ban) {
  // If the screen is already open, it keeps the ban it was initialized with. Gameplay ends in
  // either case.
  if (!_uiController->IsScreenOpen<BanScreen>()) {
    if (auto* screen = _uiController->ShowExclusive<BanScreen>()) {
      screen->Initialize(ban);
    }
  }
  _gameplayScope->End();
}

void ApplicationServices::HandleForbidResponse(const data::PlayerForbidResponse& forbid) {
  if (forbid.ForbidReason == data::PlayerForbidReason::Deletion) {
    Logout();
  } else if (forbid.ForbidReason == data::PlayerForbidReason::Ban) {
    ShowBanScreen({.BanType = data::BanType::Ban,
                   .EndDate = forbid.EndDate,
                   .ReasonKey = forbid.ReasonKey,
                   .PlayerId = forbid.PlayerId});
  } else if (forbid.ForbidReason == data::PlayerForbidReason::ClientOutdated) {
    // Without details, the status of a default response decides below whether gameplay ends.
    auto info = forbid.ClientOutdatedInfo.value_or(data::ClientOutdatedInfoResponse());
    ClientOutdatedDialog::Show(*_uiController, info, forbid.PlayerId, ColoredButtonColor::Blue);
    if (info.Status != data::UpdateClientStatus::SoftUpdate) {  // a soft update is optional
      _gameplayScope->End();
    }
  }
}

void ApplicationServices::AddQuitListener(Object& owner, std::function<Task<>()> listener) {
  _quitListeners.push_back({&owner, std::move(listener)});
}

/// Notifies the listeners, and quits when they have finished. A second call quits immediately.
void ApplicationServices::Quit() {
  if (_isQuitting) {
    _callbacks.quit();
    return;
  }
  // Set before the task starts, so that a call to Quit by a listener takes the immediate path
  // above.
  _isQuitting = true;
  Start(QuitAfterListeners());
}

Task<> ApplicationServices::QuitAfterListeners() {
  constexpr double MaxWaitSeconds = 3;
  // The limit covers all listeners together, since they run one after another. If they need 1
  // second, the client quits after 1 second; if one hangs, after 3.
  co_await WhenAny(NotifyQuitListeners(), Delay(MaxWaitSeconds));
  _callbacks.quit();
}

Task<> ApplicationServices::NotifyQuitListeners() {
  for (const QuitListener& listener : std::vector(_quitListeners)) {  // a copy, because more may be added meanwhile
    try {
      // Checked right before each call, because an owner can be destroyed while an earlier
      // listener is awaited.
      if (listener.owner) {
        co_await listener.onQuit();
      }
    } catch (const std::exception&) {
      LogException(std::current_exception());
    }
  }
}

}  // namespace client
