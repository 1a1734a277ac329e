#pragma once

#include "client.h"
#include "data/rooms.h"
#include "engine/core/scope.h"
#include "util/atomic_bool.h"
#include "util/operation_result.h"
#include "util/refresher.h"
#include "util/request_result.h"

namespace client {

class GameSocketService;
class IGameRoomScope;
class IUIController;
class LobbyServerMethods;
class PlayerProfileService;
class PopupsQueue;
class RoomServerMethods;
class SoundsAndVibrations;
enum class WaitingScreenTransitionType;

/// Takes the player into a room, and out of it. All steps on the way together are called a transition:
///
///   return _transitions->Run([this] { return ChangeTable(); });
///
/// If a step fails, the transition must end with the same result. Run() then shows it to the player, unless it has no
/// key, because the player already knows the reason.
class RoomTransitions : public Service {
 public:
  using Transition = std::function<Task<OperationResult>()>;
  using SeatRequest = std::function<Task<RequestResultOf<data::RoomConnectionData>>()>;

  RoomTransitions();

  /// Raised when the player starts to leave a room for the lobby, so that the lobby's offers can load in the meantime.
  Event<> ExitingToLobby;

  /// Raised when the player returns to the lobby from a tournament. The lobby then opens its tournaments tab.
  Event<> ReturnedFromTournament;

  /// Returns the scope of the player's room, or null if they are not in a room.
  Scope* Room() const { return _room.Get(); }

  bool IsRunning() const { return static_cast<bool>(_isRunning); }

  /// Returns true if the current transition has to wait because a server cannot be reached.
  bool IsWaitingForServer() const { return IsRunning() && _isServerUnreachable; }

  /// Runs a transition. Then closes the waiting screen and, if the player is not in a room, opens the lobby. Fails
  /// immediately if an account switch or another transition is in progress, because the player can only be in one room
  /// at a time. After a minute, steps no longer wait for a server.
  Task<OperationResult> Run(Transition transition);

  /// Opens the lobby, unless it is already open. Does nothing during startup, because the startup code opens it itself.
  void OpenLobby();

  // The following are steps of transitions.

  /// Opens the waiting screen. Completes after half a second, so that the screen stays visible for at least that long.
  Task<> OpenWaitingScreen(WaitingScreenTransitionType transition);

  /// Opens the waiting screen with the sound of entering a game.
  Task<> OpenLoader();

  /// Sends a request for a seat at a table with these settings, and opens the table. If the player already has a seat
  /// elsewhere, opens that table instead. If a table is open, it stays open and shows the new room.
  template <class Game>
  Task<OperationResult> TakeSeat(data::RoomSettingsOf<Game> settings, SeatRequest request);

  /// Opens the table where the player has a seat according to the server.
  template <class Game>
  Task<OperationResult> RestoreCurrentRoom();

  /// Opens a table without a server. Returns the scope of its room.
  template <class Game>
  Scope& OpenTableOffline(data::RoomType type, data::RoomSettingsOf<Game> settings);

  /// Asks the server to remove the player from the room. Succeeds if the player is no longer in it.
  Task<OperationResult> LeaveRoomOnServer();

  /// Waits until the server removes the player from the room, as it does after every game. If its message does not
  /// arrive in time, leaves the room.
  Task<OperationResult> LeaveRoomAfterGame();

  /// Closes the table and ends the scope of its room.
  void CloseTable();

  /// Leaves the room, and closes its table.
  Task<OperationResult> ExitToLobby();

 private:
  Task<OperationResult> AwaitTransition(Task<OperationResult> transition);
  Task<OperationResultOf<data::RoomConnectionData>> GetRoomWithRebalancingWait();
  template <class Game>
  Task<OperationResult> RestoreRoom(data::RoomConnectionData connection);
  template <class Game>
  Task<OperationResult> OpenTable(data::RoomSettingsOf<Game> settings, data::RoomConnectionData connection);
  template <class Game>
  Scope& BeginRoom(data::RoomType type, data::RoomSettingsOf<Game> settings);
  void CreateTable();
  void ShowTable();
  Task<OperationResult> Connect(data::RoomConnectionData connection);
  std::optional<data::RoomConnectionData> Connection() const;

  Inject<IUIController> _uiController;
  Inject<PopupsQueue> _popups;
  Inject<IGameRoomScope> _scopes;
  Inject<GameSocketService> _gameSocket;
  Inject<LobbyServerMethods> _lobbyServer;
  Inject<RoomServerMethods> _roomServer;
  Inject<PlayerProfileService> _profile;
  Inject<SoundsAndVibrations> _sounds;
  WeakRef<Scope> _room;
  data::RoomType _lastRoomType{};
  AtomicBool _isRunning;
  CancellationSource _timeout;        // cancelled when the current transition has taken too long
  bool _isServerUnreachable = false;  // during the current transition
  Refresher _roomSearch;              // finds out whether the player is still in the room
};

}  // namespace client
