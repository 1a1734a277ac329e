/*
 * Runs the screen of one open chat. SetChat() drops the old rows and starts LoadChat(), while the
 * messages themselves stay in ChatsService. When they change, its ChatChanged event leads to
 * ShowChat(), which rebuilds the rows and refreshes the input, the friend request and the hints.
 * Showing a row near the start requests older messages, which arrive by the same path. Replies,
 * gifts and friendship changes can load the first page again, because it also contains the current
 * message limit.
 */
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
// 100 / 4 = 25, so older messages are requested when row 25 or one above it is shown.
constexpr std::size_t LoadMoreMessagesOnMessageIndex = FetchMessageBatchSize / 4;
constexpr float ScrollSeconds = 0.75f;

std::string WhiteText(std::string_view text) { return GetColoredString(text, "white"); }

/// Returns the top of a row in stage coordinates.
float GetStageY(const Component& row) {
  draw::Transform toStage = row.GetNode().ToStage();
  return toStage(Point()).y;
}

}  // namespace

// The subscriptions don't depend on OnEnable() and OnDisable(), so events can arrive while the
// view is hidden. ShowChat(), Reload() and OnFriendshipChanged() check for that themselves.
ChatMessagesView::ChatMessagesView() {
  _chats->ChatChanged.Add(this, &ChatMessagesView::ShowChat);
  _chats->FriendshipChanged.Add(this, &ChatMessagesView::OnFriendshipChanged);
  _collections->PlayerCollectionsUpdated.Add(this, &ChatMessagesView::ShowChat);  // there may be new smiles
  _socialSocketActions->ResyncNeeded.Add(this, &ChatMessagesView::Reload);
  _friendRequests->Changed.Add(this, &ChatMessagesView::ShowChat);
  _gifts->GiftSent.Add(this, &ChatMessagesView::OnGiftSent);
  _backButton->Clicked.Add(this, [this] { CloseRequested.Raise(); });
  _giftButton->Clicked.Add(this, &ChatMessagesView::OpenGiftShop);
  _sendGiftButton->Clicked.Add(this, &ChatMessagesView::OpenGiftShop);
  _reactions->Opened.Add(this, [this] { _tableInviteInput->Hide(); });
  _acceptButton->Clicked.Add(this, [this] { _friendRequests->Accept(_player); });
  _rejectButton->Clicked.Add(this, [this] { _friendRequests->Reject(_player.Id); });
  _messages->Scrolled.Add(this, &ChatMessagesView::UpdateScrollWidgets);
  _messages->RowShown.Add(this, &ChatMessagesView::OnRowShown);
  _scrollToEndButton->Clicked.Add(this, [this] { ScrollToBottomSmooth(ScrollSeconds); });
}

// Registers for OnNewChatMessage() only while the view is enabled. That handler marks messages as
// read, which would be wrong for a chat that the player can't see.
void ChatMessagesView::OnEnable() { _chats->ChatActionsHandlers.Add(this); }

void ChatMessagesView::OnDisable() {
  _chats->ChatActionsHandlers.Remove(this);
  _friendRequests->SendPendingRejections();
  CancelLoading();
}

void ChatMessagesView::SetChat(const data::PlayerPublic& player) {
  // Must come before `_player` is overwritten, or a change of player would go unnoticed. When the
  // same chat is set again, its panel stays open.
  if (player.Id != _player.Id) {
    ClosePanel();
  }
  _player = player;
  CancelLoading();
  // The rows contain indices into the messages of the previous chat, so they have to go before
  // LoadChat() makes ChatsService switch to another one.
  _rows.clear();
  _messages->ShowRows(0, nullptr);
  _animateSmilesAfter.reset();
  _tableInviteInput->SetFriend(player);
  _input->UpdateControls();
  Start(LoadChat());
  ShowChat();  // for the same player, LoadChat() raises ChatChanged only after the request
}

bool ChatMessagesView::ClosePanel() {
  // Read before hiding the panels, because the result tells the caller whether there was anything
  // to close.
  bool isOpen = _reactions->IsReactionsOpen() || _tableInviteInput->IsOpen();
  _reactions->Hide();
  _tableInviteInput->Hide();
  return isOpen;
}

void ChatMessagesView::OpenGiftShop() {
  bool isFriend = _chats->Chat().FriendStatus == data::FriendStatus::Friend;
  _uiController->PushScreen<GiftShopScreen>()->Initialize(_player, isFriend);
}

