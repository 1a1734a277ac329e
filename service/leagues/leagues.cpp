/*
 * Runs the league seasons: groups human players into parties, ranks them against simulated bots,
 * and moves them between leagues with rewards sent by mail. Tick drives the seasons, ending one
 * and beginning the next in a single transaction, while AddPoints records scores and can promote a
 * player in mid-season. Humans have rows in the database, but the points of bots are recomputed
 * from seeds and the elapsed part of the season whenever a ranking is needed. _season mirrors the
 * unfinished row in the seasons table and is empty if there is none.
 */
#include "leagues.h"

#include <algorithm>

#include "service/service.h"

namespace service {

/// Returns a different seed for each bot in each party, or in each season for the places in profiles.
static std::int64_t MakeSeed(std::int64_t partyOrSeason, std::int64_t bot) {
  // Bot ids must stay below 1000 so that the seeds of neighbouring parties can't overlap: bot 42
  // in party 7 gets 7042, and party 8 starts after 8000.
  static_assert(Accounts::BotCount < 1000);
  return partyOrSeason * 1000 + bot;
}

double Season::ProgressAt(std::int64_t time) const {
  // At least 1, so that an empty season doesn't cause a division by zero. As a double, it also
  // keeps the fraction: 250 seconds into a season of 1000 gives 0.25.
  double length = std::max<double>(1, endTime - startTime);
  return std::clamp((time - startTime) / length, 0.0, 1.0);
}

Leagues::Leagues(const Dependencies& dependencies)
    : _database(dependencies.database),
      _accounts(dependencies.accounts),
      _mailbox(dependencies.mailbox),
      _social(dependencies.social),
      _settings(dependencies.settings) {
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
  // The unique constraint gives a player one row, and so one party, per season. AssignParty
  // depends on it to move a player instead of adding a second row.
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
  // Picks up an unfinished season after a restart. If its end has passed in the meantime, the next
  // Tick switches seasons.
  auto currentSeason =
      _database.Get<int, std::int64_t, std::int64_t>("select number, begins, ends from seasons where not is_over");
  if (!currentSeason.empty()) {
    auto [number, begins, ends] = currentSeason.front();
    _season = {number, begins, ends};
  }
}

// Seasons

void Leagues::Tick() {
  std::int64_t now = _settings.NowSeconds();
  std::int64_t maxEndTime = now + _settings.SeasonSeconds;
  // Also covers leagues being disabled during a season: with SeasonSeconds at 0, the end moves to
  // the present, and the season is ended below without a successor.
  bool isSeasonTooLong = _season && _season->endTime > maxEndTime;
  if (isSeasonTooLong) {  // because SeasonSeconds has been reduced, or the clock has been set back
    // Keeps the start from lying in the future if the clock was set back to before it.
    _season->startTime = std::min(_season->startTime, now);
    _season->endTime = maxEndTime;
    _database.Run("update seasons set begins = ?, ends = ? where number = ?", _season->startTime, _season->endTime,
                  _season->number);
  }
  if (IsSeasonSwitchDue(now)) {
    SwitchSeason(now);
    _social.Call(Hub::Everybody, "League_SeasonStarted", Hub::NoData);  // even if none follows, so that clients reload
  }
}

bool Leagues::IsSeasonSwitchDue(std::int64_t now) const {
  bool areLeaguesEnabled = _settings.SeasonSeconds > 0;
  // Without a current season, one is due as soon as the leagues are enabled, so enabling them
  // takes effect at the next Tick.
  return _season ? _season->endTime <= now : areLeaguesEnabled;
}

/// Ends the current season, if there is one. Starts the next one only if the leagues are enabled.
void Leagues::SwitchSeason(std::int64_t now) {
  // Kept apart from _season until the transaction is done. GetNextStartTime and BeginSeason still
  // need the old season, and if something throws, _season stays as it was.
  std::optional<Season> nextSeason;
  _database.Transaction([&] {
    if (_season) {
      // Must come before BeginSeason, which reads the players' leagues to assign their parties. In
      // the other order, they would start the new season in their old league.
      EndSeason(*_season);
    }
    if (_settings.SeasonSeconds > 0) {
      nextSeason = BeginSeason(GetNextStartTime(now), /*previousSeason=*/_season);
    }
  });
  _season = nextSeason;
}

std::int64_t Leagues::GetNextStartTime(std::int64_t now) const {
  bool isFirstSeason = !_database.Find<int>("select 1 from seasons limit 1");
  if (isFirstSeason) {
    // Half of the first season is already over when it starts, so that the bots have points.
    return now - _settings.SeasonSeconds / 2;
  }
  // Seasons usually follow each other without a gap. But after a break, the next one starts now, so that players aren't
  // relegated for having missed half of it.
  bool wasPlayed = _season && _database.Find<int>("select 1 from league_points where season = ? and points > 0 limit 1",
                                                  _season->number);
  // With a season length of 1000 that ended at 5000, a switch at 5400 is close enough to continue
  // from 5000, but one at 5600 starts at 5600. A continued season thus has at least half of its
  // length left.
  bool hasJustEnded = _season && now - _season->endTime <= _settings.SeasonSeconds / 2;
  bool hadBreak = !wasPlayed || !hasJustEnded;
  // Without a current season, wasPlayed is false and hadBreak true, so _season isn't dereferenced
  // here.
  return hadBreak ? now : _season->endTime;
}

Season Leagues::BeginSeason(std::int64_t startTime, const std::optional<Season>& previousSeason) {
  Season newSeason{.startTime = startTime, .endTime = startTime + _settings.SeasonSeconds};
  _database.Run("insert into seasons (begins, ends) values (?, ?)", newSeason.startTime, newSeason.endTime);
  // Read right after the insert, because AssignParty may insert further rows. The number must be
  // set before that, as it links the new rows to this season.
  newSeason.number = static_cast<int>(_database.LastId());
  if (previousSeason) {
    // Players who scored in the previous season take part in the new one automatically.
    auto players = _database.Get<std::int64_t>(
        "select player from league_points where season = ? and points > 0 order by id", previousSeason->number);
    // Players who are left out here because they had no points join a party when AddPoints is next
    // called for them.
    for (auto [player] : players) {
      AssignParty(newSeason, player, LeagueOf(player));
    }
  }
  return newSeason;
}

void Leagues::EndSeason(const Season& season) {
  // Runs before the season is marked as over and before leagues change, but already inside the
  // transaction of SwitchSeason.
  if (OnSeasonEnd) {
    OnSeasonEnd();
  }
  _database.Run("update seasons set is_over = 1 where number = ?", season.number);
  auto parties = _database.Get<int, std::string>("select id, league from parties where season = ?", season.number);
  for (const auto& [id, leagueId] : parties) {
    const League& league = AllLeagues()[LeagueIndex(leagueId)];
    int place = 1;
    // Ranks at the official end rather than the current time, so the result doesn't depend on how
    // late the switch happens. Progress is then 1, and bots have their full score.
    for (const Member& member : GetMembers(season, {id, league}, season.endTime)) {
      // Bots are skipped because their league follows from their id, but they still take up
      // places: a human behind three bots is fourth.
      if (!Accounts::IsBot(member.player)) {
        EndSeasonFor(member.player, leagueId, league.ZoneOf(place));
      }
      ++place;
    }
  }
}

/// Moves a player to their league for the next season, and sends their rewards for this one.
void Leagues::EndSeasonFor(std::int64_t player, const std::string& league, const Zone& zone) {
  std::size_t index = LeagueIndex(league);  // stays valid, because the first league has no Fall, and the last no Rise
  if (zone.action == data::LeagueAction::Rise) {
    ++index;
  } else if (zone.action == data::LeagueAction::Fall) {
    --index;
  }
  // The rewards are those of the league that was played, not the new one. For example, place 2 in
  // silver moves the player from index 1 to 2, which is gold, with silver's rewards for places 1
  // to 5.
  data::LeagueSeasonReward payload{
      .NewLeague = AllLeagues()[index].id, .OldLeague = league, .Action = zone.action, .Rewards = zone.rewards};
  SetLeague(player, payload.NewLeague);
  _mailbox.Send(player, data::MailType::LeagueSeasonReward, payload, payload.Rewards,
                data::ResourcesUpdateReason::LeagueReward);
}

// Parties

void Leagues::SetLeague(std::int64_t player, const std::string& league) {
  // The player is the primary key, so this overwrites the previous league instead of adding a row.
  _database.Run("insert or replace into leagues values (?, ?)", player, league);
}

const League& Leagues::LeagueOf(std::int64_t player) const {
  const std::vector<League>& all = AllLeagues();
  if (Accounts::IsBot(player)) {
    // Spreads the bots evenly over the leagues by id: with three leagues, bot 3 is in bronze, bot
    // 4 in silver and bot 5 in gold.
    return all[player % std::size(all)];
  }
  auto league = _database.Find<std::string>("select league from leagues where player = ?", player);
  // Players without a row haven't been moved yet and count as members of the lowest league.
  return league ? all[LeagueIndex(*league)] : all.front();
}

std::optional<Leagues::Party> Leagues::FindParty(const Season& season, std::int64_t player) const {
  // Takes the league from the party rather than from the player's own row, so zones and thresholds
  // match the leaderboard the player is on.
  auto found = _database.Get<int, std::string>(
      "select parties.id, league from parties join league_points on party = parties.id "
      "where league_points.season = ? and player = ?",
      season.number, player);
  if (found.empty()) {
    return {};
  }
  const auto& [id, league] = found.front();
  return Party{id, AllLeagues()[LeagueIndex(league)]};
}

Leagues::Party Leagues::FindOrAssignParty(const Season& season, std::int64_t player) {
  std::optional<Party> party = FindParty(season, player);
  if (party) {
    return *party;
  }
  AssignParty(season, player, LeagueOf(player));
  // The row exists now, because AssignParty has just written it, so value() finds a party.
  return FindParty(season, player).value();
}

/// Adds the player to a party of this league. Players who are promoted during a season keep their points.
void Leagues::AssignParty(const Season& season, std::int64_t player, const League& league) {
  // Looks for a party that still has room. Bots aren't counted, as they have no rows: the first
  // five humans share a party, and a sixth gets a new one.
  std::optional<int> party = _database.Find<int>(
      "select id from parties where season = ? and league = ? and "
      "(select count(*) from league_points where party = parties.id) < ? limit 1",
      season.number, league.id, MaxHumansPerParty);
  if (!party) {
    _database.Run("insert into parties (season, league) values (?, ?)", season.number, league.id);
    party = static_cast<int>(_database.LastId());
  }
  // A new row starts with 0 points through the column's default. For an existing row, only the
  // party changes, which keeps the points and frees a place in the old party.
  _database.Run(
      "insert into league_points (season, player, party) values (?, ?, ?) "
      "on conflict (season, player) do update set party = excluded.party",
      season.number, player, *party);
}

void Leagues::Sort(Members& members) {
  // Negating the points puts the highest score first. Equal scores are ordered by the tiebreaker,
  // which is the order of insertion, so the ranking is the same on each call and humans come
  // before bots.
  std::ranges::sort(members, {}, [](const Member& member) { return std::pair(-member.points, member.tiebreaker); });
}

/// Returns all bots in the party's league in random order. The order is always the same for the same party.
std::vector<std::int64_t> Leagues::GetShuffledBots(const Party& party) const {
  std::vector<std::int64_t> bots;
  for (std::int64_t bot = 1; bot <= Accounts::BotCount; ++bot) {
    // Compares addresses, which requires that the party refers to the element in AllLeagues() and
    // doesn't hold a copy.
    bool isInLeague = &LeagueOf(bot) == &party.league;
    if (isInLeague) {
      bots.push_back(bot);
    }
  }
  // Seeding with the party id repeats the same order on each call. Otherwise, the bots on a
  // leaderboard would change with each request.
  core::Random(party.id).Shuffle(bots);
  return bots;
}

/// Returns the humans in the party, and fills the remaining places with bots.
Leagues::Members Leagues::GetMembers(const Season& season, const Party& party, std::int64_t time) const {
  // Ordered by id, so that among humans with equal points, the one who joined the season first is
  // ahead.
  auto humans = _database.Get<std::int64_t, std::int64_t>(
      "select player, points from league_points where party = ? order by id", party.id);
  Members members;
  for (auto [player, points] : humans) {
    members.push_back({.player = player, .points = points, .tiebreaker = members.size()});
  }
  double progress = season.ProgressAt(time);
  // Three humans are joined by up to 17 bots. As the bots' order is fixed, a fourth human takes
  // the place of the last one chosen, and the others stay.
  for (std::int64_t bot : GetShuffledBots(party)) {
    if (members.size() == PartySize) {
      break;
    }
    // The party id is part of the seed, so a bot that appears in several parties has a separate
    // season in each.
    std::int64_t points = SimulateBotPoints(MakeSeed(party.id, bot), party.league, progress);
    members.push_back({.player = bot, .points = points, .tiebreaker = members.size()});
  }
  Sort(members);
  return members;
}

int Leagues::PlaceOf(const Members& members, std::int64_t player) {
  // Places count from 1. The player must be among the members, because the result for a missing
  // one is a place after the last.
  return 1 + static_cast<int>(std::ranges::find(members, player, &Member::player) - members.begin());
}

/// Returns the place for a bot's profile. As a bot can be in many parties, ranks it among the bots of its league in a
/// fixed block of ids, as if they were a party.
int Leagues::FindPlaceAmongBots(const Season& season, std::int64_t bot) const {
  const League& league = LeagueOf(bot);
  double progress = season.ProgressAt(_settings.NowSeconds());
  const auto blockSize = PartySize * std::ssize(AllLeagues());  // enough for a full party in each league
  // Ids start at 1, so the offset within the block is computed from bot - 1. With blocks of 60,
  // bot 75 has the offset 74 % 60 = 14, and its block starts at 61.
  std::int64_t firstInBlock = bot - (bot - 1) % blockSize;
  Members members;
  for (std::int64_t other = firstInBlock; other < firstInBlock + blockSize; ++other) {
    bool isInSameLeague = &LeagueOf(other) == &league;
    if (isInSameLeague) {
      // Uses the season number instead of a party id, so the place shown in a profile doesn't
      // depend on who is looking.
      std::int64_t points = SimulateBotPoints(MakeSeed(season.number, other), league, progress);
      members.push_back({.player = other, .points = points, .tiebreaker = members.size()});
    }
  }
  Sort(members);
  return PlaceOf(members, bot);
}

// Points

void Leagues::AddPoints(std::int64_t player, std::int64_t points, std::optional<int> multiplier) {
  if (!_season || Accounts::IsBot(player)) {
    return;
  }
  int boostMultiplier = GetPointsMultiplier(player);
  // A multiplier passed by the caller takes precedence and isn't combined with the boost. With a
  // boost alone, 30 points become 60.
  if (!multiplier && boostMultiplier > 1) {  // stays empty for 1, because clients show "x2" for any value
    multiplier = boostMultiplier;
  }
  _database.Transaction([&] {
    // A player's first points in a season put them into a party here. Even a call with 0 points
    // does so.
    Party party = FindOrAssignParty(*_season, player);
    std::int64_t now = _settings.NowSeconds();
    // The old place must be determined before the update below. Both rankings use the same time,
    // so bots don't gain points in between and the difference comes from this score alone.
    data::NewLeagueScoreMessage message{.ScoreDelta = points * multiplier.value_or(1),
                                        .OldPlace = PlaceOf(GetMembers(*_season, party, now), player),
                                        .Multiplier = multiplier,
                                        .OldLeague = party.league.id};
    // Safe to dereference, because FindOrAssignParty has made sure that the row exists.
    message.NewScore = *_database.Find<std::int64_t>(
        "update league_points set points = points + ? where season = ? and player = ? returning points",
        message.ScoreDelta, _season->number, player);
    message.NewPlace = PlaceOf(GetMembers(*_season, party, now), player);
    std::int64_t breakthroughScore = party.league.breakthroughScore;
    // A breakthrough sends its own message in place of the usual one. Without it, clients are only
    // notified if there were points to add.
    if (breakthroughScore > 0 && message.NewScore >= breakthroughScore) {
      Promote(player, message, party.league);
    } else if (points > 0) {
      _database.AfterCommit([this, player, message] { _social.Call(player, "League_NewScore", message); });
    }
  });
}

void Leagues::ExtendBoost(std::int64_t player, std::int64_t seconds) {
  // Consecutive boosts add up: with 600 seconds left, another 1800 end 2400 seconds from now.
  // After an expired boost, the time counts from now.
  std::int64_t start = std::max(GetBoostEnd(player), _settings.NowSeconds());
  _database.Run("insert or replace into league_boosts values (?, ?)", player, start + seconds);
}

std::int64_t Leagues::GetBoostEnd(std::int64_t player) const {
  constexpr std::int64_t MaxBoostSeconds = 24 * 60 * 60;  // more than a player can get in a row
  auto end = _database.Find<std::int64_t>("select until from league_boosts where player = ?", player).value_or(0);
  // An end more than a day ahead is treated as no boost, so a clock that was set back can't leave
  // a player with a very long one. ExtendBoost then starts from the present again.
  bool wasClockSetBack = end > _settings.NowSeconds() + MaxBoostSeconds;
  return wasClockSetBack ? 0 : end;
}

int Leagues::GetPointsMultiplier(std::int64_t player) const {
  return _settings.NowSeconds() < GetBoostEnd(player) ? BoostMultiplier : 1;
}

void Leagues::Promote(std::int64_t player, const data::NewLeagueScoreMessage& score, const League& oldLeague) {
  // The index stays in range, because the highest league has no breakthrough score and so can't
  // lead here.
  const League& newLeague = AllLeagues()[LeagueIndex(oldLeague.id) + 1];
  SetLeague(player, newLeague.id);
  // Moves the player's row for this season, so their points count in the new party at once:
  // someone promoted from bronze with 1010 enters silver with 1010.
  AssignParty(*_season, player, newLeague);
  data::LeagueSeasonReward payload{.NewLeague = newLeague.id,
                                   .OldLeague = oldLeague.id,
                                   .Action = data::LeagueAction::Rise,
                                   .Rewards = oldLeague.breakthroughRewards};
  _mailbox.Send(player, data::MailType::LeagueBreakthroughReward, payload, payload.Rewards,
                data::ResourcesUpdateReason::LeagueReward);
  // The old score is derived from the new one: 1010 after a gain of 60 gives 950. The new place
  // from AddPoints is left out, as it refers to the party that the player has just left.
  data::BreakthroughMessage message{.OldScore = score.NewScore - score.ScoreDelta,
                                    .ScoreDelta = score.ScoreDelta,
                                    .OldPlace = score.OldPlace,
                                    .NewLeague = newLeague.id,
                                    .OldLeague = oldLeague.id,
                                    .Rewards = payload.Rewards,
                                    .Multiplier = score.Multiplier};
  _database.AfterCommit([this, player, message] {
    _social.Call(player, "League_Breakthrough", message);
    if (OnPromotion) {
      OnPromotion({player, message.OldLeague, message.NewLeague});
    }
  });
}

// Responses to clients

data::PlayerLeagueAndPlace Leagues::GetPlace(std::int64_t player) const {
  data::PlayerLeagueAndPlace place{.LeagueId = LeagueOf(player).id};
  if (!_season) {
    return place;
  }
  // AddPoints ignores bots, so they have no party of their own and get a place from the second
  // branch. A human without a party gets just the league.
  if (std::optional<Party> party = FindParty(*_season, player)) {
    place.IsInParty = true;
    place.Place = PlaceOf(GetMembers(*_season, *party, _settings.NowSeconds()), player);
  } else if (Accounts::IsBot(player)) {
    place.IsInParty = true;
    place.Place = FindPlaceAmongBots(*_season, player);
  }
  return place;
}

data::SeasonDataResponse<data::LeaguePlayerSeasonStatistics> Leagues::GetStatistics(std::int64_t player) const {
  if (!_season) {
    return {};
  }
  data::LeaguePlayerSeasonStatistics statistics{.LeagueId = LeagueOf(player).id,
                                                .FinishDate = json::Date(std::chrono::seconds(_season->endTime))};
  if (std::optional<Party> party = FindParty(*_season, player)) {
    Members members = GetMembers(*_season, *party, _settings.NowSeconds());
    statistics.IsInParty = true;
    statistics.Place = PlaceOf(members, player);
    // The members are sorted, so the player's place also gives their position in the list.
    statistics.Score = members[*statistics.Place - 1].points;
    for (int place = 1; place <= std::ssize(members); ++place) {
      // Zones with the same action are added up. A full bronze party gives 7 for Rise, from places
      // 1 to 3 and 4 to 7, and 13 for Stay.
      ++statistics.SubgroupPlayersCount[party->league.ZoneOf(place).action];
    }
  }
  return {.IsSeasonActive = true, .Data = statistics};
}

data::SeasonDataResponse<data::PartyDataResponse> Leagues::GetParty(std::int64_t player) const {
  if (!_season) {
    return {};
  }
  // The league configs are included even if the player has no party yet.
  data::PartyDataResponse response{.LeagueId = LeagueOf(player).id, .LeaguesConfig = GetLeagueConfigs()};
  if (std::optional<Party> party = FindParty(*_season, player)) {
    const League& league = party->league;
    response.IsInParty = true;
    response.BreakthroughEnabled = league.breakthroughScore > 0;
    response.BreakthroughScore = league.breakthroughScore;
    response.BreakthroughRewards = league.breakthroughRewards;
    response.Leaderboard = GetLeaderboard(*_season, *party);
  }
  return {.IsSeasonActive = true, .Data = response};
}

std::vector<data::LeagueClientConfig> Leagues::GetLeagueConfigs() {
  std::vector<data::LeagueClientConfig> configs;
  for (const League& league : AllLeagues()) {
    data::LeagueClientConfig& config = configs.emplace_back();
    config.Id = league.id;
    for (const Zone& zone : league.zones) {
      config.Subgroups.push_back({zone.rewards, zone.firstPlace, zone.lastPlace});
    }
  }
  return configs;
}

data::Leaderboard Leagues::GetLeaderboard(const Season& season, const Party& party) const {
  const League& league = party.league;
  data::Leaderboard leaderboard;
  // Creates one subgroup per zone up front, in the same order, so that the zone index below can be
  // used directly and zones without members are still listed.
  for (const Zone& zone : league.zones) {
    leaderboard.Subgroups.push_back({.Action = zone.action, .Rewards = zone.rewards});
  }
  int place = 1;
  for (const Member& member : GetMembers(season, party, _settings.NowSeconds())) {
    std::size_t zoneIndex = league.ZoneIndexOf(place);
    data::PlayerPublic publicInfo = _accounts.GetPublicInfo(member.player);
    leaderboard.Subgroups[zoneIndex].Members.push_back({.PlayerId = publicInfo.Id,
                                                        .Name = publicInfo.Name,
                                                        .AvatarUrl = publicInfo.AvatarUrl,
                                                        .Score = member.points,
                                                        .HatId = publicInfo.HatId,
                                                        .CityId = publicInfo.CityId,
                                                        .TrophyTier = publicInfo.TrophyTier,
                                                        .ProfileStatusId = publicInfo.ProfileStatusId});
    ++place;
  }
  return leaderboard;
}

/// Notifies the other players at the table that a player has been promoted.
static void ShowPromotion(Service& service, const data::OpponentBreakthroughMessage& message) {
  for (const Hub* hub : {&service.quarn.tableHub, &service.domino.tableHub}) {
    // A player can have a room in either game, so both hubs are checked and a missing room just
    // leads to the next one.
    const Room* room = service.rooms.FindByPlayer(message.PlayerId, *hub);
    if (!room) {
      continue;
    }
    for (const RoomPlayer& roomPlayer : room->Players()) {
      if (roomPlayer.Id() != message.PlayerId) {
        service.social.Call(roomPlayer.Id(), "League_OpponentBreakthrough", message);
      }
    }
  }
}

void AddLeagueRoutes(Service& service) {
  Leagues& leagues = service.leagues;
  // LeagueOf handles bots as well, so their public info gets a league too. The handlers registered
  // here keep references to the service, which must outlive them.
  service.accounts.playerInfoProviders.emplace_back(
      [&](data::PlayerPublic& playerInfo) { playerInfo.LeagueId = leagues.LeagueOf(playerInfo.Id).id; });
  leagues.OnPromotion = [&](const data::OpponentBreakthroughMessage& message) { ShowPromotion(service, message); };
  // The elapsed time isn't needed, because Leagues::Tick reads the clock from the settings.
  service.tickHandlers.emplace_back([&](double) { leagues.Tick(); });
  service.api.Add("GET /leagues/getSeasonStatistics",
                  [&](const Call& call) { return leagues.GetStatistics(call.player); });
  service.api.Add("GET /leagues/getPlayerParty", [&](const Call& call) { return leagues.GetParty(call.player); });
}

}  // namespace service
