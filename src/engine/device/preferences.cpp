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
      core::LogError("{0} is unreadable, all settings are new: {1}", _path.string(), values.error);
      return;
    }
    _values = std::move(*values);
  } catch (const std::exception&) {
    core::LogFailure(std::current_exception());
  }
}

std::string Preferences::GetText(const std::string& key, const std::string& otherwise) const {
  auto found = _values.find(key);
  return found == _values.end() ? otherwise : found->second;
}

int Preferences::GetInt(const std::string& key, int otherwise) const {
  std::string text = GetText(key);
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size() ? value : otherwise;
}

void Preferences::Set(const std::string& key, const std::string& value) {
  auto [place, isNew] = _values.try_emplace(key, value);
  if (isNew || place->second != value) {
    place->second = value;
    Save();
  }
}

void Preferences::Delete(const std::string& key) {
  if (_values.erase(key) > 0) {
    Save();
  }
}

void Preferences::DeleteAll() {
  if (!_values.empty()) {
    _values.clear();
    Save();
  }
}

void Preferences::Save() const {
  try {
    core::WriteFile(_path, json::ToText(_values, json::Rule{.indents = true}));
  } catch (const std::exception&) {
    core::LogFailure(std::current_exception());
  }
}

}  // namespace device
