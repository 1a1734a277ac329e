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

/// The error when a server lets nobody in with this token. Some say "unauthorized" in its place.
inline constexpr const char* HubTurnsAway = "forbidden";

struct HubSettings {
  std::string url{};

  /// Gives the token for each attempt to connect.
  std::function<core::Task<std::string>()> getToken{};

  /// Tells how many seconds to wait before the next attempt after a lost connection. None gives it up.
  std::function<std::optional<double>(int attempts, const std::string& error)> getRetryDelay{};

  double connectTimeout = 8;           // in seconds, until the server has answered the handshake
  double serverTimeout = 12;           // of silence
  double pingInterval = 1.5;           // when there is nothing else to send
  std::size_t messageLimit = 1 << 20;  // in bytes
};

/// The client's end of a hub connection. Its functions are for the main thread.
class HubSocket {
 public:
  virtual ~HubSocket() = default;

  /// What has come since the last time: first of all the answer to the handshake, at the very end a Close.
  virtual std::vector<json::Result<HubMessage>> Take() = 0;

  virtual void Send(const HubMessage& message) = 0;

  /// Says goodbye, which goes on after this object is let go.
  virtual void Close() = 0;
};

/// The thread on which all hub sockets live.
class HubThread : public core::Service {
 public:
  explicit HubThread(TrustedHost trusted = {});
  ~HubThread() override;

  std::shared_ptr<HubSocket> Connect(const HubSettings& settings, std::string token);

 private:
  struct Context;

  std::unique_ptr<Context> _context;
};

}  // namespace net
