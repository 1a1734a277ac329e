/*
 * Clears the chat of the player that Initialize stored, so Initialize must run before DoAction.
 */
#include "clear_chat_dialog.h"

#include "chats_service.h"
#include "util/text_helper.h"

namespace client {

void ClearChatDialog::Initialize(const data::ChatPreviewSchema& preview) {
  _playerId = preview.PlayerId;
  std::string name = preview.PlayerPublic ? preview.PlayerPublic->Name : "";
  // The name is escaped first, so that only the added colour acts as markup.
  _text->SetText("ui.modal.text.delete_chat", {GetColoredString(EscapeMarkup(name), "white")});
}

Task<bool> ClearChatDialog::DoAction() { return _chats->ClearChat(_playerId); }

}  // namespace client
