/*
 * Creates the list and the message view on first use and shows one at a time. Opening a chat hides
 * the list; a close request from the message view, CloseChat or disabling the tab brings it back.
 */
#include "chats_tab_controller.h"

namespace client {

void ChatsTabController::OnEnable() {
  if (!_list) {
    _list = &Make<ChatsViewController>(GetNode());
  }
}

/// Closes the open chat, so that the tab shows the chat list next time.
void ChatsTabController::OnDisable() {
  if (_list) {
    SetListVisible(true);
    _list->ResetFolder();
  }
}

// Uses the list unconditionally, so OnEnable must have created it first.
void ChatsTabController::SetListVisible(bool isVisible) {
  if (_messages) {
    _messages->SetActive(!isVisible);
  }
  _list->SetActive(isVisible);
  ChatShown.Raise(!isVisible);
}

bool ChatsTabController::IsChatOpenWithPlayer(std::int64_t playerId) const {
  return _messages && _messages->GetNode().IsShown() && _messages->PlayerId() == playerId;
}

void ChatsTabController::OpenChat(const data::PlayerPublic& player) {
  if (!_messages) {
    _messages = &Make<ChatMessagesView>(GetNode());
    _messages->CloseRequested.Add(this, [this] { SetListVisible(true); });
  }
  SetListVisible(false);
  _messages->SetChat(player);
}

bool ChatsTabController::CloseChat() {
  if (!_messages || !_messages->IsActive()) {
    return false;
  }
  // An open panel is closed first and the chat stays; the next call then returns to the list.
  bool hasClosedPanel = _messages->ClosePanel();
  if (!hasClosedPanel) {
    SetListVisible(true);
  }
  return true;
}

}  // namespace client
