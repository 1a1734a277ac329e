#pragma once

#include "record.h"

namespace json {

/// The name of an enumerator, as files, servers and templates have it.
template <class T>
  requires std::is_enum_v<T>
std::string_view NameOf(T enumerator) {
  return EnumerationOf<T>().NameOf(static_cast<int>(enumerator));
}

/// The other way round, in any letter case. Throws if nothing has this name.
template <class T>
  requires std::is_enum_v<T>
T ValueOf(std::string_view name) {
  return static_cast<T>(EnumerationOf<T>().Find(name).value());
}

}  // namespace json
