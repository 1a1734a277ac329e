#include "social_application_focus_watcher.h"

#include "net/hubs/social_socket_service.h"
#include "runtime/component_lifecycle_service.h"
#include "util/task_helper.h"

namespace client {

void SocialApplicationFocusWatcher::OnStart() {
  _socket->SocketConnected.Add(this, &SocialApplicationFocusWatcher::OnConnected);
  _socket->SocketClosed.Add(this, &SocialApplicationFocusWatcher::OnClosed);
  _socket->SocketReconnected.Add(this, &SocialApplicationFocusWatcher::Report);
}

void SocialApplicationFocusWatcher::OnConnected() {
  _lifecycle->AppFocus.Remove(this);
  _lifecycle->AppFocus.Add(this, [this] { return Report(); });
  Start(Report());
}

void SocialApplicationFocusWatcher::OnClosed() { _lifecycle->AppFocus.Remove(this); }

/// Several may be on their way. Each says how it is when it gets there.
Task<> SocialApplicationFocusWatcher::Report() {
  constexpr int MostRetries = 3;
  co_await NextFrame();
  for (int retry = 0; !_socket->SetApplicationFocus(_lifecycle->IsApplicationFocused()) && retry < MostRetries;
       ++retry) {
    co_await RandomSafeDelay(1, 2);
  }
}

}  // namespace client
