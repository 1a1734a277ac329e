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
class ProcessingGameActionsQueue;
class SocialSocketActions;
class SoundsAndVibrations;
template <class Game>
class GameRoomUpdateProcessor;

/// What surrounds a table. It presents each update when the table has come so far, has a screen for each state of the
/// room, and holds the table while the results are shown.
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

  // What differs from one kind of room to the other. The header gives the event of its way out.
  virtual Event<>& OpenHeader();
  virtual void CloseHeader();
  virtual void OpenWaitingScreen();
  virtual std::string GetTableStyle(const data::RoomUpdateData& update) const;
  virtual Task<bool> Exit();

  /// The one that is open, if it is of this class, or else a new one in its place.
  template <class T>
  T* OpenStateScreen() {
    auto* open = dynamic_cast<T*>(_stateScreen.Get());
    if (!open) {
      CloseStateScreen();
      open = _uiController->template PushScreen<T>({.parent = &*_stateScreensParent});
      _stateScreen = open;
      MakeNode(*Home(), "DialogShield", *open);  // as a tap may be meant for what was there before
    }
    return open;
  }

  /// None while the game goes on.
  const ScreenBase* StateScreen() const { return _stateScreen.Get(); }

  /// They would cover the results.
  void HideReactions();

  /// What comes after the results waits until they begin to go.
  void HoldQueueFor(Ref<ScreenBase> results);

  /// What the game has brought is seen, or on its way in another manner.
  void LandWinnings();

 private:
  enum class RoomState { None, Waiting, Checking, Gameplay };

  PlayerFrameComponent* FindPlayerFrame(std::int64_t playerId) const;
  void OnReaction(std::int64_t playerId, data::CollectionItemType type, const std::string& itemId);

  void OnPresentedRoomDataUpdated();
  void UpdateRoomState(const data::RoomUpdateData& update);
  void UpdateApplicationFocus();

  void CloseStateScreen();

  Inject<BaseGameActions> _gameActions;
  Inject<GameRoomActions> _roomActions;
  Inject<GameRoomUpdateProcessor<Game>> _processor;
  Inject<GameSocketService> _gameSocket;
  Inject<CollectionsService> _collections;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<FlyingCoins> _flyingCoins;
  Inject<IPlayerStorageService> _playerStorage;
  Inject<ProcessingGameActionsQueue> _queue;
  Inject<RoomDataModelOf<Game>> _room;
  Inject<PresentedRoomDataModelOf<Game>> _presentedRoom;
  Inject<SocialSocketActions> _social;
  Inject<SoundsAndVibrations> _sounds;
  Child<Node> _stateScreensParent{"stateScreens"};
  OptionalChild<GameScreenFooter> _footer{"footer"};  // not for who only watches
  Child<PlayerFrameComponent> _selfPlayerFrame{"selfPlayerFrame"};
  Ref<ScreenBase> _stateScreen;
  RoomState _lastRoomState = RoomState::None;
  std::optional<FlyingCoins::Flight> _winnings;  // which the server tells before the table has come so far
};

class GameScreen_Quarn_LobbyRoom final : public GameScreen<data::QuarnGame> {};
class GameScreen_Domino_LobbyRoom final : public GameScreen<data::DominoGame> {};

}  // namespace client
