#include "chat_messages_view.h"

#include "chat_message_bubble.h"
#include "chat_message_component.h"
#include "chat_message_gift.h"
#include "chat_message_smile.h"
#include "friend_requests.h"
#include "net/hubs/social_socket_actions.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/player/player_profile_service.h"
#include "services/texts/localization_service.h"
#include "social/gifts/gift_shop_screen.h"
#include "social/gifts/gifts_service.h"
#include "social/invites/day_row.h"
#include "util/operation_result.h"
#include "util/result_keys.h"
#include "util/task_helper.h"
#include "util/text_helper.h"

namespace client {

namespace {

constexpr int FetchMessageBatchSize = 100;  // the server's maximum
constexpr std::size_t LoadMoreMessagesOnMessageIndex = FetchMessageBatchSize / 4;
constexpr double ReadDelaySeconds = 0.5;

std::string WhiteText(std::string_view text) { return GetColoredString(text, "white"); }

}  // namespace

ChatMessagesView::ChatMessagesView() {
  _chats->ChatChanged.Add(this, &ChatMessagesView::ShowChat);
  _socialSocketActions->ResyncNeeded.Add(this, &ChatMessagesView::Reload);
  _friendRequests->Changed.Add(this, &ChatMessagesView::ShowChat);
  _gifts->GiftSent.Add(this, [this](const data::PlayerPublic& player) {
    constexpr float Seconds = 1;
    if (player.Id == _player.Id) {
      ScrollToBottomSmooth(Seconds);
      Start(LoadChat());  // also updates how many messages the player may send
    }
  });
  _backButton->Clicked.Add(this, [this] { CloseRequested.Raise(); });
  for (const Child<Button>* button : {&_giftButton, &_sendGiftButton}) {
    (*button)->Clicked.Add(this, [this] {
      _uiController->PushScreen<GiftShopScreen>()->Initialize(_player, _friendStatus == data::FriendStatus::Friend);
    });
  }
  _reactions->Opened.Add(this, [this] { _tableInviteInput->Hide(); });
  _acceptButton->Clicked.Add(this, [this] { _friendRequests->Accept(_player); });
  _rejectButton->Clicked.Add(this, [this] { _friendRequests->Reject(_player.Id); });
  _messages->Scrolled.Add(this, &ChatMessagesView::UpdateScrollWidgets);
  _messages->RowShown.Add(this, [this](std::size_t index) {
    if (index <= LoadMoreMessagesOnMessageIndex && _rows.size() > LoadMoreMessagesOnMessageIndex) {
      Start(LoadMoreMessages());
    }
  });
  _scrollToEndButton->Clicked.Add(this, [this] {
    constexpr float Seconds = 0.75f;
    ScrollToBottomSmooth(Seconds);
  });
}

void ChatMessagesView::OnEnable() { _chats->ChatActionsHandlers.Add(this); }

void ChatMessagesView::OnDisable() {
  _chats->ChatActionsHandlers.Remove(this);
  _friendRequests->SendPendingRejections();
}

void ChatMessagesView::SetChat(const data::PlayerPublic& player) {
  if (player.Id != _player.Id) {
    ClosePanel();
  }
  _player = player;
  _chatCancellation.Restart();
  Clear();
  _lastSeenTimestamp.reset();
  _friendStatus.reset();
  _tableInviteInput->SetFriend(player);
  _input->ShowDraft();
  Start(LoadChat());
  ShowChat();
}

bool ChatMessagesView::ClosePanel() {
  bool isOpen = _reactions->IsReactionsOpen() || _tableInviteInput->IsOpen();
  _reactions->Hide();
  _tableInviteInput->Hide();
  return isOpen;
}

// Loading.

/// Marks the chat as read if it is still visible once it has loaded. If a reload fails, keeps the old messages and
/// retries.
Task<> ChatMessagesView::LoadChat() {
  bool isLoaded = co_await _chatCancellation.Await(_chats->LoadChatMessages(_player, FetchMessageBatchSize));
  if (!GetNode().IsShown()) {
    co_return;
  }
  if (isLoaded) {
    Start(MarkReadAfter(ReadDelaySeconds));
  } else if (_chats->Chat().HasFirstPage) {
    co_await DelayAfterReconnect();
    co_await Reload();
  } else {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChat});
    CloseRequested.Raise();
  }
}

Task<> ChatMessagesView::Reload() {
  if (_player.Id != 0 && GetNode().IsShown()) {
    co_await LoadChat();
  }
}

/// Retries until it succeeds, but shows the error only once.
Task<> ChatMessagesView::LoadMoreMessages() {
  constexpr double RetrySeconds = 0.5;
  std::int64_t playerId = _player.Id;
  {
    AtomicBool::Guard guard(_isMoreMessagesLoading);
    if (!guard) {
      co_return;
    }
    bool isErrorShown = false;
    while (!co_await _chats->LoadMoreChatMessages(playerId, FetchMessageBatchSize) && playerId == _player.Id) {
      if (!std::exchange(isErrorShown, true)) {
        _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChat});
      }
      co_await Delay(RetrySeconds);
      if (!GetNode().IsShown() || playerId != _player.Id) {
        break;
      }
    }
  }
  if (playerId != _player.Id) {
    ShowChat();  // the call above kept the new chat from loading more messages
  }
}

