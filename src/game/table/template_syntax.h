#pragma once

#include "client.h"
#include "engine/json/json.h"
#include "engine/scene/theme.h"

namespace client {

/// JSON converter for values in the syntax of the UI templates, such as "outBack 0.5" or "0 0  0.5 120  1 0".
struct TemplateSyntax {
  template <class T>
  static void Read(const json::Reader& reader, T& value) {
    try {
      Parse(std::string(reader.GetText()), value, Theme());
    } catch (const std::invalid_argument& error) {
      reader.Fail(error.what());
    }
  }
  template <class T>
  static void Write(json::Writer&, const T&) {
    throw std::logic_error("Writing is not supported for this converter.");
  }
};

}  // namespace client
