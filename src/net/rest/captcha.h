#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Shows the player a captcha to solve.
class ICaptcha {
 public:
  virtual ~ICaptcha() = default;

  /// Returns the solution for the server, or an empty string if the player gives up.
  virtual Task<std::string> Solve(std::string siteKey) = 0;
};

}  // namespace client
