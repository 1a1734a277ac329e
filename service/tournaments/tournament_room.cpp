/*
 * Runs the tables at which players play one stage of their series, and registers the routes of the
 * tournaments. ResumeSeries seats a player at a matching open table or creates one, and the table
 * keeps a copy of each player's progress. OnMove reports decided stages to
 * Tournaments::FinishStage and stores the returned status, which later picks the kick reason and
 * fills the updates for clients. AddTournamentRoutes also connects the season end and the public
 * player info with the tournaments.
 */
#include "tournament_room.h"

#include <algorithm>

#include "service/games/quarn_match.h"
#include "service/service.h"
#include "util/result_keys.h"

namespace service {

namespace {

using Status = data::StageStatus;
using data::PlayerGameResultType;

data::RoomSettingsOf<data::QuarnGame> SettingsOf(const Tournaments::Series& series) {
  data::RoomSettingsOf<data::QuarnGame> settings;
  settings.Bet = series.progress.SelectedBet;
  settings.SpecificGameSettings = series.city.game.ToQuarnSettings();
  return settings;
}

data::KickReason GetKickReason(Status status) {
  switch (status) {
    case Status::SeriesCompleted:
      return data::KickReason::TournamentSeriesCompleted;
    case Status::StageDefeated:
      return data::KickReason::TournamentStageDefeated;
    case Status::StageDefeatedWithoutOptions:
      return data::KickReason::TournamentStageDefeatedWithoutOptions;
    default:  // won, or a draw
      return data::KickReason::TournamentStageCompleted;
  }
}

}  // namespace

TournamentRoom::TournamentRoom(Service& service, const Tournaments::Series& series)
    : GameRoom(service, service.quarn, SettingsOf(series), /*owner=*/0),
      _city(series.city),
      _stage(series.progress.SeriesStage) {}

bool TournamentRoom::Accepts(const Tournaments::Series& series) const {
  // Cities are compared by address, so both series have to refer to the same CityRules object; an
  // equal copy would not match.
  return IsOpen() && &_city == &series.city && _stage == series.progress.SeriesStage &&
         Bet() == series.progress.SelectedBet;
}

void TournamentRoom::SitDown(std::int64_t player, const Tournaments::Series& series) {
  // Must come before the player is seated: updates look up the entry with at(), which throws if
  // there is none. A player who sits down again starts with a fresh status.
  _stages[player] = {series.progress};
  Room::SitDown(player);
}

/// Returns the result of a player, or nothing while they are still playing.
std::optional<PlayerGameResultType> TournamentRoom::ResultOf(const RoomPlayer& roomPlayer) const {
  // Once the game is over, its results decide, and they must list everybody at the table.
  if (_gameOver) {
    return std::ranges::find(*_gameOver->PlayerResults, roomPlayer.Id(), &data::PlayerResultData::Id)->Type;
  }
  return IsOut(roomPlayer.seat) ? std::optional(PlayerGameResultType::Finish) : std::nullopt;
}

/// Players stay until the end of the attack in which they go out, because it can still end in a draw.
bool TournamentRoom::IsOut(int seat) const {
  return dynamic_cast<const QuarnMatch&>(*_match).HasFinishedBeforeAttack(seat);
}

void TournamentRoom::OnMove() {
  for (const RoomPlayer& roomPlayer : _players) {
    auto entry = _stages.find(roomPlayer.Id());
    if (entry == _stages.end()) {  // a bot
      continue;
    }
    Stage& stage = entry->second;
    std::optional<PlayerGameResultType> result = ResultOf(roomPlayer);
    // Once FinishStage has returned a decided status, later moves don't report the stage again.
    if (result && stage.status == Status::StageNotFinished) {
      stage.status = _service.tournaments.FinishStage(roomPlayer.Id(), _city.id, *result);
    }
  }
}

void TournamentRoom::OnGameOver() {
  // The kick reason follows from the status that OnMove has stored, so the final results have to
  // pass through OnMove first.
  for (const auto& [player, stage] : _stages) {
    // Entries are kept when players leave, so some may belong to players who are no longer here.
    if (Find(player)) {
      Kick(player, GetKickReason(stage.status));
    }
  }
}

void TournamentRoom::FillTypeSpecificFields(data::TournamentRoomUpdateData<data::QuarnGame>& update,
                                            const RoomPlayer& receiver) const {
  // Bots have no entry, so updates can be built for real players only.
  const Stage& stage = _stages.at(receiver.Id());
  update.CityId = _city.id;
  update.SeriesStage = stage.series.SeriesStage;
  update.StagesCount = _city.stages;
  update.BetReward = stage.series.BetReward;
  update.PointsReward = stage.series.PointsReward;
  update.StageStatus = _match ? stage.status : Status::StageNotStarted;
  // Only the last player loses, so everybody who finishes earlier has won the stage.
  bool hasFinishedEarly = _match && !_gameOver && stage.status != Status::StageNotFinished;
  // The match goes on for the others, so the update contains a result made for the receiver alone,
  // with place 1.
  if (hasFinishedEarly) {
    update.GameResult = {.PlayerResults = std::vector{data::BasePlayerGameResult{
                             .Id = receiver.Id(), .Type = PlayerGameResultType::Finish, .Place = 1}}};
  }
  auto self = std::ranges::find(update.Players, receiver.Id(), &data::RoomUpdatePlayerData::Id);
  // If a player runs out of cards in the middle of an attack, the game data already says finished
  // while the stage is still undecided.
  bool isStageUndecided = _match && stage.status == Status::StageNotFinished;
  if (isStageUndecided && self->GameData->IsGameFinished()) {  // out of cards, but the attack may still end in a draw
    self->GameData->State = QuarnPosition::WaitingState;       // otherwise, clients would offer the exit
  }
}

namespace {

/// The body of requests about a city.
struct CityRequest {
  // One body serves several routes, each reading just what it needs: selectTrophy uses the city,
  // rollRewardWheel also the bet, and retryStage the city and the option.
  std::string CityId;
  std::int64_t SelectedBet = 0;
  data::RetryType RetryOption{};

