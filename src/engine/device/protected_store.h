#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/core/object.h"

namespace device {

/// Keeps secrets, as the tokens of a player: in the user's keyring or, where there is none or it stays closed, in a
/// file that only the user can read. Each client has its own, by its folder. While the file can't be written, as on a
/// full disk, it is tried again and again: else a guest would be lost with the end of the client.
class ProtectedStore : public core::Service {
 public:
  explicit ProtectedStore(std::filesystem::path folder);

  virtual std::string Get(const std::string& key);                     // empty if there is none
  virtual void Set(const std::string& key, const std::string& value);  // an empty one deletes it

 private:
  void OnPostTick() override;
  void Save();

  std::filesystem::path _folder;
  std::string _name;  // in the keyring
  bool _hasKeyring;
  std::map<std::string, std::string> _inFile;  // at the start
  std::map<std::string, std::string> _values;  // all that have been asked for, or that the file holds
  bool _isUnsaved = false;                     // since a failure
  double _nextTry = 0;                         // in real time
};

}  // namespace device
