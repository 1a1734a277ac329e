#include "lobby_offers_and_mails_manager.h"

#include "engine/scene/stage.h"
#include "lobby_tabs_panel.h"
#include "offers/offer_popup.h"
#include "offers/offers_service.h"
#include "social/mail/player_mailbox.h"
#include "ui/framework/screens_controller.h"

namespace client {

LobbyOffersAndMailsManager::LobbyOffersAndMailsManager() {
  _tabs->TabsWindowShowing.Add(this, &LobbyOffersAndMailsManager::Pause);
  _tabs->TabsWindowClosed.Add(this, &LobbyOffersAndMailsManager::ResumeIfPossible);
  _mailbox->MailEnqueued.Add(this, [this] { Start(_mailbox->HandleUnprocessedMails(Lifetime())); });
  _screens->ScreenOpened.Add(this, [this](ScreenBase* screen) { PauseWhileOpen(*screen); });
}

/// Pauses mail and offers until the screen closes. Does nothing while an offer is open, because the offer may have
/// opened this screen, and a pause would close the offer.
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

/// The mail needs no pause, because the lobby is closing, which cancels its tasks.
void LobbyOffersAndMailsManager::OnDisable() {
  _isCycleDue = false;
  _offers->StopOffersCycle();
}

bool LobbyOffersAndMailsManager::CanShowOffers() const {
  return GetNode().IsShown() && !_tabs->IsAnyTabOpen() && _openScreenCount == 0;
}

/// Resumes mail handling first, because it may still be paused from the player's last visit to the lobby.
Task<> LobbyOffersAndMailsManager::ShowMailThenOffers() {
  if (!_tabs->IsAnyTabOpen()) {
    _mailbox->ResumeMailHandling();
  }
  co_await _mailbox->LoadNewMails();
  co_await _mailbox->HandleUnprocessedMails(Lifetime());
  if (GetNode().IsShown()) {  // otherwise, the offers start on the player's next visit
    _isCycleDue = true;
    co_await StartOrResumeOffers();
  }
}

/// Does nothing while a tab or another screen is open, because this is called again when it closes.
Task<> LobbyOffersAndMailsManager::StartOrResumeOffers() {
  if (!CanShowOffers()) {
    co_return;
  }
  if (!_isCycleDue) {
    _offers->ResumeOffersCycle();
  } else if (co_await _offers->StartOffersCycle()) {
    _isCycleDue = false;
  }
}

void LobbyOffersAndMailsManager::Pause() {
  _mailbox->PauseMailHandling();
  _offers->PauseOffersCycle();
}

/// Unlike offers, mail may also appear in front of another open tab or screen.
void LobbyOffersAndMailsManager::ResumeIfPossible() {
  _mailbox->ResumeMailHandling();
  Start(StartOrResumeOffers());
}

}  // namespace client
