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

/// Brings the player into a room and out of it. There is one room at most, with a scope of its own. Only one way is
/// gone at a time. Whatever becomes of it, the waiting screen goes in the end, and who has no room then is in the
/// lobby.
class GameRoomActions : public Service, public IGameRoomActions {
 public:
  /// The player goes back to the lobby.
  Event<> ExitingToLobby;

  /// He is there, and comes from a tournament. Those who play one want to see the cities.
  Event<> ReturnedFromTournament;

  /// There is no such room any more, which the player has been told.
  Event<std::string> RoomGone;

  void OnStart() override;

  bool IsInGame() const override;
  IGameScreen* GameScreen() const override;
  bool IsInActiveGameplayOrChecking() const override;
  bool IsWaitingForServer() const override { return _isOnTheWay && _isServerMissing; }
  Task<bool> TryRestoreGameRoom() override;
  bool HasMissedTable() const override { return _patience.IsCancelled(); }

  /// Leaves for the lobby. Gives false if the server does not let the player go.
  Task<bool> ExitRoom();

  /// The server has taken the player out of the room. First the table comes to its end, and the player has seen the
  /// results.
  Task<> ProcessPlayerRemovedFromRoom(data::KickReason reason);

  /// Tells the player, and all who know of the room, that it is no longer there.
  void TellGone(const std::string& roomId);

 protected:
  using Connection = RequestResultOf<data::RoomConnectionData>;

  /// Tells whether the player has got there. No way is gone while he is on another, also one to another account. After
  /// a minute it is given up, once the call that it waits for has ended.
  Task<bool> Go(std::function<Task<bool>()> way);

  /// Covers the screen, for a while at least.
  Task<> OpenWaitingScreen(WaitingScreenTransitionType transition);

  /// Tells whether the player can pay that, and else offers chips.
  bool CheckChips(int bet);
  void OfferChips(std::int64_t amount);

  /// Goes where the server says that the player sits.
  Task<bool> RestoreCurrentRoom();

  /// Goes there, or wherever else the room is by then, as long as there is one.
  virtual Task<bool> RestoreRoom(data::RoomConnectionData connection) = 0;
  Task<std::optional<data::RoomConnectionData>> GetRoomWithRebalancingWait();

  /// The scope of the room: the one that is there, or else a new one, with its screens. While these are made, the
  /// server can already be on its way to answer `connect`.
  Scope& BeginRoom(data::RoomType type, const std::function<void()>& connect = {});
  void EndRoom();

  /// Lets the screen of the room be seen when there is something to show.
  Task<bool> OpenTable(Task<bool> connecting);

  /// To the room that has begun.
  Task<bool> Connect(data::RoomConnectionData connection);

  /// Leaves the room on the server. One that is gone counts as left.
  Task<bool> ExitRoomOnServer();

  Inject<IUIController> _uiController;
  Inject<SoundsAndVibrations> _sounds;
  Inject<RoomServerMethods> _server;
  bool _isServerMissing = false;  // that the present way leads to
  CancellationSource _patience;   // until the last way is given up, as a server is missing

 private:
  friend class TournamentSeriesActions;  // which goes the same ways

  Task<bool> ExitToLobby();
  void OnTargetRoomNotFound();
  void OnTargetRoomFound(const data::RoomConnectionData& found);
  void KickToLobby();
  void OpenLobby();
  void ShowKickReason(data::KickReason reason);

  Inject<PopupsQueue> _popups;
  Inject<IGameRoomScope> _scopes;
  Inject<GameSocketService> _gameSocket;
  Inject<LobbyServerMethods> _lobbyServer;
  Inject<PlayerProfileService> _profileService;
  Inject<LastGameDataKeeper> _lastGame;
  InjectIfAny<IResourceOffer> _resourceOffer;
  Ref<Scope> _room;
  CancellationSource _whileThere;  // until the server has no such room any more
  data::RoomType _lastRoomType{};
  AtomicBool _isOnTheWay;
};

/// The ways into the rooms of a game, whose settings only it knows.
template <class Game>
class GameRoomActionsOf final : public GameRoomActions {
 public:
  using RoomSettings = data::RoomSettingsOf<Game>;

  // These take the rules of the game from what the lobby shows.
  Task<bool> Play() override;
  Task<bool> EnterRoom(std::string roomId) override;
  Task<bool> PlayWith(std::int64_t playerId) override;

  Task<bool> EnterRoom(std::string roomId, RoomSettings settings);

  /// Makes a table and invites somebody there.
  Task<bool> CreateRoomAndInvitePlayer(std::int64_t playerId, RoomSettings settings);

  /// Leaves the table, if there is one, for another, to which the player was invited.
  Task<bool> ExitFromCurrentAndEnterRoom(std::string roomId, RoomSettings settings);

 private:
  friend class TournamentSeriesActions;

  using Request = std::function<Task<Connection>()>;

  Task<Connection> AskForSeat(std::string roomId);
  Task<bool> Enter(RoomSettings settings, Request request);
  Task<bool> TryEnter(RoomSettings settings, Request request);
  Task<bool> ChangeRoom(std::string roomId, RoomSettings settings);
  Task<bool> RestoreRoom(data::RoomConnectionData connection) override;
  Task<bool> OpenTable(RoomSettings settings, data::RoomConnectionData connection);

  Inject<RoomServerMethodsOf<Game>> _gameServer;
  Inject<TableSettingsOf<Game>> _tableSettings;
  Inject<TablesPoolOf<Game>> _tablesPool;
};

}  // namespace client
