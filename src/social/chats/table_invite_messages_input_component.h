#pragma once

#include "data/player.h"
#include "engine/ui/controls.h"
#include "table_invite_sender.h"
#include "ui/widgets/localized_text.h"

namespace client {

class IUIController;

/// A button in a chat that opens a panel for inviting the other player to a table.
class TableInviteMessagesInputComponent : public Component {
 public:
  TableInviteMessagesInputComponent();

  void SetCanSend(bool canSend) { _canSend = canSend; }
  void SetFriend(const data::PlayerPublic& player);

  bool IsOpen() const { return _animator->IsOn("Open"); }
  void Hide();

  void OnDisable() override { Hide(); }

 private:
  void Open();
  Task<> HidePanel();

  Inject<IUIController> _uiController;
  Child<Animator> _animator{"animator"};
  Child<Button> _button{"button"};
  Child<Button> _closeButton{"close"};
  Child<Button> _background{"background"};
  Child<Node> _panel{"panel"};
  Child<LocalizedText> _sendInviteTitle{"title"};
  Child<Node> _senderContainer{"place"};
  WeakRef<TableInviteSender> _tableInviteSender;  // null until the panel is first opened
  std::int64_t _friendId = 0;
  bool _canSend = false;
};

}  // namespace client
