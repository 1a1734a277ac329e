#include "clear_chat_dialog.h"

#include "chats_service.h"

namespace client {

void ClearChatDialog::Initialize(const data::ChatPreviewSchema& preview) {
  _playerId = preview.PlayerId;
  std::string name = preview.PlayerPublic ? preview.PlayerPublic->Name : "";
  _text->SetText("ui.modal.text.delete_chat", {"<color=white>" + Literal(name) + "</color>"});
}

Task<bool> ClearChatDialog::DoAction() { return _chats->ClearChat(_playerId); }

}  // namespace client
