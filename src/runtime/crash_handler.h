#pragma once

#include <filesystem>
#include <string_view>

namespace client {

/// Leaves a report where the program ends by a fault: a signal that it can't survive, or an error that nobody has
/// caught, which the log gets, too. There is one, as there is one program.
class CrashHandler {
 public:
  /// The report will lie in `folder`. From now on an uncaught error ends the program with the status 1.
  static void Install(const std::filesystem::path& folder);

  /// What reports tell beside the fault: members of a JSON object, as in "user":"7". Without any, none is written. May
  /// be called on any thread, by one at a time.
  static void Describe(std::string_view members);
};

}  // namespace client
