#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/core/object.h"

namespace device {

/// Small settings of this device, by their names. They are no place for secrets.
class Preferences : public core::Service {
 public:
  explicit Preferences(const std::filesystem::path& folder);

  std::string GetText(const std::string& key, const std::string& otherwise = "") const;
  int GetInt(const std::string& key, int otherwise = 0) const;
  bool Has(const std::string& key) const { return _values.contains(key); }

  // Each is saved at once, if it is a change.
  void Set(const std::string& key, const std::string& value);
  void Set(const std::string& key, const char* value) { Set(key, std::string(value)); }
  void Set(const std::string& key, int value) { Set(key, std::to_string(value)); }
  void Delete(const std::string& key);
  void DeleteAll();

 private:
  void Save() const;

  std::filesystem::path _path;
  std::map<std::string, std::string> _values;
};

}  // namespace device