/// Cancels a previous call that is still waiting.
Task<> ChatMessagesView::MarkReadAfter(double seconds) {
  std::exchange(_markReadCancellation, {}).Cancel();
  std::int64_t playerId = _player.Id;
  if (seconds > 0) {
    co_await Delay(seconds, _markReadCancellation);
  }
  co_await _chats->ReadChat(playerId, seconds == 0);
}

/// Messages that arrive while the chat is loading are marked as read once it has loaded.
void ChatMessagesView::OnNewChatMessage(const data::ChatPreviewSchema& preview) {
  if (preview.PlayerId != _player.Id || !_chats->Chat().HasFirstPage) {
    return;
  }
  Start(MarkReadAfter(0));
  if (_chats->Chat().MessagesAvailable) {
    Start(LoadChat());  // a reply may allow the player to send more messages
  }
}

// Sending.

Task<bool> ChatMessagesView::Send(data::ChatMessageType type, std::string text) {
  constexpr float Seconds = 0.75f;
  std::int64_t playerId = _player.Id;
  bool isSent = co_await _chats->SendMessage(playerId, type, std::move(text));
  if (isSent && playerId == _player.Id) {
    ScrollToBottomSmooth(Seconds);
  }
  co_return isSent;
}

// Showing the chat.

void ChatMessagesView::ShowChat() {
  const PlayerChat& chat = _chats->Chat();
  if (!GetNode().IsShown()) {
    return;
  }
  if (chat.PlayerId != _player.Id) {
    Clear();
    return;
  }
  if (chat.PlayerPublic) {
    _player = *chat.PlayerPublic;
  }
  _playerInfo->SetPlayer(_player);
  _onlineIndicator->SetOnlineStatus(_player.IsOnline);
  if (chat.HasFirstPage && !_lastSeenTimestamp) {
    _lastSeenTimestamp = chat.Messages.empty() ? 0 : chat.Messages.back().Timestamp;
  }
  _loader->SetActive(!chat.HasFirstPage);
  ShowRows();
  UpdateInput();
  ShowFriendRequest();
  ShowEmptyChat();
  UpdateScrollWidgets();
  if (chat.HasFirstPage) {
    UpdateFriendStatus(chat.FriendStatus);
  }
}

void ChatMessagesView::Clear() {
  _rows.clear();
  _messages->ShowRows(0, nullptr);
}

void ChatMessagesView::UpdateFriendStatus(data::FriendStatus status) {
  using enum data::FriendStatus;
  auto previousStatus = std::exchange(_friendStatus, status);
  if (!previousStatus || previousStatus == status) {
    return;
  }
  if (status == Friend || status == RequestSent) {
    Start(LoadChat());  // the player may now send more or fewer messages
  } else if (status == FriendshipAborted || status == RequestRejected || (status == RequestCanceled && _rows.empty())) {
    CloseRequested.Raise();
  }
}

/// Keeps the visible messages in place. If the player is at the end of the chat, scrolls to new messages instead.
void ChatMessagesView::ShowRows() {
  constexpr float Seconds = 0.2f;
  std::optional<Anchor> anchor = FindAnchor();
  bool isAtEnd = !anchor || _messages->DistanceToEnd() < 1 || _scrollToEnd.IsPlaying();
  std::vector<ChatRow> rows = MakeChatRows(_chats->Chat().Messages);
  auto anchorRow = anchor ? std::ranges::find(rows, anchor->timestamp, &ChatRow::timestamp) : rows.end();
  int shift = 0;
  if (anchorRow != rows.end()) {
    shift = static_cast<int>(anchorRow - rows.begin()) - static_cast<int>(anchor->index);
    anchor->index = anchorRow - rows.begin();
  } else {
    anchor.reset();
  }
  _rows = std::move(rows);
  _messages->ShowRows(_rows.size(), [this](std::size_t index) -> Component& { return ShowRow(_rows[index]); }, shift);
  if (anchor) {
    _messages->ScrollBy(GetAnchorOffset(*anchor));
    if (isAtEnd && _messages->DistanceToEnd() >= 1) {
      ScrollToBottomSmooth(Seconds);
    }
  } else if (isAtEnd && !_rows.empty()) {
    _messages->JumpTo(_rows.size() - 1, AtEnd);
  }
}

std::optional<ChatMessagesView::Anchor> ChatMessagesView::FindAnchor() const {
  std::optional<Anchor> last;
  _messages->ForEach<Component>([&](Component& row, std::size_t index) {
    if (index < _rows.size() && _rows[index].messageIndex != ChatRow::NoMessage && (!last || index > last->index)) {
      last = {index, _rows[index].timestamp, row.GetNode().ToStage()({}).y};
    }
  });
  return last;
}

