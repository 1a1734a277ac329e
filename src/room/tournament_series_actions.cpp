#include "tournament_series_actions.h"

#include "game_room_actions.h"
#include "game_room_update_processor.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "room_update_watcher.h"
#include "services/player/player_profile_service.h"
#include "ui/framework/waiting_screen.h"
#include "util/result_keys.h"

namespace client {

namespace {

using data::QuarnGame;
using Update = data::TournamentRoomUpdateData<QuarnGame>;

/// Creates an update that makes the table show a stage that the player lost earlier.
Update MakeDefeatUpdate(const data::City& city, const data::PlayerPublic& player) {
  const data::SeriesProgress& series = city.SeriesProgress.value();
  Update update;
  update.RoomType = data::RoomType::Tournament;
  update.Bet = series.SelectedBet;
  update.CityId = city.CityId;
  update.BetReward = series.BetReward;
  update.PointsReward = series.PointsReward;
  update.SeriesStage = series.SeriesStage;
  update.StageStatus = data::StageStatus::StageDefeated;
  update.StagesCount = city.CityProgress.SeriesStagesCount;
  update.RoomState = data::TournamentRoomState::Gameplay;  // other states would open a screen over the table
  update.PlayGameOverSound = false;
  update.GameData.emplace();
  data::TournamentRoomUpdatePlayerData<QuarnGame>& self = update.Players.emplace_back();
  self.Id = player.Id;
  self.Name = player.Name;
  self.AvatarUrl = player.AvatarUrl;
  self.HatId = player.HatId;
  self.LeagueId = player.LeagueId;
  self.CityId = player.CityId;
  self.TrophyTier = player.TrophyTier;
  self.SeatIndex = 0;
  self.IsConnected = true;
  self.GameData.emplace().State = data::QuarnRoomPlayerGameplayState::Finisher;  // no longer plays
  self.GameData->Cards.emplace();
  return update;
}

}  // namespace

TournamentSeriesActions::Series TournamentSeriesActions::MakeSeries(const data::City& city, int bet) {
  Series series;
  series.cityId = city.CityId;
  series.settings.Bet = bet;
  series.settings.SpecificGameSettings = city.GameSettings.ToQuarnSettings();
  return series;
}

/// Returns the series of the current table. If the latest update was cleared because the connection was lost, uses the
/// update that the table shows.
TournamentSeriesActions::Series TournamentSeriesActions::CurrentSeries() const {
  if (Scope* room = _transitions->Room()) {
    auto& model = room->Get<RoomDataModelOf<QuarnGame>>();
    const data::RoomUpdateData* presentedUpdate = room->Get<PresentedRoomDataModel>().GeneralRoomUpdateData();
    for (const data::RoomUpdateData* update : {model.RoomUpdateData(), presentedUpdate}) {
      if (const auto* stage = dynamic_cast<const Update*>(update)) {
        return {stage->CityId, *model.SpecificRoomSettings()};
      }
    }
  }
  throw std::logic_error("The player is not at a tournament table");
}

Task<OperationResult> TournamentSeriesActions::StartTournamentSeries(data::City city, data::TournamentBet bet) {
  AtomicBool::Guard guard(_isStarting);
  if (!guard) {
    co_return {};
  }
  if (!_roomActions->CheckChips(bet.Bet)) {
    co_return {.Key = ResultKeys::PlayerNotEnoughChips};
  }
  auto response = co_await _server->RollRewardWheel(city.CityId, bet.Bet);  // also places the bet and starts the series
  bool hasStarted = response.Success() || response.HasError(ResultKeys::TournamentSeriesAlreadyStarted);
  if (!hasStarted) {
    co_return ToOperationResult(response);
  }
  bool isRewardOnWheel = std::ranges::find(bet.Rewards, response.Item.Reward) != bet.Rewards.end();
  if (response.Success() && isRewardOnWheel) {
    co_await SpinWheel(bet.Rewards, response.Item.Reward);
  }
  if (IsInRoomOrTransition()) {
    co_return {.Key = ResultKeys::PlayerAlreadyInRoom};
  }
  co_return co_await Resume(MakeSeries(city, bet.Bet));
}

bool TournamentSeriesActions::IsInRoomOrTransition() const { return _transitions->Room() || _transitions->IsRunning(); }

/// Closes the wheel if the player enters another room, so that the wheel does not cover the game there.
Task<> TournamentSeriesActions::SpinWheel(std::vector<int> values, int prize) {
  if (IsInRoomOrTransition()) {
    co_return;
  }
  CancellationSource cancellation;
  Task<> spin = _wheel->Spin(std::move(values), prize, cancellation);
  while (!spin.IsDone()) {
    co_await NextFrame();
    if (IsInRoomOrTransition()) {
      cancellation.Cancel();
    }
  }
  co_await std::move(spin);  // rethrows its exception
}

Task<OperationResult> TournamentSeriesActions::ResumeTournamentSeries(data::City city) {
  return Resume(MakeSeries(city, city.SeriesProgress.value().SelectedBet));
}

Task<OperationResult> TournamentSeriesActions::Resume(Series series) {
  LogInfo("ResumeTournamentSeries");
  return _transitions->Run([this, series] { return GoToTable(series); });
}

Task<OperationResult> TournamentSeriesActions::GoToTable(Series series) {
  co_await _transitions->OpenLoader();
  co_return co_await TakeNextSeat(series);
}

Task<OperationResult> TournamentSeriesActions::TakeNextSeat(Series series) {
  return _transitions->TakeSeat(series.settings,
                                [this, cityId = series.cityId] { return _server->ResumeSeries(cityId); });
}

Task<OperationResult> TournamentSeriesActions::ExitRoomAndContinueTournament() {
  return _transitions->Run([this, series = CurrentSeries()] { return ChangeTable(series); });
}

Task<OperationResult> TournamentSeriesActions::ChangeTable(Series series) {
  OperationResult result = co_await _transitions->ExitToLobby();
  co_return result.Success ? co_await GoToTable(series) : result;
}

/// Tries again if another transition is running, because the player may still be at this table afterwards.
Task<> TournamentSeriesActions::ContinueTournament() {
  constexpr double RetrySeconds = 1;
  WeakRef<Scope> room = _transitions->Room();
  Series series = CurrentSeries();
  while (room) {  // a failed switch ends the room
    OperationResult result = co_await _transitions->Run([this, series] { return SwitchTableToNextStage(series); });
    if (result.Success) {
      co_return;
    }
    co_await Delay(RetrySeconds);
  }
}

/// Keeps the table open, and connects it to the room of the next stage. The player has to leave the old room first,
/// because it stays open while others are still playing there.
Task<OperationResult> TournamentSeriesActions::SwitchTableToNextStage(Series series) {
  OperationResult result = co_await _transitions->LeaveRoomAfterGame();
  if (result.Success) {
    result = co_await TakeNextSeat(series);
  }
  if (!result.Success) {
    _transitions->ExitingToLobby.Raise();
    _transitions->CloseTable();
  }
  co_return result;
}

Task<OperationResult> TournamentSeriesActions::ExitSeries() {
  return _transitions->Run([this, cityId = CurrentSeries().cityId] { return ExitSeriesAndCloseTable(cityId); });
}

Task<OperationResult> TournamentSeriesActions::ExitSeriesAndCloseTable(std::string cityId) {
  LogInfo("Exit series");
  co_await _transitions->OpenWaitingScreen(WaitingScreenTransitionType::ToLobby);
  // The server has already removed the player from the room, because their defeat has ended the game.
  RequestResult response = co_await _server->ExitSeries(cityId);
  if (!response.Success()) {
    LogError("Failed to exit series, reason: {0}", response.Reason());
    co_return ExplainFailure(response);
  }
  _transitions->ExitingToLobby.Raise();  // not earlier, or the lobby would offer to resume the series
  _transitions->CloseTable();
  co_return {.Success = true};
}

Task<OperationResult> TournamentSeriesActions::ResumeTournamentSeriesAfterDefeat(data::City city) {
  return _transitions->Run([this, city] { return ShowDefeat(city); });
}

Task<OperationResult> TournamentSeriesActions::ShowDefeat(data::City city) {
  constexpr int FramesToSettle = 3;
  LogInfo("ResumeTournamentSeries");
  co_await _transitions->OpenLoader();
  auto update = std::make_shared<Update>(MakeDefeatUpdate(city, _profile->GetPlayerPublic()));
  Scope& room = _transitions->OpenTableOffline(update->RoomType, MakeSeries(city, update->Bet).settings);
  room.Get<RoomUpdateWatcher<data::TournamentRoom<QuarnGame>>>().EnqueueRoomUpdate(*update);
  co_await Loop::Current().FrameClock.Wait(FramesToSettle);  // lets the table process the update
  // Shows the results. The update has only reset the table, because there is no earlier one to compare it with.
  room.Get<GameRoomUpdateProcessor<QuarnGame>>().SpecificRoomStateActionsHandlers.Invoke(
      &IRoomStateActionsHandler<QuarnGame>::OnGameResults, RoomUpdate<QuarnGame>(update));
  co_return {.Success = true};
}

}  // namespace client
