#pragma once

#include "lobby_screen.h"
#include "ui/framework/popups_queue.h"

namespace client {

/// Leads to the pages of the lobby that is open.
class LobbyTabs : public Service, public ILobbyTabs {
 private:
  Node* OpenPage(Choice choice) override {
    auto* lobby = _uiController->GetScreen<LobbyScreen>();
    if (!lobby) {
      return nullptr;
    }
    _popups->CloseAll();
    return lobby->Tabs().OpenPage(choice);
  }

  Node* FindOpenPage() const override {
    auto* lobby = _uiController->GetScreen<LobbyScreen>();
    return lobby ? lobby->Tabs().FindOpenPage() : nullptr;
  }

  Inject<IUIController> _uiController;
  Inject<PopupsQueue> _popups;
};

}  // namespace client
