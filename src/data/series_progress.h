#pragma once

#include "engine/json/json.h"

namespace data {

enum class SeriesStageStatus { NotStarted = 0, Passed = 1, Defeated = 2 };

/// The games that the player is winning one after the other.
struct SeriesProgress {
  int SelectedBet = 0;
  int BetReward = 0;     // in chips
  int PointsReward = 0;  // of the city
  int SeriesStage = 0;
  data::SeriesStageStatus SeriesStageStatus = data::SeriesStageStatus::NotStarted;

  JSON(SelectedBet, BetReward, PointsReward, SeriesStage, As<ByName>(SeriesStageStatus))
};

}  // namespace data
