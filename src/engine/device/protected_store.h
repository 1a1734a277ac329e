#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "engine/core/object.h"

namespace device {

/// Stores secrets such as the player's tokens in the user's keyring. If there is no keyring or it is locked, stores
/// them in a file that only the user can read. Clients with different folders have separate secrets. If they cannot be
/// stored, for example because the disk is full or the keyring has been locked, keeps retrying. Otherwise, a guest
/// would lose their account when the client exits.
class ProtectedStore : public core::Service {
 public:
  explicit ProtectedStore(std::filesystem::path folder);

  virtual std::string Get(const std::string& key);                     // empty if there is none
  virtual void Set(const std::string& key, const std::string& value);  // an empty value deletes the secret

 private:
  void OnPostTick() override;
  void SwitchToFile();
  void SaveToKeyring();
  void SaveToFile();

  bool HasSecretInKeyring() const;
  std::optional<std::string> ReadFromKeyring(const std::string& key) const;
  bool WriteToKeyring(const std::string& key, const std::string& value) const;

  std::filesystem::path _folder;
  std::string _keyringName;                        // of this client in the keyring
  bool _isUsingKeyring;                            // if false, uses the file
  std::map<std::string, std::string> _fileValues;  // content of the file at startup
  std::map<std::string, std::string> _values;      // a cache of the keyring, or the content of the file
  bool _hasSaveFailed = false;                     // the last attempt to store the secrets failed
  double _nextRetryTime = 0;                       // on the RealTime clock
};

}  // namespace device
