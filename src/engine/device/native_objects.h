#pragma once

#include <filesystem>
#include <map>
#include <optional>

#include "engine/core/scope.h"

namespace device {

class ProtectedStore;

/// What a phone has in its own language. It is called by name, and answers later with a message to a receiver.
class NativeObjects : public core::Service {
 public:
  enum class Platform { Desktop, Android, IPhone };

  /// A method of an object that is made for this one call, and the messages by which it answers.
  struct Request {
    std::string className;
    std::string method;
    std::vector<std::string> arguments = {};
    bool takesActivity = false;  // to make the object
    std::string receiver;
    std::string success;
    std::string failure = {};  // where there is such a message
  };

  struct Answer {
    bool isGood = false;
    std::string text;
  };

  virtual Platform GetPlatform() const = 0;

  /// Gives none if nothing has come for so long. Throws where there is no such class. Of two requests for the same
  /// messages only the later one gets them.
  core::Task<std::optional<Answer>> Ask(Request request, double seconds);

  /// Sends a request that gets no answer.
  virtual void Call(const Request& request) = 0;

  /// What the only object of a class answers to a method that takes the activity.
  virtual int AskSingleton(const std::string& className, const std::string& method) = 0;

  /// For the native side, on the main thread. What nobody waits for is dropped.
  void Tell(const std::string& receiver, const std::string& message, const std::string& text);

 private:
  using Reply = core::CompletionSource<Answer>;

  struct Waiting {
    Request request;
    std::shared_ptr<Reply> reply;
  };

  std::vector<Waiting> _waiting;
};

inline constexpr const char* FingerprinterClass = "orvanta.fingerprint.FingerprinterAdapter";

/// A desktop has none of this, but knows which device it is.
class DesktopObjects : public NativeObjects {
 public:
  /// `otherGame` is the folder of its secrets.
  explicit DesktopObjects(std::filesystem::path otherGame) : _otherGame(std::move(otherGame)) {}

  Platform GetPlatform() const override { return Platform::Desktop; }
  void Call(const Request& request) override;
  int AskSingleton(const std::string& className, const std::string& method) override;

 private:
  std::string DeviceId();

  std::filesystem::path _otherGame;
  core::Inject<ProtectedStore> _secrets;
};

}  // namespace device
