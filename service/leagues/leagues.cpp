#include "leagues.h"

#include <algorithm>

#include "service/service.h"

namespace service {

double Season::ShareAt(std::int64_t time) const {
  double length = std::max<double>(1, ends - begins);
  return std::clamp((time - begins) / length, 0.0, 1.0);
}

Leagues::Leagues(const Parts& parts)
    : _database(parts.database),
      _accounts(parts.accounts),
      _mails(parts.mails),
      _social(parts.social),
      _situation(parts.situation) {
  _database.Run(R"(
    create table if not exists leagues (
      player integer primary key references players on delete cascade,
      league text not null))");
  _database.Run(R"(
    create table if not exists seasons (
      number integer primary key autoincrement,
      begins integer not null,
      ends integer not null,
      is_over integer not null default 0))");
  _database.Run(R"(
    create table if not exists parties (
      id integer primary key autoincrement,
      season integer not null references seasons,
      league text not null))");
  _database.Run(R"(
    create table if not exists league_points (
      id integer primary key autoincrement,
      season integer not null references seasons,
      player integer not null references players on delete cascade,
      party integer not null references parties,
      points integer not null default 0,
      unique (season, player)))");
  _database.Run(R"(
    create table if not exists league_boosts (
      player integer primary key references players on delete cascade,
      until integer not null))");
  for (auto [number, begins, ends] :
       _database.Get<int, std::int64_t, std::int64_t>("select number, begins, ends from seasons where not is_over")) {
    _season = {number, begins, ends};
  }
}

// Seasons

void Leagues::Pass() {
  std::int64_t now = _situation.Seconds();
  std::int64_t latest = now + _situation.SeasonSeconds;
  if (_season && _season->ends > latest) {  // somebody wants shorter ones
    _database.Run("update seasons set ends = ? where number = ?", latest, _season->number);
    _season->ends = latest;
  }
  bool hasChanged = false;
  while (_season ? _season->ends <= now : _situation.SeasonSeconds > 0) {
    std::optional<Season> next;
    _database.AtOnce([&] {
      if (_season) {
        End(*_season);
      }
      // A season in which nobody has played needs no end in time.
      bool goesOn =
          _season &&
          _database.Find<int>("select 1 from league_points where season = ? and points > 0 limit 1", _season->number);
      // The first one goes on for a while already, so that somebody is there to compete with.
      bool isFirst = !_database.Find<int>("select 1 from seasons limit 1");
      if (_situation.SeasonSeconds > 0) {
        next = Begin(goesOn ? _season->ends : isFirst ? now - _situation.SeasonSeconds / 2 : now);
      }
    });
    _season = next;
    hasChanged = true;
  }
  if (hasChanged) {
    _social.Call(Hub::Everybody, "League_SeasonStarted", 0);
  }
}

Season Leagues::Begin(std::int64_t time) {
  Season season{.begins = time, .ends = time + _situation.SeasonSeconds};
  _database.Run("insert into seasons (begins, ends) values (?, ?)", season.begins, season.ends);
  season.number = static_cast<int>(_database.LastId());
  if (_season) {  // those who have played go on, until they sleep through a season
    for (auto [player] : _database.Get<std::int64_t>(
             "select player from league_points where season = ? and points > 0 order by id", _season->number)) {
      Join(season, player, LeagueOf(player));
    }
  }
  return season;
}

void Leagues::End(const Season& season) {
  if (SeasonEnds) {
    SeasonEnds();
  }
  _database.Run("update seasons set is_over = 1 where number = ?", season.number);
  for (const auto& [id, name] :
       _database.Get<int, std::string>("select id, league from parties where season = ?", season.number)) {
    const League& league = AllLeagues()[IndexOf(name)];
    int place = 0;
    for (const Member& member : GetMembers(season, {id, league}, season.ends)) {
      const Zone& zone = league.ZoneOf(++place);
      if (!Accounts::IsMadeUp(member.player)) {
        EndFor(member.player, name, zone);
      }
    }
  }
}

/// Moves a player to the league of the next season, and sends what this one has brought.
void Leagues::EndFor(std::int64_t player, const std::string& league, const Zone& zone) {
  std::size_t index = IndexOf(league);
  if (zone.action == data::LeagueAction::Rise) {
    ++index;
  } else if (zone.action == data::LeagueAction::Fall) {
    --index;
  }
  data::LeagueSeasonReward reward{
      .NewLeague = AllLeagues()[index].id, .OldLeague = league, .Action = zone.action, .Rewards = zone.rewards};
  SetLeague(player, reward.NewLeague);
  _mails.Send(player, data::MailType::LeagueSeasonReward, reward, reward.Rewards,
              data::ResourcesUpdateReason::LeagueReward);
}

// Parties

void Leagues::SetLeague(std::int64_t player, const std::string& league) {
  _database.Run("insert or replace into leagues values (?, ?)", player, league);
}

const League& Leagues::LeagueOf(std::int64_t player) const {
  const std::vector<League>& all = AllLeagues();
  if (Accounts::IsMadeUp(player)) {
    return all[player % std::size(all)];
  }
  return all[IndexOf(_database.Find<std::string>("select league from leagues where player = ?", player).value_or(""))];
}

std::optional<Leagues::Party> Leagues::FindParty(const Season& season, std::int64_t player) const {
  auto found = _database.Get<int, std::string>(
      "select parties.id, league from parties join league_points on party = parties.id "
      "where league_points.season = ? and player = ?",
      season.number, player);
  if (found.empty()) {
    return {};
  }
  const auto& [id, league] = found.front();
  return Party{id, AllLeagues()[IndexOf(league)]};
}

void Leagues::Join(const Season& season, std::int64_t player, const League& league) {
  std::optional<int> party = _database.Find<int>(
      "select id from parties where season = ? and league = ? and "
      "(select count(*) from league_points where party = parties.id) < ? limit 1",
      season.number, league.id, MostPeople);
  if (!party) {
    _database.Run("insert into parties (season, league) values (?, ?)", season.number, league.id);
    party = static_cast<int>(_database.LastId());
  }
  _database.Run(
      "insert into league_points (season, player, party) values (?, ?, ?) "
      "on conflict (season, player) do update set party = excluded.party",
      season.number, player, *party);
}

void Leagues::Sort(Members& members) {
  std::ranges::sort(members, {}, [](const Member& member) { return std::pair(-member.points, member.order); });
}

Leagues::Members Leagues::GetMembers(const Season& season, const Party& party, std::int64_t time) const {
  Members members;
  for (auto [player, points] : _database.Get<std::int64_t, std::int64_t>(
           "select player, points from league_points where party = ? order by id", party.id)) {
    members.push_back({player, points, members.size()});
  }
  std::vector<std::int64_t> others;
  for (std::int64_t player = 1; player <= Accounts::MadeUpPlayers; ++player) {
    if (&LeagueOf(player) == &party.league) {
      others.push_back(player);
    }
  }
  core::Random(party.id).Shuffle(others);
  double share = season.ShareAt(time);
  for (std::int64_t player : others) {
    if (members.size() == PartySize) {
      break;
    }
    members.push_back({player, PointsOf(party.id * 1000 + player, party.league, share), members.size()});
  }
  Sort(members);
  return members;
}

int Leagues::PlaceOf(const Members& members, std::int64_t player) {
  return 1 + static_cast<int>(std::ranges::find(members, player, &Member::player) - members.begin());
}

/// In a party of neighbours, all of them made up.
int Leagues::PlaceAmongMadeUp(const Season& season, std::int64_t player) const {
  const League& league = LeagueOf(player);
  double share = season.ShareAt(_situation.Seconds());
  const auto Neighbours = PartySize * std::ssize(AllLeagues());  // as many of each league
  std::int64_t first = (player - 1) / Neighbours * Neighbours + 1;
  Members members;
  for (std::int64_t other = first; other < first + Neighbours; ++other) {
    if (&LeagueOf(other) == &league) {
      members.push_back({other, PointsOf(season.number * 1000 + other, league, share), members.size()});
    }
  }
  Sort(members);
  return PlaceOf(members, player);
}

// Points

void Leagues::Score(std::int64_t player, std::int64_t points, std::optional<int> multiplier) {
  if (!_season || Accounts::IsMadeUp(player)) {
    return;
  }
  if (!multiplier && TimesOf(player) > 1) {
    multiplier = TimesOf(player);
  }
  _database.AtOnce([&] {
    if (!FindParty(*_season, player)) {
      Join(*_season, player, LeagueOf(player));
    }
    Party party = *FindParty(*_season, player);
    std::int64_t now = _situation.Seconds();
    data::NewLeagueScoreMessage message{.ScoreDelta = points * multiplier.value_or(1),
                                        .OldPlace = PlaceOf(GetMembers(*_season, party, now), player),
                                        .Multiplier = multiplier,
                                        .OldLeague = party.league.id};
    message.NewScore = *_database.Find<std::int64_t>(
        "update league_points set points = points + ? where season = ? and player = ? returning points",
        message.ScoreDelta, _season->number, player);
    message.NewPlace = PlaceOf(GetMembers(*_season, party, now), player);
    if (party.league.breakthroughScore && message.NewScore >= party.league.breakthroughScore) {
      Rise(player, message, party.league);
    } else if (points > 0) {
      _database.WhenKept([this, player, message] { _social.Call(player, "League_NewScore", message); });
    }
  });
}

void Leagues::BoostFor(std::int64_t player, std::int64_t seconds) {
  _database.Run("insert or replace into league_boosts values (?, ?)", player,
                std::max(BoostedUntil(player), _situation.Seconds()) + seconds);
}

std::int64_t Leagues::BoostedUntil(std::int64_t player) const {
  return _database.Find<std::int64_t>("select until from league_boosts where player = ?", player).value_or(0);
}

int Leagues::TimesOf(std::int64_t player) const {
  return _situation.Seconds() < BoostedUntil(player) ? PointsBoost : 1;
}

void Leagues::Rise(std::int64_t player, const data::NewLeagueScoreMessage& score, const League& from) {
  const League& to = AllLeagues()[IndexOf(from.id) + 1];
  SetLeague(player, to.id);
  Join(*_season, player, to);
  data::LeagueSeasonReward reward{.NewLeague = to.id,
                                  .OldLeague = from.id,
                                  .Action = data::LeagueAction::Rise,
                                  .Rewards = from.breakthroughRewards};
  _mails.Send(player, data::MailType::LeagueBreakthroughReward, reward, reward.Rewards,
              data::ResourcesUpdateReason::LeagueReward);
  data::BreakthroughMessage message{.OldScore = score.NewScore - score.ScoreDelta,
                                    .ScoreDelta = score.ScoreDelta,
                                    .OldPlace = score.OldPlace,
                                    .NewLeague = to.id,
                                    .OldLeague = from.id,
                                    .Rewards = reward.Rewards,
                                    .Multiplier = score.Multiplier};
  _database.WhenKept([this, player, message] {
    _social.Call(player, "League_Breakthrough", message);
    if (HasRisen) {
      HasRisen({player, message.OldLeague, message.NewLeague});
    }
  });
}

// What clients ask

data::PlayerLeagueAndPlace Leagues::GetPlace(std::int64_t player) const {
  data::PlayerLeagueAndPlace place{.LeagueId = LeagueOf(player).id};
  if (std::optional<Party> party = _season ? FindParty(*_season, player) : std::nullopt) {
    place.IsInParty = true;
    place.Place = PlaceOf(GetMembers(*_season, *party, _situation.Seconds()), player);
  } else if (_season && Accounts::IsMadeUp(player)) {
    place.IsInParty = true;
    place.Place = PlaceAmongMadeUp(*_season, player);
  }
  return place;
}

data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics> Leagues::GetStatistics(std::int64_t player) const {
  if (!_season) {
    return {};
  }
  data::LeaguePlayerSeasonStatistics statistics{.LeagueId = LeagueOf(player).id,
                                                .FinishDate = json::Date(std::chrono::seconds(_season->ends))};
  if (std::optional<Party> party = FindParty(*_season, player)) {
    Members members = GetMembers(*_season, *party, _situation.Seconds());
    statistics.IsInParty = true;
    statistics.Place = PlaceOf(members, player);
    statistics.Score = members[*statistics.Place - 1].points;
    for (int place = 1; place <= std::ssize(members); ++place) {
      ++statistics.SubgroupPlayersCount[party->league.ZoneOf(place).action];
    }
  }
  return {true, statistics};
}

data::SeasonDataResponse<data::PartyDataResponse> Leagues::GetParty(std::int64_t player) const {
  if (!_season) {
    return {};
  }
  data::PartyDataResponse answer{.LeagueId = LeagueOf(player).id};
  for (const League& league : AllLeagues()) {
    data::LeagueClientConfig& config = answer.LeaguesConfig.emplace_back();
    config.Id = league.id;
    for (const Zone& zone : league.zones) {
      config.Subgroups.push_back({zone.rewards, zone.first, zone.last});
    }
  }
  if (std::optional<Party> party = FindParty(*_season, player)) {
    const League& league = party->league;
    answer.IsInParty = true;
    answer.BreakthroughEnabled = league.breakthroughScore > 0;
    answer.BreakthroughScore = league.breakthroughScore;
    answer.BreakthroughRewards = league.breakthroughRewards;
    answer.Leaderboard.emplace();
    for (const Zone& zone : league.zones) {
      answer.Leaderboard->Subgroups.push_back({.Action = zone.action, .Rewards = zone.rewards});
    }
    int place = 0;
    for (const Member& member : GetMembers(*_season, *party, _situation.Seconds())) {
      data::PlayerPublic card = _accounts.GetCard(member.player);
      std::size_t zone = &league.ZoneOf(++place) - league.zones.data();
      answer.Leaderboard->Subgroups[zone].Members.push_back({.PlayerId = card.Id,
                                                             .Name = card.Name,
                                                             .AvatarUrl = card.AvatarUrl,
                                                             .Score = member.points,
                                                             .HatId = card.HatId,
                                                             .CityId = card.CityId,
                                                             .TrophyTier = card.TrophyTier,
                                                             .ProfileStatusId = card.ProfileStatusId});
    }
  }
  return {true, answer};
}

void AddLeagues(Service& service) {
  Leagues& leagues = service.leagues;
  service.accounts.details.emplace_back(
      [&](data::PlayerPublic& card) { card.LeagueId = leagues.LeagueOf(card.Id).id; });
  leagues.HasRisen = [&service](const data::OpponentBreakthroughMessage& message) {
    for (const Hub* hub : {&service.quarn.tableHub, &service.domino.tableHub}) {
      if (const Room* room = service.rooms.FindOf(message.PlayerId, *hub)) {
        for (const Sitter& sitter : room->Sitters()) {
          if (sitter.Id() != message.PlayerId) {
            service.social.Call(sitter.Id(), "League_OpponentBreakthrough", message);
          }
        }
      }
    }
  };
  service.ticks.emplace_back([&](double) { leagues.Pass(); });
  service.api.Add("GET /leagues/getSeasonStatistics",
                  [&](const Call& call) { return leagues.GetStatistics(call.player); });
  service.api.Add("GET /leagues/getPlayerParty", [&](const Call& call) { return leagues.GetParty(call.player); });
}

}  // namespace service
