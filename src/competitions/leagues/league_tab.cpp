/*
 * Fills the tab's list with either the rows of the player's own party or the subgroups of another
 * league. Data updates go through UpdateScrollData and slider selections through OnLeagueSelected;
 * both build a vector of items for ShowItems, and then adjust the floating elements. While the
 * player has a leaderboard, _isOwnLeagueShown keeps a data update from replacing another league's
 * rewards with the party's rows.
 */
#include "league_tab.h"

#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"
#include "util/task_helper.h"

namespace client {

LeagueTab::LeagueTab() {
  _leagues->OnDataUpdated.Add(this, [this] {
    if (GetNode().IsShown()) {
      UpdateScrollData();
    }
  });
  _slider->OnSelectedLeagueChanged.Add(this, &LeagueTab::OnLeagueSelected);
  _leaderboard->Scrolled.Add(this, &LeagueTab::UpdateFloatingElements);
  _scrollToTopButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 1;
    _leaderboard->ScrollTo(0, Seconds, BelowHeader);
  });
}

void LeagueTab::OnEnable() {
  _loader->SetActive(true);
  _noLeaderboard->SetActive(false);
  _leaderboard->GetNode().SetOpacity(0);
  // Outdated data is not shown here, because UpdateScrollData would start a delayed refresh
  // besides the one below. The loader then stays until that refresh raises OnDataUpdated.
  if (!_leagues->LeaderboardDataOutdated()) {
    UpdateScrollData();
  }
  Start(_leagues->RefreshLeaderboardIfNeeded());
  _analytics->LogScreenShown("LeagueTab");
}

/// The random delay spreads out the requests, because all clients are notified of a change at the same time.
Task<> LeagueTab::RefreshAfterRandomDelay() {
  constexpr float MaxDelaySeconds = 3;
  co_await RandomSafeDelay(0, MaxDelaySeconds);
  // The check comes after the delay, so no request is sent if something else has reloaded the
  // leaderboard in the meantime.
  co_await _leagues->RefreshLeaderboardIfNeeded();
}

void LeagueTab::UpdateScrollData() {
  // New statistics raise OnDataUpdated too, while the leaderboard is still marked as outdated. The
  // reload clears the mark before it raises the event again, and that call gets past this point.
  if (_leagues->LeaderboardDataOutdated()) {
    Start(RefreshAfterRandomDelay());
    return;
  }
  LeaguesService::Party party = _leagues->PlayerPartyData();
  bool hasLeaderboard = HasLeaderboard(party);
  _loader->SetActive(false);
  _noLeaderboard->SetActive(!hasLeaderboard);
  _slider->SetActive(hasLeaderboard);
  _breakthrough->Refresh();
  _floatingBreakthrough->Refresh();
  // Compares pointers, not contents: a reload counts as a change even if its rows are the same,
  // and an update of the statistics alone does not.
  bool hasPartyChanged = _shownParty != party;
  if (hasPartyChanged && (_isOwnLeagueShown || !hasLeaderboard)) {  // without a leaderboard, clears the list
    bool hasPlayerScrolled = _leaderboard->DistanceToStart() != _selfScrollPosition;
    ShowParty(/*scrollToSelf=*/!hasPlayerScrolled);
  }
  UpdateFloatingElements();
  constexpr float FadeSeconds = 0.5f;
  Play(Fade(*_leaderboard, 1, FadeSeconds));
}

void LeagueTab::OnLeagueSelected(const data::LeagueClientConfig* league) {
  if (!league || !HasLeaderboard(_leagues->PlayerPartyData())) {
    return;
  }
  _isOwnLeagueShown = league->Id == _leagues->CurrentLeagueId();
  if (_isOwnLeagueShown) {
    ShowParty(/*scrollToSelf=*/true);
  } else {
    // Copies the subgroups, because `league` points into party data that a later reload may
    // release.
    ShowItems({league->Subgroups.begin(), league->Subgroups.end()});
    _leaderboard->JumpTo(0);
  }
  UpdateFloatingElements();
}

/// True if the player has been assigned to a leaderboard. In each season, this happens after their first game.
bool LeagueTab::HasLeaderboard(const LeaguesService::Party& party) {
  return party && party->IsInParty && party->Leaderboard;
}

void LeagueTab::ShowParty(bool scrollToSelf) {
  _shownParty = _leagues->PlayerPartyData();
  if (!HasLeaderboard(_shownParty)) {
    ShowItems({});
    return;
  }
  std::vector<Item> items;
  std::size_t selfIndex = 0;
  int place = 0;
  for (const data::Subgroup& subgroup : _shownParty->Leaderboard->Subgroups) {
    if (!subgroup.Members.empty()) {
      items.emplace_back(LeagueZone{subgroup.Action, subgroup.Rewards});
    }
    for (const data::LeaderboardPlayer& member : subgroup.Members) {
      ++place;
      bool isSelf = member.PlayerId == _profile->PlayerProfile().Id;
      if (isSelf) {
        // An index into the list, which also counts the zone headers. With subgroups of 3 and 5
        // members, place 5 has index 6. Stays 0 if the player is not found.
        selfIndex = items.size();
      }
      items.emplace_back(LeaderboardRow{member, place, subgroup.Action, isSelf});
    }
  }
  ShowItems(std::move(items));
  if (scrollToSelf) {
    _leaderboard->JumpTo(selfIndex, {.viewFraction = 0.5f, .itemFraction = 0.5f});
    _selfScrollPosition = _leaderboard->DistanceToStart();
  }
}

void LeagueTab::ShowItems(std::vector<Item> items) {
  // Read before the move below: the evaluation order of function arguments is unspecified, so
  // `items` could already be empty there.
  std::size_t count = items.size();
  _leaderboard->ShowRows(count, [this, items = std::move(items)](std::size_t index) -> Component& {
    const Item& item = items[index];
    if (const auto* player = std::get_if<LeaderboardRow>(&item)) {
      return ShowRow<LeaguePlayerTile>(*player);
    }
    if (const auto* zone = std::get_if<LeagueZone>(&item)) {
      return ShowRow<LeagueMoveScrollElement>(*zone);
    }
    return ShowRow<LeagueMoveScrollElement>(std::get<data::SubgroupClientConfig>(item));
  });
}

template <class Row, class Data>
Row& LeagueTab::ShowRow(const Data& data) {
  Row& row = _leaderboard->TakeRow<Row>();
  row.Show(data);
  return row;
}

void LeagueTab::UpdateFloatingElements() {
  float scrollOffset = _leaderboard->DistanceToStart();
  _scrollToTopButton->SetActive(scrollOffset >= _scrollPositionForGoUpButton);
  _breakthrough->SetActive(_isOwnLeagueShown);
  _floatingBreakthrough->SetActive(_isOwnLeagueShown && scrollOffset >= _scrollPositionForBreakthroughTile);
}

}  // namespace client
