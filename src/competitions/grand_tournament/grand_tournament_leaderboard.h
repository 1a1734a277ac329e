/*
 * Declares the leaderboard page, which keeps one tile for each group and a list for the players of
 * the chosen one. The ids of the shown and the requested group carry its state between loads, and
 * at most one request is meant to be pending. Disabling the page cancels that request.
 */
#pragma once

#include "engine/ui/list.h"
#include "engine/ui/scroll_view.h"
#include "grand_tournament_group_tile.h"
#include "grand_tournament_leaderboard_player_tile.h"
#include "ui/widgets/widget_timer.h"
#include "util/cancellation_scope.h"

namespace client {

class GrandTournamentService;
class IUIController;
class PlayerProfileService;

/// The grand tournament's leaderboard. Shows the groups and their rewards, the players in the selected group, and below
/// them the local player's row.
class GrandTournamentLeaderboard : public Component {
 public:
  GrandTournamentLeaderboard();

  Event<> BackButtonClicked;

  void OnEnable() override;
  void OnDisable() override { _request.CancelPending(); }

 private:
  // Takes the id by value, because the coroutine still needs it after waiting, when the caller's
  // string may have changed.
  Task<> Load(std::string groupId);
  void ShowListLoader(bool isShown) const;
  void Show(const data::GrandTournamentLeaderboardResponse& leaderboard);
  void ShowGroups(const data::GrandTournamentLeaderboardResponse& leaderboard);
  void ShowRows(const data::GrandTournamentLeaderboardResponse& leaderboard);
  void ShowPinnedRow(const data::GrandTournamentLeaderboardResponse& leaderboard);

  Inject<GrandTournamentService> _grandTournament;
  Inject<IUIController> _uiController;
  Inject<PlayerProfileService> _profile;
  Child<Node> _content{"content"};
  Child<Button> _backButton{"back"};
  Child<Button> _hintButton{"hint"};
  Child<LocalizedText> _playerCount{"playerCount"};
  Child<WidgetTimer> _timer{"timer"};
  Child<ScrollView> _groupsScroll{"groupsScroll"};
  Child<Node> _groupsRow{"groups"};
  Child<List> _leaderboard{"leaderboard"};
  Child<Node> _noPlayers{"noPlayers"};
  Child<Button> _scrollToTopButton{"goUp"};
  Child<Node> _listLoader{"listLoader"};
  Child<Node> _pageLoader{"loader"};
  Child<Node> _selfFrame{"selfFrame"};
  // Filled from the player's own entry in the response, so it can show even if the selected group
  // is another one.
  Child<GrandTournamentLeaderboardPlayerTile> _selfTile{"self"};
  // The button for going up appears once the list is at least this far from its start.
  Setting<float> _scrollPositionForGoUpButton{"scrollPositionForGoUpButton"};
  // Tiles by group id, kept from one load to the next and filled again each time.
  std::map<std::string, GrandTournamentGroupTile*> _groups;
  std::string _shownGroupId;                     // empty until a group has loaded
  std::optional<std::string> _requestedGroupId;  // set while a group is loading
  CancellationScope _request;
};

}  // namespace client