// Loading.

void ChatMessagesView::CancelLoading() {
  _firstPageCancellation.CancelPending();
  _olderMessagesCancellation.CancelPending();
  _isMoreMessagesLoading = false;  // because a cancelled LoadMoreMessages() does not reset it
}

/// Loads the latest messages, and marks the chat as read. Cancels the previous call. If the first attempt fails and
/// there are no older messages to show, closes the chat, which cancels the retries.
Task<> ChatMessagesView::LoadChat() {
  _firstPageCancellation.CancelPending();
  auto onFirstFailure = [this](bool) {
    // When an already loaded chat fails to reload, its messages stay on screen and the retries go
    // on without a popup.
    if (!_chats->Chat().IsFirstPageLoaded) {
      ShowLoadError();
      CloseRequested.Raise();
    }
  };
  co_await RetryUntilSuccess(
      *this, [this] { return _chats->LoadChatMessages(_player, FetchMessageBatchSize); },
      _firstPageCancellation.Token(), onFirstFailure);
  // A cancelled load does not get here, so the chat is marked as read only after its messages have
  // arrived.
  Start(MarkReadAfterDelay());
}

Task<> ChatMessagesView::Reload() {
  if (_player.Id != 0 && GetNode().IsShown()) {
    co_await LoadChat();
  }
}

void ChatMessagesView::OnRowShown(std::size_t index) {
  // The index also counts date rows. A chat with 30 rows is complete, but still causes a request.
  // When that finds no older messages, ChatsService sets IsChatLoaded and answers later calls
  // without a request.
  bool isNearStart = index <= LoadMoreMessagesOnMessageIndex;
  bool mayHaveOlderMessages = _rows.size() > LoadMoreMessagesOnMessageIndex;  // a shorter chat is always complete
  if (isNearStart && mayHaveOlderMessages) {
    Start(LoadMoreMessages());
  }
}

Task<> ChatMessagesView::LoadMoreMessages() {
  // Several rows near the start can be shown during one request, and each of them calls this
  // method. The flag lets only one call through, and UpdateScrollWidgets() uses it to show the
  // loader.
  if (_isMoreMessagesLoading) {
    co_return;
  }
  _isMoreMessagesLoading = true;
  // Unlike in LoadChat(), a failure leaves the chat open, since the newer messages can still be
  // read.
  co_await RetryUntilSuccess(
      *this, [this] { return _chats->LoadMoreChatMessages(_player.Id, FetchMessageBatchSize); },
      _olderMessagesCancellation.Token(), [this](bool) { ShowLoadError(); });
  _isMoreMessagesLoading = false;
}

void ChatMessagesView::ShowLoadError() { _uiController->EnqueueResultPopup({.Key = ResultKeys::FailedToLoadChat}); }

/// Cancels the previous call if it is still waiting.
Task<> ChatMessagesView::MarkReadAfterDelay() {
  constexpr double DelaySeconds = 0.5;
  // Copied because `_player` may be someone else after the delay, and that chat must not be marked
  // as read by this call.
  std::int64_t playerId = _player.Id;
  _markReadCancellation.CancelPending();
  co_await Delay(DelaySeconds, _markReadCancellation.Token());
  co_await _chats->ReadChat(playerId);
}

/// Messages that arrive while the chat is loading are marked as read once it has loaded.
void ChatMessagesView::OnNewChatMessage(const data::ChatPreviewSchema& preview) {
  if (preview.PlayerId != _player.Id || !_chats->Chat().IsFirstPageLoaded) {
    return;
  }
  // The immediate call below replaces a delayed one that is still waiting, so the server is not
  // asked twice.
  _markReadCancellation.CancelPending();
  // Marks the chat as read without waiting for the server, because ChatsService counts the unread
  // chats right after this handler returns.
  Start(_chats->ReadChat(_player.Id, /*markReadImmediately=*/true));
  bool shouldUpdateMessageLimit = _chats->Chat().MessagesAvailable.has_value();
  if (shouldUpdateMessageLimit) {
    Start(LoadChat());  // a reply may allow the player to send more messages
  }
}

