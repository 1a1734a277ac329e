#include "preferences.h"

#include <charconv>

#include "engine/core/file.h"
#include "engine/core/log.h"
#include "engine/json/json.h"

namespace device {

Preferences::Preferences(const std::filesystem::path& folder) : _path(folder / "preferences.json") {
  try {
    std::string text = core::ReadFile(_path).value_or("{}");
    auto values = json::FromText<std::map<std::string, std::string>>(text, json::Plain);
    if (!values) {
      core::LogError("Can't read {0}, so all settings are reset: {1}", _path.string(), values.error);
      return;
    }
    _values = std::move(*values);
  } catch (const std::exception&) {
    core::LogException(std::current_exception());
  }
}

std::string Preferences::GetText(const std::string& key, const std::string& defaultValue) const {
  auto found = _values.find(key);
  return found == _values.end() ? defaultValue : found->second;
}

int Preferences::GetInt(const std::string& key, int defaultValue) const {
  std::string text = GetText(key);
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  bool isNumber = error == std::errc() && end == text.data() + text.size();
  return isNumber ? value : defaultValue;
}

void Preferences::Set(const std::string& key, const std::string& value) {
  auto [entry, isNew] = _values.try_emplace(key, value);
  if (isNew || entry->second != value) {
    entry->second = value;
    ScheduleSave();
  }
}

void Preferences::Delete(const std::string& key) {
  if (_values.erase(key) > 0) {
    ScheduleSave();
  }
}

void Preferences::DeleteAll() {
  if (!_values.empty()) {
    _values.clear();
    ScheduleSave();
  }
}

std::function<void()> Preferences::PrepareSave() const {
  return
      [path = _path, text = json::ToText(_values, json::Options{.isIndented = true})] { core::WriteFile(path, text); };
}

}  // namespace device
