#pragma once

#include "data/grand_tournament.h"
#include "players/badge/grand_tournament_place_component.h"
#include "players/badge/player_info_component_with_profile_button.h"

namespace client {

/// Somebody in the ranking. The player's own row changes with the profile.
class GrandTournamentLeaderboardPlayerTile : public Component {
 public:
  GrandTournamentLeaderboardPlayerTile();

  void Show(const data::GrandTournamentLeaderboardPlayerResponse& player);

  /// The player's own row, beside the list.
  void ShowSeparated(const data::GrandTournamentLeaderboardPlayerResponse& player);

 private:
  void ShowSelf();

  Inject<PlayerProfileService> _profile;
  Child<States> _group{"group"};
  Child<States> _type{"type"};
  Child<GrandTournamentPlaceComponent> _place{"place"};
  Child<PlayerInfoComponentWithProfileButton> _player{"player"};
  Child<Text> _score{"score"};
  bool _isSelf = false;
};

}  // namespace client
