#pragma once

#include "data/game_messages.h"
#include "data/games.h"
#include "runtime/igame_room_actions.h"
#include "ui/framework/waiting_screen.h"
#include "util/atomic_bool.h"
#include "util/request_result.h"

namespace client {

class GameSocketService;
class IGameRoomScope;
class IResourceOffer;
class LastGameDataKeeper;
class LobbyServerMethods;
class PlayerProfileService;
class PopupsQueue;
class RoomServerMethods;
class SoundsAndVibrations;
template <class Game>
class RoomServerMethodsOf;
template <class Game>
class TableSettingsOf;
template <class Game>
class TablesPoolOf;

/// Lets the player enter and leave rooms. The player can only be in one room at a time. Entering or leaving a room is
/// called a transition, and only one transition can run at a time. When it ends, the waiting screen closes. If the
/// player is not in a room then, the lobby opens.
class GameRoomActions : public Service, public IGameRoomActions {
 public:
  /// Raised when the player starts to leave a room for the lobby, so that the lobby's offers can load in the meantime.
  Event<> ExitingToLobby;

  /// Raised when the player returns to the lobby from a tournament. The lobby then opens its tournaments tab.
  Event<> ReturnedFromTournament;

  /// Raised after the player has been notified that a room no longer exists.
  Event<std::string> RoomGone;

  void OnStart() override;

  bool IsInGame() const override;
  IGameScreen* GameScreen() const override;
  bool IsInActiveGameplayOrChecking() const override;
  bool IsWaitingForServer() const override { return _isInTransition && _isServerUnreachable; }
  Task<bool> TryRestoreGameRoom() override;
  bool HasTransitionTimedOut() const override { return _transitionCancellation.IsCancelled(); }

  /// Leaves the room and returns to the lobby. Returns false if the server does not confirm the exit.
  Task<bool> ExitRoom();

  /// Called when the server removes the player from the room. Waits until the table has caught up and the player has
  /// closed the results.
  Task<> ProcessPlayerRemovedFromRoom(data::KickReason reason);

  /// Tells the player that the room no longer exists, and raises RoomGone.
  void NotifyRoomGone(const std::string& roomId);

 protected:
  using ConnectionResponse = RequestResultOf<data::RoomConnectionData>;

  static bool IsPlayerAlreadyInRoom(const RequestResult& response);

  /// Runs `transition`, which enters or leaves a room, and returns whether it succeeds. Returns false immediately if
  /// another transition or an account switch is in progress. Times out after a minute, but waits for the current
  /// request to finish.
  Task<bool> RunTransition(std::function<Task<bool>()> transition);

  /// Opens the waiting screen. Completes after half a second, so that the screen stays visible for at least that long.
  Task<> OpenWaitingScreen(WaitingScreenTransitionType transition);

  /// Returns true if the player can afford `bet`. Otherwise offers them chips.
  bool CheckChips(int bet);
  void OfferChips(std::int64_t amount);

  /// Asks the server which room the player is in, and enters that room.
  Task<bool> RestoreCurrentRoom();

  /// Enters the room. Keeps trying if the room is moved to another server in the meantime.
  virtual Task<bool> RestoreRoom(data::RoomConnectionData connection) = 0;
  Task<std::optional<data::RoomConnectionData>> GetRoomWithRebalancingWait();

  /// Returns the scope of the current room. If there is none, creates a room and its screens. Calls
  /// `beforeScreensOpen` before creating the screens, so that the server can respond in the meantime.
  Scope& GetOrCreateRoom(data::RoomType type, const std::function<void()>& beforeScreensOpen = {});
  void EndRoom();

  /// Shows the room's screen once `connectTask` has succeeded.
  Task<bool> OpenTable(Task<bool> connectTask);

  /// Connects to the server of the current room. Returns true when the room's first update has arrived.
  Task<bool> Connect(data::RoomConnectionData connection);

  /// Asks the server to remove the player from the room. Returns true if the player is no longer in the room, or if the
  /// room no longer exists.
  Task<bool> ExitRoomOnServer();

  Inject<IUIController> _uiController;
  Inject<SoundsAndVibrations> _sounds;
  Inject<RoomServerMethods> _server;
  bool _isServerUnreachable = false;           // during the current transition
  CancellationSource _transitionCancellation;  // cancelled when a transition times out

 private:
  friend class TournamentSeriesActions;  // uses the same transitions

  std::optional<data::RoomConnectionData> CurrentConnection() const;
  Task<bool> AwaitTransition(Task<bool> transition);
  Task<bool> ExitToLobby();
  void OnTargetRoomNotFound();
  void OnTargetRoomFound(const data::RoomConnectionData& newConnection);
  void KickToLobby();
  void OpenLobby();
  void ShowKickReason(data::KickReason reason);

  Inject<PopupsQueue> _popups;
  Inject<IGameRoomScope> _scopes;
  Inject<GameSocketService> _gameSocket;
  Inject<LobbyServerMethods> _lobbyServer;
  Inject<PlayerProfileService> _profileService;
  Inject<LastGameDataKeeper> _lastGame;
  InjectOptional<IResourceOffer> _resourceOffer;
  WeakRef<Scope> _room;
  CancellationSource _connectCancellation;  // cancelled when the player is no longer in the room
  data::RoomType _lastRoomType{};
  AtomicBool _isInTransition;
};

/// Enters rooms of a specific game, with that game's type of settings.
template <class Game>
class GameRoomActionsOf final : public GameRoomActions {
 public:
  using RoomSettings = data::RoomSettingsOf<Game>;

  // These methods use the game settings chosen in the lobby.
  Task<bool> Play() override;
  Task<bool> EnterRoom(std::string roomId) override;
  Task<bool> PlayWith(std::int64_t playerId) override;

  Task<bool> EnterRoom(std::string roomId, RoomSettings settings);

  Task<bool> CreateRoomAndInvitePlayer(std::int64_t playerId, RoomSettings settings);

  /// Accepts an invite. Leaves the current table, if any, and enters the new one.
  Task<bool> ExitFromCurrentAndEnterRoom(std::string roomId, RoomSettings settings);

 private:
  friend class TournamentSeriesActions;

  using Request = std::function<Task<ConnectionResponse>()>;

  Task<ConnectionResponse> RequestSeat(std::string roomId);
  Task<bool> RunEnterTransition(RoomSettings settings, Request request);
  Task<bool> TryEnter(RoomSettings settings, Request request);
  Task<bool> EnterTable(RoomSettings settings, data::RoomConnectionData connection);
  Task<bool> ChangeRoom(std::string roomId, RoomSettings settings);
  Task<bool> RestoreRoom(data::RoomConnectionData connection) override;
  Task<bool> OpenTable(RoomSettings settings, data::RoomConnectionData connection);

  Inject<RoomServerMethodsOf<Game>> _gameServer;
  Inject<TableSettingsOf<Game>> _tableSettings;
  Inject<TablesPoolOf<Game>> _tablesPool;
};

}  // namespace client
