#include "table_invite_messages_input_component.h"

#include "lobby/table/table_settings_panel.h"
#include "runtime/igame_room_actions.h"
#include "runtime/iui_controller.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

TableInviteSender::TableInviteSender() {
  _settings->SetPlayButtonCallback([this] { return Play(); });
}

Task<bool> TableInviteSender::Play() {
  if (!_friendId) {
    co_return false;
  }
  co_return co_await _roomActions->PlayWith(*_friendId);
}

TableInviteMessagesInputComponent::TableInviteMessagesInputComponent() {
  _button->Clicked.Add(this, &TableInviteMessagesInputComponent::Open);
  _closeButton->Clicked.Add(this, &TableInviteMessagesInputComponent::Hide);
  _background->Clicked.Add(this, &TableInviteMessagesInputComponent::Hide);
  _panel->SetActive(false);
}

void TableInviteMessagesInputComponent::SetFriend(const data::PlayerPublic& player) {
  _friendId = player.Id;
  _sendInviteTitle->SetText("ui.chat_table_create.text", {player.Name});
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
    _tableInviteSender = &Make<TableInviteSender>(*_place);
    _tableInviteSender->SetFriendId(_friendId);
  }
  _panel->SetActive(true);
  _background->SetActive(true);
  _animator->Set("Open", true);
}

void TableInviteMessagesInputComponent::Hide() {
  if (IsOpen()) {
    _background->SetActive(false);
    Start(HidePanel());
  }
}

Task<> TableInviteMessagesInputComponent::HidePanel() {
  co_await _animator->Set("Open", false);
  _panel->SetActive(IsOpen());
}

}  // namespace client
