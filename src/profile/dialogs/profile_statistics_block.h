#pragma once

#include "profile_statistic_widget.h"

namespace data {
struct PlayerStats;
}  // namespace data

namespace client {

class LocalizationService;

/// Shows how many games a player has played, and their win rate.
class ProfileStatisticsBlock : public Component {
 public:
  void SetValue(const data::PlayerStats& stats);
  void ClearStatistics();

 private:
  Inject<LocalizationService> _localization;
  Children<ProfileStatisticWidget> _statisticWidgets{"statistics"};
};

}  // namespace client
