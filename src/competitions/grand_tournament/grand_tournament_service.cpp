#include "grand_tournament_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "tournament_reel_popup.h"
#include "util/data_pipe.h"
#include "util/task_helper.h"

namespace client {

void GrandTournamentService::OnStart() {
  _social->GrandTournamentPointsUpdated.Add(this, &GrandTournamentService::OnPointsUpdated);
  _social->GrandTournamentSeasonRotated.Add(this, [this] {
    ForgetAll();
    RankingOutdated.Raise();
    SeasonRotated.Raise();
  });
  _social->NewsMissed.Add(this, [this] {
    ForgetAll();
    RankingOutdated.Raise();
  });
}

void GrandTournamentService::OnPointsUpdated(const data::GrandTournamentPointsUpdatedMessage& message) {
  _uiController->EnqueuePopup<TournamentReelPopup>(message, {.queue = PopupsQueueType::Reels});
  ForgetAll();
}

void GrandTournamentService::ForgetAll() {
  _groups.clear();
  ++_season;
}

GrandTournamentService::Leaderboard GrandTournamentService::FindKept(const std::string& groupId) const {
  constexpr double SecondsUntilOld = 30;
  auto kept = _groups.find(groupId);
  if (kept == _groups.end() || Loop::Current().RealTime.Now() - kept->second.time >= SecondsUntilOld) {
    return nullptr;
  }
  auto leaderboard = std::make_shared<data::GrandTournamentLeaderboardResponse>(*_newest);
  leaderboard->SelectedGroupId = kept->second.leaderboard->SelectedGroupId;
  leaderboard->SelectedGroup = kept->second.leaderboard->SelectedGroup;
  return leaderboard;
}

GrandTournamentService::Leaderboard GrandTournamentService::Keep(const std::string& groupId,
                                                                 data::GrandTournamentLeaderboardResponse leaderboard) {
  _newest = std::make_shared<data::GrandTournamentLeaderboardResponse>(std::move(leaderboard));
  Group group{_newest, Loop::Current().RealTime.Now()};
  _groups[groupId] = group;
  _groups[_newest->SelectedGroupId] = group;
  return _newest;
}

/// What is out of date when it comes is loaded once more.
Task<GrandTournamentService::Leaderboard> GrandTournamentService::UpdateLeaderboard(std::string groupId,
                                                                                    CancellationToken token) {
  constexpr double SecondsBetweenTries = 1;
  if (Leaderboard kept = FindKept(groupId)) {
    co_return kept;
  }
  while (true) {
    int season = _season;
    auto answer = co_await AskUntilSuccess<data::GrandTournamentLeaderboardResponse>(
        *this, SecondsBetweenTries, token,
        [this, groupId, token] { return _server->GetGrandTournamentLeaderboard(groupId, token); });
    if (!answer.Success()) {
      co_return nullptr;
    }
    if (season == _season) {
      if (answer.Item.Player && answer.Item.Player->PlayerPublic.Id) {
        _profilePipe->AcceptData(answer.Item.Player->PlayerPublic);
      }
      co_return Keep(groupId, std::move(answer.Item));
    }
  }
}

}  // namespace client
