#pragma once

#include "record.h"

namespace json {

/// The name of an enumerator, as files, servers and templates have it.
template <class T>
  requires std::is_enum_v<T>
std::string_view NameOf(T enumerator) {
  return EnumerationOf<T>().NameOf(static_cast<int>(enumerator));
}

}  // namespace json
