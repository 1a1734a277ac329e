#pragma once

#include "engine/ui/list.h"
#include "lobby_tabs_panel.h"
#include "matchmaking/tables_pool.h"
#include "net/hubs/lobby_socket_actions.h"
#include "ui/framework/screen_base.h"

namespace client {

class ComponentLifecycleService;
class GameplayEvents;
class IApplicationServices;
class LeagueWidget;
class RecentCollectionsQueue;
class RoomTransitions;
class SocialService;
class SoundsAndVibrations;
class TechnicalWorksWatcher;
class TournamentSeriesActions;

/// The lobby, where players start a game with their own settings or join an open table.
class LobbyScreen : public ScreenBase, public ILobbyActionsHandler {
 public:
  LobbyScreen();

  void OnActivate() override;
  void OnDeactivate() override;

  /// Closes the open tab. If none is open, asks whether the player wants to quit.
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
  /// Notifies all services that the lobby has opened, so that they can refresh their data. During maintenance, waits
  /// until it is over.
  Task<> NotifyLobbyOpened();

  void ShowTables();
  void UpdateScrollToTopButton();
  void ShowLoading() { _loader->SetActive(_tablesPool->IsLoading()); }

  Inject<GameplayEvents> _events;
  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<TableSettings> _tableSettings;
  Inject<TablesPool> _tablesPool;
  Inject<RecentCollectionsQueue> _recentCollections;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<RoomTransitions> _roomTransitions;
  InjectOptional<TournamentSeriesActions> _series;  // null in Domino
  Inject<IApplicationServices> _applicationServices;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<SoundsAndVibrations> _sounds;
  Inject<SocialService> _socialService;
  Child<List> _tables{"tables"};
  Child<Node> _loader{"loader"};
  Child<Button> _scrollToTopButton{"goUp"};
  Child<LeagueWidget> _leagueWidget{"league"};
  Child<LobbyTabsPanel> _tabs{"tabs"};
  bool _isLobbyProcessable = true;  // false once another client has taken over the account
};

}  // namespace client
