#include "chats_tab_controller.h"

namespace client {

void ChatsTabController::OnEnable() {
  if (!_list) {
    _list = &Make<ChatsViewController>(GetNode());
  }
}

/// The next visit begins with the list.
void ChatsTabController::OnDisable() {
  if (_list) {
    ShowList(true);
    _list->ResetFolder();
  }
}

void ChatsTabController::ShowList(bool isShown) {
  if (_messages) {
    _messages->SetActive(!isShown);
  }
  _list->SetActive(isShown);
  ChatShown.Raise(!isShown);
}

bool ChatsTabController::IsChatOpenWithPlayer(std::int64_t playerId) const {
  return _messages && _messages->GetNode().IsShown() && _messages->PlayerId() == playerId;
}

void ChatsTabController::OpenChat(const data::PlayerPublic& player) {
  if (!_messages) {
    _messages = &Make<ChatMessagesView>(GetNode());
    _messages->Leaving.Add(this, [this] { ShowList(true); });
  }
  ShowList(false);
  _messages->SetChat(player);
}

bool ChatsTabController::CloseChat() {
  if (!_messages || !_messages->IsActive()) {
    return false;
  }
  if (!_messages->ClosePanel()) {
    ShowList(true);
  }
  return true;
}

}  // namespace client
