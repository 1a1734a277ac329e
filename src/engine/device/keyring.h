#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

using GCancellable = struct _GCancellable;

namespace device {

/// The user's keyring. It may respond late or wait for its password, so only Cancel may be called on the main thread.
/// All other functions throw if the keyring fails or doesn't respond.
class Keyring {
 public:
  using Secrets = std::map<std::string, std::string>;

  Keyring();

  /// Connects to the keyring, so call this before each use. If it is locked and `canAskForPassword` is true, asks the
  /// user to unlock it. Returns false if it stays locked.
  bool Open(bool canAskForPassword) const;

  /// Returns the secrets that are stored under the name of their owner. If they are locked and `canAskForPassword` is
  /// true, asks the user to unlock them. Returns nullopt if they stay locked.
  std::optional<Secrets> Read(const std::string& owner, bool canAskForPassword) const;

  /// Stores a secret, or deletes it if `value` is empty.
  void Write(const std::string& owner, const std::string& key, const std::string& value) const;

  /// Ends all calls, also those that come later. Closes the desktop's request for a password.
  void Cancel();

 private:
  void Connect() const;

  std::shared_ptr<GCancellable> _cancellation;
};

}  // namespace device
