#pragma once

#include "client.h"
#include "engine/net/hub.h"
#include "runtime/crash_reports.h"
#include "util/atomic_bool.h"

namespace client {

class AuthorizedRestService;
class ComponentLifecycleService;

/// A hub of the servers, to which the player who is signed in is connected or not. Handlers of its methods are added
/// once, with On; they stay whatever becomes of the connection.
class SocketServiceBase : public Service {
 public:
  // What becomes of the connection. The texts are errors.
  Event<> SocketConnecting;
  Event<> SocketConnected;
  Event<> SocketClosed;
  Event<std::string> SocketError;  // after SocketClosed, if nobody wanted that
  Event<std::string> SocketReconnecting;
  Event<> SocketReconnected;

  /// The server does not let the player in, at each attempt.
  Event<> TurnedAway;

  /// As in "GameSocketService".
  const std::string& SocketType() const { return _socketType; }
  net::HubState ConnectionState() const { return _connection.State(); }
  bool IsConnected() const { return ConnectionState() == net::HubState::Connected; }
  bool IsDisconnected() const { return ConnectionState() == net::HubState::Disconnected; }

  /// Where the hub is. It is left for the new address, but not connected. Only https and wss will do, as the
  /// player's token goes there.
  void SetUrl(const std::string& url);

  /// Tries once, unless something goes on already.
  Task<> ConnectAsync();

  /// Begins anew and tries until it is connected, and gives true then, or until it is cancelled.
  Task<bool> ForceConnectUntilSuccess(CancellationToken token = {});

  void Close() { _connection.Stop(); }

  /// Lets the server call a method of `owner`, or anything else that takes the arguments.
  template <class Owner, class Handler>
  void On(const std::string& method, Owner* owner, Handler handler) {
    _connection.On(method, owner, std::move(handler));
  }

  /// Calls a method of the server that does not answer. Tells whether there is a connection.
  template <class... Args>
  bool Send(const std::string& method, const Args&... arguments) {
    return _connection.Send(method, arguments...);
  }

 protected:
  static constexpr double ServerTimeout = 12;  // of silence, in seconds

  explicit SocketServiceBase(std::string socketType, double serverTimeout = ServerTimeout);

  /// Grows with each address and each time the server has answered: who has waited can tell by it whether this is
  /// still the same connection.
  int Number() const { return _number; }

  virtual void OnReconnecting() {}

  /// Is called when it was not possible to connect, or to stay connected, but not while the last call goes on.
  virtual Task<> CustomHandleSocketError(std::string error);

  net::HubConnection& _connection;

 private:
  Task<> Try();
  static net::HubSettings MakeSettings(SocketServiceBase& service, double serverTimeout);

  /// How soon a lost connection is tried again, in seconds. None if it is given up.
  std::optional<double> NextRetryDelay(int previousRetries, const std::string& error);
  void HearRefusal(const std::string& error);
  void OnStateChanged(net::HubState state, const std::string& error);
  Task<> HandleSocketError(std::string error);
  std::optional<CrashReports::Transaction> MakeReport(const std::string& name);
  void StartReport(const std::string& name);
  void FinishReport(bool isGood);

  Inject<AuthorizedRestService> _authorizedRest;
  Inject<ComponentLifecycleService> _lifecycle;
  InjectIfAny<CrashReports> _crashReports;
  std::string _socketType;
  int _number = 0;
  net::HubState _lastState = net::HubState::Disconnected;
  std::optional<CrashReports::Transaction> _report;  // of what goes on
  AtomicBool _errorHandlingInProgress;
};

}  // namespace client
