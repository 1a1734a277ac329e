#pragma once

#include <map>
#include <optional>

#include "engine/core/scope.h"

namespace device {

class ProtectedStore;

/// Calls native code on mobile platforms by class and method name. Responses arrive later, as messages to a named
/// receiver.
class NativeBridge : public core::Service {
 public:
  enum class Platform { Desktop, Android, IPhone };

  /// A method call on a new object of the class. `successMessage` and `failureMessage` are the names of the messages
  /// that carry the response.
  struct Request {
    std::string className;
    std::string method;
    std::vector<std::string> arguments = {};
    bool takesActivity = false;  // whether the constructor takes the Android activity
    std::string receiver;
    std::string successMessage;
    std::string failureMessage = {};  // empty if there is no such message
  };

  struct Response {
    bool isSuccess = false;
    std::string text;
  };

  virtual Platform GetPlatform() const = 0;

  /// Sends a request and returns the response, or std::nullopt after a timeout. Throws if there is no such class. If
  /// several requests wait for the same message, only the latest one receives it.
  core::Task<std::optional<Response>> SendRequest(Request request, double timeoutSeconds);

  /// Sends a request without waiting for a response.
  virtual void Call(const Request& request) = 0;

  /// Calls a method on the singleton of a class, with the Android activity as the argument, and returns its result.
  virtual int CallSingleton(const std::string& className, const std::string& method) = 0;

  /// Called by native code on the main thread. Ignores messages that no request is waiting for.
  void DeliverMessage(const std::string& receiver, const std::string& message, const std::string& text);

 private:
  using ResponseSource = core::CompletionSource<Response>;

  struct PendingRequest {
    Request request;
    std::shared_ptr<ResponseSource> responseSource;
  };

  std::vector<PendingRequest> _pendingRequests;
};

inline constexpr const char* FingerprinterClass = "orvanta.fingerprint.FingerprinterAdapter";

/// Replaces the native code on desktops. Only supports FingerprinterClass.
class DesktopBridge : public NativeBridge {
 public:
  Platform GetPlatform() const override { return Platform::Desktop; }
  void Call(const Request& request) override;
  int CallSingleton(const std::string& className, const std::string& method) override;

 private:
  core::Task<> SendDeviceId(Request request);

  core::Inject<ProtectedStore> _secrets;
};

}  // namespace device
