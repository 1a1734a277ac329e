#include "lobby_offers_and_mails_manager.h"

#include "lobby_tabs_panel.h"
#include "net/hubs/social_socket_actions.h"
#include "social/mail/player_mailbox.h"
#include "util/task_helper.h"

namespace client {

LobbyOffersAndMailsManager::LobbyOffersAndMailsManager() {
  _tabs->TabsWindowShowing.Add(this, [this] { _mailbox->PauseMailHandling(); });
  _tabs->TabsWindowClosed.Add(this, [this] { _mailbox->ResumeMailHandling(); });
  _mailbox->MailEnqueued.Add(this, [this] { Start(_mailbox->HandleUnprocessedMails(Lifetime())); });
  _social->Reconnected.Add(this, [this] { Start(HandleMailsSoon()); });
}

/// The lobby before may have been left with a tab open.
void LobbyOffersAndMailsManager::OnEnable() {
  if (!_tabs->IsAnyTabOpen()) {
    _mailbox->ResumeMailHandling();
  }
  Start(HandleMails());
}

Task<> LobbyOffersAndMailsManager::HandleMails() {
  co_await _mailbox->LoadNewMails(Lifetime());
  co_await _mailbox->HandleUnprocessedMails(Lifetime());
}

/// All clients come back at the same time, and are not to ask at once.
Task<> LobbyOffersAndMailsManager::HandleMailsSoon() {
  constexpr float LeastSeconds = 1;
  constexpr float MostSeconds = 5;
  co_await RandomSafeDelay(LeastSeconds, MostSeconds);
  co_await HandleMails();
}

}  // namespace client
