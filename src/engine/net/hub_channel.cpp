#include "hub_channel.h"

#include <algorithm>
#include <boost/asio/as_tuple.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_awaitable.hpp>

namespace net {

namespace {

constexpr auto UseAwaitable = asio::use_awaitable;
constexpr auto UseAwaitableNoThrow = asio::as_tuple(asio::use_awaitable);  // for timers, which may be cancelled

constexpr double CloseTimeoutSeconds = 1;
constexpr double UnreadPollSeconds = 0.005;
constexpr double Never = 1e9;  // seconds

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
    self->WakeSendLoop();
  });
}

void HubChannel::Close() {
  asio::post(_socket.get_executor(), [self = shared_from_this()] {
    // While the channel is still connecting, there is nothing to send, so it ends at once.
    self->SetReceiveDeadline(self->_socket.is_open() ? CloseTimeoutSeconds : 0);
    self->_isClosing = true;
    self->WakeSendLoop();
  });
}

void HubChannel::Drop() {
  asio::post(_socket.get_executor(), [self = shared_from_this()] { self->End("dropped"); });
}

void HubChannel::StopPinging() {
  asio::post(_socket.get_executor(), [self = shared_from_this()] { self->_limits.pingIntervalSeconds = Never; });
}

void HubChannel::Start(asio::awaitable<void> open) {
  SetReceiveDeadline(_limits.connectTimeoutSeconds);
  Run(WatchDeadlines());
  Run(RunConnection(std::move(open)));
}

/// Runs a coroutine on the socket's thread. If it fails, closes the channel.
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
      if (_sendQueue.empty()) {  // the interval has passed, or the channel closes; a ping does no harm then
        _sendQueue.push_back(Serialize({.Type = HubMessageType::Ping}));
      }
    }
    _sendDeadline = Clock::now() + Seconds(_limits.messageTimeoutSeconds);
    co_await _socket.async_write(asio::buffer(_sendQueue.front()), UseAwaitable);
    _sendDeadline = NoDeadline;
    _sendQueue.pop_front();
  }
  co_await _socket.async_close(beast::websocket::close_code::normal, UseAwaitable);
}

asio::awaitable<void> HubChannel::ReceiveLoop() {
  beast::flat_buffer buffer(_limits.maxMessageBytes);
  while (true) {
    co_await _socket.async_read(buffer, UseAwaitable);
    std::size_t bytesRead = ReadMessages({static_cast<const char*>(buffer.data().data()), buffer.size()});
    buffer.consume(bytesRead);
    while (HasTooManyUnreadMessages() && !_isClosed) {
      SetReceiveDeadline(_limits.messageTimeoutSeconds);  // unread messages must not count as silence
      co_await asio::steady_timer(_socket.get_executor(), Seconds(UnreadPollSeconds)).async_wait(UseAwaitable);
    }
    SetReceiveDeadline(_limits.messageTimeoutSeconds);
  }
}

/// Passes all complete messages to OnMessage. Returns their total size.
std::size_t HubChannel::ReadMessages(std::string_view text) {
  std::size_t begin = 0;
  std::size_t end = text.find(HubSeparator);
  while (end != std::string_view::npos) {
    OnMessage(json::FromText<HubMessage>(text.substr(begin, end - begin), HubProtocol));
    begin = end + 1;
    end = text.find(HubSeparator, begin);
  }
  return begin;
}

asio::awaitable<void> HubChannel::WatchDeadlines() {
  while (!_isClosed && Clock::now() < std::min(_receiveDeadline, _sendDeadline)) {
    _deadlineTimer.expires_at(_receiveDeadline);  // _sendDeadline is only checked then, up to one timeout late
    co_await _deadlineTimer.async_wait(UseAwaitableNoThrow);
  }
  if (_isClosed) {
    co_return;
  }
  // Without this option, the system would keep sending the remaining data, which could arrive after the failure was
  // reported.
  asio::socket_base::linger discardUnsentData(true, 0);
  beast::error_code ignored;
  beast::get_lowest_layer(_socket).socket().set_option(discardUnsentData, ignored);
  bool isReceiveTimeout = Clock::now() >= _receiveDeadline;
  // These messages are sent to analytics, so don't change them.
  throw std::runtime_error(isReceiveTimeout ? "nothing was heard in time" : "nothing was taken in time");
}

void HubChannel::SetReceiveDeadline(double seconds) {
  if (_isClosing) {
    return;  // received messages must not extend the time for closing
  }
  _receiveDeadline = Clock::now() + Seconds(seconds);
  if (_receiveDeadline < _deadlineTimer.expiry()) {
    _deadlineTimer.cancel();  // or WatchDeadlines would wake up too late
  }
}

void HubChannel::End(const std::string& reason) {
  if (_isClosed) {
    return;
  }
  _isClosed = true;
  _deadlineTimer.cancel();
  WakeSendLoop();
  beast::get_lowest_layer(_socket).close();
  OnMessage({.value = {.Type = HubMessageType::Close, .Error = reason, .AllowReconnect = true}, .error = {}});
}

}  // namespace net
