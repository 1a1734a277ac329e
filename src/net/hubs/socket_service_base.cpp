/*
 * Drives one hub connection and translates its state changes into events, log entries and timing
 * transactions. SetUrl picks the server, ConnectAsync or ForceConnectUntilSuccess starts the
 * connection, and the outcome comes back through OnStateChanged. Failures go on to OnDisconnected
 * and then to CustomHandleSocketError, which subclasses override. While the hub is reconnecting by
 * itself, NextRetryDelay decides how long it waits or whether it gives up.
 */
#include "socket_service_base.h"

#include <fmt/format.h>

#include <algorithm>

#include "net/rest/authorized_rest_service.h"
#include "runtime/component_lifecycle_service.h"
#include "util/task_helper.h"

namespace client {

// The connection is initialized before `_socketType` and the injected services, following the
// order of declaration. MakeSettings may therefore only capture the reference to the service here,
// and its callbacks read the members later.
SocketServiceBase::SocketServiceBase(std::string socketType, double serverTimeout)
    : _connection(Scope::Current().Make<net::HubConnection>(MakeSettings(*this, serverTimeout))),
      _socketType(std::move(socketType)) {
  _connection.StateChanged.Add(this, &SocketServiceBase::OnStateChanged);
}

net::HubSettings SocketServiceBase::MakeSettings(SocketServiceBase& service, double serverTimeout) {
  // Asks for the token anew on each call instead of storing it, so that a token about to expire is
  // refreshed first.
  return {.getToken = [&service] { return service._authorizedRest->GetToken(); },
          .getRetryDelay = [&service](int attempts,
                                      const std::string& error) { return service.NextRetryDelay(attempts, error); },
          .serverTimeoutSeconds = serverTimeout};
}

/// Gives up while the client is not focused, so that a phone doesn't keep trying in the background. If the hub is still
/// needed, SocketsWatcher then connects it again: on a desktop within a second, and on a phone when the player returns.
std::optional<double> SocketServiceBase::NextRetryDelay(int previousRetries, const std::string& error) {
  constexpr double MinDelaySeconds = 0.1;
  constexpr int MaxDoublings = 4;
  LogInfo("Reconnecting {0} attempt: {1} because of {2}", _socketType, previousRetries, error);
  // This only raises the event. A rejected attempt is still retried according to the rules below.
  NotifyIfRejected(error);
  if (!_lifecycle->IsApplicationFocused()) {
    return {};
  }
  if (previousRetries == 0) {
    return 0;
  }
  // The first retry is immediate. The next ones wait 0.1, 0.2, 0.4 and 0.8 seconds, and from
  // `previousRetries` = 5 on the delay stays at 1.6 seconds.
  int doublings = std::min(previousRetries - 1, MaxDoublings);
  return std::ldexp(MinDelaySeconds, doublings);
}

void SocketServiceBase::NotifyIfRejected(const std::string& error) {
  // The whole text must match, so an error that merely contains one of these words doesn't count
  // as a rejection.
  if (error == net::HubForbiddenError || error == "unauthorized") {
    ConnectionRejected.Raise();
  }
}

void SocketServiceBase::SetUrl(const std::string& url) {
  constexpr std::string_view WebSocketScheme = "wss://";  // HubConnection expects https instead
  // Counts even if the URL is refused below, because the old connection is given up in that case
  // too.
  ++_connectionVersion;
  if (url.starts_with("https://")) {
    _connection.SetUrl(url);
  } else if (url.starts_with(WebSocketScheme)) {
    _connection.SetUrl("https://" + url.substr(WebSocketScheme.size()));
  } else {
    LogError("{0} can't connect to {1}, because the URL is neither https:// nor wss://", _socketType, url);
    // Overwrites the previous URL, so that a later attempt doesn't go to the old server.
    _connection.SetUrl("");
  }
}

Task<> SocketServiceBase::ConnectAsync() {
  // A connection that is reconnecting also counts as not closed. Unlike TryConnect, this method
  // lets OperationCancelled reach the caller.
  if (!IsDisconnected()) {
    LogWarning("{0} not closed", _socketType);
    co_return;
  }
  co_await _connection.Start();
}

/// Tries to connect once. Does not throw if Close or SetUrl interrupts the attempt.
Task<> SocketServiceBase::TryConnect() {
  try {
    co_await _connection.Start();
  } catch (const OperationCancelled&) {
    LogInfo("{0} was closed while connecting", _socketType);
  }
}

Task<bool> SocketServiceBase::ForceConnectUntilSuccess(CancellationToken token) {
  constexpr double RetrySeconds = 0.75;
  LogInfo("Force connect until success for socket {0}", _socketType);
  std::optional<CrashReports::Transaction> transaction = MakeTransaction("ForceConnect");
  int attempts = 0;
  // Happens even if `token` is already cancelled. The loop then makes no attempt and the result is
  // false.
  Close();
  while (!token.IsCancelled()) {
    double startTime = Loop::Current().RealTime.Now();
    if (IsDisconnected()) {  // another caller may already be connecting
      co_await TryConnect();
    }
    ++attempts;
    if (transaction) {
      transaction->AddSpan(fmt::format("Attempt {}", attempts), Loop::Current().RealTime.Now() - startTime);
    }
    // Checks the state and not the outcome of TryConnect, because the connection may have been
    // opened by another caller.
    if (IsConnected()) {
      break;
    }
    co_await SafeDelay(RetrySeconds, token);
  }
  if (transaction) {
    transaction->SetTag("socket.attempts", std::to_string(attempts));
    transaction->Finish(IsConnected());
  }
  LogInfo("Awaited socket connecting {0}", _socketType);
  co_return IsConnected();
}

void SocketServiceBase::OnStateChanged(net::HubState state, const std::string& error) {
  using enum net::HubState;
  net::HubState previousState = _lastState;
  // Updated before any event is raised, so that a state change triggered by a subscriber sees the
  // right previous state.
  _lastState = state;
  switch (state) {
    case Connecting:
      BeginTransaction("Connect");
      SocketConnecting.Raise();
      break;
    case Connected:
      // Must precede the events, so that code they run already reads the version of the new
      // connection.
      ++_connectionVersion;
      EndTransaction(/*isSuccess=*/true);
      LogInfo("{0} connected", _socketType);
      // If the hub gave up and was started again, the previous state is Connecting, so this counts
      // as a new connection.
      if (previousState == Reconnecting) {
        SocketReconnected.Raise();
      } else {
        SocketConnected.Raise();
      }
      break;
    case Reconnecting:
      BeginTransaction("Reconnect");
      LogError("{0} reconnect {1}", _socketType, error);
      SocketReconnecting.Raise(error);
      OnReconnecting();
      break;
    case Disconnected:
      OnDisconnected(previousState, error);
      break;
  }
}

void SocketServiceBase::OnDisconnected(net::HubState previousState, const std::string& error) {
  bool hasFailed = !error.empty();  // and was not closed on purpose
  EndTransaction(!hasFailed);
  LogInfo("{0} closed {1}", _socketType, error);
  NotifyIfRejected(error);
  SocketClosed.Raise();
  if (!hasFailed) {
    return;
  }
  bool wasConnectionLost = previousState != net::HubState::Connecting;  // and it was not just a failed attempt
  if (wasConnectionLost) {
    SocketError.Raise(error);
  }
  // Not awaited, so the state callback returns while the handler may still be running.
  Start(HandleSocketError(error));
}

Task<> SocketServiceBase::HandleSocketError(std::string error) {
  // The guard holds the flag until the coroutine ends. If the handler itself tries to connect and
  // fails, that failure doesn't start a second handler.
  AtomicBool::Guard guard(_errorHandlingInProgress);
  if (guard) {
    co_await CustomHandleSocketError(error);
  }
}

// By default nothing happens after a failure, so a subclass that wants to connect again must
// override this.
Task<> SocketServiceBase::CustomHandleSocketError(std::string) { co_return; }

std::optional<CrashReports::Transaction> SocketServiceBase::MakeTransaction(const std::string& name) {
  std::optional<CrashReports::Transaction> transaction;
  if (_crashReports) {
    transaction = _crashReports->StartTransaction(_socketType + "." + name);
    transaction->SetTag("socket.type", _socketType);
  }
  return transaction;
}

void SocketServiceBase::BeginTransaction(const std::string& name) {
  EndTransaction(/*isSuccess=*/false);  // if the previous attempt is still open, it has failed
  _transaction = MakeTransaction(name);
}

void SocketServiceBase::EndTransaction(bool isSuccess) {
  // Often nothing is open, for example when a connection closes long after Connected has ended its
  // transaction. The reset keeps a transaction from being finished twice.
  if (_transaction) {
    _transaction->Finish(isSuccess);
    _transaction.reset();
  }
}

}  // namespace client
