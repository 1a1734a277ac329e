/*
 * Controls which page of the social tab is selected, and answers questions about what is open
 * there. Enabling the tab resets the header and then picks a page by the state of the invitations
 * and chats. The chats page reports through ChatShown when a chat opens or closes, and the header
 * follows. Requests that concern a chat go to the chats page, and queries about it are false
 * unless that page is selected.
 */
#include "social_tab.h"

#include "chats/reaction_messages_input_component.h"
#include "invites/table_invites_tab_controller.h"
#include "services/analytics/anal_service.h"

namespace client {

SocialTab::SocialTab() {
  if (auto* chats = _tabs->TryGetTab<ChatsPage>()) {
    chats->ChatShown.Add(this, &SocialTab::UpdateHeader);
  }
}

void SocialTab::OnEnable() {
  // Comes before the page is chosen, so that a ChatShown event raised while it opens is not
  // overwritten.
  UpdateHeader(/*isChatShown=*/false);
  OpenMostRelevantPage();
  _analytics->LogScreenShown("SocialTab");
}

// Unread invitations that are still active come first, then unread chats, then the remaining
// invitations. For example, with an unread invitation that is no longer active and an unread chat,
// the chats page opens.
void SocialTab::OpenMostRelevantPage() {
  bool hasNewInvites = _tableInvites->IsAnyInviteActiveAndUnread();
  bool hasMissedOrReadInvites = _tableInvites->IsAnyInviteUnread() || _tableInvites->IsAnyInviteActiveAndRead();
  // The unread chats service is optional. Without it, chats count as read.
  bool hasUnreadChats = _chats && _chats->IsAnyChatUnread();
  if (hasNewInvites) {
    OpenTableInvitesTab();
  } else if (hasUnreadChats) {
    OpenChatsTab();
  } else if (hasMissedOrReadInvites) {
    OpenTableInvitesTab();
  } else {
    _tabs->TrySelectTab<GlobalChatPage>();
  }
}

/// Hides the tab buttons while a chat is open, so that the chat fills the whole tab.
void SocialTab::UpdateHeader(bool isChatShown) {
  _tabButtons->SetActive(!isChatShown);
  TitleChanged.Raise(isChatShown ? "ui.player_chat.title" : "ui.social.title");
}

/// Closes the emoji picker if it is open, or else the chat.
bool SocialTab::HandleBackButton() {
  if (CloseSmilePicker()) {
    return true;
  }
  auto* chats = _tabs->TryGetSelectedTab<ChatsPage>();
  return chats && chats->CloseChat();
}

/// Returns false if the picker was not open.
bool SocialTab::CloseSmilePicker() {
  bool wasOpen = false;
  GetNode().ForEachInTree<ReactionMessagesInputComponent>([&wasOpen](ReactionMessagesInputComponent& picker) {
    // Has to be read before Hide(). The |= keeps the result of an open picker when a closed one is
    // visited after it.
    wasOpen |= picker.IsReactionsOpen();
    picker.Hide();
  });
  return wasOpen;
}

bool SocialTab::IsChatListOpen() const {
  const auto* chats = _tabs->TryGetSelectedTab<ChatsPage>();
  return chats && chats->IsChatListOpen();
}

bool SocialTab::IsChatOpenWithPlayer(std::int64_t playerId) const {
  const auto* chats = _tabs->TryGetSelectedTab<ChatsPage>();
  return chats && chats->IsChatOpenWithPlayer(playerId);
}

bool SocialTab::IsTableInvitesTabOpen() const { return _tabs->TryGetSelectedTab<TableInvitesTabController>(); }

void SocialTab::OpenTableInvitesTab() { _tabs->TrySelectTab<TableInvitesTabController>(); }

void SocialTab::OpenChatWithPlayer(const data::PlayerPublic& player) {
  // Selects the page first, and does nothing if the tab has no chats page.
  if (auto* chats = _tabs->TrySelectTab<ChatsPage>()) {
    chats->OpenChat(player);
  }
}

// Listens to both sources, since either can change whether the dot is visible.
SocialTabRedDot::SocialTabRedDot() {
  _tableInvites->TableInvitesUnreadCountActionHandlers.Add(this);
  if (_chats) {
    _chats->ChatUnreadCountActionHandlers.Add(this);
  }
}

bool SocialTabRedDot::GetIsVisible() const {
  return _tableInvites->IsAnyInviteUnread() || (_chats && _chats->IsAnyChatUnread());
}

}  // namespace client
