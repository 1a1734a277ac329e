#pragma once

#include "client.h"
#include "engine/scene/template.h"

namespace client {

class LobbyTabsPanel;
class PlayerMailbox;
class SocialSocketActions;

/// Lets the mails of the player come up in the lobby, while nothing else is open there.
class LobbyOffersAndMailsManager : public Attachment {
 public:
  LobbyOffersAndMailsManager();

  void OnEnable() override;

 private:
  Task<> HandleMails();
  Task<> HandleMailsSoon();

  Inject<PlayerMailbox> _mailbox;
  Inject<SocialSocketActions> _social;
  Child<LobbyTabsPanel> _tabs{"tabs"};
};

}  // namespace client
