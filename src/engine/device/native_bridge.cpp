/*
 * Matches messages from native code to the coroutines that await them. SendRequest records a
 * pending request, makes the call and waits; DeliverMessage finds the record by receiver and
 * message name and completes its source. DesktopBridge answers by itself, through the same
 * DeliverMessage. The pending list has no lock, so these methods must run on one thread.
 */
#include "native_bridge.h"

#include <stdexcept>

#include "device_info.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "protected_store.h"

namespace device {

core::Task<std::optional<NativeBridge::Response>> NativeBridge::SendRequest(Request request, double timeoutSeconds) {
  auto isForSameMessage = [&](const PendingRequest& other) {
    return other.request.receiver == request.receiver && other.request.successMessage == request.successMessage;
  };
  // A replaced request keeps waiting on its own source, which DeliverMessage can no longer find,
  // and returns std::nullopt at its timeout.
  std::erase_if(_pendingRequests, isForSameMessage);  // messages don't say which request they are for
  auto responseSource = std::make_shared<ResponseSource>();
  // This must precede Call, because DesktopBridge can deliver a response before Call returns, and
  // a message without a pending request is dropped.
  _pendingRequests.push_back({request, responseSource});
  Call(request);
  core::CancellationSource timeoutCancellation;
  co_await core::WhenAny(responseSource->Wait(), core::Delay(timeoutSeconds, timeoutCancellation));
  timeoutCancellation.Cancel();
  // Compares sources, not messages, so that a newer request for the same message stays. After a
  // response, the entry is already gone.
  std::erase_if(_pendingRequests, [&](const PendingRequest& other) { return other.responseSource == responseSource; });
  if (!responseSource->IsSet()) {
    co_return std::nullopt;
  }
  co_return co_await responseSource->Wait();
}

void NativeBridge::DeliverMessage(const std::string& receiver, const std::string& message, const std::string& text) {
  auto found = std::ranges::find_if(_pendingRequests, [&](const PendingRequest& pending) {
    const Request& request = pending.request;
    return request.receiver == receiver && (request.successMessage == message || request.failureMessage == message);
  });
  if (found != _pendingRequests.end()) {
    bool isSuccess = found->request.successMessage == message;
    found->responseSource->Set({isSuccess, text});
    _pendingRequests.erase(found);
  }
}

namespace {

[[noreturn]] void ThrowUnavailable(const std::string& className) {
  throw std::runtime_error("The native class " + className + " is not available on this device");
}

std::string ReadFingerprint() {
  DeviceInfo info = DeviceInfo::Read();
  std::string hardware = info.model + info.processor + std::to_string(info.memoryMegabytes);
  return std::to_string(core::HashOf(hardware));
}

}  // namespace

void DesktopBridge::Call(const Request& request) {
  if (request.className != FingerprinterClass) {
    ThrowUnavailable(request.className);
  }
  if (request.method == "GetDeviceId") {
    core::Start(SendDeviceId(request));
  } else {  // "GetFingerprint"
    DeliverMessage(request.receiver, request.successMessage, ReadFingerprint());
  }
}

int DesktopBridge::CallSingleton(const std::string& className, const std::string&) { ThrowUnavailable(className); }

// Takes a copy of the request, because the coroutine can outlive the reference that Call received.
core::Task<> DesktopBridge::SendDeviceId(Request request) {
  co_await _secrets->WaitUntilOpen();
  // Nothing suspends between this check and Set, so of several requests that waited for the store,
  // the first creates the id and the others reuse it.
  if (_secrets->Get(ProtectedStore::DeviceId).empty()) {
    _secrets->Set(ProtectedStore::DeviceId, core::NewId());
  }
  DeliverMessage(request.receiver, request.successMessage, _secrets->Get(ProtectedStore::DeviceId));
}

}  // namespace device
