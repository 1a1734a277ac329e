#include "lobby_offers_and_mails_manager.h"

#include "engine/scene/stage.h"
#include "lobby_tabs_panel.h"
#include "net/hubs/social_socket_actions.h"
#include "offers/offer_popup.h"
#include "offers/offers_service.h"
#include "social/mail/player_mailbox.h"
#include "ui/framework/screens_controller.h"

namespace client {

LobbyOffersAndMailsManager::LobbyOffersAndMailsManager() {
  _tabs->TabsWindowShowing.Add(this, &LobbyOffersAndMailsManager::Pause);
  _tabs->TabsWindowClosed.Add(this, &LobbyOffersAndMailsManager::Resume);
  _mailbox->MailEnqueued.Add(this, [this] { Start(_mailbox->HandleUnprocessedMails(Lifetime())); });
  _social->NewsMissed.Add(this, &LobbyOffersAndMailsManager::HandleMails);
  _screens->ScreenOpened.Add(this, [this](ScreenBase* screen) { WaitFor(*screen); });
}

/// Nothing comes up until it has closed. One that an offer has opened belongs to that.
void LobbyOffersAndMailsManager::WaitFor(ScreenBase& screen) {
  bool isLobby = &screen.GetNode() == &GetNode();
  if (isLobby || !GetNode().IsShown() || GetStage().Find<OfferPopup>()) {
    return;
  }
  ++_openScreens;
  Pause();
  screen.Closed.Add(this, [this] {
    --_openScreens;
    Resume();
  });
}

void LobbyOffersAndMailsManager::OnEnable() { Start(Begin()); }

void LobbyOffersAndMailsManager::OnDisable() {
  _areOffersDue = false;
  _offers->StopOffersCycle();
}

bool LobbyOffersAndMailsManager::MayOffersComeUp() const {
  return GetNode().IsShown() && !_tabs->IsAnyTabOpen() && _openScreens == 0;
}

/// The lobby before may have been left with a tab open.
Task<> LobbyOffersAndMailsManager::Begin() {
  if (!_tabs->IsAnyTabOpen()) {
    _mailbox->ResumeMailHandling();
  }
  co_await HandleMails();
  _areOffersDue = GetNode().IsShown();
  co_await StartOffers();
}

/// A player who opens something at once has them later.
Task<> LobbyOffersAndMailsManager::StartOffers() {
  if (MayOffersComeUp() && co_await _offers->StartOffersCycle()) {
    _areOffersDue = false;
  }
}

void LobbyOffersAndMailsManager::Pause() {
  _mailbox->PauseMailHandling();
  _offers->PauseOffersCycle();
}

void LobbyOffersAndMailsManager::Resume() {
  _mailbox->ResumeMailHandling();
  if (_areOffersDue) {
    Start(StartOffers());
  } else if (MayOffersComeUp()) {
    _offers->ResumeOffersCycle();
  }
}

Task<> LobbyOffersAndMailsManager::HandleMails() {
  co_await _mailbox->LoadNewMails(Lifetime());
  co_await _mailbox->HandleUnprocessedMails(Lifetime());
}

}  // namespace client