void ChatMessagesView::OnGiftSent(const data::PlayerPublic& player) {
  constexpr float Seconds = 1;
  if (player.Id == _player.Id) {
    // The gift is not in the list yet, because AddSentGift() only updates the chat list. Scrolling
    // first puts the view at the end or on its way there, so ShowRows() follows when Reload()
    // brings the gift.
    ScrollToBottomSmooth(Seconds);
    Start(Reload());  // a gift may allow the player to send more messages
  }
}

// Sending.

Task<bool> ChatMessagesView::Send(data::ChatMessageType type, std::string text) {
  // The player may open another chat during the request. Comparing the ids afterwards keeps that
  // chat from being scrolled, but the caller still learns whether the message was sent.
  std::int64_t playerId = _player.Id;
  bool isSent = co_await _chats->SendMessage(playerId, type, std::move(text));
  bool isChatStillOpen = playerId == _player.Id;
  if (isSent && isChatStillOpen) {
    ScrollToBottomSmooth(ScrollSeconds);
  }
  co_return isSent;
}

// Showing the chat.

void ChatMessagesView::ShowChat() {
  const PlayerChat& chat = _chats->Chat();
  if (!GetNode().IsShown()) {
    return;
  }
  // ChatsService may have newer data than SetChat() received, so this comes before the steps that
  // use `_player`.
  if (chat.PlayerPublic) {
    _player = *chat.PlayerPublic;
  }
  _playerInfo->SetPlayer(_player);
  _onlineIndicator->SetOnlineStatus(_player.IsOnline);
  // Set once per opened chat, and before ShowRows(), because ShowSmile() reads it. If the newest
  // message has timestamp 5000, only smiles after 5000 are new. In an empty chat, the limit is 0,
  // so the first smile is new.
  if (chat.IsFirstPageLoaded && !_animateSmilesAfter) {
    _animateSmilesAfter = chat.Messages.empty() ? 0 : chat.Messages.back().Timestamp;
  }
  _loader->SetActive(!chat.IsFirstPageLoaded);
  ShowRows();
  UpdateInput();
  ShowFriendRequest();
  UpdateEmptyChatHints();
  // Comes last, because the rows and the padding changed above affect the scroll distances.
  UpdateScrollWidgets();
}

void ChatMessagesView::OnFriendshipChanged(data::FriendStatus status) {
  using enum data::FriendStatus;
  if (!GetNode().IsShown()) {
    return;
  }
  const PlayerChat& chat = _chats->Chat();
  // If a request is cancelled, a chat with messages stays open, and so does one whose first page
  // is still loading, because it may have messages.
  bool hasOnlyCancelledRequest = status == RequestCanceled && chat.IsFirstPageLoaded && chat.Messages.empty();
  bool hasLeftChatList = status == FriendshipAborted || status == RequestRejected || hasOnlyCancelledRequest;
  if (status == Friend || status == RequestSent) {
    Start(LoadChat());  // the player may now send more or fewer messages
  } else if (hasLeftChatList) {
    CloseRequested.Raise();
  }
}

/// Updates the rows without moving the visible messages. If the player has scrolled to the end of the chat, scrolls to
/// new messages instead.
void ChatMessagesView::ShowRows() {
  constexpr float NewMessageScrollSeconds = 0.2f;
  // Must run before `_rows` is replaced, because the indices of the visible rows refer to the old
  // content.
  std::optional<VisibleMessage> anchor = FindLastVisibleMessage();
  // Follows the end if no message was visible, as in a newly opened chat, if the list is less than
  // one unit from its end, or if it is still scrolling there.
  bool shouldShowEnd = !anchor || _messages->DistanceToEnd() < 1 || _scrollToEnd.IsPlaying();
  _rows = MakeChatRows(_chats->Chat().Messages);
  std::optional<int> newAnchorIndex = anchor ? FindMessage(anchor->timestamp) : std::nullopt;
  // If the anchor was row 10 and is now row 62, then 52 rows of older messages and dates were
  // added above it. Messages added below it leave this at 0.
  int rowsAddedAbove = newAnchorIndex ? *newAnchorIndex - anchor->index : 0;
  _messages->ShowRows(
      _rows.size(), [this](std::size_t index) -> Component& { return ShowRow(_rows[index]); }, rowsAddedAbove);
  if (newAnchorIndex) {
    // If the list was at its end, it has jumped to the new end. Undo this, so that new rows scroll into view.
    MoveRowTo(*newAnchorIndex, anchor->y);
    // Measured after the anchor is back in place. If nothing was added below it, there is nothing
    // to scroll to.
    bool hasRowsBelow = _messages->DistanceToEnd() >= 1;
    if (shouldShowEnd && hasRowsBelow) {
      ScrollToBottomSmooth(NewMessageScrollSeconds);
    }
  } else if (shouldShowEnd && !_rows.empty()) {
    // Without an anchor in the new rows, there is no position to keep, so the list goes to its end
    // without an animation.
    _messages->JumpTo(_rows.size() - 1, AtEnd);
  }
}

