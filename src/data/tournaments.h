#pragma once

#include "grand_tournament.h"
#include "quarn.h"
#include "series_progress.h"

namespace data {

/// How the player pays to repeat a stage of a series after losing it.
enum class RetryType { AgainBet = 1, Ads = 2, Tickets = 3, Chips = 4, Free = 5 };

/// The rules for tournament games in a city.
struct CityGameSettings {
  int Seats = 0;
  int DeckSize = 0;
  QuarnGameMode Mode = QuarnGameMode::ThrowIn;
  data::ThrowInMode ThrowInMode = data::ThrowInMode::Neighbours;

  JSON(Seats, DeckSize, Named("gameMode", As<ByName>(Mode)), As<ByName>(ThrowInMode))

  QuarnSettings ToQuarnSettings() const;
};

struct CityProgress {
  int CityPoints = 0;
  int CityPointsTarget = 0;  // for the next trophy
  int TrophyTier = 0;        // of the next trophy or, if the player has all of them, the last
  std::optional<int> AchievedTrophyTier;
  int SeriesStagesCount = 0;

  JSON(CityPoints, CityPointsTarget, TrophyTier, AchievedTrophyTier, SeriesStagesCount)

  bool HasAllTrophies() const { return AchievedTrophyTier == TrophyTier; }
};

struct TournamentBet {
  int Bet = 0;
  int MinReward = 0;
  int MaxReward = 0;
  std::vector<int> Rewards;  // on the wheel, in chips
  int PointsReward = 0;

  JSON(Bet, MinReward, MaxReward, Rewards, PointsReward)
};

struct CityTrophyTier {
  int Tier = 0;
  double CityPointsRewardMultiplier = 0;  // for a player who has this trophy

  JSON(Tier, CityPointsRewardMultiplier)
};

/// A tournament city and the player's progress there.
struct City {
  std::string CityId;
  CityGameSettings GameSettings;
  data::CityProgress CityProgress;
  std::vector<TournamentBet> AvailableBets;
  std::optional<data::SeriesProgress> SeriesProgress;  // none if no series is in progress
  std::vector<CityTrophyTier> CityTrophyTiers;

  JSON(CityId, Named("gameSetting", GameSettings), CityProgress, AvailableBets, SeriesProgress, CityTrophyTiers)
};

struct GetTournamentsResponse {
  std::vector<City> Cities;
  std::optional<GrandTournamentResponse> GrandTournament;

  JSON(Cities, GrandTournament)
};

struct Trophy {
  std::string CityId;
  std::optional<int> TrophyTier;
  std::optional<double> CityPointsRewardMultiplier;

  JSON(CityId, TrophyTier, CityPointsRewardMultiplier)
};

struct GetTrophiesResponse {
  std::optional<Trophy> SelectedTrophy;
  std::vector<Trophy> Trophies;

  JSON(SelectedTrophy, Trophies)
};

struct RetryOption {
  RetryType Type = RetryType::AgainBet;
  std::optional<int> Amount;

  JSON(Type, Amount)
};

struct RetryStageOptions {
  std::vector<RetryOption> Options;

  JSON(Options)
};

struct TournamentCityRecentPlayer {
  std::int64_t PlayerId = 0;
  std::string AvatarUrl;

  JSON(PlayerId, AvatarUrl)
};

struct TournamentCityRecentPlayers {
  std::vector<TournamentCityRecentPlayer> Players;

  JSON(Players)
};

struct TournamentWheelRolledReward {
  int Reward = 0;  // in chips

  JSON(Reward)
};

struct TournamentSeriesCompletedData {
  std::string CityId;
  int SeriesProgress = 0;
  int MaxSeriesProgress = 0;
  int CityPoints = 0;  // including those of this series
  int CityPointsDelta = 0;
  int CityPointsTarget = 0;
  int Reward = 0;  // in chips

  JSON(CityId, SeriesProgress, MaxSeriesProgress, CityPoints, CityPointsDelta, CityPointsTarget, Reward)

  /// Returns the progress before the points of this series were added.
  CityProgress ToCityProgress() const;
};

/// Sent when the player wins a trophy.
using TrophyUnlockedMessage = Trophy;

}  // namespace data
