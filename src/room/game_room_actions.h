#pragma once

#include "data/game_messages.h"
#include "data/games.h"
#include "room_transitions.h"
#include "runtime/igame_room_actions.h"

namespace client {

class IResourceOffer;
class LastGameDataKeeper;
template <class Game>
class RoomServerMethodsOf;
template <class Game>
class TableSettingsOf;
template <class Game>
class TablesPoolOf;

/// Lets the player enter and leave rooms. RoomTransitions takes the steps that this needs.
class GameRoomActions : public Service, public IGameRoomActions {
 public:
  bool IsInGame() const override;
  IGameScreen* GameScreen() const override;
  bool IsInActiveGameplayOrChecking() const override;

  /// Leaves the room and returns to the lobby. Fails if the server does not confirm the exit.
  Task<OperationResult> ExitRoom();

  /// Called when the player is no longer in the room according to the server. Waits until the table has caught up and
  /// the player has closed the results.
  Task<> ProcessPlayerRemovedFromRoom(data::KickReason reason);

  /// Returns true if the player can afford `bet`. Otherwise offers them chips.
  bool CheckChips(int bet);

 protected:
  void OfferChips(std::int64_t amount);

  Inject<IUIController> _uiController;
  Inject<RoomTransitions> _transitions;

 private:
  void KickToLobby();
  void ShowKickReason(data::KickReason reason);

  Inject<PlayerProfileService> _profileService;
  Inject<LastGameDataKeeper> _lastGame;
  InjectOptional<IResourceOffer> _resourceOffer;
};

/// Enters rooms of a specific game, with that game's type of settings.
template <class Game>
class GameRoomActionsOf final : public GameRoomActions {
 public:
  using RoomSettings = data::RoomSettingsOf<Game>;

  Task<OperationResult> Play() override;
  Task<OperationResult> EnterRoom(std::string roomId) override;
  Task<OperationResult> PlayWith(std::int64_t playerId) override;
  Task<OperationResult> TryRestoreGameRoom() override;

  /// Accepts an invite. Leaves the current table, if any, and enters the new one.
  Task<OperationResult> ExitFromCurrentAndEnterRoom(std::string roomId, RoomSettings settings);

 private:
  using SeatRequest = RoomTransitions::SeatRequest;

  Task<OperationResult> Enter(RoomSettings settings, SeatRequest request);
  Task<OperationResult> GoToTable(RoomSettings settings, SeatRequest request);
  Task<OperationResult> ChangeRoom(std::string roomId, RoomSettings settings);
  Task<OperationResult> RestoreRoom();

  Inject<RoomServerMethodsOf<Game>> _server;
  Inject<TableSettingsOf<Game>> _tableSettings;
  Inject<TablesPoolOf<Game>> _tablesPool;
};

}  // namespace client