std::optional<ChatMessagesView::VisibleMessage> ChatMessagesView::FindLastVisibleMessage() const {
  std::optional<VisibleMessage> last;
  _messages->ForEachVisible<Component>([&](const Component& row, std::size_t rowIndex) {
    auto index = static_cast<int>(rowIndex);
    // Date rows can't be anchors, because their timestamp is 0 and FindMessage() could not find
    // them again. The range check covers a list that has more rows than `_rows`.
    bool isMessage = rowIndex < _rows.size() && !_rows[rowIndex].IsDate();
    // Compares indices, so the result does not depend on the order in which the list visits its
    // rows.
    bool isLater = !last || index > last->index;
    if (isMessage && isLater) {
      last = {.index = index, .timestamp = _rows[rowIndex].timestamp, .y = GetStageY(row)};
    }
  });
  return last;
}

/// Returns the index of the row with this timestamp.
std::optional<int> ChatMessagesView::FindMessage(std::int64_t timestamp) const {
  // If several messages have the same timestamp, this finds the first of them.
  auto row = std::ranges::find(_rows, timestamp, &ChatRow::timestamp);
  return row == _rows.end() ? std::nullopt : std::optional(static_cast<int>(row - _rows.begin()));
}

/// Scrolls the chat so that a visible row is at `y` on the stage.
void ChatMessagesView::MoveRowTo(int index, float y) {
  if (const auto* row = _messages->Find<Component>(index)) {
    // A row at 700 that belongs at 500 needs a scroll of 200, since a positive amount lowers the
    // row's y.
    _messages->ScrollBy(GetStageY(*row) - y);
  }
}

Component& ChatMessagesView::ShowRow(const ChatRow& row) {
  if (row.IsDate()) {
    auto& date = _messages->TakeRow<DayRow>();
    // Today is taken from the server's clock but converted to the device's time zone, like the
    // days in MakeChatRows(), so the two numbers can be compared.
    date.Show(row.day, LocalDayOf(_timeService->ServerTimestampMs()), /*shouldNameYesterday=*/false);
    return date;
  }
  // The row has only an index, so `_rows` must be rebuilt whenever the messages change.
  // ChatChanged does this through ShowChat().
  return ShowMessage(_chats->Chat().Messages[row.messageIndex], row.isLastInGroup);
}

Component& ChatMessagesView::ShowMessage(const data::ChatMessageSchema& message, bool isLastInGroup) {
  using enum data::ChatMessageType;
  MessageInfo info{.timestamp = message.Timestamp,
                   .isOutgoing = message.FromId == _profile->PlayerProfile().Id,
                   .isLastInGroup = isLastInGroup};
  if (auto gift = FindPayload<data::GiftPayload>(message, Gift)) {
    auto& row = _messages->TakeRow<ChatMessageGift>();
    row.Show(info, *gift);
    return row;
  }
  auto smile = FindPayload<data::ReactionPayload>(message, Reaction);
  // A smile missing from the collections falls through to the bubble below, which shows the text
  // for unknown message types. Once the collections are updated, ShowChat() runs again and can
  // show the smile.
  if (smile && _collections->Collections().Smiles.TryGet(smile->ItemId)) {
    return ShowSmile(info, smile->ItemId);
  }
  auto text = FindPayload<data::TextPayload>(message, Text);
  auto& row = _messages->TakeRow<ChatMessageBubble>();
  row.Show(info, text ? text->Text : _localization->GetTranslation("ui.player_chat.text.unknown_message_type"));
  return row;
}

Component& ChatMessagesView::ShowSmile(const MessageInfo& info, const std::string& smileId) {
  bool isNew = _animateSmilesAfter && info.timestamp > *_animateSmilesAfter;
  if (isNew) {
    // Prevents a second animation when the row is created again. With a limit of 5000, a smile
    // from 6000 is new and raises the limit to 6000, so the next time it is not.
    _animateSmilesAfter = info.timestamp;
  }
  auto& row = _messages->TakeRow<ChatMessageSmile>();
  row.Show(info, smileId, isNew);
  return row;
}

