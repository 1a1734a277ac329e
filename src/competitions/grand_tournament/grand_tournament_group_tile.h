#pragma once

#include "data/grand_tournament.h"
#include "engine/ui/controls.h"
#include "grand_tournament_status_stand.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/localized_text.h"

namespace client {

/// A tile that represents a range of places in the leaderboard, with the rewards for them.
class GrandTournamentGroupTile : public Component {
 public:
  GrandTournamentGroupTile();

  Event<std::string> TileClicked;  // passes the group's id

  void Show(const data::GrandTournamentLeaderboardGroupResponse& group, bool isSelected);

 private:
  void ShowRewards(const std::vector<data::ResourceData>& rewards);

  Inject<LocalizationService> _localization;
  Child<States> _look{"look"};
  Child<Button> _tile{"tile"};
  Child<Node> _selectedBorder{"selectedBorder"};
  Child<Text> _groupSize{"groupSize"};
  Child<LocalizedText> _playersPlaces{"playersPlaces"};
  Child<GrandTournamentStatusStand> _status{"status"};
  Child<Node> _rewards{"rewards"};
  Child<Node> _vip{"vip"};
  Child<LocalizedText> _vipText{"vipText"};
  std::string _groupId;
};

}  // namespace client
