/*
 * Opens and closes the invitation panel of a chat. The animator's "Open" flag is the only record
 * of whether the panel is open, and IsOpen() reads it. The friend id is stored here as well as in
 * the sender, because the sender is not created until the panel is first opened.
 */
#include "table_invite_messages_input_component.h"

#include "messages_input_component.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/text_helper.h"

namespace client {

TableInviteMessagesInputComponent::TableInviteMessagesInputComponent() {
  _button->Clicked.Add(this, &TableInviteMessagesInputComponent::Open);
  _closeButton->Clicked.Add(this, &TableInviteMessagesInputComponent::Hide);
  _background->Clicked.Add(this, &TableInviteMessagesInputComponent::Hide);
  _panel->SetActive(false);
}

void TableInviteMessagesInputComponent::SetFriend(const data::PlayerPublic& player) {
  _friendId = player.Id;
  _sendInviteTitle->SetText("ui.chat_table_create.text", {EscapeMarkup(player.Name)});
  if (_tableInviteSender) {
    _tableInviteSender->SetFriendId(_friendId);
  }
}

void TableInviteMessagesInputComponent::Open() {
  if (!_canSend) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::TableInviteAllowedOnlyForFriends});
    return;
  }
  if (!_tableInviteSender) {
    _tableInviteSender = &Make<TableInviteSender>(*_senderContainer);
    // SetFriend() may have run before the sender existed, so the sender gets the stored id here.
    // Later changes reach it directly.
    _tableInviteSender->SetFriendId(_friendId);
  }
  GetNode().FindAncestor<MessagesInputComponent>()->HideKeyboard();  // small screens have no room for both
  _panel->SetActive(true);
  _background->SetActive(true);
  _animator->Set("Open", true);
}

void TableInviteMessagesInputComponent::Hide() {
  if (IsOpen()) {
    // The background goes at once, but the panel stays active until HidePanel() has waited for the
    // animator.
    _background->SetActive(false);
    Start(HidePanel());
  }
}

Task<> TableInviteMessagesInputComponent::HidePanel() {
  co_await _animator->Set("Open", false);
  _panel->SetActive(IsOpen());  // the player may have opened it again
}

}  // namespace client
