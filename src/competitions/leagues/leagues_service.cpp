/*
 * Combines two server responses, the season statistics and the party with its leaderboard, into
 * one set of fields. Social messages and the opening of the lobby reload only the statistics and
 * mark the leaderboard as outdated; RefreshLeaderboardIfNeeded loads the leaderboard on demand.
 * Each response has its own Apply overload, which overwrites the shared fields and then raises
 * OnDataUpdated, so listeners see the values of whichever response came last.
 */
#include "leagues_service.h"

#include "league_reel_popup.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/league_server_methods.h"
#include "runtime/gameplay_events.h"
#include "services/player/player_profile_service.h"

namespace client {

LeaguesService::LeaguesService()
    : _statisticsRefresher([this] { return _server->GetPlayerSeasonStatistics(); },
                           [this](const auto& response) { Apply(response.Item); }),
      _leaderboardRefresher([this] { return _server->GetPlayerPartyData(); },
                            [this](auto response) { Apply(std::move(response.Item)); }) {}

void LeaguesService::OnStart() {
  _events->LobbyOpened.Add(this, &LeaguesService::RefreshWidgetData);
  _social->ResyncNeeded.Add(this, &LeaguesService::RefreshWidgetData);
  // The statistics refresh on the next line bypasses RefreshWidgetData, so the mark has to be set
  // here. It is set at once, so a tab opened during the random delay already reloads the
  // leaderboard.
  _social->SeasonStarted.Add(this, [this] { _leaderboardDataOutdated = true; });
  _statisticsRefresher.RefreshAfterRandomDelayOn(_social->SeasonStarted);
  _social->LeagueScoreChanged.Add(this, &LeaguesService::OnLeagueScoreChanged);
  _social->BreakthroughReceived.Add(this, &LeaguesService::OnBreakthrough);
}

void LeaguesService::OnLeagueScoreChanged(const data::NewLeagueScoreMessage& message) {
  _uiController->EnqueuePopup<LeagueReelPopup>(message, {.queue = PopupsQueueType::Reels});
  Start(RefreshWidgetData());
}

void LeaguesService::OnBreakthrough(const data::BreakthroughMessage& message) {
  OnLeagueScoreChanged(message.ToNewLeagueScore());
}

Task<> LeaguesService::RefreshWidgetData() {
  // Must be set before the statistics arrive: their Apply raises OnDataUpdated, and LeagueTab then
  // reads this flag to decide whether to reload.
  _leaderboardDataOutdated = true;
  return _statisticsRefresher.Refresh();
}

void LeaguesService::Apply(const Statistics& statistics) {
  // A response without data counts as no season, even if it says that one is active. This also
  // guards the dereferences below.
  bool isSeasonActive = statistics.IsSeasonActive && statistics.Data;
  _isSeasonActive = isSeasonActive;
  if (isSeasonActive) {
    _currentLeagueId = statistics.Data->LeagueId;
    _playerCounts = statistics.Data->SubgroupPlayersCount;
    _place = statistics.Data->Place.value_or(0);
    _score = statistics.Data->Score.value_or(0);
    _finishDate = statistics.Data->FinishDate;
    _profileUpdates->AcceptData(*statistics.Data);
  } else {
    // The place, score and finish date keep their last values. Without player counts,
    // GetSelfLeaderBoardPlaceAndAction returns an empty standing in spite of the old place.
    _currentLeagueId.clear();
    _playerCounts.reset();
  }
  OnDataUpdated.Raise();
}

Task<> LeaguesService::RefreshLeaderboardIfNeeded() {
  constexpr double MaxAgeSeconds = 120;
  // The load time starts at 0, so shortly after the start this can be true with nothing loaded.
  // The first load relies on _leaderboardDataOutdated being true initially.
  bool isRecent = Loop::Current().RealTime.Now() - _leaderboardLoadTime <= MaxAgeSeconds;
  if (!isRecent || _leaderboardDataOutdated) {
    co_await _leaderboardRefresher.Refresh();
  }
}

void LeaguesService::Apply(data::SeasonDataResponse<data::PartyDataResponse> party) {
  bool isSeasonActive = party.IsSeasonActive && party.Data;
  _isSeasonActive = isSeasonActive;
  if (isSeasonActive) {
    _currentLeagueId = party.Data->LeagueId;
    // Has to come before the next line, which moves the contents out of `party.Data`.
    _profileUpdates->AcceptData(*party.Data);
    _playerPartyData = std::make_shared<data::PartyDataResponse>(std::move(*party.Data));
    UpdateSelfLeaderboardPlace();
  } else {
    _currentLeagueId.clear();
    _playerPartyData.reset();
  }
  // Cleared before the event is raised. Otherwise LeagueTab's handler would find the data outdated
  // and request it again after each load, without end.
  _leaderboardDataOutdated = false;
  _leaderboardLoadTime = Loop::Current().RealTime.Now();
  OnDataUpdated.Raise();
}

/// Takes the player's place and score, and the number of players in each zone, from the leaderboard.
void LeaguesService::UpdateSelfLeaderboardPlace() {
  // The place, score and counts from the last statistics then stay in use.
  if (!_playerPartyData->IsInParty || !_playerPartyData->Leaderboard) {
    return;
  }
  // Starts from an empty map, so that counts from earlier data are not added to. Subgroups with
  // the same action are summed.
  _playerCounts.emplace();
  int place = 0;
  for (const data::Subgroup& subgroup : _playerPartyData->Leaderboard->Subgroups) {
    (*_playerCounts)[subgroup.Action] += static_cast<int>(subgroup.Members.size());
    for (const data::LeaderboardPlayer& member : subgroup.Members) {
      ++place;
      if (member.PlayerId == _profile->PlayerProfile().Id) {
        _place = place;
        _score = member.Score;
      }
    }
  }
}

LeaguesService::Standing LeaguesService::GetSelfLeaderBoardPlaceAndAction() const {
  if (_place == 0 || !_playerCounts) {
    return {};
  }
  // The last place that belongs to the zones so far. With 5 players in Rise, 10 in Stay and 5 in
  // Fall, it runs 5, 15, 20, so place 12 is in Stay. Place 21 would be in no zone and gets no
  // action.
  std::int64_t lastPlace = 0;
  for (const auto& [action, playerCount] : *_playerCounts) {  // sorted by action: Rise, Stay, Fall
    lastPlace += playerCount;
    if (lastPlace >= _place) {
      return {_place, action};
    }
  }
  return {_place, {}};
}

const data::LeagueClientConfig* LeaguesService::GetPlayerLeagueConfig() const {
  if (!_playerPartyData) {
    return nullptr;
  }
  const std::vector<data::LeagueClientConfig>& leagues = _playerPartyData->LeaguesConfig;
  auto found = std::ranges::find(leagues, _playerPartyData->LeagueId, &data::LeagueClientConfig::Id);
  // The pointer leads into _playerPartyData, so it is valid only as long as that party object
  // lives. Callers that keep it across a reload must also hold the shared pointer.
  return found == leagues.end() ? nullptr : &*found;
}

std::string LeaguesService::GetLeagueAfter(const std::string& leagueId) const {
  if (!_playerPartyData || _playerPartyData->LeaguesConfig.empty()) {
    return leagueId;
  }
  const std::vector<data::LeagueClientConfig>& leagues = _playerPartyData->LeaguesConfig;
  auto league = std::ranges::find(leagues, leagueId, &data::LeagueClientConfig::Id);
  // Relies on the leagues being sorted from lowest to highest. Of three leagues, the second is 2
  // away from the end and has a next one; the last is 1 away, and an unknown one 0.
  bool hasNext = leagues.end() - league > 1;
  return hasNext ? std::next(league)->Id : leagues.back().Id;  // the highest league, also if `leagueId` is unknown
}

std::string LeaguesService::GetLeagueBefore(const std::string& leagueId) const {
  if (!_playerPartyData) {
    return leagueId;
  }
  const std::vector<data::LeagueClientConfig>& leagues = _playerPartyData->LeaguesConfig;
  auto league = std::ranges::find(leagues, leagueId, &data::LeagueClientConfig::Id);
  // An unknown league, or an empty list, gives `end`, which must not be stepped back from here;
  // `leagueId` is returned unchanged.
  bool hasPrevious = league != leagues.begin() && league != leagues.end();
  return hasPrevious ? std::prev(league)->Id : leagueId;
}

}  // namespace client
