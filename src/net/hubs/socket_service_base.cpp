#include "socket_service_base.h"

#include <fmt/format.h>

#include <algorithm>

#include "net/rest/authorized_rest_service.h"
#include "runtime/component_lifecycle_service.h"
#include "util/task_helper.h"

namespace client {

SocketServiceBase::SocketServiceBase(std::string socketType, double serverTimeout)
    : _connection(Scope::Current().Make<net::HubConnection>(MakeSettings(*this, serverTimeout))),
      _socketType(std::move(socketType)) {
  _connection.StateChanged.Add(this, &SocketServiceBase::OnStateChanged);
}

net::HubSettings SocketServiceBase::MakeSettings(SocketServiceBase& service, double serverTimeout) {
  return {.getToken = [&service] { return service._authorizedRest->GetToken(); },
          .getRetryDelay = [&service](int attempts,
                                      const std::string& error) { return service.NextRetryDelay(attempts, error); },
          .serverTimeout = serverTimeout};
}

/// While nobody looks at the game it is not worth the battery.
std::optional<double> SocketServiceBase::NextRetryDelay(int previousRetries, const std::string& error) {
  constexpr double Shortest = 0.1;
  constexpr int MostDoublings = 4;
  LogInfo("Reconnecting {0} attempt: {1} because of {2}", _socketType, previousRetries, error);
  HearRefusal(error);
  if (!_lifecycle->IsApplicationFocused()) {
    return {};
  }
  return previousRetries == 0 ? 0 : std::ldexp(Shortest, std::min(previousRetries - 1, MostDoublings));
}

void SocketServiceBase::HearRefusal(const std::string& error) {
  if (error == net::HubTurnsAway || error == "unauthorized") {
    TurnedAway.Raise();
  }
}

void SocketServiceBase::SetUrl(const std::string& url) {
  constexpr std::string_view Secure = "wss://";  // the same under another name
  ++_number;
  if (url.starts_with("https://")) {
    _connection.SetUrl(url);
  } else if (url.starts_with(Secure)) {
    _connection.SetUrl("https://" + url.substr(Secure.size()));
  } else {
    LogError("{0} does not go to {1}, which is no https address", _socketType, url);
    _connection.SetUrl("");
  }
}

Task<> SocketServiceBase::ConnectAsync() {
  if (!IsDisconnected()) {
    LogWarning("{0} not closed", _socketType);
    co_return;
  }
  co_await _connection.Start();
}

/// An attempt may end because somebody closes the connection or gives it another address.
Task<> SocketServiceBase::Try() {
  try {
    co_await _connection.Start();
  } catch (const OperationCancelled&) {
    LogInfo("{0} was closed while it connected", _socketType);
  }
}

Task<bool> SocketServiceBase::ForceConnectUntilSuccess(CancellationToken token) {
  constexpr double SecondsBetweenAttempts = 0.75;
  LogInfo("Force connect until success for socket {0}", _socketType);
  std::optional<CrashReports::Transaction> report = MakeReport("ForceConnect");
  int attempts = 0;
  Close();
  while (!token.IsCancelled()) {
    double start = Loop::Current().RealTime.Now();
    if (IsDisconnected()) {
      co_await Try();
    }
    if (report) {
      report->AddSpan(fmt::format("Attempt {}", ++attempts), Loop::Current().RealTime.Now() - start);
    }
    if (IsConnected()) {
      break;
    }
    co_await SafeDelay(SecondsBetweenAttempts, token);
  }
  if (report) {
    report->SetTag("socket.attempts", std::to_string(attempts));
    report->Finish(IsConnected());
  }
  LogInfo("Awaited socket connecting {0}", _socketType);
  co_return IsConnected();
}

void SocketServiceBase::OnStateChanged(net::HubState state, const std::string& error) {
  using enum net::HubState;
  net::HubState before = std::exchange(_lastState, state);
  switch (state) {
    case Connecting:
      StartReport("Connect");
      SocketConnecting.Raise();
      break;
    case Connected:
      ++_number;
      FinishReport(true);
      LogInfo("{0} connected", _socketType);
      (before == Reconnecting ? SocketReconnected : SocketConnected).Raise();
      break;
    case Reconnecting:
      StartReport("Reconnect");
      LogError("{0} reconnect {1}", _socketType, error);
      SocketReconnecting.Raise(error);
      OnReconnecting();
      break;
    case Disconnected:
      FinishReport(error.empty());
      LogInfo("{0} closed {1}", _socketType, error);
      HearRefusal(error);
      SocketClosed.Raise();
      if (!error.empty()) {
        if (before != Connecting) {
          SocketError.Raise(error);
        }
        Start(HandleSocketError(error));
      }
      break;
  }
}

Task<> SocketServiceBase::HandleSocketError(std::string error) {
  AtomicBool::Run run(_errorHandlingInProgress);
  if (run) {
    co_await CustomHandleSocketError(error);
  }
}

Task<> SocketServiceBase::CustomHandleSocketError(std::string) { co_return; }

std::optional<CrashReports::Transaction> SocketServiceBase::MakeReport(const std::string& name) {
  std::optional<CrashReports::Transaction> report;
  if (_crashReports) {
    report = _crashReports->StartTransaction(_socketType + "." + name);
    report->SetTag("socket.type", _socketType);
  }
  return report;
}

void SocketServiceBase::StartReport(const std::string& name) {
  FinishReport(false);
  _report = MakeReport(name);
}

void SocketServiceBase::FinishReport(bool isGood) {
  if (_report) {
    _report->Finish(isGood);
    _report.reset();
  }
}

}  // namespace client
