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

/// Loads the grand tournament's leaderboard group by group, and caches each group for a short time.
class GrandTournamentService : public Service {
 public:
  void OnStart() override;

  /// Raised when a new season starts.
  Event<> SeasonRotated;

  /// Raised when a new season starts, and after a reconnect, because updates may have been missed.
  Event<> LeaderboardOutdated;

  using Leaderboard = std::shared_ptr<const data::GrandTournamentLeaderboardResponse>;

  /// Returns the leaderboard, including the players in one of its groups. If `groupId` is empty, this is the local
  /// player's group. Returns null if the request fails.
  Task<Leaderboard> UpdateLeaderboard(std::string groupId);

 private:
  struct CachedGroup {
    Leaderboard leaderboard;
    double loadTime = 0;
  };

  void OnPointsUpdated(const data::GrandTournamentPointsUpdatedMessage& message);
  Leaderboard FindCached(const std::string& groupId) const;
  Leaderboard Cache(const std::string& groupId, data::GrandTournamentLeaderboardResponse leaderboard);

  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<IUIController> _uiController;
  Inject<SocialSocketActions> _social;
  Inject<TournamentsServerMethods> _server;
  std::map<std::string, CachedGroup> _groups;  // by group id; the player's own group also has the key ""
  Leaderboard _latestLeaderboard;              // valid for every group, except for SelectedGroup
};

}  // namespace client
