#pragma once

#include "profile_statistic_widget.h"

namespace data {
struct PlayerStats;
}  // namespace data

namespace client {

class LocalizationService;

/// How many games a player has played, and won.
class ProfileStatisticsBlock : public Component {
 public:
  void SetValue(const data::PlayerStats& stats);
  void ClearStatistics();

 private:
  Inject<LocalizationService> _localization;
  Children<ProfileStatisticWidget> _statisticWidgets{"statistics"};
};

}  // namespace client
