#include "text.h"

#include <fmt/args.h>
#include <fmt/format.h>

namespace core {

std::string Format(std::string_view text, std::initializer_list<Argument> arguments) {
  if (arguments.size() == 0) {
    return std::string(text);
  }
  fmt::dynamic_format_arg_store<fmt::format_context> store;
  for (const Argument& argument : arguments) {
    std::visit([&](const auto& value) { store.push_back(value); }, argument.Value());
  }
  try {
    return fmt::vformat(text, store);
  } catch (const fmt::format_error&) {
    return std::string(text);
  }
}

}  // namespace core
