#include "social_application_focus_watcher.h"

#include "net/hubs/social_socket_service.h"
#include "runtime/component_lifecycle_service.h"
#include "util/task_helper.h"

namespace client {

void SocialApplicationFocusWatcher::OnStart() {
  _socket->SocketConnected.Add(this, &SocialApplicationFocusWatcher::OnConnected);
  _socket->SocketClosed.Add(this, &SocialApplicationFocusWatcher::OnClosed);
  _socket->SocketReconnected.Add(this, &SocialApplicationFocusWatcher::SendFocus);
}

void SocialApplicationFocusWatcher::OnConnected() {
  _lifecycle->AppFocus.Remove(this);
  _lifecycle->AppFocus.Add(this, [this] { return SendFocus(); });
  Start(SendFocus());
}

void SocialApplicationFocusWatcher::OnClosed() { _lifecycle->AppFocus.Remove(this); }

/// Reads the focus state right before each attempt, because it may have changed in the meantime.
Task<> SocialApplicationFocusWatcher::SendFocus() {
  constexpr int MaxAttempts = 4;
  co_await NextFrame();  // if the focus changes twice within a frame, only the final state is sent
  for (int attempt = 1; attempt <= MaxAttempts; ++attempt) {
    bool isSent = _socket->SetApplicationFocus(_lifecycle->IsApplicationFocused());
    if (isSent || attempt == MaxAttempts) {
      co_return;
    }
    co_await RandomSafeDelay(1, 2);
  }
}

}  // namespace client
