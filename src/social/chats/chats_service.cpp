#include "chats_service.h"

#include <ranges>

#include "chat_rows.h"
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
#include "util/task_helper.h"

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

/// Inserts a message by timestamp, because responses and notifications may arrive out of order. Returns false for
/// duplicates.
bool Insert(Messages& messages, const data::ChatMessageSchema& message) {
  if (Contains(messages, message)) {
    return false;
  }
  messages.insert(std::ranges::upper_bound(messages, message.Timestamp, {}, &data::ChatMessageSchema::Timestamp),
                  message);
  return true;
}

/// True if the chat has messages, or if the players are friends or have a pending friend request.
bool IsWorthShowing(const data::ChatPreviewSchema& preview) {
  using enum data::FriendStatus;
  return preview.LastMessage || preview.FriendStatus == Friend || preview.FriendStatus == RequestSent ||
         preview.FriendStatus == RequestReceived;
}

}  // namespace

void ChatsService::OnStart() {
  _socialSocketActions->ChatMessageReceived.Add(this, &ChatsService::OnChatMessageReceived);
  _socialSocketActions->ResyncNeeded.Add(this, [this] { _areAllPreviewsLoaded = false; });  // there may be new chats
  _social->SocialActionsHandlers.Add(this);
  _gifts->GiftSent.Add(this, &ChatsService::AddSentGift);
}

// The chat list.

Task<bool> ChatsService::LoadChatPreviews(data::ChatsFolder folder, int count) {
  _previewsCancellation.Restart();
  _previewsReceivedWhileLoading.emplace();
  auto response = co_await _previewsCancellation.Await(_server->GetChatsPreviewsAsync(folder, count));
  if (!response.Success()) {
    co_return false;
  }
  std::vector<NewPreview> newPreviews = *std::exchange(_previewsReceivedWhileLoading, {});
  _folder = folder;
  _previews.clear();
  for (data::ChatPreviewSchema& preview : response.Item.Chats) {
    if (IsWorthShowing(preview)) {
      _previews.push_back({std::move(preview)});
    }
  }
  _oldestChatTimestamp =
      _previews.empty() ? _timeService->ServerTimestampMs() : _previews.back().ChatPreview.UpdateTime;
  _areAllPreviewsLoaded = static_cast<int>(response.Item.Chats.size()) < count;
  std::ranges::for_each(newPreviews, [this](const NewPreview& newPreview) { AddToPreviews(newPreview); });
  PreviewsChanged.Raise();
  co_return true;
}

Task<bool> ChatsService::LoadMoreChatPreviews(int count) {
  if (_areAllPreviewsLoaded || _previewsReceivedWhileLoading) {
    co_return true;  // all chats are loaded, or the first page is being reloaded
  }
  auto response =
      co_await _previewsCancellation.Await(_server->GetChatsPreviewsAsync(_folder, count, _oldestChatTimestamp));
  if (!response.Success()) {
    co_return false;
  }
  std::vector<data::ChatPreviewSchema>& page = response.Item.Chats;
  _areAllPreviewsLoaded = page.empty() || page.back().UpdateTime == _oldestChatTimestamp;
  if (!page.empty()) {
    _oldestChatTimestamp = page.back().UpdateTime;
  }
  for (data::ChatPreviewSchema& preview : page) {
    if (IsWorthShowing(preview) && FindPreview(preview.PlayerId) == _previews.end()) {
      _previews.push_back({std::move(preview)});
    }
  }
  PreviewsChanged.Raise();
  co_return true;
}

std::vector<ChatListEntry>::iterator ChatsService::FindPreview(std::int64_t playerId) {
  return std::find(_previews.begin(), _previews.end(), playerId);
}

ChatListEntry& ChatsService::BringToFront(std::int64_t playerId) {
  auto found = FindPreview(playerId);
  if (found == _previews.end()) {
    _previews.insert(_previews.begin(), {.ChatPreview = {.PlayerId = playerId}});
  } else {
    std::rotate(_previews.begin(), found, found + 1);
  }
  return _previews.front();
}

