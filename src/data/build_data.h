#pragma once

#include "engine/json/json.h"

namespace data {

enum class BuildReleaseType { Release = 0, Test = 1 };

/// Identifies a build of the client. Belongs to the server's protocol, but the client does not use it.
struct BuildData {
  std::string BuildNumber;
  data::BuildReleaseType BuildReleaseType = data::BuildReleaseType::Release;

  JSON(BuildNumber, BuildReleaseType)
};

}  // namespace data
