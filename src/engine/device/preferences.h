#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "engine/core/background_saver.h"

namespace device {

/// Stores small settings on this device as plain text. Do not use it for secrets.
class Preferences : public core::BackgroundSaver {
 public:
  explicit Preferences(const std::filesystem::path& folder);

  std::string GetText(const std::string& key, const std::string& defaultValue = "") const;
  int GetInt(const std::string& key, int defaultValue = 0) const;
  bool Has(const std::string& key) const { return _values.contains(key); }

  void Set(const std::string& key, const std::string& value);
  void Set(const std::string& key, const char* value) { Set(key, std::string(value)); }
  void Set(const std::string& key, int value) { Set(key, std::to_string(value)); }
  void Delete(const std::string& key);
  void DeleteAll();

 private:
  std::function<void()> PrepareSave() const override;

  std::filesystem::path _path;
  std::map<std::string, std::string> _values;
};

}  // namespace device