void ChatsService::DropPreview(std::int64_t playerId) {
  std::erase(_previews, playerId);
  UpdateUnreadCount();
  PreviewsChanged.Raise();
}

// The open chat.

Task<bool> ChatsService::LoadChatMessages(data::PlayerPublic player, int count) {
  _chatCancellation.Restart();
  if (!_messagesReceivedWhileLoading || _chat.PlayerId != player.Id) {
    _messagesReceivedWhileLoading.emplace();
  }
  if (_chat.PlayerId != player.Id) {
    _chat = {.PlayerId = player.Id, .PlayerPublic = player};
    ChatChanged.Raise();
  }
  auto response = co_await _chatCancellation.Await(_server->GetChatAsync(player.Id, count));
  Messages newMessages = *std::exchange(_messagesReceivedWhileLoading, {});
  if (!response.Success()) {
    co_return false;
  }
  MergeFirstPage(std::move(response.Item), count);
  ResolveUnconfirmedText();
  std::ranges::for_each(newMessages, [this](const auto& message) { Insert(_chat.Messages, message); });
  ChatChanged.Raise();
  co_return true;
}

void ChatsService::MergeFirstPage(data::FullChatSchema page, int count) {
  bool hasOlderMessages = static_cast<int>(page.Messages.size()) >= count;
  std::int64_t firstTimestamp = page.Messages.empty() ? 0 : page.Messages.front().Timestamp;
  if (hasOlderMessages && !_chat.Messages.empty() && _chat.Messages.back().Timestamp >= firstTimestamp) {
    std::erase_if(_chat.Messages, [&](const data::ChatMessageSchema& message) {
      return message.Timestamp > firstTimestamp || Contains(page.Messages, message);
    });
    std::ranges::move(page.Messages, std::back_inserter(_chat.Messages));
  } else {
    _chat.Messages = std::move(page.Messages);
    _chat.OldestMessageTimestamp = _chat.Messages.empty() ? _timeService->ServerTimestampMs() : firstTimestamp;
    _chat.IsChatLoaded = false;
  }
  _chat.HasFirstPage = true;
  _chat.FriendStatus = page.FriendStatus;
  if (page.Friend.Id == _chat.PlayerId) {
    _chat.PlayerPublic = std::move(page.Friend);
  }
  _chat.MessagesAvailable = page.MessagesAvailable;
}

/// Removes the unconfirmed text from the draft if the chat contains it. Otherwise it was never delivered, so the draft
/// keeps it.
void ChatsService::ResolveUnconfirmedText() {
  MessageDraft& draft = _drafts[_chat.PlayerId];
  auto unconfirmed = std::exchange(draft.Unconfirmed, {});
  bool isDelivered =
      unconfirmed && std::ranges::any_of(_chat.Messages, [&](const data::ChatMessageSchema& message) {
        return message.Timestamp > unconfirmed->LastKnownTimestamp && message.FromId != _chat.PlayerId &&
               message.Type == data::ChatMessageType::Text &&
               PayloadOf<data::TextPayload>(message).value_or(data::TextPayload()).Text == unconfirmed->Text;
      });
  if (isDelivered) {
    draft.RemoveSentText(unconfirmed->Text);
  }
}

