#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/task.h"

// What the makers of phones offer to applications. A device without such a service registers none.

namespace device {

/// Counts what happens in the application.
class StoreAnalytics {
 public:
  struct Parameter {
    std::string name;
    std::variant<std::string, std::int64_t, double> value;
  };

  virtual ~StoreAnalytics() = default;

  virtual void SetUserId(const std::string& id) = 0;
  virtual void LogEvent(const std::string& name, const std::vector<Parameter>& parameters) = 0;
};

/// Compares how games are played. It lasts as long as the process.
class GameAnalytics {
 public:
  virtual ~GameAnalytics() = default;

  virtual void Initialize(const std::string& gameId, const std::string& key) = 0;
  virtual bool IsInitialized() const = 0;
};

/// Brings messages of a server, also while the application does not run.
class StoreMessages {
 public:
  struct Message {
    bool isOpened = false;  // by the user; else it has come while the application was in use
    std::map<std::string, std::string> data;
  };

  virtual ~StoreMessages() = default;

  core::Event<Message> Received;  // on the main thread

  /// By which a server reaches this device. Fails where there is none.
  virtual core::Task<std::string> GetToken() = 0;
  virtual core::Task<> RequestPermission() = 0;
};

/// Tells what the application shall do for some of its users.
class StoreFlags {
 public:
  virtual ~StoreFlags() = default;

  virtual void SetDefaults(const std::map<std::string, bool>& values) = 0;

  /// Asks for new values, unless the last ones are newer than that. Tells whether it has worked.
  virtual core::Task<bool> Fetch(double cacheSeconds) = 0;

  /// From now on the fetched values hold.
  virtual core::Task<> Activate() = 0;
  virtual std::map<std::string, std::string> Values() const = 0;
};

/// Sign in with Apple.
class AppleSignIn {
 public:
  struct Credential {
    std::string authorizationCode;
    std::string givenName;  // which is told at the first time alone
  };

  virtual ~AppleSignIn() = default;

  /// Asks for the name, too. Fails with the name of the error.
  virtual core::Task<Credential> LoginWithAppleId() = 0;

  /// Has to be called in every frame while somebody signs in: answers come from here alone.
  virtual void Update() = 0;
};

/// Lets the user rate the application without leaving it. Both steps fail where the store does not want to.
class StoreReview {
 public:
  virtual ~StoreReview() = default;

  virtual core::Task<> Request() = 0;
  virtual core::Task<> Launch() = 0;
};

/// Sells within the application.
class StoreBilling {
 public:
  virtual ~StoreBilling() = default;

  /// Whether the user could buy now. Who has not signed in can't.
  virtual bool IsAvailable() const = 0;
};

/// What a store wants to be started before it sells anything.
class StoreOnlineServices {
 public:
  virtual ~StoreOnlineServices() = default;

  virtual core::Task<> Initialize(std::string environment) = 0;
};

}  // namespace device
