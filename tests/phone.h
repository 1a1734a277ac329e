#pragma once

#include <map>

#include "engine/device/native_objects.h"

namespace device {

/// Stands in for what a phone has in its own language. It answers as it is told, and writes down what it is asked.
class Phone : public NativeObjects {
 public:
  struct Reply {
    std::string message;
    std::string text;
  };

  Platform platform = Platform::Android;
  std::map<std::string, Reply> replies = {{"GetDeviceId", {"OnDeviceIdSuccess", "device"}},
                                          {"GetFingerprint", {"OnFingerprintSuccess", "hardware"}}};
  int googleServices = 1;  // 0 if they can be used
  std::string story;

  Platform GetPlatform() const override { return platform; }

  void Call(const Request& request) override {
    story += request.className + "(" + (request.takesActivity ? "activity" : "") + ")." + request.method + "(";
    for (const std::string& argument : request.arguments) {
      story += argument;
    }
    story += ")\n";
    if (auto reply = replies.find(request.method); reply != replies.end()) {
      Tell(request.receiver, reply->second.message, reply->second.text);
    }
  }

  int AskSingleton(const std::string&, const std::string&) override { return googleServices; }
};

}  // namespace device
