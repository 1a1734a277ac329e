#include "grand_tournament.h"

#include <algorithm>

#include "service/service.h"

namespace service {

GrandTournament::GrandTournament(Service& service) : _service(service), _database(service.database) {
  _database.Run(R"(
    create table if not exists grand_points (
      player integer primary key references players on delete cascade,
      points integer not null))");
}

GrandTournament::Ranking GrandTournament::Rank() const {
  Ranking ranking;
  for (auto [player, points] : _database.Get<std::int64_t, std::int64_t>("select player, points from grand_points")) {
    ranking.push_back({player, points});
  }
  const std::optional<Season>& season = _service.leagues.CurrentSeason();
  double share = season ? season->ShareAt(_service.situation.Seconds()) : 0;
  for (std::int64_t player = 1; season && player <= Accounts::MadeUpPlayers; ++player) {
    if (std::int64_t points = GrandPointsOf(season->number * 1000 + player, share)) {
      ranking.push_back({player, points});
    }
  }
  std::ranges::sort(ranking, {}, [](const Member& member) { return std::pair(-member.points, -member.player); });
  return ranking;
}

int GrandTournament::PlaceIn(const Ranking& ranking, std::int64_t player) {
  auto found = std::ranges::find(ranking, player, &Member::player);
  return found == ranking.end() ? 0 : static_cast<int>(found - ranking.begin()) + 1;
}

std::string GrandTournament::GroupAt(int place) {
  const GrandGroup* group = GrandGroupOf(place);
  return group ? group->id : place ? "none" : "";
}

void GrandTournament::Score(std::int64_t player, std::int64_t points) {
  if (!_service.leagues.CurrentSeason()) {
    return;
  }
  Ranking before = Rank();
  int oldPlace = PlaceIn(before, player);
  _database.Run(
      "insert into grand_points values (?, ?) on conflict (player) do update set points = points + excluded.points",
      player, points);
  Ranking after = Rank();
  int newPlace = PlaceIn(after, player);
  data::GrandTournamentPointsUpdatedMessage change{.OldPoints = after[newPlace - 1].points - points,
                                                   .NewPoints = after[newPlace - 1].points,
                                                   .OldPlace = oldPlace ? oldPlace : std::ssize(after),
                                                   .NewPlace = newPlace,
                                                   .OldGroupId = GroupAt(oldPlace),
                                                   .NewGroupId = GroupAt(newPlace)};
  _database.WhenKept([this, player, change] { _service.social.Call(player, "GrandTournament_PointsUpdated", change); });
}

std::optional<data::GrandTournamentPlace> GrandTournament::GetPlace(std::int64_t player) {
  int place = PlaceIn(Rank(), player);
  return place ? std::optional(data::GrandTournamentPlace{place, GroupAt(place)}) : std::nullopt;
}

data::GrandTournamentResponse GrandTournament::GetSummary(std::int64_t player) {
  data::GrandTournamentResponse summary;
  if (const auto& season = _service.leagues.CurrentSeason()) {
    summary.EndDate = season->ends;
  }
  if (int place = PlaceIn(Rank(), player)) {
    const GrandGroup* group = GrandGroupOf(place);
    summary.Place = place;
    summary.GroupId = GroupAt(place);
    summary.ProfileStatusId = group ? group->status : "";
  }
  for (const GrandGroup& group : GrandGroups()) {
    summary.AvailableProfileStatusIds.push_back(group.status);
  }
  return summary;
}

data::GrandTournamentLeaderboardPlayerResponse GrandTournament::RowOf(const Ranking& ranking, int place) const {
  const Member& member = ranking[place - 1];
  return {place, member.points, GroupAt(place), _service.accounts.GetCard(member.player)};
}

data::GrandTournamentLeaderboardResponse GrandTournament::GetLeaderboard(std::int64_t player,
                                                                         const std::string& wanted) {
  Ranking ranking = Rank();
  int place = PlaceIn(ranking, player);
  data::GrandTournamentLeaderboardResponse board{.PlayersCount = static_cast<int>(ranking.size())};
  board.EndDateTimestamp = GetSummary(player).EndDate;
  board.SelectedGroupId = !wanted.empty()                ? wanted
                          : place && GrandGroupOf(place) ? GroupAt(place)
                                                         : GrandGroups()[0].id;
  int first = 1;
  for (const GrandGroup& group : GrandGroups()) {
    board.Groups.push_back({.GroupId = group.id,
                            .ProfileStatusIdReward = group.status,
                            .GroupSize = group.last - first + 1,
                            .FirstPlace = first,
                            .LastPlace = group.last,
                            .Rewards = group.rewards});
    for (; first <= group.last; ++first) {
      if (group.id == board.SelectedGroupId && first <= std::ssize(ranking)) {
        board.SelectedGroup.push_back(RowOf(ranking, first));
      }
    }
  }
  if (place) {
    board.Player = RowOf(ranking, place);
  }
  return board;
}

void GrandTournament::End() {
  Ranking ranking = Rank();
  _database.Run("update players set status = ''");
  for (int place = 1; place <= std::ssize(ranking); ++place) {
    const GrandGroup* group = GrandGroupOf(place);
    std::int64_t player = ranking[place - 1].player;
    if (!group) {
      break;
    }
    _database.Run("update players set status = ? where id = ?", group->status, player);
    if (!Accounts::IsMadeUp(player)) {
      _service.mails.Send(
          player, data::MailType::GrandTournamentReward,
          data::GrandTournamentReward{
              .Place = place, .GroupId = group->id, .Rewards = group->rewards, .ProfileStatusIdReward = group->status},
          group->rewards, data::ResourcesUpdateReason::LeagueReward);
      _database.WhenKept([this, player, group] {
        _service.social.Call(player, "Player_ProfileStatusAdded", data::ProfileStatusAddedMessage{group->status});
      });
    }
  }
  _database.Run("delete from grand_points");
  _database.WhenKept([this] { _service.social.Call(Hub::Everybody, "GrandTournament_SeasonRotated", 0); });
}

}  // namespace service
