#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <chrono>
#include <deque>
#include <memory>
#include <string>

#include "hub_message.h"

namespace net {

namespace asio = boost::asio;
namespace beast = boost::beast;

using TlsStream = beast::ssl_stream<beast::tcp_stream>;
using WebSocket = beast::websocket::stream<TlsStream>;

/// One end of a hub connection. Sends and receives messages over a WebSocket, pings when it is idle, and closes if the
/// other end is silent for too long. Includes Beast, which compiles slowly, so only include this header where it is
/// needed.
class HubChannel : public std::enable_shared_from_this<HubChannel> {
 public:
  struct Limits {
    double connectTimeoutSeconds;  // until the first message arrives
    double messageTimeoutSeconds;  // for receiving each later message, and for sending one
    double pingIntervalSeconds;
    std::size_t maxMessageBytes;
  };

  HubChannel(WebSocket socket, const Limits& limits);
  virtual ~HubChannel() = default;

  // These functions may be called on any thread. Everything else runs on the socket's thread.
  void SendText(std::string text);
  void Close();  // sends the queued messages first
  void Drop();
  void StopPinging();  // so that the other end considers the connection lost

 protected:
  /// Runs `open`, which must connect the WebSocket, then sends and receives messages.
  void Start(asio::awaitable<void> open);

  /// Called with each message that arrives, or with an error if a message is unreadable. When the channel closes, the
  /// last message has the type Close and contains the reason.
  virtual void OnMessage(json::Result<HubMessage> message) = 0;

  /// While this is true, the channel pauses receiving.
  virtual bool HasTooManyUnreadMessages() const { return false; }

  bool IsClosed() const { return _isClosed; }

  WebSocket _socket;

 private:
  using Clock = std::chrono::steady_clock;

  static constexpr Clock::time_point NoDeadline = Clock::time_point::max();

  void Run(asio::awaitable<void> coroutine);
  asio::awaitable<void> RunConnection(asio::awaitable<void> open);
  asio::awaitable<void> SendLoop();
  asio::awaitable<void> ReceiveLoop();
  std::size_t ReadMessages(std::string_view text);
  asio::awaitable<void> WatchDeadlines();
  void SetReceiveDeadline(double seconds);
  void WakeSendLoop() { _sendTimer.cancel(); }
  void End(const std::string& reason);

  Limits _limits;
  std::deque<std::string> _sendQueue;
  asio::steady_timer _sendTimer;                 // until the next ping; cancelled by WakeSendLoop
  Clock::time_point _sendDeadline = NoDeadline;  // for the message that is being sent
  Clock::time_point _receiveDeadline;            // for the next message from the other end
  asio::steady_timer _deadlineTimer;
  bool _isClosing = false;
  bool _isClosed = false;
};

}  // namespace net
