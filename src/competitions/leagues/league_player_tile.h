#pragma once

#include "data/leagues.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

/// Somebody in the party of the player.
struct LeaderBoardPlayer {
  data::LeaderboardPlayer player;
  int place = 0;
  data::LeagueAction action{};  // at the end of the season
  bool isSelf = false;
};

/// Shows how somebody stands in the league. The player's own row changes with the profile.
class LeaguePlayerTile : public Component {
 public:
  LeaguePlayerTile();

  void Show(const LeaderBoardPlayer& player);

 private:
  void ShowSelf();

  Inject<PlayerProfileService> _profile;
  Child<States> _zone{"zone"};
  Child<States> _owner{"owner"};
  Child<Text> _place{"place"};
  Child<Text> _score{"score"};
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  bool _isSelf = false;
};

}  // namespace client
