#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class LobbyTabsPanel;
class OffersService;
class PlayerMailbox;
class ScreenBase;
class ScreensController;
class SocialSocketActions;

/// Lets mails and then offers come up in the lobby, while nothing else is open there.
class LobbyOffersAndMailsManager : public Attachment {
 public:
  LobbyOffersAndMailsManager();

  void OnEnable() override;
  void OnDisable() override;

 private:
  void WaitFor(ScreenBase& screen);
  void Pause();
  void Resume();
  Task<> Begin();
  bool MayOffersComeUp() const;
  Task<> StartOffers();
  Task<> HandleMails();

  Inject<OffersService> _offers;
  Inject<PlayerMailbox> _mailbox;
  Inject<ScreensController> _screens;
  Inject<SocialSocketActions> _social;
  Child<LobbyTabsPanel> _tabs{"tabs"};
  int _openScreens = 0;
  bool _areOffersDue = false;  // they have not begun to come up yet
};

}  // namespace client
