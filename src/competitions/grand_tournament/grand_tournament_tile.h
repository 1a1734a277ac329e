#pragma once

#include "data/grand_tournament.h"
#include "engine/ui/controls.h"
#include "engine/ui/scroll_view.h"
#include "grand_tournament_status_stand.h"
#include "players/badge/grand_tournament_place_component.h"
#include "players/badge/player_info_component.h"
#include "ui/widgets/widget_timer.h"

namespace client {

class IUIController;
class PlayerProfileService;

/// The tile that shows the player's place in the grand tournament, and the profile statuses that players can win there.
class GrandTournamentTile : public Component {
 public:
  GrandTournamentTile();

  Event<> TileClicked;

  /// Hides the tile if there is no tournament.
  void SetData(const std::optional<data::GrandTournamentResponse>& grandTournament);

 private:
  void ShowPlayer();

  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Child<States> _look{"look"};
  Child<Button> _tile{"tile"};
  Child<Button> _hintButton{"hint"};
  Child<PlayerInfoComponent> _player{"player"};
  Child<GrandTournamentPlaceComponent> _place{"place"};
  Child<GrandTournamentStatusStand> _status{"status"};  // the reward for the current place
  Child<WidgetTimer> _timer{"timer"};
  Child<ScrollView> _statusesScroll{"statusesScroll"};
  Child<Node> _statuses{"statuses"};
};

}  // namespace client
