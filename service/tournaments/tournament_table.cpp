/*
 * Provides the tables for single stages of a tournament series, and the routes that clients call
 * around them. FindTable looks for an open table with the same city, stage and bet, or makes one,
 * and SitDown records the player's progress there. Judge turns the results of sitters into stage
 * statuses through FinishStage; Describe shows these to each player, and CloseGame sends the
 * players away with a matching reason. AddTournaments sets up the routes, the season end and the
 * trophies on player cards.
 */
#include "tournament_table.h"

#include <algorithm>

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

data::KickReason ReasonFor(Status status) {
  switch (status) {
    case Status::SeriesCompleted:
      return data::KickReason::TournamentSeriesCompleted;
    case Status::StageDefeated:
      return data::KickReason::TournamentStageDefeated;
    case Status::StageDefeatedWithoutOptions:
      return data::KickReason::TournamentStageDefeatedWithoutOptions;
    // Covers each status that isn't listed above, so a new kind of defeat needs its own case, or
    // it would be shown as a completed stage.
    default:
      return data::KickReason::TournamentStageCompleted;
  }
}

}  // namespace

TournamentTable::TournamentTable(Service& service, const Tournaments::Series& series)
    : RoomOf(service, service.quarn, SettingsOf(series), 0), _city(series.city), _stage(series.progress.SeriesStage) {}

bool TournamentTable::IsFor(const Tournaments::Series& series) const {
  // The address identifies the city, so a copy of its rules would not match. Stage and bet are
  // fixed for the whole table: a series in stage 2 can't join a table for stage 1.
  return IsOpen() && &_city == &series.city && _stage == series.progress.SeriesStage &&
         Bet() == series.progress.SelectedBet;
}

void TournamentTable::SitDown(std::int64_t player, const Tournaments::Series& series) {
  // The entry has to exist before the base class seats the player, because Describe fetches it
  // with at(), which throws for unknown players.
  _stages[player] = {series.progress};
  Room::SitDown(player);
}

/// None while the player has something to do.
std::optional<PlayerGameResultType> TournamentTable::ResultOf(const Sitter& sitter) const {
  if (_gameOver) {
    return std::ranges::find(*_gameOver->PlayerResults, sitter.Id(), &data::PlayerResultData::Id)->Type;
  }
  return IsOut(sitter.seat) ? std::optional(PlayerGameResultType::Finish) : std::nullopt;
}

void TournamentTable::Judge() {
  for (const Sitter& sitter : _sitters) {
    auto stage = _stages.find(sitter.Id());
    std::optional<PlayerGameResultType> result = ResultOf(sitter);
    // Sitters without an entry are passed over. A status other than StageNotFinished makes later
    // calls skip the sitter, so a decided stage isn't reported twice.
    if (stage != _stages.end() && stage->second.status == Status::StageNotFinished && result) {
      stage->second.status = _service.tournaments.FinishStage(sitter.Id(), _city.id, *result);
    }
  }
}

void TournamentTable::CloseGame() {
  // Goes through the entries and not the sitters, so the loop doesn't depend on a list that
  // kicking may change. Find skips those who have already left.
  for (const auto& [player, stage] : _stages) {
    if (Find(player)) {
      Kick(player, ReasonFor(stage.status));
    }
  }
}

void TournamentTable::Describe(data::TournamentRoomUpdateData<data::QuarnGame>& update, const Sitter& receiver) const {
  const Stage& stage = _stages.at(receiver.Id());
  update.CityId = _city.id;
  update.SeriesStage = stage.series.SeriesStage;
  update.StagesCount = _city.stages;
  update.BetReward = stage.series.BetReward;
  update.PointsReward = stage.series.PointsReward;
  update.StageStatus = _match ? stage.status : Status::StageNotStarted;
  // Somebody who is out while others still play gets a result of their own, as there is no
  // _gameOver to take it from yet.
  if (_match && !_gameOver && stage.status != Status::StageNotFinished) {
    update.GameResult = {.PlayerResults = std::vector{data::BasePlayerGameResult{
                             .Id = receiver.Id(), .Type = PlayerGameResultType::Finish, .Place = 1}}};
  }
}

namespace {

/// What calls say of a city.
struct CityWish {
  // Routes read only part of this: exitSeries just the city, rollRewardWheel the city and the bet,
  // retryStage the city and the option.
  std::string CityId;
  std::int64_t SelectedBet = 0;
  data::RetryType RetryOption{};

