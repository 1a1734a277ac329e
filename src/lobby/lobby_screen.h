#pragma once

#include "engine/ui/list.h"
#include "net/hubs/lobby_socket_actions.h"
#include "ui/framework/screen_base.h"

namespace client {

class IApplicationServices;
class SoundsAndVibrations;
class TableSettings;
class TablesPool;
class TechnicalWorksWatcher;

/// Where players choose their game: a table of their own, or one that is open.
class LobbyScreen : public ScreenBase, public ILobbyActionsHandler {
 public:
  LobbyScreen();

  void OnActivate() override;
  void OnDeactivate() override;

  /// Asks whether the player leaves the game.
  HandleBackButtonResult HandleBackButton() override;

  void OnNewBetAvailable(const data::NewBetAvailableMessage& message) override;
  void OnAnotherClientConnected() override;

 private:
  void ShowTables();

  Inject<LobbySocketActions> _lobbySocketActions;
  Inject<TableSettings> _tableSettings;
  Inject<TablesPool> _tablesPool;
  Inject<TechnicalWorksWatcher> _technicalWorksWatcher;
  Inject<IApplicationServices> _applicationServices;
  Inject<SoundsAndVibrations> _sounds;
  Child<List> _tables{"tables"};
};

}  // namespace client
