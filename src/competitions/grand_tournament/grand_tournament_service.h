#pragma once

#include "client.h"
#include "data/grand_tournament.h"
#include "engine/core/scope.h"

namespace data {
struct PlayerProfileData;
}

namespace client {

class IUIController;
class SocialSocketActions;
class TournamentsServerMethods;
template <class Model>
class DataPipe;

/// Knows the ranking of all players, group by group. What has been asked for is kept for a while.
class GrandTournamentService : public Service {
 public:
  void OnStart() override;

  /// There is a new season.
  Event<> SeasonRotated;

  /// For that reason, or as nobody knows what has been missed without a connection.
  Event<> RankingOutdated;

  using Leaderboard = std::shared_ptr<const data::GrandTournamentLeaderboardResponse>;

  /// Gives the ranking with the rows of a group. Without one it is that of the player. None if it was cancelled.
  Task<Leaderboard> UpdateLeaderboard(std::string groupId, CancellationToken token);

 private:
  struct Group {
    Leaderboard leaderboard;
    double time = 0;  // when it was loaded
  };

  void OnPointsUpdated(const data::GrandTournamentPointsUpdatedMessage& message);
  void ForgetAll();
  Leaderboard FindKept(const std::string& groupId) const;
  Leaderboard Keep(const std::string& groupId, data::GrandTournamentLeaderboardResponse leaderboard);

  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  Inject<IUIController> _uiController;
  Inject<SocialSocketActions> _social;
  Inject<TournamentsServerMethods> _server;
  std::map<std::string, Group> _groups;  // by their ids; that of the player also has none
  Leaderboard _newest;                   // whose other parts count for all groups
  int _season = 0;                       // changes with all that makes the ranking another one
};

}  // namespace client
