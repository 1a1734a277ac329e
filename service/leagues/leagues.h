#pragma once

#include "data/player_profile.h"
#include "league_rules.h"
#include "service/accounts.h"

namespace service {

class Hub;
class Mails;
struct Situation;

struct Season {
  int number = 0;
  std::int64_t begins = 0;  // in seconds
  std::int64_t ends = 0;

  /// How much of it is over, from 0 to 1.
  double ShareAt(std::int64_t time) const;
};

/// The seasons of the leagues. Whoever plays gets into a party of the own league: some people and others who are made
/// up, whose points grow meanwhile. In the end the best rise, the last fall, and each gets a mail.
class Leagues {
 public:
  struct Parts {
    Database& database;
    Accounts& accounts;
    Mails& mails;
    Hub& social;
    const Situation& situation;
  };

  explicit Leagues(const Parts& parts);

  const std::optional<Season>& CurrentSeason() const { return _season; }

  /// Runs at the end of each season, while it is still the current one.
  std::function<void()> SeasonEnds;

  /// Ends the season when it is time, and begins the next one.
  void Pass();

  /// Gives a player points. The first game of a season brings the player into a party, even if it brings no points.
  /// Without a multiplier it is that which the player has at the time.
  void Score(std::int64_t player, std::int64_t points, std::optional<int> multiplier = {});

  /// So many seconds more in which a player gets more points.
  void BoostFor(std::int64_t player, std::int64_t seconds);
  std::int64_t BoostedUntil(std::int64_t player) const;

  /// By how much the points of a player are multiplied now.
  int TimesOf(std::int64_t player) const;

  bool IsCompeting(std::int64_t player) const { return _season && FindParty(*_season, player); }

  /// Tells those who play with somebody who has risen.
  std::function<void(const data::OpponentBreakthroughMessage& message)> HasRisen;

  const League& LeagueOf(std::int64_t player) const;

  data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics> GetStatistics(std::int64_t player) const;
  data::SeasonDataResponse<data::PartyDataResponse> GetParty(std::int64_t player) const;

  /// For a profile.
  data::PlayerLeagueAndPlace GetPlace(std::int64_t player) const;

 private:
  struct Party {
    int id = 0;
    const League& league;
  };
  struct Member {
    std::int64_t player = 0;
    std::int64_t points = 0;
    std::size_t order = 0;  // of those with as many points
  };
  using Members = std::vector<Member>;  // by their places

  Season Begin(std::int64_t time);
  void End(const Season& season);
  void EndFor(std::int64_t player, const std::string& league, const Zone& zone);
  void SetLeague(std::int64_t player, const std::string& league);

  std::optional<Party> FindParty(const Season& season, std::int64_t player) const;
  void Join(const Season& season, std::int64_t player, const League& league);
  Members GetMembers(const Season& season, const Party& party, std::int64_t time) const;
  static void Sort(Members& members);
  static int PlaceOf(const Members& members, std::int64_t player);
  int PlaceAmongMadeUp(const Season& season, std::int64_t player) const;

  void Rise(std::int64_t player, const data::NewLeagueScoreMessage& score, const League& from);

  Database& _database;
  Accounts& _accounts;
  Mails& _mails;
  Hub& _social;
  const Situation& _situation;
  std::optional<Season> _season;  // that goes on
};

}  // namespace service
