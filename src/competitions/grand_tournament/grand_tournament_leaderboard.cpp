/*
 * Loads the leaderboard one group at a time and spreads each response over the timer, the group
 * tiles, the rows and the pinned row of the player. Enabling the page, clicking a tile and a
 * notice of outdated data all lead to Load, which cancels the request before it and retries until
 * it has an answer. The shown and the requested group id together decide whether a load is needed,
 * whether the loader covers the list, and whether the list scrolls.
 */
#include "grand_tournament_leaderboard.h"

#include "grand_tournament_hint_popup.h"
#include "grand_tournament_service.h"
#include "services/player/player_profile_service.h"
#include "util/task_helper.h"

namespace client {

GrandTournamentLeaderboard::GrandTournamentLeaderboard() {
  _backButton->Clicked.Add(this, [this] { BackButtonClicked.Raise(); });
  _hintButton->Clicked.Add(this, [this] { _uiController->EnqueuePopup<GrandTournamentHintPopup>(); });
  _scrollToTopButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 1;
    _leaderboard->ScrollTo(0, Seconds);
  });
  _leaderboard->Scrolled.Add(
      this, [this] { _scrollToTopButton->SetActive(_leaderboard->DistanceToStart() >= _scrollPositionForGoUpButton); });
  _grandTournament->LeaderboardOutdated.Add(this, [this] {
    // A hidden page needs no reload, as OnEnable loads again anyway.
    if (GetNode().IsShown() && !_requestedGroupId) {  // RestService repeats a running request if the data has changed
      Start(Load(_shownGroupId));
    }
  });
  _content->SetActive(false);
}

void GrandTournamentLeaderboard::OnEnable() {
  _groupsScroll->JumpTo(0);
  // Forgetting the group makes the next load count as a new one, so the loader appears and the
  // list scrolls to the player again.
  _shownGroupId.clear();
  Start(Load(/*groupId=*/""));  // the player's own group
}

/// Loads a group of the leaderboard. If the group is already shown, its rows stay visible until the new data arrives.
Task<> GrandTournamentLeaderboard::Load(std::string groupId) {
  // The test for empty matters when the page opens: both ids are empty then, and comparing them
  // alone would pass for a reload.
  bool isReload = !_shownGroupId.empty() && groupId == _shownGroupId;
  ShowListLoader(!isReload);
  _requestedGroupId = groupId;
  // Cancels before the new token is taken, so that only the request before this one is affected.
  _request.CancelPending();
  auto leaderboard = co_await RetryUntilSuccess(
      *this, [=, this] { return _grandTournament->UpdateLeaderboard(groupId); }, _request.Token());
  _requestedGroupId.reset();
  _pageLoader->SetActive(false);
  _content->SetActive(true);  // first, so that the list has a size when Show scrolls it
  ShowListLoader(false);
  Show(*leaderboard);
}

void GrandTournamentLeaderboard::ShowListLoader(bool isShown) const {
  _listLoader->SetActive(isShown);
  _leaderboard->SetActive(!isShown);
  // Only hides the notice. Whether it returns is up to ShowRows, which knows if there are rows.
  if (isShown) {
    _noPlayers->SetActive(false);
  }
}

void GrandTournamentLeaderboard::Show(const data::GrandTournamentLeaderboardResponse& leaderboard) {
  _timer->SetFinishDate(leaderboard.EndDateTimestamp);
  _playerCount->SetText("ui.tournament_rating.separator.total_members", {leaderboard.PlayersCount});
  ShowGroups(leaderboard);
  ShowRows(leaderboard);
  ShowPinnedRow(leaderboard);
}

void GrandTournamentLeaderboard::ShowGroups(const data::GrandTournamentLeaderboardResponse& leaderboard) {
  for (const data::GrandTournamentLeaderboardGroupResponse& group : leaderboard.Groups) {
    // A new id gets a null entry, and the reference lets the tile made below go straight into the
    // map. Later loads find it there and add no second click handler.
    GrandTournamentGroupTile*& tile = _groups[group.GroupId];
    if (!tile) {
      tile = &Make<GrandTournamentGroupTile>(*_groupsRow);
      tile->TileClicked.Add(this, [this](const std::string& groupId) {
        // While a group is loading, that one counts as current. With A shown and B on its way, a
        // click on B does nothing, but a click on A goes back to it.
        if (groupId != _requestedGroupId.value_or(_shownGroupId)) {
          Start(Load(groupId));
        }
      });
    }
    tile->Show(group, group.GroupId == leaderboard.SelectedGroupId);
  }
}

void GrandTournamentLeaderboard::ShowRows(const data::GrandTournamentLeaderboardResponse& leaderboard) {
  std::vector<data::GrandTournamentLeaderboardPlayerResponse> rows = leaderboard.SelectedGroup;
  auto getPlayerId = [](const data::GrandTournamentLeaderboardPlayerResponse& row) { return row.PlayerPublic.Id; };
  std::erase_if(rows, [&](const auto& row) { return getPlayerId(row) == 0; });  // the server may send empty rows
  // Searched after the empty rows are gone, so that the index fits the list as it is shown.
  auto self = std::ranges::find(rows, _profile->PlayerProfile().Id, getPlayerId);
  std::optional<std::size_t> selfIndex;
  if (self != rows.end()) {
    selfIndex = static_cast<std::size_t>(self - rows.begin());
  }
  bool hasRows = !rows.empty();
  _noPlayers->SetActive(!hasRows);
  _leaderboard->Show<GrandTournamentLeaderboardPlayerTile>(std::move(rows));
  // Compared before the id is overwritten. A reload of the same group leaves the scroll position
  // alone, while a new group starts with the player in the middle, or at the top if the player is
  // not in it.
  bool isNewGroup = leaderboard.SelectedGroupId != _shownGroupId;
  _shownGroupId = leaderboard.SelectedGroupId;
  if (isNewGroup && selfIndex) {
    _leaderboard->JumpTo(*selfIndex, {.viewFraction = 0.5f});
  } else if (isNewGroup && hasRows) {
    _leaderboard->JumpTo(0);
  }
}

void GrandTournamentLeaderboard::ShowPinnedRow(const data::GrandTournamentLeaderboardResponse& leaderboard) {
  // An id of 0 marks an empty entry here too, as it does in the rows.
  bool hasSelf = leaderboard.Player && leaderboard.Player->PlayerPublic.Id;
  _selfFrame->SetActive(hasSelf);
  if (hasSelf) {
    _selfTile->ShowPinned(*leaderboard.Player);
  }
}

}  // namespace client
