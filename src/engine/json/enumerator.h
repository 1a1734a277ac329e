#pragma once

#include "record.h"

namespace json {

/// Returns the name of an enumerator, as used in files, templates and messages to servers.
template <class T>
  requires std::is_enum_v<T>
std::string_view NameOf(T enumerator) {
  return EnumerationOf<T>().NameOf(static_cast<int>(enumerator));
}

/// Returns the enumerator with this name, ignoring case. Throws if there is none.
template <class T>
  requires std::is_enum_v<T>
T ValueOf(std::string_view name) {
  return static_cast<T>(EnumerationOf<T>().Find(name).value());
}

}  // namespace json
