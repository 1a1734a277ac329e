/*
 * Maps the list of rewards for completing the intro to JSON.
 */
#pragma once

#include "resources.h"

namespace data {

struct TutorialConfigResponse {
  std::vector<ResourceData> IntroCompleteReward;

  JSON(IntroCompleteReward)
};

}  // namespace data
