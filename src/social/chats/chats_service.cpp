#include "chats_service.h"

#include <ranges>

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/chat_server_methods.h"
#include "runtime/iui_controller.h"
#include "runtime/time_service.h"
#include "services/analytics/anal_service.h"
#include "services/player/player_profile_service.h"
#include "social/friends/social_service.h"
#include "social/gifts/gifts_service.h"
#include "social/social_tab.h"
#include "social/toasts/chat_message_social_notification_popup.h"

namespace client {

namespace {

using Messages = std::vector<data::ChatMessageSchema>;

bool IsSame(const data::ChatMessageSchema& one, const data::ChatMessageSchema& other) {
  return one.Timestamp == other.Timestamp && one.FromId == other.FromId && one.Type == other.Type &&
         one.Data.text == other.Data.text;
}

bool Contains(const Messages& messages, const data::ChatMessageSchema& message) {
  auto candidates = std::ranges::equal_range(messages, message.Timestamp, {}, &data::ChatMessageSchema::Timestamp);
  return std::ranges::any_of(candidates, [&](const auto& other) { return IsSame(message, other); });
}

/// Inserts a message in chronological order, because messages may arrive out of order. Returns false if the message is
/// already in the list.
bool Insert(Messages& messages, const data::ChatMessageSchema& message) {
  if (Contains(messages, message)) {
    return false;
  }
  messages.insert(std::ranges::upper_bound(messages, message.Timestamp, {}, &data::ChatMessageSchema::Timestamp),
                  message);
  return true;
}

/// True if the chat has messages, or if the players are friends or have a pending friend request.
bool BelongsInChatList(const data::ChatPreviewSchema& preview) {
  using enum data::FriendStatus;
  return preview.LastMessage || preview.FriendStatus == Friend || preview.FriendStatus == RequestSent ||
         preview.FriendStatus == RequestReceived;
}

/// Shows a friend request instead of older messages, so that the player can answer it in the list.
ChatListEntry MakeListEntry(data::ChatPreviewSchema preview) {
  bool isRequestNewer = preview.FriendStatus == data::FriendStatus::RequestReceived && preview.LastMessage &&
                        preview.UpdateTime > preview.LastMessage->Timestamp;
  return {.ChatPreview = std::move(preview), .ShowsFriendshipChange = isRequestNewer};
}

}  // namespace

ChatsService::ChatsService()
    : _unreadCountRefresher([this] { return _server->GetUnreadChatsCountAsync(); },
                            [this](const auto& response) { PublishUnreadCount(response.Item.UnreadChatsCount); }) {}

void ChatsService::OnStart() {
  _socialSocketActions->ChatMessageReceived.Add(this, &ChatsService::OnChatMessageReceived);
  _socialSocketActions->ResyncNeeded.Add(this, [this] { _areAllPreviewsLoaded = false; });  // there may be new chats
  _social->SocialActionsHandlers.Add(this);
  _gifts->GiftSent.Add(this, &ChatsService::AddSentGift);
}

// The chat list.

Task<bool> ChatsService::LoadChatPreviews(data::ChatsFolder folder, int count) {
  _previewsCancellation.CancelPending();
  _previewsReceivedWhileLoading.emplace();
  auto response = co_await _previewsCancellation.Await(_server->GetChatsPreviewsAsync(folder, count));
  if (!response.Success()) {
    co_return false;  // still counts as reloading, because the chat list tries again
  }
  _loadedFolder = folder;
  _areAllPreviewsLoaded = static_cast<int>(response.Item.Chats.size()) < count;
  ReplacePreviews(std::move(response.Item.Chats));
  for (const NewPreview& newPreview : *_previewsReceivedWhileLoading) {
    AddToPreviews(newPreview);
  }
  _previewsReceivedWhileLoading.reset();
  Start(LoadUnreadChatsCount());  // the player may have read chats in the other game, which shares them
  PreviewsChanged.Raise();
  co_return true;
}

void ChatsService::ReplacePreviews(std::vector<data::ChatPreviewSchema> previews) {
  _previews.clear();
  for (data::ChatPreviewSchema& preview : previews) {
    if (BelongsInChatList(preview)) {
      _previews.push_back(MakeListEntry(std::move(preview)));
    }
  }
  // If none of them belongs in the list, the next page begins with the newest chats.
  _oldestChatTimestamp =
      _previews.empty() ? _timeService->ServerTimestampMs() : _previews.back().ChatPreview.UpdateTime;
}

Task<bool> ChatsService::LoadMoreChatPreviews(int count) {
  bool isReloading = _previewsReceivedWhileLoading.has_value();
  if (_areAllPreviewsLoaded || isReloading) {
    co_return true;
  }
  auto response = co_await _previewsCancellation.Await(
      _server->GetChatsPreviewsAsync(_loadedFolder.value(), count, _oldestChatTimestamp));
  if (!response.Success()) {
    co_return false;
  }
  std::vector<data::ChatPreviewSchema>& page = response.Item.Chats;
  // The page begins with chats that are already in the list. If it contains no others, the list is complete.
  bool hasOlderChats = !page.empty() && page.back().UpdateTime != _oldestChatTimestamp;
  if (hasOlderChats) {
    _oldestChatTimestamp = page.back().UpdateTime;
  } else {
    _areAllPreviewsLoaded = true;
  }
  for (data::ChatPreviewSchema& preview : page) {
    if (BelongsInChatList(preview) && FindPreview(preview.PlayerId) == _previews.end()) {
      _previews.push_back(MakeListEntry(std::move(preview)));
    }
  }
  PreviewsChanged.Raise();
  co_return true;
}

std::vector<ChatListEntry>::iterator ChatsService::FindPreview(std::int64_t playerId) {
  return std::ranges::find(_previews, playerId, &ChatListEntry::PlayerId);
}

ChatListEntry& ChatsService::MoveOrAddToTop(std::int64_t playerId) {
  auto found = FindPreview(playerId);
  if (found == _previews.end()) {
    _previews.insert(_previews.begin(), {.ChatPreview = {.PlayerId = playerId}});
  } else {
    std::rotate(_previews.begin(), found, found + 1);
  }
  return _previews.front();
}

void ChatsService::RemovePreview(std::int64_t playerId) {
  std::erase_if(_previews, [playerId](const ChatListEntry& entry) { return entry.PlayerId() == playerId; });
  UpdateUnreadCount();
  PreviewsChanged.Raise();
}

// The open chat.

/// Cancels earlier calls. Messages that arrive during the request are added to the chat immediately, so that a failure
/// does not lose them. After a successful response, they are added again, in case it does not contain them.
Task<bool> ChatsService::LoadChatMessages(data::PlayerPublic player, int count) {
  _chatCancellation.CancelPending();
  bool isReload = _chat.PlayerId == player.Id;
  bool wasAlreadyLoading = isReload && _messagesReceivedWhileLoading;
  if (!wasAlreadyLoading) {  // otherwise, keeps the messages received during the cancelled call
    _messagesReceivedWhileLoading.emplace();
  }
  if (!isReload) {
    _chat = {.PlayerId = player.Id, .PlayerPublic = player};
    ChatChanged.Raise();
  }
  auto response = co_await _chatCancellation.Await(_server->GetChatAsync(player.Id, count));
  Messages newMessages = std::move(*_messagesReceivedWhileLoading);
  _messagesReceivedWhileLoading.reset();
  if (!response.Success()) {
    co_return false;
  }
  StoreFirstPage(std::move(response.Item), count);
  RemoveDeliveredTextFromDraft();
  for (const data::ChatMessageSchema& message : newMessages) {
    Insert(_chat.Messages, message);
  }
  ChatChanged.Raise();
  co_return true;
}

void ChatsService::StoreFirstPage(data::FullChatSchema page, int count) {
  bool isWholeChat = static_cast<int>(page.Messages.size()) < count;
  // If the page does not overlap with the known messages, there may be others in between.
  bool overlaps = !page.Messages.empty() && !_chat.Messages.empty() &&
                  page.Messages.front().Timestamp <= _chat.Messages.back().Timestamp;
  if (!_chat.IsFirstPageLoaded || isWholeChat || !overlaps) {
    ReplaceAllMessages(std::move(page.Messages));
  } else {
    ReplaceNewestMessages(std::move(page.Messages));
  }
  _chat.IsFirstPageLoaded = true;
  _chat.FriendStatus = page.FriendStatus;
  _chat.MessagesAvailable = page.MessagesAvailable;
  if (page.Friend.Id == _chat.PlayerId) {
    _chat.PlayerPublic = std::move(page.Friend);
  }
}

/// Replaces the end of the chat with `page`. Keeps older messages, some of which may have the same timestamp as the
/// first one of the page.
void ChatsService::ReplaceNewestMessages(Messages page) {
  std::int64_t firstTimestamp = page.front().Timestamp;
  std::erase_if(_chat.Messages, [&](const data::ChatMessageSchema& message) {
    return message.Timestamp > firstTimestamp || Contains(page, message);
  });
  std::ranges::move(page, std::back_inserter(_chat.Messages));
}

void ChatsService::ReplaceAllMessages(Messages page) {
  _chat.OldestMessageTimestamp = page.empty() ? _timeService->ServerTimestampMs() : page.front().Timestamp;
  _chat.Messages = std::move(page);
  _chat.IsChatLoaded = false;  // until a request for older messages returns none
}

/// If the response to a sent text was lost, checks whether the chat contains the text. If so, removes it from the
/// draft.
void ChatsService::RemoveDeliveredTextFromDraft() {
  MessageDraft& draft = _drafts[_chat.PlayerId];
  if (draft.Unconfirmed && IsDelivered(*draft.Unconfirmed)) {
    draft.RemoveSentText(draft.Unconfirmed->Text);
  }
  draft.Unconfirmed.reset();  // if the text is not in the chat by now, it was not delivered
}

bool ChatsService::IsDelivered(const MessageDraft::UnconfirmedText& unconfirmed) const {
  std::int64_t partnerId = _chat.PlayerId;
  return std::ranges::any_of(_chat.Messages, [&](const data::ChatMessageSchema& message) {
    bool isOwn = message.FromId != partnerId;
    if (!isOwn || message.Timestamp <= unconfirmed.LastKnownTimestamp) {
      return false;
    }
    auto text = FindPayload<data::TextPayload>(message, data::ChatMessageType::Text);
    return text && text->Text == unconfirmed.Text;
  });
}

Task<bool> ChatsService::LoadMoreChatMessages(std::int64_t playerId, int count) {
  if (_chat.PlayerId != playerId || !_chat.IsFirstPageLoaded) {
    LogError("Chat not found, cannot load more messages");
    co_return false;
  }
  if (_chat.IsChatLoaded) {  // there are no older messages
    co_return true;
  }
  std::int64_t oldestTimestamp = _chat.OldestMessageTimestamp;
  auto response = co_await _server->GetChatAsync(playerId, count, oldestTimestamp);
  if (!response.Success()) {
    co_return false;
  }
  // If another chat is open now, or the messages have been replaced, the page does not fit before them.
  bool isOutdated = _chat.PlayerId != playerId || _chat.OldestMessageTimestamp != oldestTimestamp;
  if (!isOutdated) {
    AddOlderMessages(std::move(response.Item.Messages));
    ChatChanged.Raise();
  }
  co_return true;
}

/// Skips messages that are already in the chat, because pages may overlap.
void ChatsService::AddOlderMessages(Messages page) {
  std::erase_if(page, [this](const data::ChatMessageSchema& message) { return Contains(_chat.Messages, message); });
  _chat.IsChatLoaded = page.empty();
  if (!page.empty()) {
    _chat.OldestMessageTimestamp = page.front().Timestamp;
    _chat.Messages.insert(_chat.Messages.begin(), std::move_iterator(page.begin()), std::move_iterator(page.end()));
  }
}

Task<bool> ChatsService::SendMessage(std::int64_t playerId, data::ChatMessageType type, std::string textOrSmileId) {
  if (type == data::ChatMessageType::Text) {
    co_return co_await SendText(playerId, std::move(textOrSmileId));
  }
  if (type == data::ChatMessageType::Reaction) {
    co_return co_await SendSmile(playerId, std::move(textOrSmileId));
  }
  co_return false;
}

/// Passes the time of the last known message, so that SendReactionAsync() can find the smile if the response is lost.
Task<bool> ChatsService::SendSmile(std::int64_t playerId, std::string smileId) {
  auto response = co_await _server->SendReactionAsync(playerId, std::move(smileId), LastMessageTimestamp());
  if (response.Success()) {
    AddSentMessage(playerId, std::move(response.Item));
  }
  co_return response.Success();
}

/// Passes the time of the last message before the first attempt. SendTextMessageAsync() looks for the text after it, so
/// that a retry does not send it twice if only the response was lost.
Task<bool> ChatsService::SendText(std::int64_t playerId, std::string text) {
  MessageDraft& draft = _drafts[playerId];
  AtomicBool::Guard sending(draft.IsSending);  // disables the send button, so only one text is sent at a time
  bool isRetry = draft.Unconfirmed && draft.Unconfirmed->Text == text;
  std::int64_t lastKnownTimestamp = isRetry ? draft.Unconfirmed->LastKnownTimestamp : LastMessageTimestamp();
  draft.Unconfirmed.reset();
  auto response = co_await _server->SendTextMessageAsync(playerId, text, lastKnownTimestamp);
  if (response.Success()) {
    draft.RemoveSentText(text);
    AddSentMessage(playerId, std::move(response.Item));
  } else if (response.IsOutcomeUnknown) {
    draft.Unconfirmed = {text, lastKnownTimestamp};
  }
  co_return response.Success();
}

std::int64_t ChatsService::LastMessageTimestamp() const {
  return _chat.Messages.empty() ? 0 : _chat.Messages.back().Timestamp;
}

void ChatsService::AddSentMessage(std::int64_t playerId, data::ChatMessageSchema message) {
  bool isAlreadyCounted = Contains(_chat.Messages, message);  // if the chat was reloaded during the request
  if (_chat.PlayerId == playerId && _chat.MessagesAvailable && !isAlreadyCounted) {
    _chat.MessagesAvailable = std::max(*_chat.MessagesAvailable - 1, 0);
  }
  AddNewMessage({.preview = {.PlayerId = playerId, .LastMessage = std::move(message)}, .isOwn = true});
  _analytics->LogMessageSent();
}

/// Adds the gift only to the chat list, because ChatMessagesView reloads the open chat.
void ChatsService::AddSentGift(const data::PlayerPublic& player, const data::GiftPayload& gift) {
  data::ChatMessageSchema message{.FromId = _profile->PlayerProfile().Id,
                                  .Type = data::ChatMessageType::Gift,
                                  .Data = json::Raw{json::ToText(gift, json::Plain)},
                                  .Timestamp = _timeService->ServerTimestampMs()};
  NewPreview newPreview{.preview = {.PlayerId = player.Id, .LastMessage = std::move(message)}, .isOwn = true};
  bool isNewChat = FindPreview(player.Id) == _previews.end();
  if (isNewChat) {
    newPreview.preview.PlayerPublic = player;
    // A friend would already be in the list, unless it is incomplete. Then the next reload corrects the status.
    newPreview.preview.FriendStatus = data::FriendStatus::NotFriend;
  }
  AddToPreviews(newPreview);
  if (_previewsReceivedWhileLoading) {
    _previewsReceivedWhileLoading->push_back(std::move(newPreview));
  }
  PreviewsChanged.Raise();
}

// Messages from other players.

void ChatsService::OnChatMessageReceived(const data::ChatPreviewSchema& preview) {
  if (!preview.LastMessage) {
    LogWarning("Skipping empty message");
    return;
  }
  bool isNew = AddNewMessage({.preview = preview});
  if (isNew) {
    ++_receivedCounts[preview.PlayerId];
    ChatActionsHandlers.Invoke(&IChatActionsHandler::OnNewChatMessage, preview);
    UpdateUnreadCount();  // after the handlers, because an open chat marks the message as read
    ShowToast(preview);
  }
}

/// Shows a toast for a new message. If a toast for the same sender is still open, updates it instead.
void ChatsService::ShowToast(const data::ChatPreviewSchema& preview) {
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  bool isMessageVisible = tab && (tab->IsChatOpenWithPlayer(preview.PlayerId) || tab->IsChatListOpen());
  if (isMessageVisible) {
    return;
  }
  WeakRef<ChatMessageSocialNotificationPopup>& toast = _toasts[preview.PlayerId];
  bool isShown = toast && toast->ReplaceMessage(preview);
  if (!isShown) {
    toast = _uiController->EnqueuePopup<ChatMessageSocialNotificationPopup>(
        preview, {.queue = PopupsQueueType::SocialNotification});
  }
}

bool ChatsService::AddNewMessage(const NewPreview& newPreview) {
  const data::ChatMessageSchema& message = *newPreview.preview.LastMessage;
  LogInfo("AddNewMessage: {0} from {1}", json::NameOf(message.Type), message.FromId);
  bool isNew = AddToPreviews(newPreview);
  if (_chat.PlayerId == newPreview.preview.PlayerId) {
    if (newPreview.preview.PlayerPublic) {
      _chat.PlayerPublic = newPreview.preview.PlayerPublic;
    }
    if (_messagesReceivedWhileLoading) {
      _messagesReceivedWhileLoading->push_back(message);
    }
    isNew |= Insert(_chat.Messages, message);
    ChatChanged.Raise();
  }
  if (_previewsReceivedWhileLoading) {
    _previewsReceivedWhileLoading->push_back(newPreview);
  }
  PreviewsChanged.Raise();
  return isNew;
}

bool ChatsService::AddToPreviews(const NewPreview& newPreview) {
  const data::ChatPreviewSchema& preview = newPreview.preview;
  const data::ChatMessageSchema& message = *preview.LastMessage;
  auto existing = FindPreview(preview.PlayerId);
  bool isInList = existing != _previews.end();
  bool hasSameOrNewerMessage = isInList && existing->ChatPreview.LastMessage &&
                               existing->ChatPreview.LastMessage->Timestamp >= message.Timestamp;
  if (hasSameOrNewerMessage) {
    return false;
  }
  ChatListEntry& entry = MoveOrAddToTop(preview.PlayerId);
  entry.ShowsFriendshipChange = false;
  entry.ChatPreview.LastMessage = message;
  entry.ChatPreview.UpdateTime = message.Timestamp;
  if (!newPreview.isOwn) {
    ++entry.ChatPreview.UnreadMessagesCount;
  }
  if (preview.PlayerPublic) {
    entry.ChatPreview.PlayerPublic = preview.PlayerPublic;
    entry.ChatPreview.FriendStatus = preview.FriendStatus;
  } else if (!isInList && _chat.PlayerId == preview.PlayerId) {  // own messages don't contain the other player's data
    entry.ChatPreview.PlayerPublic = _chat.PlayerPublic;
    entry.ChatPreview.FriendStatus = _chat.FriendStatus;
  }
  return true;
}

// Reading and clearing chats. Messages that arrive during the request stay unread and are not cleared.

Task<bool> ChatsService::ReadChat(std::int64_t playerId, bool markReadImmediately) {
  if (markReadImmediately) {  // so that no unread badge shows during the request
    MarkReadLocally(playerId);
  }
  int receivedCount = _receivedCounts[playerId];
  auto response = co_await _server->ReadChatAsync(playerId);
  bool hasNewMessages = receivedCount != _receivedCounts[playerId];
  if (response.Success() && !hasNewMessages) {
    MarkReadLocally(playerId);  // also if marked above, because the list may have been reloaded with the old count
  }
  co_return response.Success();
}

void ChatsService::MarkReadLocally(std::int64_t playerId) {
  auto entry = FindPreview(playerId);
  if (entry != _previews.end()) {
    entry->ChatPreview.UnreadMessagesCount = 0;
    PreviewsChanged.Raise();
  }
  UpdateUnreadCount();
}

/// Deletes all messages of a chat. The chat stays in the list if the players are friends or have a pending friend
/// request.
Task<bool> ChatsService::ClearChat(std::int64_t playerId) {
  int receivedCount = _receivedCounts[playerId];
  auto response = co_await _server->ClearChatAsync(playerId);
  if (!response.Success()) {
    co_return false;
  }
  if (_chat.PlayerId == playerId) {
    ReplaceAllMessages({});  // messages that have just arrived return when the player opens the chat
    ChatChanged.Raise();
  }
  auto entry = FindPreview(playerId);
  bool hasNewMessages = receivedCount != _receivedCounts[playerId];
  if (entry != _previews.end() && !hasNewMessages) {
    entry->ChatPreview.LastMessage.reset();
    entry->ChatPreview.UnreadMessagesCount = 0;
    if (!BelongsInChatList(entry->ChatPreview)) {
      _previews.erase(entry);
    }
  }
  UpdateUnreadCount();
  PreviewsChanged.Raise();
  co_return true;
}

/// Also checks the list, because it may have been reloaded since the number was published.
bool ChatsService::IsAnyChatUnread() const {
  return _publishedUnreadCount > 0 || std::ranges::any_of(_previews, &ChatListEntry::IsUnread);
}

/// Counts the unread chats in the list. If there are none, but the list may be incomplete, requests the number from the
/// server. If there are some, the count may be too low, but views only show whether any chat is unread.
void ChatsService::UpdateUnreadCount() {
  auto unreadInList = static_cast<int>(std::ranges::count_if(_previews, &ChatListEntry::IsUnread));
  bool isListComplete = _areAllPreviewsLoaded && _loadedFolder == data::ChatsFolder::All;
  bool mayMissUnreadChats = unreadInList == 0 && _publishedUnreadCount > 0 && !isListComplete;
  if (mayMissUnreadChats) {
    Start(LoadUnreadChatsCount());
  } else {
    PublishUnreadCount(unreadInList);
  }
}

void ChatsService::PublishUnreadCount(int count) {
  _publishedUnreadCount = count;
  ChatUnreadCountActionHandlers.Invoke(&IChatUnreadCountActionsHandler::OnUnreadChatsCountUpdated, count);
}

// Friendships.

void ChatsService::SetFriendStatusInOpenChat(std::int64_t playerId, data::FriendStatus status) {
  if (_chat.PlayerId == playerId) {
    _chat.FriendStatus = status;
    ChatChanged.Raise();
    FriendshipChanged.Raise(status);
  }
}

void ChatsService::UpdateFriendship(const data::PlayerPublic& player, data::FriendStatus status) {
  auto existing = FindPreview(player.Id);
  // An accepted request stays in place. Otherwise, a double click would also accept the request that takes its place.
  bool shouldStay = status == data::FriendStatus::Friend && existing != _previews.end();
  ChatListEntry& entry = shouldStay ? *existing : MoveOrAddToTop(player.Id);
  entry.ShowsFriendshipChange = true;
  entry.ChatPreview.PlayerPublic = player;
  entry.ChatPreview.FriendStatus = status;
  PreviewsChanged.Raise();
  SetFriendStatusInOpenChat(player.Id, status);
}

void ChatsService::OnFriendshipProposed(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    UpdateFriendship(*data.FriendPublicData, data::FriendStatus::RequestReceived);
    PublishUnreadCount(_publishedUnreadCount + 1);  // UpdateUnreadCount() would ignore the friend request
  }
}

