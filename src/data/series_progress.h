#pragma once

#include "engine/json/json.h"

namespace data {

enum class SeriesStageStatus { NotStarted = 0, Passed = 1, Defeated = 2 };

/// The player's progress in a series: tournament games ("stages") that they must win in a row.
struct SeriesProgress {
  int SelectedBet = 0;
  int BetReward = 0;     // in chips
  int PointsReward = 0;  // in city points
  int SeriesStage = 0;
  data::SeriesStageStatus SeriesStageStatus = data::SeriesStageStatus::NotStarted;

  JSON(SelectedBet, BetReward, PointsReward, SeriesStage, As<ByName>(SeriesStageStatus))
};

}  // namespace data
