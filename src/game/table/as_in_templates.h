#pragma once

#include "client.h"
#include "engine/json/json.h"
#include "engine/scene/theme.h"

namespace client {

/// Reads a member of a record as templates write it: "outBack 0.5", "0 0  0.5 120  1 0".
struct AsInTemplates {
  template <class T>
  static void Read(const json::Reader& reader, T& value) {
    try {
      Parse(std::string(reader.GetText()), value, Theme());
    } catch (const std::invalid_argument& problem) {
      reader.Fail(problem.what());
    }
  }
  template <class T>
  static void Write(json::Writer&, const T&) {
    throw std::logic_error("Writing is not supported for this converter.");
  }
};

}  // namespace client
