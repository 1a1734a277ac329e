/*
 * Turns calls to native code into answers that a coroutine can await. Ask lists a waiting entry,
 * makes the call and wakes on the reply or the timeout. Tell completes the first entry whose
 * receiver and message fit, but leaves its removal to Ask. DesktopObjects answers within Call, so
 * there the reply is set before Ask begins to wait.
 */
#include "native_objects.h"

#include <stdexcept>

#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "facts.h"
#include "protected_store.h"

namespace device {

core::Task<std::optional<NativeObjects::Answer>> NativeObjects::Ask(Request request, double seconds) {
  auto reply = std::make_shared<Reply>();
  std::erase_if(_waiting, [&](const Waiting& other) {
    // Answered entries whose Ask hasn't resumed yet go too, or Tell could find them first. Their
    // Ask still holds the reply and returns it.
    return other.reply->IsSet() ||
           (other.request.receiver == request.receiver && other.request.success == request.success);
  });
  _waiting.push_back({request, reply});
  Call(request);
  core::CancellationSource waiting;
  co_await core::WhenAny(reply->Wait(), core::Delay(seconds, waiting));
  waiting.Cancel();
  std::erase_if(_waiting, [&](const Waiting& other) { return other.reply == reply; });
  // Tests the reply, not which wait ended first, so an answer that arrives just at the timeout
  // still counts.
  co_return reply->IsSet() ? std::optional(co_await reply->Wait()) : std::nullopt;
}

void NativeObjects::Tell(const std::string& receiver, const std::string& message, const std::string& text) {
  for (const Waiting& waiting : _waiting) {
    bool isGood = waiting.request.success == message;
    if (waiting.request.receiver == receiver && (isGood || waiting.request.failure == message)) {
      waiting.reply->Set({isGood, text});
      return;
    }
  }
}

namespace {

[[noreturn]] void Refuse(const std::string& className) {
  throw std::runtime_error("There is no " + className + " on this device.");
}

}  // namespace

void DesktopObjects::Call(const Request& request) {
  if (request.className != FingerprinterClass) {
    Refuse(request.className);
  }
  if (request.method == "GetDeviceId") {
    Tell(request.receiver, request.success, DeviceId());
  } else {
    // Any method other than GetDeviceId gets the fingerprint.
    Facts facts = Facts::Read();
    std::string hardware = facts.model + facts.processor + std::to_string(facts.memoryMegabytes);
    Tell(request.receiver, request.success, std::to_string(core::HashOf(hardware)));
  }
}

int DesktopObjects::AskSingleton(const std::string& className, const std::string&) { Refuse(className); }

/// It is made at the first start. It is all by which a guest is known, so it lies where secrets do, and is that of the
/// other game if he has played that before.
std::string DesktopObjects::DeviceId() {
  constexpr const char* Key = "deviceId";
  std::string id = _secrets->Get(Key);
  if (id.empty()) {
    // This scope exists just to look into the other game's store. The id is copied out of it
    // before the scope ends.
    auto other =
        core::Scope::Create("other game", [this](core::Scope& scope) { scope.Singleton<ProtectedStore>(_otherGame); });
    id = other->Get<ProtectedStore>().Get(Key);
    id = id.empty() ? core::NewId() : id;
    // An id taken from the other game is saved here as well, so later calls end at the first
    // lookup.
    _secrets->Set(Key, id);
  }
  return id;
}

}  // namespace device