  JSON(CityId, SelectedBet, RetryOption)
};

/// Resumes a series at a table that is waiting for players, or at a new one.
Room& ResumeSeries(Service& service, std::int64_t player, const Tournaments::Series& series) {
  if (service.rooms.FindByPlayer(player, service.quarn.tableHub)) {
    throw ApiError(client::ResultKeys::PlayerAlreadyInRoom);
  }
  // A defeat has to be dealt with through retryStage or exitSeries; while the status stays like
  // this, the player gets no table.
  if (series.progress.SeriesStageStatus == data::SeriesStageStatus::Defeated) {
    throw ApiError(client::ResultKeys::TournamentSeriesStageDefeated);
  }
  auto openTables =
      service.rooms.FindAll<TournamentRoom>([&](const TournamentRoom& table) { return table.Accepts(series); });
  // Takes the first match, and opens a table only if there is none.
  TournamentRoom& table =
      openTables.empty() ? service.rooms.Add(std::make_unique<TournamentRoom>(service, series)) : *openTables.front();
  table.SitDown(player, series);
  return table;
}

/// Returns the bots that the client shows as recent players in a city. Each city has different bots.
data::TournamentCityRecentPlayers PickBotsAsRecentPlayers(Service& service, const CityRules& city, std::int64_t count) {
  constexpr std::int64_t MaxCount = 10;
  std::int64_t cityCount = std::ssize(AllCities());
  std::int64_t cityIndex = std::ranges::find(AllCities(), city.id, &CityRules::id) - AllCities().begin();
  data::TournamentCityRecentPlayers response;
  for (std::int64_t i = 0; i < std::min(count, MaxCount); ++i) {
    // With 4 cities, the city with index 2 gets the bots 3, 7, 11 and so on, which no other city
    // shares. For a full list, BotCount has to be at least 10 times the number of cities;
    // otherwise some ids would not be bots.
    std::int64_t firstBotInGroup = 1 + i * cityCount;  // each group has one bot for each city
    data::PlayerPublic publicInfo = service.accounts.GetPublicInfo(firstBotInGroup + cityIndex);
    response.Players.push_back({publicInfo.Id, publicInfo.AvatarUrl});
  }
  return response;
}

}  // namespace

// The handlers keep references into the service, so it has to outlive them.
void AddTournamentRoutes(Service& service) {
  Api& api = service.api;
  Tournaments& tournaments = service.tournaments;
  GrandTournament& grandTournament = service.grandTournament;
  service.leagues.OnSeasonEnd = [&] { grandTournament.EndSeason(); };
  service.accounts.playerInfoProviders.emplace_back([&](data::PlayerPublic& playerInfo) {
    if (!Accounts::IsBot(playerInfo.Id)) {
      // Without a selected trophy, the city and the tier stay as they were.
      if (std::optional<data::Trophy> trophy = tournaments.GetTrophies(playerInfo.Id).SelectedTrophy) {
        playerInfo.CityId = trophy->CityId;
        playerInfo.TrophyTier = trophy->TrophyTier;
      }
    }
  });

  api.Add("GET /tournaments/getTournaments", [&](const Call& call) {
    return data::GetTournamentsResponse{tournaments.GetCities(call.player), grandTournament.GetSummary(call.player)};
  });
  api.Add("GET /tournaments/getTrophies", [&](const Call& call) { return tournaments.GetTrophies(call.player); });
  api.Add("POST /tournaments/selectTrophy",
          [&](const Call& call, const CityRequest& request) { tournaments.SelectTrophy(call.player, request.CityId); });
  api.Add("POST /tournaments/deselectTrophy", [&](const Call& call) { tournaments.DeselectTrophy(call.player); });
  api.Add("POST /tournaments/rollRewardWheel", [&](const Call& call, const CityRequest& request) {
    return data::TournamentWheelRolledReward{tournaments.StartSeries(call.player, request.CityId, request.SelectedBet)};
  });
  api.Add("GET /tournaments/getRetryOptions", [&](const Call& call) {
    return data::RetryStageOptions{
        tournaments.GetRetryOptions(call.player, tournaments.GetSeries(call.player, call.Get("cityId")))};
  });
  api.Add("POST /tournaments/retryStage", [&](const Call& call, const CityRequest& request) {
    tournaments.Retry(call.player, request.CityId, request.RetryOption);
  });
  api.Add("POST /tournaments/exitSeries", [&](const Call& call, const CityRequest& request) {
    // The table could still report a stage of the series after its end, so players have to leave
    // the table first.
    if (service.rooms.FindByPlayer(call.player, service.quarn.tableHub)) {
      throw ApiError(client::ResultKeys::PlayerAlreadyInRoom);
    }
    tournaments.EndSeries(call.player, request.CityId);
  });
  api.Add("GET /tournaments/cityRecentPlayers", [&](const Call& call) {
    return PickBotsAsRecentPlayers(service, Tournaments::GetCity(call.Get("cityId")), call.GetNumber("count"));
  });
  api.Add("POST /tournamentLobby/resumeSeries", [&](const Call& call, const CityRequest& request) {
    // Reads the stored series on each call, so the stage and the bet come from there and not from
    // the request.
    return ResumeSeries(service, call.player, tournaments.GetSeries(call.player, request.CityId)).Connection();
  });
  api.Add("GET /grandTournament/getGrandTournamentLeaderboard",
          [&](const Call& call) { return grandTournament.GetLeaderboard(call.player, call.Get("groupId")); });
}

}  // namespace service