void ChatMessagesView::UpdateInput() {
  const PlayerChat& chat = _chats->Chat();
  bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
  // False if MessagesAvailable is empty, so a chat without a limit never counts as exhausted.
  bool isLimitReached = chat.MessagesAvailable == 0;
  bool canSend = chat.IsFirstPageLoaded && !isLimitReached;
  if (!canSend) {
    _input->ReleaseFocus();
  }
  _input->GetNode().SetTouchable(chat.IsFirstPageLoaded);  // before that, the message limit is unknown
  _input->SetCanSend(canSend);
  _input->UpdateControls();
  _reactions->SetCanSend(canSend);
  _tableInviteInput->SetCanSend(canSend && isFriend);
  _footer->SetText("ui.player_chat.text.footer_message_allowed",
                   {chat.MessagesAvailable ? std::to_string(*chat.MessagesAvailable) : ""});
  // With 0 messages left, even a friend's chat gets the disabled look, as does a chat that is
  // still loading.
  if (!canSend) {
    _look->ApplyItems("Disable");
  } else {
    _look->ApplyItems(isFriend ? "Friend" : "CanMessage");
  }
}

void ChatMessagesView::ShowFriendRequest() {
  bool hasFriendRequest = _chats->Chat().FriendStatus == data::FriendStatus::RequestReceived;
  _friendRequests->UpdateRequestButtons(_player.Id, *_acceptButton, *_rejectButton);
  // The padding below is changed by a difference, so this may run only when the panel appears or
  // disappears. With a panel height of 150, a top padding of 20 becomes 170. Adding the height
  // again would make it 320.
  if (_friendRequestPanel->IsActive() == hasFriendRequest) {
    return;
  }
  _friendRequestPanel->SetActive(hasFriendRequest);
  GetStage().LayOut();  // measures the panel
  float panelHeight = _friendRequestPanel->Size(Height);
  Margins padding = _messages->Padding();
  padding.top += hasFriendRequest ? panelHeight : -panelHeight;
  _messages->SetPadding(padding);
}

void ChatMessagesView::UpdateEmptyChatHints() {
  const PlayerChat& chat = _chats->Chat();
  // Until the first page has loaded, an empty list does not mean an empty chat, so neither hint is
  // shown.
  bool isEmpty = chat.IsFirstPageLoaded && chat.Messages.empty();
  bool isFriend = chat.FriendStatus == data::FriendStatus::Friend;
  _noMessages->SetActive(isEmpty && isFriend);
  _giftBanner->SetActive(isEmpty && !isFriend);
  if (isEmpty) {
    // Escapes the name before adding the color. In the reverse order, the color markup would be
    // escaped too.
    std::string name = WhiteText(EscapeMarkup(_player.Name));
    _noMessagesText->SetText("ui.player_chat.subtitle.you_are_friends_now", {name});
    _giftBannerText->SetText("ui.player_chat.text.gift_widget_with_note",
                             {WhiteText(_localization->GetTranslation("ui.player_chat.text.gift_with_note")), name});
  }
}

// Scrolling.

void ChatMessagesView::ScrollToBottomSmooth(float seconds) {
  // Without this check, `size() - 1` would wrap around to a huge index in an empty chat.
  if (!_rows.empty()) {
    _scrollToEnd = _messages->ScrollTo(_rows.size() - 1, seconds, AtEnd);
  }
}

void ChatMessagesView::UpdateScrollWidgets() {
  constexpr float MinScrollDistance = 600;
  constexpr float FadeInDistance = 400;
  // The button also stays hidden during a scroll to the end, which already does what it offers.
  _scrollToEndButton->SetActive(_messages->DistanceToEnd() > MinScrollDistance && !_scrollToEnd.IsPlaying());
  // Positive only when the list is pulled beyond its start. At 100 past the start, the opacity is
  // 100 / 400 = 0.25, and from 400 on it is 1.
  float distancePastStart = -_messages->DistanceToStart();
  float loaderOpacity = std::clamp(distancePastStart / FadeInDistance, 0.0f, 1.0f);
  _moreLoader->SetOpacity(_isMoreMessagesLoading ? loaderOpacity : 0);
}

}  // namespace client
