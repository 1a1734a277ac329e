#pragma once

#include "data/grand_tournament.h"
#include "players/badge/grand_tournament_place_component.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

/// A row that shows a player in the leaderboard. The local player's row is updated when their profile changes.
class GrandTournamentLeaderboardPlayerTile : public Component {
 public:
  GrandTournamentLeaderboardPlayerTile();

  void Show(const data::GrandTournamentLeaderboardPlayerResponse& player);

  /// Shows the local player. Use this for the row that always stays visible below the list.
  void ShowPinned(const data::GrandTournamentLeaderboardPlayerResponse& player);

 private:
  void UpdateSelfPlayer();

  Inject<PlayerProfileService> _profile;
  Child<States> _groupColour{"group"};
  Child<States> _highlight{"type"};
  Child<GrandTournamentPlaceComponent> _place{"place"};
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  Child<Text> _score{"score"};
  bool _isSelf = false;
};

}  // namespace client
