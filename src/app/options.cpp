/*
 * Turns the command line into Options: either a single link, or pairs of a flag and its value,
 * which are checked together once all are read.
 */
#include "options.h"

#include <map>
#include <stdexcept>

namespace client {

Options Options::Read(int count, const char* const* arguments) {
  Options options;
  std::string keyboardHeight = "0";
  const std::map<std::string, std::string*> flags = {
      {"--service", &options.service}, {"--certificate", &options.certificateFile},
      {"--game", &options.game},       {"--data", &options.data},
      {"--keyboard", &keyboardHeight}, {"--tour", &options.tourFolder}};
  // A link counts only as the sole argument. It skips the checks below and leaves the other
  // options at their defaults.
  if (count == 2 && std::string_view(arguments[1]).starts_with("quarn://")) {
    options.link = arguments[1];
    return options;
  }
  // Steps over a flag and its value at once. A repeated flag keeps its last value.
  for (int i = 1; i < count; i += 2) {
    std::string name = arguments[i];
    auto flag = flags.find(name);
    if (flag == flags.end()) {
      throw std::invalid_argument(name + " is not a known option");
    }
    if (i + 1 == count) {
      throw std::invalid_argument(name + " needs a value");
    }
    *flag->second = arguments[i + 1];
  }
  if (options.game != "quarn" && options.game != "domino") {
    throw std::invalid_argument("--game must be quarn or domino, not " + options.game);
  }
  if (!options.tourFolder.empty() && options.data.empty()) {
    throw std::invalid_argument("--tour needs --data, because it creates new players");
  }
  options.keyboardHeight = std::stof(keyboardHeight);
  return options;
}

}  // namespace client
