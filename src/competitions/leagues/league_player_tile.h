#pragma once

#include "data/leagues.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

/// A row in the league's leaderboard, which lists the players who compete with the local player.
struct LeaderboardRow {
  data::LeaderboardPlayer player;
  int place = 0;
  data::LeagueAction action{};  // promotion, relegation or neither, at the end of the season
  bool isSelf = false;
};

/// Displays a LeaderboardRow. The local player's row is updated when their profile changes.
class LeaguePlayerTile : public Component {
 public:
  LeaguePlayerTile();

  void Show(const LeaderboardRow& row);

 private:
  void UpdateSelfPlayer();

  Inject<PlayerProfileService> _profile;
  Child<States> _zone{"zone"};
  Child<States> _owner{"owner"};
  Child<Text> _place{"place"};
  Child<Text> _score{"score"};
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  bool _isSelf = false;
};

}  // namespace client
