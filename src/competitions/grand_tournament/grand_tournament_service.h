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

/// Loads the leaderboard of the grand tournament and caches its groups for a short time.
class GrandTournamentService : public Service {
 public:
  void OnStart() override;

  /// Raised when a new season starts.
  Event<> SeasonRotated;

  /// Raised when a new season starts, and after a reconnect, because updates may have been missed.
  Event<> LeaderboardOutdated;

  using Leaderboard = std::shared_ptr<const data::GrandTournamentLeaderboardResponse>;

  /// Returns the leaderboard with the players of a group, or of the player's own group if `groupId` is empty. Returns
  /// null if cancelled.
  Task<Leaderboard> UpdateLeaderboard(std::string groupId, CancellationToken token);

 private:
  struct CachedGroup {
    Leaderboard leaderboard;
    double loadTime = 0;
  };

  void OnPointsUpdated(const data::GrandTournamentPointsUpdatedMessage& message);
  void ClearCache();
  Leaderboard FindCached(const std::string& groupId) const;
  Leaderboard Cache(const std::string& groupId, data::GrandTournamentLeaderboardResponse leaderboard);

  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  Inject<IUIController> _uiController;
  Inject<SocialSocketActions> _social;
  Inject<TournamentsServerMethods> _server;
  std::map<std::string, CachedGroup> _groups;  // by group id; the player's own group also has the key ""
  Leaderboard _latestLeaderboard;              // all but its SelectedGroup is valid for every group
  int _cacheVersion = 0;                       // incremented when the cache is cleared
};

}  // namespace client
