#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/background_saver.h"

namespace device {

class Keyring;

/// Stores secrets such as the player's tokens in the user's keyring. Players who begin while it is missing or locked
/// have theirs in a file that only the user can read. Clients with different folders have separate secrets.
class ProtectedStore : public core::BackgroundSaver {
 public:
  /// Anybody who knows the device id can sign in to the player's guest account. A player has the same one in both
  /// games.
  static constexpr const char* DeviceId = "deviceId";

  explicit ProtectedStore(const std::filesystem::path& folder, std::filesystem::path otherGameFolder = {});

  /// Reads the secrets if they are not known yet. Returns false if the player must decide whether to use those in the
  /// keyring, because they are locked, or because the player has used another account instead. Then call this again
  /// with the decision.
  core::Task<bool> Open(std::optional<bool> useKeyring = {});
  core::Task<> WaitUntilOpen() const { return _opened.Wait(); }

  // The store must be open.
  std::string Get(const std::string& key) const;               // empty if there is none
  void Set(const std::string& key, const std::string& value);  // an empty value deletes the secret

  void OnDispose() override;

 private:
  class Vault;
  using Secrets = std::map<std::string, std::string>;

  core::Task<bool> ReadSecrets(std::optional<bool> useKeyring);
  std::function<void()> PrepareSave() const override;

  std::shared_ptr<Keyring> _keyring;
  std::shared_ptr<Vault> _vault;
  std::filesystem::path _otherGameFolder;
  std::optional<core::Task<bool>> _lastAttempt;  // to open the store
  core::CompletionSource<> _opened{this};
  Secrets _secrets;
};

}  // namespace device
