#pragma once

#include "data/tournaments.h"
#include "game_screen_footer.h"
#include "room/base_game_screen.h"
#include "room/room_state_actions_handler.h"
#include "state_screen.h"
#include "ui/widgets/flying_coins.h"

namespace client {

class BaseGameActions;
class CollectionsService;
class ComponentLifecycleService;
class ConfigsKeeper;
class GameRoomActions;
class GameSocketService;
class IPlayerStorageService;
class PlayerProfileService;
class ProcessingGameActionsQueue;
class ScreensController;
class SocialSocketActions;
class SoundsAndVibrations;
template <class Game>
class GameRoomUpdateProcessor;

/// The screen shown while the player is at a table. Shows each server update once the table's animations have caught up
/// with it. Also opens a screen for each state of the room, such as waiting for players, and pauses the table while the
/// results are shown.
template <class Game>
class GameScreen : public BaseGameScreen, public IRoomStateActionsHandler<Game> {
 public:
  void OnCreate() override;
  void OnPush() override;
  void OnRemove() override;
  HandleBackButtonResult HandleBackButton() override;

  bool IsSocialNotificationAllowed() const override;
  bool CanAcceptTableInvite() const override;
  void UpdateLeague(const std::string& leagueId) override { _selfPlayerFrame->UpdateLeague(leagueId); }
  void UpdateTrophy(const data::Trophy& trophy) override { _selfPlayerFrame->UpdateTrophy(trophy); }
  std::optional<Point> GetPlayerPosition(std::int64_t playerId) const override;

  void OnNewRoomUpdateData(const RoomUpdate<Game>& update) override { _presentedRoom->SetRoomUpdateData(update); }
  void OnGameplayEntered(const RoomUpdate<Game>& update) override;
  void OnGameResults(const RoomUpdate<Game>& update) override;

 protected:
  void Setup() override;

  // These methods differ between room types. OpenHeader returns the event that the exit button raises.
  virtual Event<>& OpenHeader();
  virtual void CloseHeader();
  virtual void OpenWaitingScreen();
  virtual std::string GetTablePresetId(const data::RoomUpdateData& update) const;
  virtual Task<> Exit();

  /// Returns true if the player is in the room, but its server can't be reached.
  bool IsConnectionLost() const;

  /// Returns the open state screen if it is a T. Otherwise, replaces it with a new T.
  template <class T>
  T* OpenStateScreen() {
    auto* screen = dynamic_cast<T*>(_stateScreen.Get());
    if (!screen) {
      CloseStateScreen();
      screen = _uiController->template PushScreen<T>({.parent = &*_stateScreensParent});
      _stateScreen = screen;
      MakeNode(*GetScope(), "DialogShield", *screen);  // blocks taps that were meant for the previous screen
    }
    return screen;
  }

  /// Returns the open state screen, or null during a game.
  const ScreenBase* StateScreen() const { return _stateScreen.Get(); }

  void CloseDialogsAndReactions();

  /// Pauses the table until `resultsScreen` starts to close.
  void HoldQueueUntilClosed(WeakRef<ScreenBase> resultsScreen);

  /// Adds the income of the game to the displayed balance. Must be called after the table has shown it.
  void ShowHiddenIncome();

 private:
  enum class RoomState { None, Waiting, Checking, Gameplay };

  PlayerFrameComponent* FindPlayerFrame(std::int64_t playerId) const;
  void OnReaction(std::int64_t playerId, data::CollectionItemType type, const std::string& itemId);

  void OnPresentedRoomDataUpdated();
  void UpdateRoomState(const data::RoomUpdateData& update);
  static RoomState GetRoomState(const data::RoomUpdateData& update);
  void HideIncomeUntilResults();
  Task<> ShowOtherIncome();
  void UpdateApplicationFocus();

  void CloseStateScreen();
  void HideReactions();

  Inject<BaseGameActions> _gameActions;
  Inject<GameRoomActions> _roomActions;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  Inject<GameSocketService> _gameSocket;
  Inject<CollectionsService> _collections;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<FlyingCoins> _flyingCoins;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<PlayerProfileService> _profile;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<ScreensController> _screens;
  Inject<PresentedRoomDataModelOf<Game>> _presentedRoom;
  Inject<SocialSocketActions> _social;
  Inject<SoundsAndVibrations> _sounds;
  Child<Node> _stateScreensParent{"stateScreens"};
  OptionalChild<GameScreenFooter> _footer{"footer"};  // null for spectators
  Child<PlayerFrameComponent> _selfPlayerFrame{"selfPlayerFrame"};
  WeakRef<ScreenBase> _stateScreen;
  RoomState _lastRoomState = RoomState::None;
  std::optional<FlyingCoins::Flight> _hiddenIncome;  // until the table has shown the results
};

class GameScreen_Quarn_LobbyRoom final : public GameScreen<data::QuarnGame> {};
class GameScreen_Domino_LobbyRoom final : public GameScreen<data::DominoGame> {};

}  // namespace client
