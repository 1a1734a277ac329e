/*
 * Keeps loaded leaderboard groups in memory for 30 seconds, and drops them all when a socket event
 * makes them stale. UpdateLeaderboard asks FindCached first, then the server, and passes a
 * successful response through Cache. Each response holds data common to all groups plus the
 * players of one group, so FindCached combines the newest response with the players of the cached
 * group.
 */
#include "grand_tournament_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "tournament_reel_popup.h"
#include "util/data_pipe.h"

namespace client {

void GrandTournamentService::OnStart() {
  _social->GrandTournamentPointsUpdated.Add(this, &GrandTournamentService::OnPointsUpdated);
  _social->GrandTournamentSeasonRotated.Add(this, [this] {
    _groups.clear();
    LeaderboardOutdated.Raise();
    SeasonRotated.Raise();
  });
  _social->ResyncNeeded.Add(this, [this] {
    _groups.clear();
    LeaderboardOutdated.Raise();
  });
}

/// Does not raise LeaderboardOutdated, because players win points at a table, where the leaderboard is not open.
void GrandTournamentService::OnPointsUpdated(const data::GrandTournamentPointsUpdatedMessage& message) {
  _uiController->EnqueuePopup<TournamentReelPopup>(message, {.queue = PopupsQueueType::Reels});
  _groups.clear();
}

GrandTournamentService::Leaderboard GrandTournamentService::FindCached(const std::string& groupId) const {
  constexpr double MaxAgeSeconds = 30;
  auto found = _groups.find(groupId);
  if (found == _groups.end()) {
    return nullptr;
  }
  // An entry in _groups implies that _latestLeaderboard is set, because Cache sets it first and
  // nothing resets it. If group A was loaded at 0 s and B at 20 s, a request for A at 25 s gets
  // B's response with A's players; at 30 s, A is requested again.
  const CachedGroup& cached = found->second;
  if (Loop::Current().RealTime.Now() - cached.loadTime >= MaxAgeSeconds) {
    return nullptr;
  }
  // Only the players in the group come from the cache. The latest response has newer data about everything else.
  auto leaderboard = std::make_shared<data::GrandTournamentLeaderboardResponse>(*_latestLeaderboard);
  leaderboard->SelectedGroupId = cached.leaderboard->SelectedGroupId;
  leaderboard->SelectedGroup = cached.leaderboard->SelectedGroup;
  return leaderboard;
}

GrandTournamentService::Leaderboard GrandTournamentService::Cache(
    const std::string& groupId, data::GrandTournamentLeaderboardResponse leaderboard) {
  _latestLeaderboard = std::make_shared<data::GrandTournamentLeaderboardResponse>(std::move(leaderboard));
  // The load time belongs to the request. FindCached does not store its combined copies, so
  // reading a group does not extend its life.
  CachedGroup group{_latestLeaderboard, Loop::Current().RealTime.Now()};
  _groups[groupId] = group;
  _groups[_latestLeaderboard->SelectedGroupId] = group;  // differs from `groupId` if that is empty
  return _latestLeaderboard;
}

Task<GrandTournamentService::Leaderboard> GrandTournamentService::UpdateLeaderboard(std::string groupId) {
  if (Leaderboard cached = FindCached(groupId)) {
    co_return cached;
  }
  auto response = co_await _server->GetGrandTournamentLeaderboard(groupId);
  if (!response.Success()) {
    co_return nullptr;
  }
  // Must happen before Cache, because response.Item is moved into it.
  if (response.Item.Player && response.Item.Player->PlayerPublic.Id) {
    _profileUpdates->AcceptData(response.Item.Player->PlayerPublic);
  }
  co_return Cache(groupId, std::move(response.Item));
}

}  // namespace client
