/*
 * Forwards requests to open or find a page to the tab panel of the lobby screen, which is looked
 * up anew on each call. Both calls return null while there is no lobby screen.
 */
#pragma once

#include "lobby_screen.h"
#include "ui/framework/popups_queue.h"

namespace client {

/// Lets other features open pages in the lobby.
class LobbyTabs : public Service, public ILobbyTabs {
 private:
  Node* OpenPage(PagePredicate predicate) override {
    auto* lobby = _uiController->GetScreen<LobbyScreen>();
    if (!lobby) {
      return nullptr;
    }
    // This comes before the search, so dialogs and popups close even if no page matches.
    _popups->CloseDialogsAndPopups();
    return lobby->Tabs().OpenPage(predicate);
  }

  Node* FindOpenPage() const override {
    auto* lobby = _uiController->GetScreen<LobbyScreen>();
    return lobby ? lobby->Tabs().FindOpenPage() : nullptr;
  }

  Inject<IUIController> _uiController;
  Inject<PopupsQueue> _popups;
};

}  // namespace client
