#pragma once

#include "engine/ui/list.h"
#include "lobby_tabs_panel.h"
#include "matchmaking/tables_pool.h"
#include "net/hubs/lobby_socket_actions.h"
#include "ui/framework/screen_base.h"

namespace client {

class ComponentLifecycleService;
class GameplayEvents;
class GameRoomActions;
class IApplicationServices;
class LeagueWidget;
class RecentCollectionsQueue;
class SocialService;
class SoundsAndVibrations;
class TechnicalWorksWatcher;
class TournamentSeriesActions;

/// Where players choose their game: a table of their own, or one that is open.
class LobbyScreen : public ScreenBase, public ILobbyActionsHandler {
 public:
  LobbyScreen();

  void OnActivate() override;
  void OnDeactivate() override;

  /// Asks whether the player leaves the game.
  HandleBackButtonResult HandleBackButton() override;

  // See LobbyTabsPanel.
  template <class T>
  T& GetTab() const {
    return _tabs->GetTab<T>();
  }
  template <class T>
  bool IsLobbyTabOpen() const {
    return _tabs->IsTabOpen<T>();
  }
  template <class T>
  T& OpenLobbyTab(bool notify) const {
    return _tabs->OpenTab<T>(notify);
  }

  LobbyTabsPanel& Tabs() const { return *_tabs; }

  void OnNewBetAvailable(const data::NewBetAvailableMessage& message) override;
  void OnAnotherClientConnected() override;

 private:
  /// Lets all services load what has happened meanwhile. While the service is being worked on, nobody can tell.
  Task<> TellThatItIsOpen();

  void ShowTables();
  void ShowGoUp();
  void ShowLoading() { _loader->SetActive(_tablesPool->IsLoading()); }

  Inject<GameplayEvents> _events;
  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<TableSettings> _tableSettings;
  Inject<TablesPool> _tablesPool;
  Inject<RecentCollectionsQueue> _recentCollections;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<GameRoomActions> _roomActions;
  InjectIfAny<TournamentSeriesActions> _series;  // in the card game
  Inject<IApplicationServices> _applicationServices;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<SoundsAndVibrations> _sounds;
  Inject<SocialService> _socialService;
  Child<List> _tables{"tables"};
  Child<Node> _loader{"loader"};
  Child<Button> _goUp{"goUp"};
  Child<LeagueWidget> _league{"league"};
  Child<LobbyTabsPanel> _tabs{"tabs"};
  bool _isLobbyProcessable = true;  // until another client takes the account over
};

}  // namespace client
