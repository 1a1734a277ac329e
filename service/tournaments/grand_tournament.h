#pragma once

#include "grand_tournament_rules.h"
#include "service/accounts.h"

namespace service {

struct Service;

/// The ranking of all who win series. Its seasons are those of the leagues. In the end the best get a title, which they
/// wear for a season, and a mail.
class GrandTournament {
 public:
  explicit GrandTournament(Service& service);

  void Score(std::int64_t player, std::int64_t points);

  data::GrandTournamentResponse GetSummary(std::int64_t player);

  /// With the rows of a group. Without one it is that of the player or, for those who have none, the first.
  data::GrandTournamentLeaderboardResponse GetLeaderboard(std::int64_t player, const std::string& group);

  /// For a profile. None if the player has no points.
  std::optional<data::GrandTournamentPlace> GetPlace(std::int64_t player);

  /// Is called when the season ends.
  void End();

 private:
  struct Member {
    std::int64_t player = 0;
    std::int64_t points = 0;
  };
  using Ranking = std::vector<Member>;  // by their places

  Ranking Rank() const;
  static int PlaceIn(const Ranking& ranking, std::int64_t player);  // 0 for none
  static std::string GroupAt(int place);
  data::GrandTournamentLeaderboardPlayerResponse RowOf(const Ranking& ranking, int place) const;

  Service& _service;
  Database& _database;
};

}  // namespace service
