#pragma once

#include "engine/json/json.h"

namespace data {

enum class BuildReleaseType { Release = 0, Test = 1 };

/// Tells one build of the client from another.
struct BuildData {
  std::string BuildNumber;
  data::BuildReleaseType BuildReleaseType = data::BuildReleaseType::Release;

  JSON(BuildNumber, BuildReleaseType)
};

}  // namespace data
