#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "address.h"
#include "engine/core/scope.h"
#include "hub_message.h"
#include "mailbox.h"

namespace net {

/// The error message if the server rejects the token. Some servers send "unauthorized" instead.
inline constexpr const char* HubForbiddenError = "forbidden";

struct HubSettings {
  std::string url{};

  /// Returns the access token. Called on each attempt to connect.
  std::function<core::Task<std::string>()> getToken{};

  /// Returns how many seconds to wait before the next attempt to reconnect, or nullopt to give up.
  std::function<std::optional<double>(int attempts, const std::string& error)> getRetryDelay{};

  double connectTimeoutSeconds = 8;  // until the server responds to the handshake
  double serverTimeoutSeconds = 12;  // without any message from the server
  double pingIntervalSeconds = 1.5;  // when there is nothing else to send
  std::size_t maxMessageBytes = 1 << 20;
};

/// The client's end of a hub connection. Must be used on the main thread.
class HubSocket {
 public:
  virtual ~HubSocket() = default;

  /// Returns the messages received since the last call. The first message of a connection is the response to the
  /// handshake, and the last is a Close.
  virtual std::vector<json::Result<HubMessage>> TakeMessages() = 0;

  virtual void Send(const HubMessage& message) = 0;

  /// Closes the connection in the background, even if this object is released.
  virtual void Close() = 0;
};

/// Opens hub connections.
class HubConnector : public core::Service {
 public:
  virtual std::shared_ptr<HubSocket> Connect(const HubSettings& settings, std::string token) = 0;
};

/// Connects over the network. All its sockets run on one thread.
class HubThread : public HubConnector {
 public:
  explicit HubThread(SelfSignedServer selfSignedServer = {});
  ~HubThread() override;

  std::shared_ptr<HubSocket> Connect(const HubSettings& settings, std::string token) override;

 private:
  struct Context;

  std::unique_ptr<Context> _context;
};

}  // namespace net
