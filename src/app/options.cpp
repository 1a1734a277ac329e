#include "options.h"

#include <map>
#include <stdexcept>

namespace client {

Options Options::Read(int count, const char* const* arguments) {
  Options options;
  std::string keyboard = "0";
  const std::map<std::string, std::string*> known = {
      {"--service", &options.service}, {"--certificate", &options.certificate},
      {"--game", &options.game},       {"--data", &options.data},
      {"--keyboard", &keyboard},       {"--tour", &options.tour}};
  if (count == 2 && std::string_view(arguments[1]).starts_with("quarn://")) {
    options.link = arguments[1];
    return options;
  }
  for (int i = 1; i < count; i += 2) {
    auto option = known.find(arguments[i]);
    if (option == known.end() || i + 1 == count) {
      throw std::invalid_argument(std::string(arguments[i]) +
                                  (option == known.end() ? " is unknown" : " lacks a value"));
    }
    *option->second = arguments[i + 1];
  }
  if (options.game != "quarn" && options.game != "domino") {
    throw std::invalid_argument("the game is quarn or domino, not " + options.game);
  }
  options.keyboard = std::stof(keyboard);
  return options;
}

}  // namespace client
