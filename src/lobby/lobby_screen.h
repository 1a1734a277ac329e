#pragma once

#include "engine/ui/list.h"
#include "lobby_tabs_panel.h"
#include "matchmaking/tables_pool.h"
#include "net/hubs/lobby_socket_actions.h"
#include "ui/framework/screen_base.h"

namespace client {

class CollectionsService;
class ComponentLifecycleService;
class ConfigsKeeper;
class GameRoomActions;
class GlobalChatService;
class IApplicationServices;
class LeaguesService;
class LeagueWidget;
class RecentCollectionsQueue;
class SocialService;
class SocialSocketActions;
class SoundsAndVibrations;
class TechnicalWorksWatcher;
class TournamentSeriesActions;
class TournamentsService;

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
  /// Without the configuration of the lobby nobody can play.
  Task<> UpdateConfig();

  /// What has happened meanwhile. While the service is being worked on, nobody can tell.
  Task<> LoadNews();
  void LoadCounters();  // of what is unread, and of trophies
  void ShowTables();
  void ShowGoUp();
  void ShowLoading() { _loader->SetActive(_tablesPool->IsLoading()); }

  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<ConfigsKeeper> _configsKeeper;
  Inject<TableSettings> _tableSettings;
  Inject<TablesPool> _tablesPool;
  Inject<CollectionsService> _collections;
  Inject<RecentCollectionsQueue> _recentCollections;
  Inject<LeaguesService> _leagues;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<TournamentsService> _tournaments;
  Inject<GameRoomActions> _roomActions;
  InjectIfAny<TournamentSeriesActions> _series;  // in the card game
  Inject<IApplicationServices> _applicationServices;
  Inject<ComponentLifecycleService> _lifecycle;
  Inject<SoundsAndVibrations> _sounds;
  Inject<GlobalChatService> _globalChat;
  Inject<SocialService> _socialService;
  Inject<SocialSocketActions> _socialSocketActions;
  Child<List> _tables{"tables"};
  Child<Node> _loader{"loader"};
  Child<Button> _goUp{"goUp"};
  Child<LeagueWidget> _league{"league"};
  Child<LobbyTabsPanel> _tabs{"tabs"};
  bool _isLobbyProcessable = true;  // until another client takes the account over
};

}  // namespace client
