#pragma once

#include "client.h"
#include "data/leagues.h"
#include "engine/core/scope.h"
#include "util/refresher.h"

namespace data {
struct PlayerProfileData;
}

namespace client {

class GameplayEvents;
class IUIController;
class LeagueServerMethods;
class PlayerProfileService;
class SocialSocketActions;
template <class Model>
class DataPipe;

/// Provides the player's place and score in the current league season, and the leaderboard of their party. A party is
/// the group of players who compete with each other in a league. In a breakthrough, a player is promoted before the
/// season ends.
class LeaguesService : public Service {
 public:
  LeaguesService();

  void OnStart() override;

  Event<> OnDataUpdated;

  const std::string& CurrentLeagueId() const { return _currentLeagueId; }  // empty if there is no season
  std::optional<bool> IsSeasonActive() const { return _isSeasonActive; }   // empty until it is known
  int Place() const { return _place; }                                     // 0 if there is none; kept after the season
  std::int64_t Score() const { return _score; }
  const std::optional<json::Date>& FinishDate() const { return _finishDate; }

  /// How many players in the party would be promoted, stay in the league or be relegated if the season ended now. Empty
  /// if there is no season.
  using PlayerCounts = std::map<data::LeagueAction, int>;
  const std::optional<PlayerCounts>& LeagueActionsPopulation() const { return _playerCounts; }

  /// The party's leaderboard. Each load creates a new object. Null if there is no season, or if nothing has been loaded
  /// yet.
  using Party = std::shared_ptr<const data::PartyDataResponse>;
  const Party& PlayerPartyData() const { return _playerPartyData; }

  bool LeaderboardDataOutdated() const { return _leaderboardDataOutdated; }

  /// Loads the player's place and score, and marks the leaderboard as outdated.
  Task<> RefreshWidgetData();

  /// Reloads the leaderboard if it is known to be outdated, or if it is more than two minutes old, because other
  /// players keep playing.
  Task<> RefreshLeaderboardIfNeeded();

  /// The player's place and, if known, whether they would be promoted or relegated.
  struct Standing {
    int place = 0;
    std::optional<data::LeagueAction> action;
  };
  Standing GetSelfLeaderBoardPlaceAndAction() const;

  /// Returns the configuration of the player's league, or null if no party has been loaded.
  const data::LeagueClientConfig* GetPlayerLeagueConfig() const;

  // These return the next higher or next lower league. If there is none, they return `leagueId` itself.
  std::string GetLeagueAfter(const std::string& leagueId) const;
  std::string GetLeagueBefore(const std::string& leagueId) const;

 private:
  using Statistics = data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>;

  void OnLeagueScoreChanged(const data::NewLeagueScoreMessage& message);
  void OnBreakthrough(const data::BreakthroughMessage& message);
  void Apply(const Statistics& statistics);
  void Apply(data::SeasonDataResponse<data::PartyDataResponse> party);
  void UpdateSelfLeaderboardPlace();

  Inject<GameplayEvents> _events;
  Inject<DataPipe<data::PlayerProfileData>> _profileUpdates;
  Inject<IUIController> _uiController;
  Inject<LeagueServerMethods> _server;
  Inject<PlayerProfileService> _profile;
  Inject<SocialSocketActions> _social;
  std::string _currentLeagueId;
  std::optional<PlayerCounts> _playerCounts;
  std::optional<bool> _isSeasonActive;
  int _place = 0;
  std::int64_t _score = 0;
  std::optional<json::Date> _finishDate;
  Party _playerPartyData;
  bool _leaderboardDataOutdated = true;
  double _leaderboardLoadTime = 0;
  Refresher _statisticsRefresher;
  Refresher _leaderboardRefresher;
};

}  // namespace client
