/*
 * Ranks real players and bots together in one seasonal leaderboard. Real points are stored in the
 * table grand_points, while bot points are calculated again on each read from the season number
 * and the elapsed part of the season. Queries, updates and the season end start from the sorted
 * list that GetStandings builds, where a place is the index plus 1, and 0 stands for no place.
 * Clients hear of changes through callbacks that run after the commit.
 */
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

GrandTournament::Standings GrandTournament::GetStandings() const {
  Standings standings;
  for (auto [player, points] : _database.Get<std::int64_t, std::int64_t>("select player, points from grand_points")) {
    standings.push_back({player, points});
  }
  // Without a current season no bots are added, so the list holds just the stored rows.
  if (const std::optional<Season>& season = _service.leagues.CurrentSeason()) {
    double progress = season->ProgressAt(_service.settings.NowSeconds());
    for (std::int64_t bot = 1; bot <= Accounts::BotCount; ++bot) {
      // Season 7 and bot 12 give the seed 7012. Seeds of different seasons don't overlap as long
      // as there are at most 1000 bots, so a bot's results differ from season to season.
      std::int64_t seed = season->number * 1000 + bot;
      std::int64_t points = SimulateGrandTournamentPoints(seed, progress);
      if (points > 0) {
        standings.push_back({bot, points});
      }
    }
  }
  // Sorts by points and then by id, both descending: of two members with 300 points, id 12 is
  // placed before id 5. The id makes the order unambiguous, so that separate calls agree on
  // places.
  std::ranges::sort(standings, std::greater(),
                    [](const Member& member) { return std::pair(member.points, member.player); });
  return standings;
}

int GrandTournament::PlaceOf(const Standings& standings, std::int64_t player) {
  auto found = std::ranges::find(standings, player, &Member::player);
  return found == standings.end() ? 0 : static_cast<int>(found - standings.begin()) + 1;
}

std::string GrandTournament::GetGroupId(int place) {
  const GrandTournamentGroup* group = FindGrandTournamentGroup(place);
  return group ? group->id : "none";
}

void GrandTournament::AddPoints(std::int64_t player, std::int64_t points) {
  if (!_service.leagues.CurrentSeason()) {
    return;
  }
  // Has to be read before the insert, which can change the order.
  int oldPlace = PlaceOf(GetStandings(), player);
  bool isNew = oldPlace == 0;
  _database.Run(
      "insert into grand_points values (?, ?) on conflict (player) do update set points = points + excluded.points",
      player, points);
  Standings newStandings = GetStandings();
  int newPlace = PlaceOf(newStandings, player);
  // The player's row exists by now, so the place is at least 1 and the index is valid.
  std::int64_t newPoints = newStandings[newPlace - 1].points;
  // If a newcomer makes the list 120 long, the message gives 120 as the old place, although the
  // old group is "none".
  std::int64_t shownOldPlace = isNew ? std::ssize(newStandings) : oldPlace;  // new players rise from the last place
  data::GrandTournamentPointsUpdatedMessage message{.OldPoints = newPoints - points,
                                                    .NewPoints = newPoints,
                                                    .OldPlace = shownOldPlace,
                                                    .NewPlace = newPlace,
                                                    .OldGroupId = GetGroupId(oldPlace),  // "none" for new players
                                                    .NewGroupId = GetGroupId(newPlace)};
  _database.AfterCommit(
      [this, player, message] { _service.social.Call(player, "GrandTournament_PointsUpdated", message); });
}

std::optional<data::GrandTournamentPlace> GrandTournament::GetPlace(std::int64_t player) {
  int place = PlaceOf(GetStandings(), player);
  return place ? std::optional(data::GrandTournamentPlace{place, GetGroupId(place)}) : std::nullopt;
}

data::GrandTournamentResponse GrandTournament::GetSummary(std::int64_t player) {
  data::GrandTournamentResponse summary{.EndDate = SeasonEndTime()};
  int place = PlaceOf(GetStandings(), player);
  if (place > 0) {
    // Null for places after the last group, such as 81: then the place is set, but the group is
    // "none" and the status is empty.
    const GrandTournamentGroup* group = FindGrandTournamentGroup(place);
    summary.Place = place;
    summary.GroupId = GetGroupId(place);
    summary.ProfileStatusId = group ? group->status : "";
  }
  for (const GrandTournamentGroup& group : GrandTournamentGroups()) {
    summary.AvailableProfileStatusIds.push_back(group.status);
  }
  return summary;
}

