#include "hub_channel.h"

#include <boost/asio/as_tuple.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace net {

namespace {

constexpr auto UseAwaitable = asio::use_awaitable;
constexpr auto UseAwaitableNoThrow = asio::as_tuple(asio::use_awaitable);  // for timers, which may be cancelled

constexpr double CloseTimeoutSeconds = 1;
constexpr double BusyPollSeconds = 0.005;

auto Seconds(double count) {
  return std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(count));
}

std::string ReasonOf(const std::exception_ptr& exceptionPtr) {
  try {
    std::rethrow_exception(exceptionPtr);
  } catch (const boost::system::system_error& error) {
    return error.code().message();  // without the source location that what() includes
  } catch (const std::exception& exception) {
    return exception.what();
  }
}

}  // namespace

HubChannel::HubChannel(WebSocket socket, const Limits& limits)
    : _socket(std::move(socket)),
      _limits(limits),
      _sendTimer(_socket.get_executor()),
      _deadlineTimer(_socket.get_executor()) {}

void HubChannel::SendText(std::string text) {
  asio::post(_socket.get_executor(), [self = shared_from_this(), text = std::move(text)]() mutable {
    self->_sendQueue.push_back(std::move(text));
    self->_sendTimer.cancel();
  });
}

void HubChannel::Close() {
  asio::post(_socket.get_executor(), [self = shared_from_this()] {
    self->SetDeadline(self->_socket.is_open() ? CloseTimeoutSeconds : 0);
    self->_isClosing = true;
    self->_sendTimer.cancel();
  });
}

void HubChannel::Drop() {
  asio::post(_socket.get_executor(), [self = shared_from_this()] { self->End("dropped"); });
}

void HubChannel::StopPinging() {
  asio::post(_socket.get_executor(), [self = shared_from_this()] { self->_limits.pingIntervalSeconds = 1e9; });
}

void HubChannel::Start(asio::awaitable<void> open) {
  SetDeadline(_limits.connectTimeoutSeconds);
  Run(WatchDeadline());
  Run(RunConnection(std::move(open)));
}

/// Runs a coroutine on the thread of the socket. If it fails, ends the whole channel.
void HubChannel::Run(asio::awaitable<void> coroutine) {
  asio::co_spawn(_socket.get_executor(), std::move(coroutine),
                 [self = shared_from_this()](std::exception_ptr exception) {
                   if (exception) {
                     self->End(ReasonOf(exception));
                   }
                 });
}

asio::awaitable<void> HubChannel::RunConnection(asio::awaitable<void> open) {
  co_await std::move(open);
  Run(SendLoop());
  co_await ReceiveLoop();
}

asio::awaitable<void> HubChannel::SendLoop() {
  while (!_isClosing || !_sendQueue.empty()) {
    if (_sendQueue.empty()) {
      _sendTimer.expires_after(Seconds(_limits.pingIntervalSeconds));
      co_await _sendTimer.async_wait(UseAwaitableNoThrow);
    }
    if (_sendQueue.empty()) {
      _sendQueue.push_back(Serialize({.Type = HubMessageType::Ping}));
    }
    _sendStartTime = Clock::now();
    co_await _socket.async_write(asio::buffer(_sendQueue.front()), UseAwaitable);
    _sendStartTime = Clock::time_point::max();
    _sendQueue.pop_front();
  }
  co_await _socket.async_close(beast::websocket::close_code::normal, UseAwaitable);
}

asio::awaitable<void> HubChannel::ReceiveLoop() {
  beast::flat_buffer buffer(_limits.maxMessageBytes);
  while (true) {
    co_await _socket.async_read(buffer, UseAwaitable);
    std::string_view text(static_cast<const char*>(buffer.data().data()), buffer.size());
    std::size_t begin = 0;
    for (std::size_t end; (end = text.find(HubSeparator, begin)) != std::string::npos; begin = end + 1) {
      OnMessage(json::FromText<HubMessage>(text.substr(begin, end - begin), HubProtocol));
    }
    buffer.consume(begin);
    while (IsBusy()) {
      SetDeadline(_limits.receiveTimeoutSeconds);
      co_await asio::steady_timer(_socket.get_executor(), Seconds(BusyPollSeconds)).async_wait(UseAwaitable);
    }
    SetDeadline(_limits.receiveTimeoutSeconds);
  }
}

asio::awaitable<void> HubChannel::WatchDeadline() {
  while (Clock::now() < _deadline && Clock::now() - Seconds(_limits.receiveTimeoutSeconds) < _sendStartTime) {
    _deadlineTimer.expires_at(_deadline);
    co_await _deadlineTimer.async_wait(UseAwaitableNoThrow);
  }
  // Discard unsent data. Otherwise the system would keep sending it, and it could arrive after the failure was
  // reported.
  beast::error_code ignored;
  beast::get_lowest_layer(_socket).socket().set_option(asio::socket_base::linger(true, 0), ignored);
  throw std::runtime_error(Clock::now() < _deadline ? "nothing was taken in time" : "nothing was heard in time");
}

void HubChannel::SetDeadline(double seconds) {
  if (_isClosing) {
    return;  // closing has its own timeout
  }
  _deadline = Clock::now() + Seconds(seconds);
  if (_deadline < _deadlineTimer.expiry()) {
    _deadlineTimer.cancel();
  }
}

void HubChannel::End(const std::string& reason) {
  if (std::exchange(_isClosed, true)) {
    return;
  }
  _deadline = {};
  _deadlineTimer.cancel();
  _sendTimer.cancel();
  beast::get_lowest_layer(_socket).close();
  OnMessage({.value = {.Type = HubMessageType::Close, .Error = reason, .AllowReconnect = true}, .error = {}});
}

}  // namespace net
