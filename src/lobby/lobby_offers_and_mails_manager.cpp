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
  _tabs->TabsWindowClosed.Add(this, &LobbyOffersAndMailsManager::ResumeIfPossible);
  _mailbox->MailEnqueued.Add(this, [this] { Start(_mailbox->HandleUnprocessedMails(Lifetime())); });
  _social->ResyncNeeded.Add(this, &LobbyOffersAndMailsManager::LoadAndShowMail);
  _screens->ScreenOpened.Add(this, [this](ScreenBase* screen) { PauseWhileOpen(*screen); });
}

/// Holds back mail and offers until the screen closes, unless an offer opened it.
void LobbyOffersAndMailsManager::PauseWhileOpen(ScreenBase& screen) {
  bool isLobby = &screen.GetNode() == &GetNode();
  if (isLobby || !GetNode().IsShown() || GetStage().Find<OfferPopup>()) {
    return;
  }
  ++_openScreenCount;
  Pause();
  screen.Closed.Add(this, [this] {
    --_openScreenCount;
    ResumeIfPossible();
  });
}

void LobbyOffersAndMailsManager::OnEnable() { Start(ShowMailThenOffers()); }

void LobbyOffersAndMailsManager::OnDisable() {
  _areOffersDue = false;
  _offers->StopOffersCycle();
}

bool LobbyOffersAndMailsManager::CanShowOffers() const {
  return GetNode().IsShown() && !_tabs->IsAnyTabOpen() && _openScreenCount == 0;
}

/// Mail can still be paused here, if a tab was open when the player last left the lobby.
Task<> LobbyOffersAndMailsManager::ShowMailThenOffers() {
  if (!_tabs->IsAnyTabOpen()) {
    _mailbox->ResumeMailHandling();
  }
  co_await LoadAndShowMail();
  _areOffersDue = GetNode().IsShown();
  co_await StartOffers();
}

/// If a tab or another screen is already open, the offers start when it closes.
Task<> LobbyOffersAndMailsManager::StartOffers() {
  if (CanShowOffers() && co_await _offers->StartOffersCycle()) {
    _areOffersDue = false;
  }
}

void LobbyOffersAndMailsManager::Pause() {
  _mailbox->PauseMailHandling();
  _offers->PauseOffersCycle();
}

/// Resumes the mail at once, but the offers only if nothing else is open.
void LobbyOffersAndMailsManager::ResumeIfPossible() {
  _mailbox->ResumeMailHandling();
  if (_areOffersDue) {
    Start(StartOffers());
  } else if (CanShowOffers()) {
    _offers->ResumeOffersCycle();
  }
}

Task<> LobbyOffersAndMailsManager::LoadAndShowMail() {
  co_await _mailbox->LoadNewMails(Lifetime());
  co_await _mailbox->HandleUnprocessedMails(Lifetime());
}

}  // namespace client
