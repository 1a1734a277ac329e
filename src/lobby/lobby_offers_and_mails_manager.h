#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class LobbyTabsPanel;
class OffersService;
class PlayerMailbox;
class ScreenBase;
class ScreensController;

/// Shows new mail and then offers in the lobby. Pauses while a tab or another screen is open.
class LobbyOffersAndMailsManager : public Attachment {
 public:
  LobbyOffersAndMailsManager();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void PauseWhileOpen(ScreenBase& screen);
  void Pause();
  void ResumeIfPossible();
  Task<> ShowMailThenOffers();
  bool CanShowOffers() const;
  Task<> StartOrResumeOffers();

  Inject<OffersService> _offers;
  Inject<PlayerMailbox> _mailbox;
  Inject<ScreensController> _screens;
  Child<LobbyTabsPanel> _tabs{"tabs"};
  int _openScreenCount = 0;
  bool _isCycleDue = false;  // whether to start a new cycle of offers, and not just resume the last one
};

}  // namespace client
