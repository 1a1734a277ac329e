#pragma once

#include "client.h"
#include "engine/net/hub.h"
#include "runtime/crash_reports.h"
#include "util/atomic_bool.h"

namespace client {

class AuthorizedRestService;
class ComponentLifecycleService;

/// Base class for connections to the server's hubs. Register each handler only once, with On(). Handlers stay
/// registered when the connection closes or its URL changes.
class SocketServiceBase : public Service {
 public:
  // Raised when the connection state changes. The strings are error messages.
  Event<> SocketConnecting;
  Event<> SocketConnected;
  Event<> SocketClosed;
  Event<std::string> SocketError;  // raised after SocketClosed if the connection was lost
  Event<std::string> SocketReconnecting;
  Event<> SocketReconnected;

  /// Raised each time the server rejects an attempt to connect as unauthorized or forbidden.
  Event<> ConnectionRejected;

  /// The name for logs, for example "GameSocketService".
  const std::string& SocketType() const { return _socketType; }
  net::HubState ConnectionState() const { return _connection.State(); }
  bool IsConnected() const { return ConnectionState() == net::HubState::Connected; }
  bool IsDisconnected() const { return ConnectionState() == net::HubState::Disconnected; }

  /// Closes the current connection and sets the URL for the next one. The URL must begin with https or wss, because the
  /// player's token is sent to it.
  void SetUrl(const std::string& url);

  /// Tries to connect once. Does nothing if the connection is already open or being opened.
  Task<> ConnectAsync();

  /// Closes the connection, then tries to connect until it succeeds. Returns false if `token` is cancelled first.
  Task<bool> ForceConnectUntilSuccess(CancellationToken token = {});

  void Close() { _connection.Stop(); }

  /// Registers a handler for messages that call `method` on the client. `handler` is a member function of `owner` or
  /// any callable.
  template <class Owner, class Handler>
  void On(const std::string& method, Owner* owner, Handler handler) {
    _connection.On(method, owner, std::move(handler));
  }

  /// Calls a method on the server without waiting for a response. Returns false if there is no connection.
  template <class... Args>
  bool Send(const std::string& method, const Args&... arguments) {
    return _connection.Send(method, arguments...);
  }

 protected:
  static constexpr double ServerTimeout = 12;  // seconds without a message until the connection counts as lost

  explicit SocketServiceBase(std::string socketType, double serverTimeout = ServerTimeout);

  /// Increases with each new URL and each successful connection. To find out whether the connection has changed during
  /// a co_await, compare the version before and after it.
  int ConnectionVersion() const { return _connectionVersion; }

  virtual void OnReconnecting() {}

  /// Called when connecting fails or the connection is lost. Not called again while the previous call is still running.
  virtual Task<> CustomHandleSocketError(std::string error);

  net::HubConnection& _connection;

 private:
  Task<> TryConnect();
  static net::HubSettings MakeSettings(SocketServiceBase& service, double serverTimeout);

  /// Returns how many seconds to wait before the next attempt to reconnect, or std::nullopt to give up.
  std::optional<double> NextRetryDelay(int previousRetries, const std::string& error);
  void NotifyIfRejected(const std::string& error);
  void OnStateChanged(net::HubState state, const std::string& error);
  void OnDisconnected(net::HubState previousState, const std::string& error);
  Task<> HandleSocketError(std::string error);
  std::optional<CrashReports::Transaction> MakeTransaction(const std::string& name);
  void BeginTransaction(const std::string& name);
  void EndTransaction(bool isSuccess);

  Inject<AuthorizedRestService> _authorizedRest;
  Inject<ComponentLifecycleService> _lifecycle;
  InjectOptional<CrashReports> _crashReports;
  std::string _socketType;
  int _connectionVersion = 0;
  net::HubState _lastState = net::HubState::Disconnected;
  std::optional<CrashReports::Transaction> _transaction;  // measures the current attempt to connect
  AtomicBool _errorHandlingInProgress;
};

}  // namespace client
