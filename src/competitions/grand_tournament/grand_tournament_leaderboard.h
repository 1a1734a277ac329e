#pragma once

#include "engine/ui/list.h"
#include "engine/ui/scroll.h"
#include "grand_tournament_group_tile.h"
#include "grand_tournament_leaderboard_player_tile.h"
#include "ui/widgets/widget_timer.h"

namespace client {

class GrandTournamentService;
class IUIController;
class PlayerProfileService;

/// The ranking of all players: its groups with their rewards, the rows of one of them, and the own row below.
class GrandTournamentLeaderboard : public Component {
 public:
  GrandTournamentLeaderboard();

  Event<> BackButtonClicked;

  void OnEnable() override;

 private:
  Task<> Load(std::string groupId);
  Task<> LoadWanted();
  void ShowLoading(bool isLoading) const;
  void Show(const data::GrandTournamentLeaderboardResponse& leaderboard);
  void ShowGroups(const data::GrandTournamentLeaderboardResponse& leaderboard);
  void ShowRows(const data::GrandTournamentLeaderboardResponse& leaderboard);

  Inject<GrandTournamentService> _grandTournament;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Child<Node> _content{"content"};
  Child<Button> _back{"back"};
  Child<Button> _hint{"hint"};
  Child<LocalizedText> _participantsCount{"participantsCount"};
  Child<WidgetTimer> _timer{"timer"};
  Child<Scroll> _groupsScroll{"groupsScroll"};
  Child<Node> _groupsRow{"groups"};
  Child<List> _leaderboard{"leaderboard"};
  Child<Node> _nobody{"nobody"};
  Child<Button> _goUp{"goUp"};
  Child<Node> _listLoader{"listLoader"};
  Child<Node> _loader{"loader"};
  Child<Node> _selfFrame{"selfFrame"};
  Child<GrandTournamentLeaderboardPlayerTile> _self{"self"};
  Setting<float> _scrollPositionForGoUpButton{"scrollPositionForGoUpButton"};
  std::map<std::string, GrandTournamentGroupTile*> _groups;
  std::string _shownGroupId;                  // empty after it has opened
  std::optional<std::string> _wantedGroupId;  // while it loads
};

}  // namespace client
