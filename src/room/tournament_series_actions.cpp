#include "tournament_series_actions.h"

#include "base_game_screen.h"
#include "game_room_actions.h"
#include "game_room_update_processor.h"
#include "net/hubs/game_socket_service.h"
#include "net/rest/methods/tournaments_server_methods.h"
#include "room_update_watcher.h"
#include "services/player/player_profile_service.h"
#include "services/sounds/sound_type.h"
#include "services/sounds/sounds_and_vibrations.h"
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
  update.RoomState = data::TournamentRoomState::Gameplay;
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
  self.GameData.emplace().State = data::QuarnRoomPlayerGameplayState::Finisher;
  self.GameData->Cards.emplace();
  return update;
}

}  // namespace

TournamentSeriesActions::RoomSettings TournamentSeriesActions::MakeRoomSettings(const data::City& city, int bet) {
  RoomSettings settings;
  settings.Bet = bet;
  settings.SpecificGameSettings = city.GameSettings.ToQuarnSettings();
  return settings;
}

/// Returns the city of the current stage. If the latest update was cleared because the connection was lost, uses the
/// update that the table shows.
std::string TournamentSeriesActions::CurrentCityId() const {
  if (Scope* room = _roomActions->_room.Get()) {
    const data::RoomUpdateData* latestUpdate = room->Get<RoomDataModel>().RoomUpdateData();
    const data::RoomUpdateData* presentedUpdate = room->Get<PresentedRoomDataModel>().GeneralRoomUpdateData();
    for (const data::RoomUpdateData* update : {latestUpdate, presentedUpdate}) {
      if (const auto* tournamentUpdate = dynamic_cast<const Update*>(update)) {
        return tournamentUpdate->CityId;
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
  co_return co_await RunNextStageTransition(city.CityId, MakeRoomSettings(city, bet.Bet));
}

/// Returns true if the player is in a room, or is entering or leaving one.
bool TournamentSeriesActions::IsInRoomOrTransition() const {
  return _roomActions->_room || _roomActions->_isInTransition;
}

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
  return RunNextStageTransition(city.CityId, MakeRoomSettings(city, city.SeriesProgress.value().SelectedBet));
}

Task<OperationResult> TournamentSeriesActions::RunNextStageTransition(std::string cityId, RoomSettings settings) {
  LogInfo("ResumeTournamentSeries");
  bool hasEntered =
      co_await _roomActions->RunTransition([this, cityId, settings] { return GoToTable(cityId, settings); });
  co_return hasEntered ? OperationResult{.Success = true}
                       : OperationResult{.Key = ResultKeys::InternalErrorEmptyResponse};
}

Task<bool> TournamentSeriesActions::GoToTable(std::string cityId, RoomSettings settings) {
  _roomActions->_sounds->Play(SoundType::EnterGame);
  co_await _roomActions->OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  co_return co_await EnterNextStage(cityId, settings);
}

Task<bool> TournamentSeriesActions::EnterNextStage(std::string cityId, RoomSettings settings) {
  auto response = co_await _server->ResumeSeries(cityId);
  if (response.Success()) {
    co_return co_await _roomActions->OpenTable(settings, response.Item);
  }
  if (RoomActions::IsPlayerAlreadyInRoom(response)) {
    co_return co_await _roomActions->RestoreCurrentRoom();
  }
  co_return false;
}

TournamentSeriesActions::RoomSettings TournamentSeriesActions::CurrentRoomSettings() const {
  return *_roomActions->_room->Get<RoomDataModelOf<QuarnGame>>().SpecificRoomSettings();
}

/// Waits until the server removes the player, as it does after every game. If its message does not arrive in time, asks
/// the server to remove the player. Repeats this until it succeeds or the whole transition times out.
Task<> TournamentSeriesActions::AwaitRoomExit() {
  constexpr double MaxWaitSeconds = 3;
  WeakRef<Scope> room = _roomActions->_room;
  double startTime = Loop::Current().RealTime.Now();
  while (room && room->Get<RoomDataModel>().RoomConnectionData()) {
    co_await NextFrame();
    bool isMessageOverdue = Loop::Current().RealTime.Now() - startTime > MaxWaitSeconds;
    if (isMessageOverdue) {
      bool hasLeft = co_await _roomActions->ExitRoomOnServer();
      bool hasTransitionTimedOut = _roomActions->HasTransitionTimedOut();
      if (hasLeft || hasTransitionTimedOut) {
        co_return;
      }
      startTime = Loop::Current().RealTime.Now();
    }
  }
}

Task<bool> TournamentSeriesActions::ExitRoomAndContinueTournament() {
  return _roomActions->RunTransition(
      [this, cityId = CurrentCityId(), settings = CurrentRoomSettings()] { return ChangeTable(cityId, settings); });
}

Task<bool> TournamentSeriesActions::ChangeTable(std::string cityId, RoomSettings settings) {
  co_return co_await _roomActions->ExitToLobby() && co_await GoToTable(cityId, settings);
}

/// If another transition is running, tries again later, because that one may leave the player in this room.
Task<> TournamentSeriesActions::ContinueTournament() {
  constexpr double RetrySeconds = 1;
  WeakRef<Scope> room = _roomActions->_room;
  std::string cityId = CurrentCityId();
  RoomSettings settings = CurrentRoomSettings();
  while (room) {
    bool hasContinued = co_await _roomActions->RunTransition(
        [this, cityId, settings] { return SwitchTableToNextStage(cityId, settings); });
    if (hasContinued) {
      co_return;
    }
    co_await Delay(RetrySeconds);
  }
}

/// Keeps the table open, and connects it to the room of the next stage. The player has to leave the old room first,
/// because it stays open while others are still playing there.
Task<bool> TournamentSeriesActions::SwitchTableToNextStage(std::string cityId, RoomSettings settings) {
  co_await AwaitRoomExit();
  if (_roomActions->_room) {
    _roomActions->_room->Get<RoomDataModel>().ClearModel();
    _gameSocket->Close();
  }
  if (co_await EnterNextStage(cityId, settings)) {
    co_return true;
  }
  _roomActions->ExitingToLobby.Raise();
  _roomActions->EndRoom();
  co_return false;
}

Task<bool> TournamentSeriesActions::ExitSeries() {
  return _roomActions->RunTransition([this, cityId = CurrentCityId()] { return ExitSeriesAndRoom(cityId); });
}

Task<bool> TournamentSeriesActions::ExitSeriesAndRoom(std::string cityId) {
  LogInfo("Exit series");
  co_await _roomActions->OpenWaitingScreen(WaitingScreenTransitionType::ToLobby);
  RequestResult response = co_await _server->ExitSeries(cityId);
  if (!response.Success()) {
    LogError("Failed to exit series, reason: {0}", response.Reason());
    co_return false;
  }
  _roomActions->ExitingToLobby.Raise();  // not earlier, or the lobby would offer to resume the series
  _roomActions->EndRoom();
  co_return true;
}

Task<> TournamentSeriesActions::ResumeTournamentSeriesAfterDefeat(data::City city) {
  co_await _roomActions->RunTransition([this, city] { return ShowDefeat(city); });
}

Task<bool> TournamentSeriesActions::ShowDefeat(data::City city) {
  constexpr int FramesToSettle = 3;
  LogInfo("ResumeTournamentSeries");
  _roomActions->_sounds->Play(SoundType::EnterGame);
  co_await _roomActions->OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  data::PlayerPublic player = _roomActions->_profileService->GetPlayerPublic();
  Scope& room = OpenTableOffline(city, player);
  auto simulatedUpdate = std::make_shared<Update>(MakeDefeatUpdate(city, player));
  room.Get<RoomUpdateWatcher<data::TournamentRoom<QuarnGame>>>().EnqueueRoomUpdate(*simulatedUpdate);
  co_await Loop::Current().FrameClock.Wait(FramesToSettle);  // lets the table process the update
  _roomActions->_uiController->PopScreen<LobbyScreen>();
  _roomActions->_uiController->PopScreen<PreloaderScreen>();
  // Shows the results. The update has only reset the table, because there is no earlier one to compare it with.
  room.Get<GameRoomUpdateProcessor<QuarnGame>>().SpecificRoomStateActionsHandlers.Invoke(
      &IRoomStateActionsHandler<QuarnGame>::OnGameResults, RoomUpdate<QuarnGame>(simulatedUpdate));
  co_return true;
}

/// Opens the table without entering a room on the server.
Scope& TournamentSeriesActions::OpenTableOffline(const data::City& city, const data::PlayerPublic& player) {
  Scope& room = _roomActions->GetOrCreateRoom(data::RoomType::Tournament);
  auto& model = room.Get<RoomDataModelOf<QuarnGame>>();
  model.SetSelfPlayerId(player.Id);
  model.UpdateRoomSettings(MakeRoomSettings(city, city.SeriesProgress.value().SelectedBet));
  room.Get<IUIController>().GetScreen<BaseGameScreen>()->Initialize();
  return room;
}

}  // namespace client
