#pragma once

#include "client.h"
#include "data/games.h"
#include "data/tournaments.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"
#include "util/operation_result.h"

namespace client {

template <class Game>
class GameRoomActionsOf;
class GameSocketService;
class TournamentsServerMethods;

/// Lets the player turn the wheel that says what a series is played for.
class ITournamentWheel {
 public:
  virtual ~ITournamentWheel() = default;

  /// Ends when the prize has been seen, which is one of the values, or the wheel was put away.
  virtual Task<> Turn(std::vector<int> values, int prize, CancellationToken token) = 0;
};

/// Leads through a series of tournaments in the card game. Each stage has a room of its own.
class TournamentSeriesActions : public Service {
 public:
  using RoomSettings = data::RoomSettingsOf<data::QuarnGame>;

  /// Takes the stake, and goes to the first stage. If the player has gone to another table meanwhile, he stays there:
  /// the series can be played later. Until this has ended no other one begins.
  Task<OperationResult> StartTournamentSeries(data::City city, data::TournamentBet bet);
  bool IsStarting() const { return static_cast<bool>(_isStarting); }

  Task<OperationResult> ResumeTournamentSeries(data::City city);

  /// Shows once more that a stage is lost, and how to go on. Nobody is asked for that.
  Task<> ResumeTournamentSeriesAfterDefeat(data::City city);

  /// From a table at which others still play, to the next one.
  Task<bool> ExitRoomAndContinueTournament();

  // From the table of a stage that is over: to the next one or, if there is none, to the lobby, and away from the
  // series.
  Task<> ContinueTournament();
  Task<bool> ExitSeries();

 private:
  using Rooms = GameRoomActionsOf<data::QuarnGame>;

  static RoomSettings SettingsOf(const data::City& city, int bet);
  std::string CurrentCity() const;
  bool IsElsewhere() const;
  Task<> TurnWheel(std::vector<int> values, int prize);
  Task<OperationResult> Resume(std::string cityId, RoomSettings settings);
  Task<bool> GoToTable(std::string cityId, RoomSettings settings);
  Task<bool> EnterNextStage(std::string cityId, RoomSettings settings);
  RoomSettings CurrentSettings() const;
  Task<bool> GoOn(std::string cityId, RoomSettings settings);
  Task<bool> ChangeTable(std::string cityId, RoomSettings settings);
  Task<> WaitUntilRemoved();
  Task<bool> LeaveSeries(std::string cityId);
  Task<bool> ShowDefeat(data::City city);

  Inject<Rooms> _rooms;
  Inject<GameSocketService> _gameSocket;
  Inject<TournamentsServerMethods> _server;
  InjectLater<ITournamentWheel> _wheel;
  AtomicBool _isStarting;
};

}  // namespace client
