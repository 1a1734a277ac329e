#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "engine/json/record.h"

namespace client {

/// Removes the values of query parameters from a URL before it is logged, because they could identify the player.
std::string RedactUrl(std::string url);

/// Builds a path with query parameters, and escapes their values:
///
///   Path("/players").With("name", name).With("page", 2)
class Path {
 public:
  explicit Path(std::string path) : _text(std::move(path)) {}

  Path& With(std::string_view name, std::string_view value);
  Path& With(std::string_view name, const char* value) { return With(name, std::string_view(value)); }
  Path& With(std::string_view name, bool value) { return With(name, value ? "True" : "False"); }
  Path& With(std::string_view name, std::integral auto value) {
    return With(name, std::string_view(std::to_string(value)));
  }

  /// Adds a parameter whose value is the enumerator's name.
  template <class T>
    requires std::is_enum_v<T>
  Path& With(std::string_view name, T value) {
    return With(name, json::EnumerationOf<T>().NameOf(static_cast<int>(value)));
  }

  /// Adds a parameter only if `value` is not empty.
  template <class T>
  Path& WithOptional(std::string_view name, const T& value) {
    return value ? With(name, *value) : *this;
  }

  operator std::string() const { return _text; }

 private:
  std::string _text;
  char _separator = '?';
};

}  // namespace client
