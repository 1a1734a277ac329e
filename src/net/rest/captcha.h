#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Lets the player solve a captcha.
class ICaptcha {
 public:
  virtual ~ICaptcha() = default;

  /// Returns the solution for the server, or an empty string if the player gives up.
  virtual Task<std::string> Solve(std::string siteKey) = 0;
};

}  // namespace client
