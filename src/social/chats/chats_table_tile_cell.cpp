/*
 * Fills one reusable row of the chat list from a ChatListEntry and handles its buttons. Show
 * stores the preview, resets the row and then displays either the last message or the state of the
 * friendship. The button handlers read the stored preview when clicked, so they act on the chat
 * that the row shows at that moment.
 */
#include "chats_table_tile_cell.h"

#include "clear_chat_dialog.h"
#include "engine/core/text.h"
#include "engine/scene/stage.h"
#include "friend_requests.h"
#include "players/collections/collections_service.h"
#include "runtime/iui_controller.h"
#include "services/player/player_profile_service.h"
#include "util/text_helper.h"

namespace client {

namespace {

constexpr std::size_t MaxPreviewLength = 300;  // more than fits on a line

/// Truncates the text and puts it on a single line.
std::string ToPreviewText(std::string_view text) {
  // Truncating first keeps the replacement short for long messages. "a\nb" becomes "a b".
  std::string line(TruncateToUtf16Length(text, MaxPreviewLength));
  std::ranges::replace(line, '\n', ' ');
  return line;
}

}  // namespace

ChatsTableTileCell::ChatsTableTileCell() {
  _openButton->Clicked.Add(this, &ChatsTableTileCell::OpenChat);
  _acceptButton->Clicked.Add(this, [this] {
    if (_preview.PlayerPublic) {
      _friendRequests->Accept(*_preview.PlayerPublic);
    }
  });
  _rejectButton->Clicked.Add(this, [this] { _friendRequests->Reject(_preview.PlayerId); });
  // Requests can change while the row stays on screen, so the buttons are also updated without a
  // call to Show.
  _friendRequests->Changed.Add(this, &ChatsTableTileCell::UpdateRequestButtons);
  _menuButton->Clicked.Add(this, [this] { _menu->ToggleFloatingMenu(); });
  _menu->Clear->Clicked.Add(this, &ChatsTableTileCell::ClearChat);
}

void ChatsTableTileCell::Show(const ChatListEntry& entry) {
  const data::ChatPreviewSchema& preview = entry.ChatPreview;
  bool isAnotherChat = _preview.PlayerId != preview.PlayerId;
  // Showing the same chat again, for example with a new message, leaves an open menu and a tap in
  // progress alone.
  if (isAnotherChat) {
    _menu->HideFloatingMenu();
    GetStage().GetPointerInput().CancelInput(GetNode());  // a tap on the previous chat must not open this one
  }
  _preview = preview;
  if (preview.PlayerPublic) {
    _player->SetPlayer(*preview.PlayerPublic);
    _onlineIndicator->SetOnlineStatus(preview.PlayerPublic->IsOnline);
  } else {
    _player->ClearPlayer();
  }
  _unreadBadge->SetActive(preview.IsUnread());
  _unreadCount->SetText(std::to_string(preview.UnreadMessagesCount));
  // Resets what the previous chat may have left in this row.
  _giftIcon->SetActive(false);
  _smile->SetSmile("");
  _look->ApplyItems("ChatCommon");  // a state in the template, which hides the buttons for friend requests
  // A friendship change newer than the last message takes precedence over it. A chat without
  // messages also shows the friendship.
  if (preview.LastMessage && !entry.ShowsFriendshipChange) {
    ShowMessage(*preview.LastMessage);
  } else {
    ShowFriendship();
  }
  // Has to come after ApplyItems, which would hide the buttons again, and after _preview is set,
  // whose player id it uses.
  UpdateRequestButtons();
}

void ChatsTableTileCell::ShowFriendship() {
  if (_preview.FriendStatus == data::FriendStatus::Friend) {
    _text->SetTextWithLocalizedValues("<color=#7FBD90>{0}</color>", {"ui.chats.text.player_now_in_your_friends"});
  } else if (_preview.FriendStatus == data::FriendStatus::RequestSent) {
    _text->SetText("ui.player_chat.text.friend_request_sent");
  } else {  // RequestReceived, because this is only called for friends and pending requests
    _look->ApplyItems("ChatFriendship");
    _text->SetText("ui.player_chat.text.friend_request_received");
  }
}

void ChatsTableTileCell::ShowMessage(const data::ChatMessageSchema& message) {
  using enum data::ChatMessageType;
  if (message.Type == Gift) {
    bool isOutgoing = message.FromId == _profile->PlayerProfile().Id;
    _giftIcon->SetActive(true);
    _text->SetText(isOutgoing ? "ui.chats.text.you_have_sent_a_gift" : "ui.chats.text.player_sent_you_a_gift");
    return;
  }
  if (auto text = FindPayload<data::TextPayload>(message, Text)) {
    // Escaped so that markup typed by a player appears as plain text. Truncating before escaping
    // avoids cutting an escape sequence in half.
    _text->SetTextRaw(EscapeMarkup(ToPreviewText(text->Text)));
    return;
  }
  auto smile = FindPayload<data::ReactionPayload>(message, Reaction);
  // A smile that is missing from the collections falls through to the text for unknown messages,
  // as does a message without a usable payload.
  if (smile && _collections->Collections().Smiles.TryGet(smile->ItemId)) {
    _smile->SetSmile(smile->ItemId);
    _text->ClearText();
    return;
  }
  _text->SetText("ui.player_chat.text.unknown_message_type");
}

void ChatsTableTileCell::UpdateRequestButtons() {
  _friendRequests->UpdateRequestButtons(_preview.PlayerId, *_acceptButton, *_rejectButton);
}

void ChatsTableTileCell::OpenChat() {
  // While the menu is open, a click on the row does not open the chat.
  if (_preview.PlayerPublic && !_menu->IsOpen()) {
    // Passes a copy, because the handler takes a reference and _preview would change under it if
    // this row were given another entry during the call.
    GetNode().FindAncestor<IChatTileActionHandler>()->OpenChat(data::PlayerPublic(*_preview.PlayerPublic));
  }
}

void ChatsTableTileCell::ClearChat() {
  _menu->HideFloatingMenu();
  _uiController->PushScreen<ClearChatDialog>()->Initialize(_preview);
}

}  // namespace client
