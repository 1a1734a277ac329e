#pragma once

#include "ui/framework/confirm_action_dialog.h"
#include "ui/widgets/localized_text.h"

namespace data {
struct ChatPreviewSchema;
}  // namespace data

namespace client {

class ChatsService;

/// Asks for confirmation before all messages of a chat are deleted.
class ClearChatDialog : public ConfirmActionDialog {
 public:
  void Initialize(const data::ChatPreviewSchema& preview);

 private:
  Task<bool> DoAction() override;

  Inject<ChatsService> _chats;
  Child<LocalizedText> _text{"text"};
  std::int64_t _playerId = 0;
};

}  // namespace client
