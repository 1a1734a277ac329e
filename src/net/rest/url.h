#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "engine/json/record.h"

namespace client {

/// The address without the values behind its path, which could tell who asks, for the log.
std::string ForLog(const std::string& url);

/// A path with its query, in which every text stays one value:
///
///   Path("/gifts/send").With("toPlayerId", playerId).With("giftId", giftId)
class Path {
 public:
  explicit Path(std::string start) : _text(std::move(start)) {}

  Path& With(std::string_view name, std::string_view value);
  Path& With(std::string_view name, const char* value) { return With(name, std::string_view(value)); }
  Path& With(std::string_view name, bool value) { return With(name, value ? "True" : "False"); }
  Path& With(std::string_view name, std::integral auto value) {
    return With(name, std::string_view(std::to_string(value)));
  }

  /// An enumerator goes by its name.
  template <class T>
    requires std::is_enum_v<T>
  Path& With(std::string_view name, T value) {
    return With(name, json::EnumerationOf<T>().NameOf(static_cast<int>(value)));
  }

  /// Adds nothing for an empty optional.
  template <class T>
  Path& WithAny(std::string_view name, const T& value) {
    return value ? With(name, *value) : *this;
  }

  operator std::string() const { return _text; }

 private:
  std::string _text;
  char _separator = '?';
};

}  // namespace client
