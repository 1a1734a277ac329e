#pragma once

#include <string>

#include "client.h"
#include "engine/core/scope.h"

namespace client {

/// Lets the player show to be no robot.
class ICaptcha {
 public:
  virtual ~ICaptcha() = default;

  /// Ends with what proves it to the server, or with an empty text when the player does not want to.
  virtual Task<std::string> Solve(std::string siteKey) = 0;
};

}  // namespace client
