/*
 * Answers calls to native code within the test process. `Call` writes one line to the log and then
 * looks for a reply to the method; if there is one, it is delivered to the request's receiver
 * before `Call` returns. A method without an entry in `replies` stays unanswered.
 */
#pragma once

#include <map>

#include "engine/device/native_bridge.h"

namespace device {

/// Fakes the native code of a phone: sends the messages in `replies` and records all calls in `eventLog`.
class FakePhone : public NativeBridge {
 public:
  struct Reply {
    std::string message;
    std::string text;
  };

  Platform platform = Platform::Android;
  std::map<std::string, Reply> replies = {{"GetDeviceId", {"OnDeviceIdSuccess", "device"}},
                                          {"GetFingerprint", {"OnFingerprintSuccess", "hardware"}}};
  int googleServicesStatus = 1;  // 0 if available
  std::string eventLog;

  Platform GetPlatform() const override { return platform; }

  void Call(const Request& request) override {
    // A method M of class C that takes an activity and the argument x is logged as
    // "C(activity).M(x)". Several arguments follow each other without a separator.
    eventLog += request.className + "(" + (request.takesActivity ? "activity" : "") + ")." + request.method + "(";
    for (const std::string& argument : request.arguments) {
      eventLog += argument;
    }
    eventLog += ")\n";
    // The lookup uses the method name alone, so methods of different classes share a reply if
    // their names are equal.
    if (auto reply = replies.find(request.method); reply != replies.end()) {
      DeliverMessage(request.receiver, reply->second.message, reply->second.text);
    }
  }

  // The answer is the same whatever the class and method, and nothing is logged.
  int CallSingleton(const std::string&, const std::string&) override { return googleServicesStatus; }
};

}  // namespace device
