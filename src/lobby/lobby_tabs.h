#pragma once

#include "lobby_screen.h"

namespace client {

/// Leads to the pages of the lobby that is open.
class LobbyTabs : public Service, public ILobbyTabs {
 private:
  Node* OpenPage(Choice choice) override {
    auto* lobby = _uiController->GetScreen<LobbyScreen>();
    return lobby ? lobby->Tabs().OpenPage(choice) : nullptr;
  }

  Node* FindOpenPage() const override {
    auto* lobby = _uiController->GetScreen<LobbyScreen>();
    return lobby ? lobby->Tabs().FindOpenPage() : nullptr;
  }

  Inject<IUIController> _uiController;
};

}  // namespace client
