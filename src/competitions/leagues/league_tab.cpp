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
  _leaderboard->Scrolled.Add(this, &LeagueTab::ShowBreakthrough);
  _goUp->Clicked.Add(this, [this] {
    constexpr float Seconds = 1;
    _leaderboard->ScrollTo(0, Seconds, {.ofView = 1});  // as far up as it goes
  });
}

void LeagueTab::OnEnable() {
  _loader->SetActive(true);
  _noLeaderboard->SetActive(false);
  _leaderboard->GetNode().SetOpacity(0);
  if (!_leagues->LeaderboardDataOutdated()) {
    UpdateScrollData();
  }
  Start(_leagues->RefreshLeaderboardIfNeeded(Lifetime()));  // also if it is only old, as the others play on
  _analService->LogScreenShown("LeagueTab");
}

/// All clients hear of a change at the same time, and are not to ask at once.
Task<> LeagueTab::RefreshSoon() {
  constexpr float MostSeconds = 3;
  co_await RandomSafeDelay(0, MostSeconds);
  co_await _leagues->RefreshLeaderboardIfNeeded(Lifetime());
}

void LeagueTab::UpdateScrollData() {
  if (_leagues->LeaderboardDataOutdated()) {
    Start(RefreshSoon());
    return;
  }
  LeaguesService::Party party = _leagues->PlayerPartyData();
  bool isThere = HasLeaderboard(party);
  _loader->SetActive(false);
  _noLeaderboard->SetActive(!isThere);
  _slider->SetActive(isThere);
  _breakthrough->SetData();
  _breakthroughFloat->SetData();
  if (_usedParty != party && (_isBreakthroughShown || !isThere)) {
    ShowParty(_leaderboard->Before() == _scrolledToSelf);
  }
  ShowBreakthrough();
  constexpr float Seconds = 0.5f;
  Play(Fade(*_leaderboard, 1, Seconds));
}

void LeagueTab::OnLeagueSelected(const data::LeagueClientConfig* league) {
  if (!league || !HasLeaderboard(_leagues->PlayerPartyData())) {
    return;
  }
  _isBreakthroughShown = league->Id == _leagues->CurrentLeagueId();
  if (_isBreakthroughShown) {
    ShowParty(true);
  } else {
    ShowItems({league->Subgroups.begin(), league->Subgroups.end()});
    _leaderboard->JumpTo(0);
  }
  ShowBreakthrough();
}

/// In a new season players have no party before they have played.
bool LeagueTab::HasLeaderboard(const LeaguesService::Party& party) {
  return party && party->IsInParty && party->Leaderboard;
}

void LeagueTab::ShowParty(bool goesToSelf) {
  _usedParty = _leagues->PlayerPartyData();
  if (!HasLeaderboard(_usedParty)) {
    ShowItems({});
    return;
  }
  std::vector<Item> items;
  std::size_t self = 0;
  int place = 0;
  for (const data::Subgroup& subgroup : _usedParty->Leaderboard->Subgroups) {
    if (!subgroup.Members.empty()) {
      items.emplace_back(LeagueZone{subgroup.Action, subgroup.Rewards});
    }
    for (const data::LeaderboardPlayer& member : subgroup.Members) {
      bool isSelf = member.PlayerId == _profile->PlayerProfile().Id;
      self = isSelf ? items.size() : self;
      items.emplace_back(LeaderBoardPlayer{member, ++place, subgroup.Action, isSelf});
    }
  }
  ShowItems(std::move(items));
  if (goesToSelf) {
    _leaderboard->JumpTo(self, {.ofView = 0.5f, .ofItem = 0.5f});
    _scrolledToSelf = _leaderboard->Before();
  }
}

void LeagueTab::ShowItems(std::vector<Item> items) {
  std::size_t count = items.size();
  _leaderboard->ShowRows(count, [this, items = std::move(items)](std::size_t index) -> Component& {
    auto show = [this]<class T>(const T& item) -> Component& {
      using Row = std::conditional_t<std::same_as<T, LeaderBoardPlayer>, LeaguePlayerTile, LeagueMoveScrollElement>;
      Row& row = _leaderboard->Take<Row>();
      row.Show(item);
      return row;
    };
    return std::visit(show, items[index]);
  });
}

void LeagueTab::ShowBreakthrough() {
  float scrolled = _leaderboard->Before();
  _goUp->SetActive(scrolled >= _scrollPositionForGoUpButton);
  _breakthrough->SetActive(_isBreakthroughShown);
  _breakthroughFloat->SetActive(_isBreakthroughShown && scrolled >= _scrollPositionForBreakthroughTile);
}

}  // namespace client
