#pragma once

#include <string>

#include "engine/json/enumerator.h"

namespace client {

/// A text parameter of an analytics event. Can also be created from an enumerator, and then contains its name.
class EventText {
 public:
  template <std::convertible_to<std::string_view> T>
  EventText(const T& text) : _text(std::string_view(text)) {}

  template <class T>
    requires std::is_enum_v<T>
  EventText(T enumerator) : _text(json::NameOf(enumerator)) {}

  operator const std::string&() const { return _text; }
  bool operator==(std::string_view text) const { return _text == text; }

 private:
  std::string _text;
};

}  // namespace client
