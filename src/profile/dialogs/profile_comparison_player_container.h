/*
 * Declares one side of the comparison: player, league and statistics. ProfileComparisonBlock owns
 * two of these and passes all data through SetValue, so the container doesn't need to know whether
 * it shows the local player or the opponent.
 */
#pragma once

#include "data/player_profile.h"
#include "players/badge/player_info_component.h"
#include "profile_statistics_block.h"

namespace client {

/// Shows one of the two players in a profile comparison.
class ProfileComparisonPlayerContainer : public Component {
 public:
  void SetValue(const data::PlayerPublic& player, const data::PlayerStats& stats, const std::string& leagueId,
                std::optional<int> leaguePlace);

 private:
  Inject<PresetsService> _presets;
  Inject<draw::Fonts> _pictures;
  Child<PlayerInfoComponent> _playerInfoComponent{"player"};
  Child<ProfileStatisticsBlock> _profileStatisticsBlock{"statistics"};
  Child<Picture> _leagueIcon{"leagueIcon"};
  Child<Text> _leaguePlaceText{"leaguePlace"};
};

}  // namespace client