Task<bool> ChatsService::LoadMoreChatMessages(std::int64_t playerId, int count) {
  if (_chat.PlayerId != playerId || !_chat.HasFirstPage) {
    LogError("Chat not found, cannot load more messages");
    co_return false;
  }
  if (_chat.IsChatLoaded) {
    co_return true;
  }
  std::int64_t oldestTimestamp = _chat.OldestMessageTimestamp;
  auto response = co_await _server->GetChatAsync(playerId, count, oldestTimestamp);
  if (!response.Success()) {
    co_return false;
  }
  if (_chat.PlayerId != playerId || _chat.OldestMessageTimestamp != oldestTimestamp) {
    co_return true;  // the chat was reloaded, so this page is outdated
  }
  Messages& page = response.Item.Messages;
  std::erase_if(page, [this](const data::ChatMessageSchema& message) { return Contains(_chat.Messages, message); });
  _chat.IsChatLoaded = page.empty();
  if (!page.empty()) {
    _chat.OldestMessageTimestamp = page.front().Timestamp;
    _chat.Messages.insert(_chat.Messages.begin(), std::move_iterator(page.begin()), std::move_iterator(page.end()));
  }
  ChatChanged.Raise();
  co_return true;
}

Task<bool> ChatsService::SendMessage(std::int64_t playerId, data::ChatMessageType type, std::string data) {
  if (type == data::ChatMessageType::Text) {
    co_return co_await SendText(playerId, std::move(data));
  }
  if (type != data::ChatMessageType::Reaction) {
    co_return false;
  }
  auto response = co_await _server->SendReactionAsync(playerId, std::move(data), LastTimestamp());
  if (response.Success()) {
    AddSentMessage(playerId, std::move(response.Item));
  }
  co_return response.Success();
}

/// If the response to an earlier attempt was lost, passes the same timestamp again. SendTextMessageAsync() then checks
/// whether the message was delivered, instead of sending it twice.
Task<bool> ChatsService::SendText(std::int64_t playerId, std::string text) {
  MessageDraft& draft = _drafts[playerId];
  AtomicBool::Guard guard(draft.IsSending);
  auto unconfirmed = std::exchange(draft.Unconfirmed, {});
  std::int64_t lastKnownTimestamp =
      unconfirmed && unconfirmed->Text == text ? unconfirmed->LastKnownTimestamp : LastTimestamp();
  auto response = co_await _server->SendTextMessageAsync(playerId, text, lastKnownTimestamp);
  if (response.Success()) {
    draft.RemoveSentText(text);
    AddSentMessage(playerId, std::move(response.Item));
  } else if (response.IsOutcomeUnknown) {
    draft.Unconfirmed = {text, lastKnownTimestamp};
  }
  co_return response.Success();
}

std::int64_t ChatsService::LastTimestamp() const {
  return _chat.Messages.empty() ? 0 : _chat.Messages.back().Timestamp;
}

void ChatsService::AddSentMessage(std::int64_t playerId, data::ChatMessageSchema message) {
  bool isCounted = Contains(_chat.Messages, message);  // true if the chat was reloaded during the request
  if (_chat.PlayerId == playerId && _chat.MessagesAvailable && !isCounted) {
    _chat.MessagesAvailable = std::max(*_chat.MessagesAvailable - 1, 0);
  }
  AddNewMessage({{.PlayerId = playerId, .LastMessage = std::move(message)}, true});
  _analService->LogMessageSent();
}

