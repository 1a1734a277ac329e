#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

#include "engine/core/object.h"
#include "engine/core/task.h"

// Services that mobile platforms offer to apps. They are registered only on devices that have them.

namespace device {

/// Records events for usage statistics.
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

/// Records how the game is played. Runs until the process exits.
class GameAnalytics {
 public:
  virtual ~GameAnalytics() = default;

  virtual void Initialize(const std::string& gameId, const std::string& key) = 0;
  virtual bool IsInitialized() const = 0;
};

/// Receives messages from a server, even while the application is not running.
class PushMessaging {
 public:
  struct Message {
    bool isOpened = false;  // true if the user tapped it, false if it arrived while the application was in use
    std::map<std::string, std::string> data;
  };

  virtual ~PushMessaging() = default;

  core::Event<Message> Received;  // on the main thread

  /// Returns the token with which a server can reach this device. Throws if there is none.
  virtual core::Task<std::string> GetToken() = 0;
  virtual core::Task<> RequestPermission() = 0;
};

/// Remote feature flags, which can differ between users.
class StoreFlags {
 public:
  virtual ~StoreFlags() = default;

  virtual void SetDefaults(const std::map<std::string, bool>& values) = 0;

  /// Fetches new values, unless the previous ones were fetched less than `cacheSeconds` ago. Returns true on success.
  virtual core::Task<bool> Fetch(double cacheSeconds) = 0;

  /// Makes Values return the fetched values.
  virtual core::Task<> Activate() = 0;
  virtual std::map<std::string, std::string> Values() const = 0;
};

class AppleSignIn {
 public:
  struct Credential {
    std::string authorizationCode;
    std::string givenName;  // only set on the first sign-in
  };

  virtual ~AppleSignIn() = default;

  /// Signs the user in, and requests their name. On failure, throws an exception with the name of the error.
  virtual core::Task<Credential> LoginWithAppleId() = 0;

  /// Must be called in every frame during a sign-in, because it delivers the response.
  virtual void Update() = 0;
};

/// Lets the user rate the app without leaving it. Call Request first, then Launch. Both throw if the store does not
/// allow a review.
class StoreReview {
 public:
  virtual ~StoreReview() = default;

  virtual core::Task<> Request() = 0;
  virtual core::Task<> Launch() = 0;
};

/// In-app purchases.
class StoreBilling {
 public:
  virtual ~StoreBilling() = default;

  /// True if the user can make purchases, which requires them to be signed in to the store.
  virtual bool IsAvailable() const = 0;
};

/// Online services that must be initialized before the store can sell anything.
class StoreOnlineServices {
 public:
  virtual ~StoreOnlineServices() = default;

  virtual core::Task<> Initialize(std::string environment) = 0;
};

}  // namespace device
