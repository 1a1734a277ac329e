#pragma once

#include "client.h"
#include "data/games.h"
#include "data/tournaments.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"
#include "util/operation_result.h"

namespace client {

class GameRoomActions;
class PlayerProfileService;
class RoomTransitions;
class TournamentsServerMethods;

/// The prize wheel that the player spins at the start of a tournament series.
class ITournamentWheel {
 public:
  virtual ~ITournamentWheel() = default;

  /// Completes when the player has seen the prize or closed the wheel. `prize` is one of `values`.
  virtual Task<> Spin(std::vector<int> values, int prize, CancellationToken token) = 0;
};

/// Runs a series of tournament stages in the card game. Each stage has its own room.
class TournamentSeriesActions : public Service {
 public:
  /// Places the bet and enters the first stage. If the player has entered another room in the meantime, they stay there
  /// and can play the series later. Only one series can be started at a time.
  Task<OperationResult> StartTournamentSeries(data::City city, data::TournamentBet bet);
  bool IsStarting() const { return static_cast<bool>(_isStarting); }

  Task<OperationResult> ResumeTournamentSeries(data::City city);

  /// Shows the results of a lost stage again, with the options to continue. Does not contact the server.
  Task<OperationResult> ResumeTournamentSeriesAfterDefeat(data::City city);

  /// Moves on to the next stage while other players are still playing at the current table.
  Task<OperationResult> ExitRoomAndContinueTournament();

  /// Leaves the table of a finished stage. Enters the next stage or, if there is none, the lobby.
  Task<> ContinueTournament();

  /// Leaves the table after a stage, and gives up the rest of the series.
  Task<OperationResult> ExitSeries();

 private:
  /// What the player needs to enter the next stage of a series.
  struct Series {
    std::string cityId;
    data::RoomSettingsOf<data::QuarnGame> settings;
  };

  static Series MakeSeries(const data::City& city, int bet);
  Series CurrentSeries() const;
  bool IsInRoomOrTransition() const;
  Task<> SpinWheel(std::vector<int> values, int prize);
  Task<OperationResult> Resume(Series series);
  Task<OperationResult> GoToTable(Series series);
  Task<OperationResult> TakeNextSeat(Series series);
  Task<OperationResult> ChangeTable(Series series);
  Task<OperationResult> SwitchTableToNextStage(Series series);
  Task<OperationResult> ExitSeriesAndCloseTable(std::string cityId);
  Task<OperationResult> ShowDefeat(data::City city);

  Inject<RoomTransitions> _transitions;
  Inject<GameRoomActions> _roomActions;
  Inject<PlayerProfileService> _profile;
  Inject<TournamentsServerMethods> _server;
  InjectLazy<ITournamentWheel> _wheel;
  AtomicBool _isStarting;
};

}  // namespace client