void ChatsService::OnFriendshipRequestSent(const data::PlayerPublic& player) {
  UpdateFriendship(player, data::FriendStatus::RequestSent);
}

void ChatsService::OnFriendshipAccepted(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    UpdateFriendship(*data.FriendPublicData, data::FriendStatus::Friend);
    Start(ReadChat(data.FriendPublicData->Id, /*markReadImmediately=*/true));  // the friend request counted as unread
  }
}

/// Removes the chat from the list even if it has messages. It returns when one of the players writes again.
void ChatsService::OnFriendshipAborted(const data::FriendshipAbortedData& data) {
  RemovePreview(data.PlayerId);
  SetFriendStatusInOpenChat(data.PlayerId, data::FriendStatus::FriendshipAborted);
}

void ChatsService::OnFriendshipRejected(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    RemovePreview(data.FriendPublicData->Id);
    SetFriendStatusInOpenChat(data.FriendPublicData->Id, data::FriendStatus::RequestRejected);
  }
}

/// Removes the chat from the list, unless it has messages.
void ChatsService::OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) {
  auto entry = FindPreview(data.PlayerId);
  if (entry != _previews.end() && entry->ChatPreview.LastMessage) {
    entry->ChatPreview.FriendStatus = data::FriendStatus::NotFriend;
    entry->ShowsFriendshipChange = false;
    MoveOrAddToTop(data.PlayerId);
    UpdateUnreadCount();
    PreviewsChanged.Raise();
  } else {
    RemovePreview(data.PlayerId);
  }
  SetFriendStatusInOpenChat(data.PlayerId, data::FriendStatus::RequestCanceled);
}

}  // namespace client