std::int64_t GrandTournament::SeasonEndTime() const {
  const std::optional<Season>& season = _service.leagues.CurrentSeason();
  return season ? season->endTime : 0;
}

data::GrandTournamentLeaderboardPlayerResponse GrandTournament::RowOf(const Standings& standings, int place) const {
  // Expects a place from 1 to the size of the standings.
  const Member& member = standings[place - 1];
  return {place, member.points, GetGroupId(place), _service.accounts.GetPublicInfo(member.player)};
}

data::GrandTournamentLeaderboardResponse GrandTournament::GetLeaderboard(std::int64_t player,
                                                                         const std::string& groupId) {
  Standings standings = GetStandings();
  int ownPlace = PlaceOf(standings, player);
  data::GrandTournamentLeaderboardResponse leaderboard{.PlayersCount = static_cast<int>(standings.size()),
                                                       .EndDateTimestamp = SeasonEndTime()};
  const GrandTournamentGroup* ownGroup = FindGrandTournamentGroup(ownPlace);
  const GrandTournamentGroup& defaultGroup = ownGroup ? *ownGroup : GrandTournamentGroups().front();
  leaderboard.SelectedGroupId = groupId.empty() ? defaultGroup.id : groupId;
  // Each group starts right after the previous one, so the last places 5, 20 and 80 give the
  // ranges 1-5, 6-20 and 21-80, with sizes 5, 15 and 60.
  int firstPlace = 1;
  for (const GrandTournamentGroup& group : GrandTournamentGroups()) {
    leaderboard.Groups.push_back({.GroupId = group.id,
                                  .ProfileStatusIdReward = group.status,
                                  .GroupSize = group.lastPlace - firstPlace + 1,
                                  .FirstPlace = firstPlace,
                                  .LastPlace = group.lastPlace,
                                  .Rewards = group.rewards});
    if (group.id == leaderboard.SelectedGroupId) {
      // With 12 members, the second group lists places 6 to 12, and the third one lists nobody.
      int lastTakenPlace = std::min(group.lastPlace, leaderboard.PlayersCount);
      for (int place = firstPlace; place <= lastTakenPlace; ++place) {
        leaderboard.SelectedGroup.push_back(RowOf(standings, place));
      }
    }
    firstPlace = group.lastPlace + 1;
  }
  if (ownPlace) {
    leaderboard.Player = RowOf(standings, ownPlace);
  }
  return leaderboard;
}

void GrandTournament::EndSeason() {
  // Has to be taken before the points are deleted below. The bots in it depend on the season that
  // is current at this moment.
  Standings standings = GetStandings();
  // Titles last for one season, so everybody loses theirs first. After the loop, this would wipe
  // the new titles.
  _database.Run("update players set status = ''");
  for (int place = 1; place <= std::ssize(standings); ++place) {
    const GrandTournamentGroup* group = FindGrandTournamentGroup(place);
    if (!group) {
      break;  // neither this place nor those behind it get a reward
    }
    std::int64_t player = standings[place - 1].player;
    _database.Run("update players set status = ? where id = ?", group->status, player);
    // Bots keep their places, so nobody moves up for them. The status is written for them too, but
    // they get no mail.
    if (!Accounts::IsBot(player)) {
      SendReward(player, place, *group);
    }
  }
  _database.Run("delete from grand_points");
  _database.AfterCommit([this] { _service.social.Call(Hub::Everybody, "GrandTournament_SeasonRotated", Hub::NoData); });
}

void GrandTournament::SendReward(std::int64_t player, int place, const GrandTournamentGroup& group) {
  data::GrandTournamentReward reward{
      .Place = place, .GroupId = group.id, .Rewards = group.rewards, .ProfileStatusIdReward = group.status};
  _service.mailbox.Send(player, data::MailType::GrandTournamentReward, reward, group.rewards,
                        data::ResourcesUpdateReason::LeagueReward);  // the protocol has none for this tournament
  _database.AfterCommit([this, player, status = group.status] {
    _service.social.Call(player, "Player_ProfileStatusAdded", data::ProfileStatusAddedMessage{status});
  });
}

}  // namespace service