/// Returns how far the anchor has moved, or 0 if it is out of view.
float ChatMessagesView::GetAnchorOffset(const Anchor& anchor) const {
  const auto* row = _messages->Find<Component>(anchor.index);
  return row ? row->GetNode().ToStage()({}).y - anchor.y : 0;
}

Component& ChatMessagesView::ShowRow(const ChatRow& row) {
  if (row.messageIndex == ChatRow::NoMessage) {
    auto& day = _messages->TakeRow<DayRow>();
    day.Show(row.day, LocalDayOf(_timeService->ServerTimestampMs()), false);
    return day;
  }
  return ShowMessage(_chats->Chat().Messages[row.messageIndex], row.isLastInGroup);
}

Component& ChatMessagesView::ShowMessage(const data::ChatMessageSchema& message, bool isLastInGroup) {
  using enum data::ChatMessageType;
  MessageInfo info{message.Timestamp, message.FromId == _profile->PlayerProfile().Id, isLastInGroup};
  if (auto gift = message.Type == Gift ? PayloadOf<data::GiftPayload>(message) : std::nullopt) {
    auto& row = _messages->TakeRow<ChatMessageGift>();
    row.Show(info, *gift);
    return row;
  }
  auto smile = message.Type == Reaction ? PayloadOf<data::ReactionPayload>(message) : std::nullopt;
  if (smile && _collections->Collections().Smiles.TryGet(smile->ItemId)) {
    auto& row = _messages->TakeRow<ChatMessageSmile>();
    bool isNew = _lastSeenTimestamp && message.Timestamp > *_lastSeenTimestamp;
    row.Show(info, smile->ItemId, isNew);
    if (isNew) {
      _lastSeenTimestamp = message.Timestamp;
    }
    return row;
  }
  auto text = message.Type == Text ? PayloadOf<data::TextPayload>(message) : std::nullopt;
  auto& row = _messages->TakeRow<ChatMessageBubble>();
  row.Show(info, text ? text->Text : _localization->GetTranslation("ui.player_chat.text.unknown_message_type"));
  return row;
}

void ChatMessagesView::UpdateInput() {
  const PlayerChat& chat = _chats->Chat();
  bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
  bool canSend = chat.HasFirstPage && chat.MessagesAvailable != 0;
  if (!canSend) {
    _input->ReleaseFocus();
  }
  _input->GetNode().SetTouchable(chat.HasFirstPage);  // the message limit is unknown until then
  _input->SetCanSend(canSend);
  _input->ShowDraft();
  _reactions->SetCanSend(canSend);
  _tableInviteInput->SetCanSend(canSend && isFriend);
  _footer->SetText("ui.player_chat.text.footer_message_allowed",
                   {chat.MessagesAvailable ? std::to_string(*chat.MessagesAvailable) : ""});
  _look->ApplyItems(!canSend ? "Disable" : isFriend ? "Friend" : "CanMessage");
}

void ChatMessagesView::ShowFriendRequest() {
  bool hasFriendRequest = _chats->Chat().FriendStatus == data::FriendStatus::RequestReceived;
  _friendRequests->UpdateRequestButtons(_player.Id, *_acceptButton, *_rejectButton);
  if (_friendRequestPanel->IsActive() != hasFriendRequest) {
    _friendRequestPanel->SetActive(hasFriendRequest);
    Margins padding = _messages->Padding();
    GetStage().LayOut();
    padding.top += hasFriendRequest ? _friendRequestPanel->Size(Height) : -_friendRequestPanel->Size(Height);
    _messages->SetPadding(padding);
  }
}

void ChatMessagesView::ShowEmptyChat() {
  const PlayerChat& chat = _chats->Chat();
  bool isEmpty = chat.HasFirstPage && chat.Messages.empty();
  bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
  _noMessages->SetActive(isEmpty && isFriend);
  _giftBanner->SetActive(isEmpty && !isFriend);
  if (isEmpty) {
    std::string name = WhiteText(EscapeMarkup(_player.Name));
    _noMessagesText->SetText("ui.player_chat.subtitle.you_are_friends_now", {name});
    _giftBannerText->SetText("ui.player_chat.text.gift_widget_with_note",
                             {WhiteText(_localization->GetTranslation("ui.player_chat.text.gift_with_note")), name});
  }
}

// Scrolling.

void ChatMessagesView::ScrollToBottomSmooth(float seconds) {
  if (!_rows.empty()) {
    _scrollToEnd = _messages->ScrollTo(_rows.size() - 1, seconds, AtEnd);
  }
}

void ChatMessagesView::UpdateScrollWidgets() {
  constexpr float MinScrollDistance = 600;
  constexpr float FadeInDistance = 400;
  _scrollToEndButton->SetActive(_messages->DistanceToEnd() > MinScrollDistance && !_scrollToEnd.IsPlaying());
  _moreLoader->SetOpacity(
      _isMoreMessagesLoading ? std::clamp(-_messages->DistanceToStart() / FadeInDistance, 0.0f, 1.0f) : 0);
}

}  // namespace client
