#pragma once

#include "client.h"
#include "data/leagues.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"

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

/// Knows how the player stands in the season of the leagues, and with whom the player competes.
class LeaguesService : public Service {
 public:
  void OnStart() override;

  Event<> OnDataUpdated;

  const std::string& CurrentLeagueId() const { return _currentLeagueId; }  // empty if there is no season
  std::optional<bool> IsSeasonActive() const { return _isSeasonActive; }   // none before it is known
  int Place() const { return _place; }                                     // 0 if there is none
  std::int64_t Score() const { return _score; }
  const std::optional<json::Date>& FinishDate() const { return _finishDate; }

  /// How many players of the party rise, stay and fall. None if there is no season.
  using Population = std::map<data::LeagueAction, int>;
  const std::optional<Population>& LeagueActionsPopulation() const { return _leagueActionsPopulation; }

  /// Another object whenever it has been loaded. None if there is no season, or nothing has been loaded.
  using Party = std::shared_ptr<const data::PartyDataResponse>;
  const Party& PlayerPartyData() const { return _playerPartyData; }

  bool LeaderboardDataOutdated() const { return _leaderboardDataOutdated; }

  /// Loads the place and the points, trying until that works.
  Task<> RefreshWidgetData(CancellationToken token = {});

  /// Does the same for the party, if something has changed or it has become old.
  Task<> RefreshLeaderboardIfNeeded(CancellationToken token);

  /// The place of the player and, if it is in one of the zones, what that means at the end of the season.
  struct Standing {
    int place = 0;
    std::optional<data::LeagueAction> action;
  };
  Standing GetSelfLeaderBoardPlaceAndAction() const;

  /// The zones of the player's own league. None if there is no party.
  const data::LeagueClientConfig* GetPlayerLeagueConfig() const;

  // The leagues above and below one. There is none above the highest, which is given instead.
  std::string GetLeagueAfter(const std::string& leagueId) const;
  std::string GetLeagueBefore(const std::string& leagueId) const;

 private:
  using Statistics = data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics>;

  void ForgetLeaderboard();
  void OnLeagueScoreChanged(const data::NewLeagueScoreMessage& message);
  void OnBreakthrough(const data::BreakthroughMessage& message);
  void Accept(const Statistics& statistics);
  void Accept(data::SeasonDataResponse<data::PartyDataResponse> party);
  void UpdateSelfLeaderboardPlace();

  Inject<GameplayEvents> _events;
  Inject<DataPipe<data::PlayerProfileData>> _profilePipe;
  Inject<IUIController> _uiController;
  Inject<LeagueServerMethods> _server;
  Inject<PlayerProfileService> _profile;
  Inject<SocialSocketActions> _social;
  std::string _currentLeagueId;
  std::optional<Population> _leagueActionsPopulation;
  std::optional<bool> _isSeasonActive;
  int _place = 0;
  std::int64_t _score = 0;
  std::optional<json::Date> _finishDate;
  Party _playerPartyData;
  bool _leaderboardDataOutdated = true;
  double _leaderboardTime = 0;  // when it was loaded
  int _changes = 0;             // that have made it outdated
  AtomicBool _isRefreshingWidget;
  AtomicBool _isRefreshingLeaderboard;
};

}  // namespace client