  JSON(CityId, SelectedBet, RetryOption)
};

/// Where the player goes on with a series: at a table at which somebody waits, or at a new one.
Room& FindTable(Service& service, std::int64_t player, const Tournaments::Series& series) {
  // Checked before the state of the series, so a seated player gets this error even if their stage
  // is lost.
  if (service.rooms.FindOf(player, service.quarn.tableHub)) {
    throw Refusal(client::ResultKeys::PlayerAlreadyInRoom);
  }
  if (series.progress.SeriesStageStatus == data::SeriesStageStatus::Defeated) {
    throw Refusal(client::ResultKeys::TournamentSeriesStageDefeated);
  }
  auto tables =
      service.rooms.FindAll<TournamentTable>([&](const TournamentTable& table) { return table.IsFor(series); });
  TournamentTable& table =
      tables.empty() ? service.rooms.Add(std::make_unique<TournamentTable>(service, series)) : *tables.front();
  table.SitDown(player, series);
  return table;
}

/// Those who are made up like some cities better than others.
data::TournamentCityRecentPlayers GetRecentPlayers(Service& service, const CityRules& city, std::int64_t count) {
  // Pointer subtraction gives the index, which works only for a city that is an element of
  // AllCities(), not for a copy.
  auto first = &city - AllCities().data();
  data::TournamentCityRecentPlayers recent;
  for (std::int64_t i = 0; i < std::min<std::int64_t>(count, 10); ++i) {
    // With 5 cities, the city at index 1 gets the ids 2, 7, 12 and so on up to 47, so cities never
    // share one. A count above 10 is cut to 10, and one below 1 gives nobody.
    data::PlayerPublic card = service.accounts.GetCard(first + 1 + i * std::ssize(AllCities()));
    recent.Players.push_back({card.Id, card.AvatarUrl});
  }
  return recent;
}

}  // namespace

void AddTournaments(Service& service) {
  Api& api = service.api;
  Tournaments& tournaments = service.tournaments;
  GrandTournament& grandTournament = service.grandTournament;
  service.leagues.SeasonEnds = [&] { grandTournament.End(); };
  service.accounts.details.emplace_back([&](data::PlayerPublic& card) {
    if (!Accounts::IsMadeUp(card.Id)) {
      // Players without a selected trophy keep the card as it is.
      if (std::optional<data::Trophy> trophy = tournaments.GetTrophies(card.Id).SelectedTrophy) {
        card.CityId = trophy->CityId;
        card.TrophyTier = trophy->TrophyTier;
      }
    }
  });

  api.Add("GET /tournaments/getTournaments", [&](const Call& call) {
    return data::GetTournamentsResponse{tournaments.GetCities(call.player), grandTournament.GetSummary(call.player)};
  });
  api.Add("GET /tournaments/getTrophies", [&](const Call& call) { return tournaments.GetTrophies(call.player); });
  api.Add("POST /tournaments/selectTrophy",
          [&](const Call& call, const CityWish& wish) { tournaments.SelectTrophy(call.player, wish.CityId); });
  api.Add("POST /tournaments/deselectTrophy", [&](const Call& call) { tournaments.SelectTrophy(call.player, ""); });
  api.Add("POST /tournaments/rollRewardWheel", [&](const Call& call, const CityWish& wish) {
    return data::TournamentWheelRolledReward{tournaments.Begin(call.player, wish.CityId, wish.SelectedBet)};
  });
  api.Add("GET /tournaments/getRetryOptions", [&](const Call& call) {
    return data::RetryStageOptions{
        tournaments.GetRetryOptions(call.player, tournaments.GetSeries(call.player, call.Get("cityId")))};
  });
  api.Add("POST /tournaments/retryStage", [&](const Call& call, const CityWish& wish) {
    tournaments.Retry(call.player, wish.CityId, wish.RetryOption);
  });
  api.Add("POST /tournaments/exitSeries", [&](const Call& call, const CityWish& wish) {
    // While the player sits at a table, Judge could still finish a stage of the series, so giving
    // up has to wait.
    if (service.rooms.FindOf(call.player, service.quarn.tableHub)) {
      throw Refusal(client::ResultKeys::PlayerAlreadyInRoom);
    }
    tournaments.GiveUp(call.player, wish.CityId);
  });
  api.Add("GET /tournaments/cityRecentPlayers", [&](const Call& call) {
    return GetRecentPlayers(service, Tournaments::GetCity(call.Get("cityId")), call.GetNumber("count"));
  });
  api.Add("POST /tournamentLobby/resumeSeries", [&](const Call& call, const CityWish& wish) {
    // The stage and the bet come from the stored series; of the request, only the city is used.
    return FindTable(service, call.player, tournaments.GetSeries(call.player, wish.CityId)).Connection();
  });
  api.Add("GET /grandTournament/getGrandTournamentLeaderboard",
          [&](const Call& call) { return grandTournament.GetLeaderboard(call.player, call.Get("groupId")); });
}

}  // namespace service
