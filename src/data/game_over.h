#pragma once

#include "engine/json/json.h"

namespace data {

enum class GameOverOutcome { Normal = 0, Draw = 1, Surrender = 2, Timeout = 3 };

enum class PlayerGameResultType {
  None = 0,
  Win = 1,
  Finish = 2,  // won, but others went out first or are still playing
  Lose = 3,
  Draw = 4,
  Surrender = 5,
  Timeout = 6,
  BetReturn = 7,
};

/// A player's result in a game.
struct BasePlayerGameResult {
  std::int64_t Id = 0;
  PlayerGameResultType Type = PlayerGameResultType::None;
  int Place = 0;

  JSON(Id, Type, Place)
};

/// A player's result with everything that the results table shows.
struct PlayerResultData : BasePlayerGameResult {
  int Revenue = 0;  // in chips
  std::string Name;
  std::string AvatarUrl;
  std::string LeagueId;
  std::string ProfileStatusId;
  std::string CityId;  // of the displayed trophy
  std::optional<int> TrophyTier;

  JSON(Base<BasePlayerGameResult>(this), Revenue, Name, AvatarUrl, LeagueId, ProfileStatusId, CityId, TrophyTier)
};

template <class T>
struct GameOverData {
  std::optional<std::vector<T>> PlayerResults;
  GameOverOutcome Outcome = GameOverOutcome::Normal;

  JSON(PlayerResults, Outcome)
};

}  // namespace data