/// Adds the gift only to the chat list. The open chat is reloaded instead, because it may already contain the gift.
void ChatsService::AddSentGift(const data::PlayerPublic& player, const data::GiftPayload& gift) {
  data::ChatMessageSchema message{.FromId = _profile->PlayerProfile().Id,
                                  .Type = data::ChatMessageType::Gift,
                                  .Data = json::Raw{json::ToText(gift, json::Plain)},
                                  .Timestamp = _timeService->ServerTimestampMs()};
  NewPreview newPreview{{.PlayerId = player.Id, .LastMessage = std::move(message)}, true};
  if (FindPreview(player.Id) == _previews.end()) {
    newPreview.preview.PlayerPublic = player;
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
  if (AddNewMessage({preview})) {
    ++_receivedCounts[preview.PlayerId];
    ChatActionsHandlers.Invoke(&IChatActionsHandler::OnNewChatMessage, preview);
    UpdateUnreadCount();  // after the handlers, because an open chat marks the message as read
    ShowToast(preview);
  }
}

/// If a toast for this player is still open, shows the new message there.
void ChatsService::ShowToast(const data::ChatPreviewSchema& preview) {
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  if (tab && (tab->IsChatOpenWithPlayer(preview.PlayerId) || tab->IsChatListOpen())) {
    return;
  }
  WeakRef<ChatMessageSocialNotificationPopup>& toast = _toasts[preview.PlayerId];
  if (!toast || !toast->ShowNext(preview)) {
    toast = _uiController->EnqueuePopup<ChatMessageSocialNotificationPopup>(
        preview, {.queue = PopupsQueueType::SocialNotification});
  }
}

bool ChatsService::AddNewMessage(const NewPreview& newPreview) {
  const data::ChatMessageSchema& last = *newPreview.preview.LastMessage;
  LogInfo("AddNewMessage: {0} from {1}", json::NameOf(last.Type), last.FromId);
  bool isNew = AddToPreviews(newPreview);
  if (_chat.PlayerId == newPreview.preview.PlayerId) {
    if (newPreview.preview.PlayerPublic) {
      _chat.PlayerPublic = newPreview.preview.PlayerPublic;
    }
    if (_messagesReceivedWhileLoading) {
      _messagesReceivedWhileLoading->push_back(last);
    }
    isNew |= Insert(_chat.Messages, last);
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
  if (existing != _previews.end() && existing->ChatPreview.LastMessage &&
      existing->ChatPreview.LastMessage->Timestamp >= message.Timestamp) {
    return false;
  }
  bool isNew = existing == _previews.end();
  ChatListEntry& entry = BringToFront(preview.PlayerId);
  entry.HasFriendshipChanged = false;
  entry.ChatPreview.LastMessage = message;
  entry.ChatPreview.UpdateTime = message.Timestamp;
  entry.ChatPreview.UnreadMessagesCount += newPreview.isRead ? 0 : 1;
  if (preview.PlayerPublic) {
    entry.ChatPreview.PlayerPublic = preview.PlayerPublic;
    entry.ChatPreview.FriendStatus = preview.FriendStatus;
  } else if (isNew && _chat.PlayerId == preview.PlayerId) {
    entry.ChatPreview.PlayerPublic = _chat.PlayerPublic;
    entry.ChatPreview.FriendStatus = _chat.FriendStatus;
  }
  return true;
}

// Marking chats as read, and clearing them. Messages that arrive during the request stay unread and are not cleared.

Task<bool> ChatsService::ReadChat(std::int64_t playerId, bool markReadImmediately) {
  if (markReadImmediately) {
    MarkRead(playerId);
  }
  int receivedCount = _receivedCounts[playerId];
  auto response = co_await _server->ReadChatAsync(playerId);
  if (response.Success() && receivedCount == _receivedCounts[playerId]) {
    MarkRead(playerId);
  }
  co_return response.Success();
}

void ChatsService::MarkRead(std::int64_t playerId) {
  auto entry = FindPreview(playerId);
  if (entry != _previews.end()) {
    entry->ChatPreview.UnreadMessagesCount = 0;
    PreviewsChanged.Raise();
  }
  UpdateUnreadCount();
}

/// Keeps friends and players with a pending friend request in the chat list.
Task<bool> ChatsService::ClearChat(std::int64_t playerId) {
  int receivedCount = _receivedCounts[playerId];
  auto response = co_await _server->ClearChatAsync(playerId);
  if (!response.Success()) {
    co_return false;
  }
  if (_chat.PlayerId == playerId) {
    _chat = {};
    ChatChanged.Raise();
  }
  auto entry = FindPreview(playerId);
  if (entry != _previews.end() && receivedCount == _receivedCounts[playerId]) {
    entry->ChatPreview.LastMessage.reset();
    entry->ChatPreview.UnreadMessagesCount = 0;
    if (!IsWorthShowing(entry->ChatPreview)) {
      _previews.erase(entry);
    }
  }
  UpdateUnreadCount();
  PreviewsChanged.Raise();
  co_return true;
}

Task<> ChatsService::LoadUnreadChatsCount() {
  constexpr double RetrySeconds = 1;
  _unreadCountCancellation.Restart();
  auto response = co_await RetryUntilSuccess<data::GetUnreadChatsCountResponse>(
      *this, RetrySeconds, _unreadCountCancellation.Token(),
      [this] { return _server->GetUnreadChatsCountAsync(_unreadCountCancellation.Token()); });
  if (response.Success()) {
    PublishUnreadCount(response.Item.UnreadChatsCount);
  }
}

bool ChatsService::IsAnyChatUnread() const {
  return _unreadChatsCount > 0 ||
         std::ranges::any_of(_previews, [](const ChatListEntry& entry) { return entry.ChatPreview.IsUnread(); });
}

void ChatsService::UpdateUnreadCount() {
  auto count =
      std::ranges::count_if(_previews, [](const ChatListEntry& entry) { return entry.ChatPreview.IsUnread(); });
  bool isListComplete = _areAllPreviewsLoaded && _folder == data::ChatsFolder::All;
  if (count == 0 && _unreadChatsCount > 0 && !isListComplete) {
    Start(LoadUnreadChatsCount());
  } else {
    PublishUnreadCount(static_cast<int>(count));
  }
}

void ChatsService::PublishUnreadCount(int count) {
  _unreadChatsCount = count;
  ChatUnreadCountActionHandlers.Invoke(&IChatUnreadCountActionsHandler::OnUnreadChatsCountUpdated, count);
}

// Friendships.

void ChatsService::SetFriendStatus(std::int64_t playerId, data::FriendStatus status) {
  if (_chat.PlayerId == playerId) {
    _chat.FriendStatus = status;
    ChatChanged.Raise();
  }
}

void ChatsService::UpdateFriendship(const data::PlayerPublic& player, data::FriendStatus status) {
  ChatListEntry& entry = BringToFront(player.Id);
  entry.HasFriendshipChanged = true;
  entry.ChatPreview.PlayerPublic = player;
  entry.ChatPreview.FriendStatus = status;
  PreviewsChanged.Raise();
  SetFriendStatus(player.Id, status);
}

void ChatsService::OnFriendshipProposed(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    UpdateFriendship(*data.FriendPublicData, data::FriendStatus::RequestReceived);
    PublishUnreadCount(_unreadChatsCount + 1);
  }
}

void ChatsService::OnFriendshipRequestSent(const data::PlayerPublic& player) {
  UpdateFriendship(player, data::FriendStatus::RequestSent);
}

void ChatsService::OnFriendshipAccepted(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    UpdateFriendship(*data.FriendPublicData, data::FriendStatus::Friend);
    Start(ReadChat(data.FriendPublicData->Id, true));
  }
}

void ChatsService::OnFriendshipAborted(const data::FriendshipAbortedData& data) {
  DropPreview(data.PlayerId);
  SetFriendStatus(data.PlayerId, data::FriendStatus::FriendshipAborted);
}

void ChatsService::OnFriendshipRejected(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    DropPreview(data.FriendPublicData->Id);
    SetFriendStatus(data.FriendPublicData->Id, data::FriendStatus::RequestRejected);
  }
}

/// Keeps the chat in the list if it has messages.
void ChatsService::OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) {
  auto entry = FindPreview(data.PlayerId);
  if (entry != _previews.end() && entry->ChatPreview.LastMessage) {
    entry->ChatPreview.FriendStatus = data::FriendStatus::NotFriend;
    entry->HasFriendshipChanged = false;
    BringToFront(data.PlayerId);
    UpdateUnreadCount();
    PreviewsChanged.Raise();
  } else {
    DropPreview(data.PlayerId);
  }
  SetFriendStatus(data.PlayerId, data::FriendStatus::RequestCanceled);
}

}  // namespace client
