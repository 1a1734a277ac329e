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

/// What the table shows of a stage that was lost some time ago.
Update MakeDefeat(const data::City& city, const data::PlayerPublic& player) {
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

TournamentSeriesActions::RoomSettings TournamentSeriesActions::SettingsOf(const data::City& city, int bet) {
  RoomSettings settings;
  settings.Bet = bet;
  settings.SpecificGameSettings = city.GameSettings.ToQuarnSettings();
  return settings;
}

/// The newest update may have been forgotten with the connection. What the table shows is there still.
std::string TournamentSeriesActions::CurrentCity() const {
  if (Scope* room = _rooms->_room.Get()) {
    for (const data::RoomUpdateData* update :
         {room->Get<RoomDataModel>().RoomUpdateData(), room->Get<PresentedRoomDataModel>().GeneralRoomUpdateData()}) {
      if (const auto* stage = dynamic_cast<const Update*>(update)) {
        return stage->CityId;
      }
    }
  }
  throw std::logic_error("The player sits at no table of a tournament");
}

Task<OperationResult> TournamentSeriesActions::StartTournamentSeries(data::City city, data::TournamentBet bet) {
  AtomicBool::Run run(_isStarting);
  if (!run) {
    co_return {};
  }
  if (!_rooms->CheckChips(bet.Bet)) {
    co_return {.Key = ResultKeys::PlayerNotEnoughChips};
  }
  auto answer = co_await _server->RollRewardWheel(city.CityId, bet.Bet);
  if (!answer.Success() && !answer.HasError(ResultKeys::TournamentSeriesAlreadyStarted)) {
    co_return ToOperationResult(static_cast<const RequestResult&>(answer));
  }
  if (answer.Success() && std::ranges::find(bet.Rewards, answer.Item.Reward) != bet.Rewards.end()) {
    co_await TurnWheel(bet.Rewards, answer.Item.Reward);
  }
  if (IsElsewhere()) {
    co_return {.Key = ResultKeys::PlayerAlreadyInRoom};
  }
  co_return co_await Resume(city.CityId, SettingsOf(city, bet.Bet));
}

/// At another table, or on the way there.
bool TournamentSeriesActions::IsElsewhere() const { return _rooms->_room || _rooms->_isOnTheWay; }

/// The wheel is not to lie over another game.
Task<> TournamentSeriesActions::TurnWheel(std::vector<int> values, int prize) {
  if (IsElsewhere()) {
    co_return;
  }
  CancellationSource leaving;
  Task<> turn = _wheel->Turn(std::move(values), prize, leaving);
  while (!turn.IsDone()) {
    co_await NextFrame();
    if (IsElsewhere()) {
      leaving.Cancel();
    }
  }
  co_await std::move(turn);  // for what has gone wrong
}

Task<OperationResult> TournamentSeriesActions::ResumeTournamentSeries(data::City city) {
  return Resume(city.CityId, SettingsOf(city, city.SeriesProgress.value().SelectedBet));
}

Task<OperationResult> TournamentSeriesActions::Resume(std::string cityId, RoomSettings settings) {
  LogInfo("ResumeTournamentSeries");
  bool isThere = co_await _rooms->Go([this, cityId, settings] { return GoToTable(cityId, settings); });
  co_return isThere ? OperationResult{.Success = true} : OperationResult{.Key = ResultKeys::InternalErrorEmptyResponse};
}

Task<bool> TournamentSeriesActions::GoToTable(std::string cityId, RoomSettings settings) {
  _rooms->_sounds->Play(SoundType::EnterGame);
  co_await _rooms->OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  co_return co_await EnterNextStage(cityId, settings);
}

Task<bool> TournamentSeriesActions::EnterNextStage(std::string cityId, RoomSettings settings) {
  auto answer = co_await _server->ResumeSeries(cityId);
  if (answer.Success()) {
    co_return co_await _rooms->OpenTable(settings, answer.Item);
  }
  if (answer.HasError(ResultKeys::PlayerAlreadyInThisRoom) || answer.HasError(ResultKeys::PlayerAlreadyInRoom)) {
    co_return co_await _rooms->RestoreCurrentRoom();
  }
  co_return false;
}

TournamentSeriesActions::RoomSettings TournamentSeriesActions::CurrentSettings() const {
  return *_rooms->_room->Get<RoomDataModelOf<QuarnGame>>().SpecificRoomSettings();
}

/// The server removes all who have finished a game. If that gets lost the player leaves by himself.
Task<> TournamentSeriesActions::WaitUntilRemoved() {
  constexpr double Patience = 3;
  Ref<Scope> room = _rooms->_room;
  for (double start = Loop::Current().RealTime.Now(); room && room->Get<RoomDataModel>().RoomConnectionData();) {
    co_await NextFrame();
    if (Loop::Current().RealTime.Now() - start > Patience) {
      if (co_await _rooms->ExitRoomOnServer() || _rooms->HasMissedTable()) {
        co_return;
      }
      start = Loop::Current().RealTime.Now();
    }
  }
}

Task<bool> TournamentSeriesActions::ExitRoomAndContinueTournament() {
  return _rooms->Go([this, city = CurrentCity(), settings = CurrentSettings()] { return ChangeTable(city, settings); });
}

Task<bool> TournamentSeriesActions::ChangeTable(std::string cityId, RoomSettings settings) {
  co_return co_await _rooms->ExitToLobby() && co_await GoToTable(cityId, settings);
}

/// Who is on another way already may come back from it.
Task<> TournamentSeriesActions::ContinueTournament() {
  constexpr double SecondsBetweenTries = 1;
  Ref<Scope> room = _rooms->_room;
  std::string city = CurrentCity();
  RoomSettings settings = CurrentSettings();
  while (room && !co_await _rooms->Go([this, city, settings] { return GoOn(city, settings); })) {
    co_await Delay(SecondsBetweenTries);
  }
}

/// The same table goes on with another room. In this one others may still play.
Task<bool> TournamentSeriesActions::GoOn(std::string cityId, RoomSettings settings) {
  co_await WaitUntilRemoved();
  if (_rooms->_room) {
    _rooms->_room->Get<RoomDataModel>().ClearModel();
    _gameSocket->Close();
  }
  if (co_await EnterNextStage(cityId, settings)) {
    co_return true;
  }
  _rooms->ExitingToLobby.Raise();
  _rooms->EndRoom();
  co_return false;
}

Task<bool> TournamentSeriesActions::ExitSeries() {
  return _rooms->Go([this, city = CurrentCity()] { return LeaveSeries(city); });
}

Task<bool> TournamentSeriesActions::LeaveSeries(std::string cityId) {
  LogInfo("Exit series");
  co_await _rooms->OpenWaitingScreen(WaitingScreenTransitionType::ToLobby);
  RequestResult answer = co_await _server->ExitSeries(cityId);
  if (!answer.Success()) {
    LogError("Failed to exit series, reason: {0}", answer.Reason());
    co_return false;
  }
  _rooms->ExitingToLobby.Raise();  // not before, or the lobby would offer to go on with the series
  _rooms->EndRoom();
  co_return true;
}

Task<> TournamentSeriesActions::ResumeTournamentSeriesAfterDefeat(data::City city) {
  co_await _rooms->Go([this, city] { return ShowDefeat(city); });
}

Task<bool> TournamentSeriesActions::ShowDefeat(data::City city) {
  constexpr int FramesToSettle = 3;
  LogInfo("ResumeTournamentSeries");
  _rooms->_sounds->Play(SoundType::EnterGame);
  co_await _rooms->OpenWaitingScreen(WaitingScreenTransitionType::ToGameTable);
  Scope& room = _rooms->BeginRoom(data::RoomType::Tournament);
  auto& model = room.Get<RoomDataModelOf<QuarnGame>>();
  data::PlayerPublic player = _rooms->_profileService->GetPlayerPublic();
  model.SetSelfPlayerId(player.Id);
  model.UpdateRoomSettings(SettingsOf(city, city.SeriesProgress.value().SelectedBet));
  room.Get<IUIController>().GetScreen<BaseGameScreen>()->Initialize();
  auto update = std::make_shared<Update>(MakeDefeat(city, player));
  room.Get<RoomUpdateWatcher<data::TournamentRoom<QuarnGame>>>().EnqueueRoomUpdate(*update);
  co_await Loop::Current().Frames.Wait(FramesToSettle);
  _rooms->_uiController->PopScreen<LobbyScreen>();
  _rooms->_uiController->PopScreen<PreloaderScreen>();
  room.Get<GameRoomUpdateProcessor<QuarnGame>>().SpecificRoomStateActionsHandlers.Invoke(
      &IRoomStateActionsHandler<QuarnGame>::OnGameResults, RoomUpdate<QuarnGame>(update));
  co_return true;
}

}  // namespace client
