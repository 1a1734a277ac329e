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
  auto atThisTime = std::ranges::equal_range(messages, message.Timestamp, {}, &data::ChatMessageSchema::Timestamp);
  return std::ranges::any_of(atThisTime, [&](const auto& other) { return IsSame(message, other); });
}

/// Answers and news of the server may overtake each other, and come twice. Tells whether it is new.
bool Insert(Messages& messages, const data::ChatMessageSchema& message) {
  if (Contains(messages, message)) {
    return false;
  }
  messages.insert(std::ranges::upper_bound(messages, message.Timestamp, {}, &data::ChatMessageSchema::Timestamp),
                  message);
  return true;
}

/// Of others nothing is left to say.
bool IsWorthShowing(const data::ChatPreviewSchema& preview) {
  using enum data::FriendStatus;
  return preview.LastMessage || preview.FriendStatus == Friend || preview.FriendStatus == RequestSent ||
         preview.FriendStatus == RequestReceived;
}

}  // namespace

void ChatsService::OnStart() {
  _socialSocketActions->ChatMessageReceived.Add(this, &ChatsService::OnChatMessageReceived);
  _socialSocketActions->NewsMissed.Add(this, [this] { _arePreviewsLoaded = false; });  // somebody may have written
  _social->SocialActionsHandlers.Add(this);
  _gifts->GiftSent.Add(this, &ChatsService::AddSentGift);
}

// The list.

Task<bool> ChatsService::LoadChatPreviews(data::ChatsFolder folder, int count) {
  _previewsLoad.Change();
  _newPreviews.emplace();
  auto answer = co_await _previewsLoad.Await(_server->GetChatsPreviewsAsync(folder, count));
  if (!answer.Success()) {
    co_return false;
  }
  std::vector<NewPreview> newPreviews = *std::exchange(_newPreviews, {});
  _folder = folder;
  _previews.clear();
  for (data::ChatPreviewSchema& preview : answer.Item.Chats) {
    if (IsWorthShowing(preview)) {
      _previews.push_back({std::move(preview)});
    }
  }
  _oldestChatTimestamp =
      _previews.empty() ? _timeService->ServerTimestampMs() : _previews.back().ChatPreview.UpdateTime;
  _arePreviewsLoaded = static_cast<int>(answer.Item.Chats.size()) < count;
  std::ranges::for_each(newPreviews, [this](const NewPreview& message) { AddToPreviews(message); });
  PreviewsChanged.Raise();
  co_return true;
}

Task<bool> ChatsService::LoadMoreChatPreviews(int count) {
  if (_arePreviewsLoaded || _newPreviews) {
    co_return true;  // there are none, or the list is about to begin anew
  }
  auto answer = co_await _previewsLoad.Await(_server->GetChatsPreviewsAsync(_folder, count, _oldestChatTimestamp));
  if (!answer.Success()) {
    co_return false;
  }
  std::vector<data::ChatPreviewSchema>& page = answer.Item.Chats;
  _arePreviewsLoaded = page.empty() || page.back().UpdateTime == _oldestChatTimestamp;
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
  CountUnread();
  PreviewsChanged.Raise();
}

// One chat.

Task<bool> ChatsService::LoadChatMessages(data::PlayerPublic player, int count) {
  _chatLoad.Change();
  if (!_newMessages || _chat.PlayerId != player.Id) {
    _newMessages.emplace();
  }
  if (_chat.PlayerId != player.Id) {
    _chat = {.PlayerId = player.Id, .PlayerPublic = player};
    ChatChanged.Raise();
  }
  auto answer = co_await _chatLoad.Await(_server->GetChatAsync(player.Id, count));
  Messages newMessages = *std::exchange(_newMessages, {});
  if (!answer.Success()) {
    co_return false;
  }
  TakeFirstPage(std::move(answer.Item), count);
  TakeOutLostWords();
  std::ranges::for_each(newMessages, [this](const auto& message) { Insert(_chat.Messages, message); });
  ChatChanged.Raise();
  co_return true;
}

void ChatsService::TakeFirstPage(data::FullChatSchema page, int count) {
  bool hasOlder = static_cast<int>(page.Messages.size()) >= count;
  std::int64_t first = page.Messages.empty() ? 0 : page.Messages.front().Timestamp;
  if (hasOlder && !_chat.Messages.empty() && _chat.Messages.back().Timestamp >= first) {
    std::erase_if(_chat.Messages, [&](const data::ChatMessageSchema& message) {
      return message.Timestamp > first || Contains(page.Messages, message);
    });
    std::ranges::move(page.Messages, std::back_inserter(_chat.Messages));
  } else {
    _chat.Messages = std::move(page.Messages);
    _chat.OldestMessageTimestamp = _chat.Messages.empty() ? _timeService->ServerTimestampMs() : first;
    _chat.IsChatLoaded = false;
  }
  _chat.HasFirstPage = true;
  _chat.FriendStatus = page.FriendStatus;
  if (page.Friend.Id == _chat.PlayerId) {
    _chat.PlayerPublic = std::move(page.Friend);
  }
  _chat.MessagesAvailable = page.MessagesAvailable;
}

/// If they are not in the chat by now, they never will be.
void ChatsService::TakeOutLostWords() {
  MessageDraft& draft = _drafts[_chat.PlayerId];
  auto lost = std::exchange(draft.Lost, {});
  bool hasCome = lost && std::ranges::any_of(_chat.Messages, [&](const data::ChatMessageSchema& message) {
                   return message.Timestamp > lost->LastBefore && message.FromId != _chat.PlayerId &&
                          message.Type == data::ChatMessageType::Text &&
                          PayloadOf<data::TextPayload>(message).value_or(data::TextPayload()).Text == lost->Text;
                 });
  if (hasCome) {
    draft.TakeOut(lost->Text);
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
  std::int64_t before = _chat.OldestMessageTimestamp;
  auto answer = co_await _server->GetChatAsync(playerId, count, before);
  if (!answer.Success()) {
    co_return false;
  }
  if (_chat.PlayerId != playerId || _chat.OldestMessageTimestamp != before) {
    co_return true;  // it has begun anew meanwhile, and this page does not fit before it
  }
  Messages& page = answer.Item.Messages;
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
  auto answer = co_await _server->SendReactionAsync(playerId, std::move(data), LastTimestamp());
  if (answer.Success()) {
    AddSentMessage(playerId, std::move(answer.Item));
  }
  co_return answer.Success();
}

/// Words whose answer was lost may have arrived. They are looked for after the message that was the last one then, and
/// not sent twice.
Task<bool> ChatsService::SendText(std::int64_t playerId, std::string text) {
  MessageDraft& draft = _drafts[playerId];
  AtomicBool::Run run(draft.IsOnItsWay);
  auto lost = std::exchange(draft.Lost, {});
  std::int64_t last = lost && lost->Text == text ? lost->LastBefore : LastTimestamp();
  auto answer = co_await _server->SendTextMessageAsync(playerId, text, last);
  if (answer.Success()) {
    draft.TakeOut(text);
    AddSentMessage(playerId, std::move(answer.Item));
  } else if (answer.MayBeDone) {
    draft.Lost = {text, last};
  }
  co_return answer.Success();
}

std::int64_t ChatsService::LastTimestamp() const {
  return _chat.Messages.empty() ? 0 : _chat.Messages.back().Timestamp;
}

void ChatsService::AddSentMessage(std::int64_t playerId, data::ChatMessageSchema message) {
  bool isCounted = Contains(_chat.Messages, message);  // by a chat that was loaded meanwhile
  if (_chat.PlayerId == playerId && _chat.MessagesAvailable && !isCounted) {
    _chat.MessagesAvailable = std::max(*_chat.MessagesAvailable - 1, 0);
  }
  AddNewMessage({{.PlayerId = playerId, .LastMessage = std::move(message)}, true});
  _analService->LogMessageSent();
}

/// Only to the list: the chat is loaded anew, as it may have the gift already if the answer was late.
void ChatsService::AddSentGift(const data::PlayerPublic& player, const data::GiftPayload& gift) {
  data::ChatMessageSchema message{.FromId = _profile->PlayerProfile().Id,
                                  .Type = data::ChatMessageType::Gift,
                                  .Data = json::Raw{json::ToText(gift, json::Plain)},
                                  .Timestamp = _timeService->ServerTimestampMs()};
  NewPreview preview{{.PlayerId = player.Id, .LastMessage = std::move(message)}, true};
  if (FindPreview(player.Id) == _previews.end()) {
    preview.preview.PlayerPublic = player;
    preview.preview.FriendStatus = data::FriendStatus::NotFriend;
  }
  AddToPreviews(preview);
  if (_newPreviews) {
    _newPreviews->push_back(std::move(preview));
  }
  PreviewsChanged.Raise();
}

// What others write.

void ChatsService::OnChatMessageReceived(const data::ChatPreviewSchema& preview) {
  if (!preview.LastMessage) {
    LogWarning("Skipping empty message");
    return;
  }
  if (AddNewMessage({preview})) {
    ++_heard[preview.PlayerId];
    ChatActionsHandlers.Invoke(&IChatActionsHandler::OnNewChatMessage, preview);
    CountUnread();  // as who has the chat open has read it by now
    NotifyOf(preview);
  }
}

/// Whoever writes several messages is announced once.
void ChatsService::NotifyOf(const data::ChatPreviewSchema& preview) {
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  if (tab && (tab->IsChatOpenWithPlayer(preview.PlayerId) || tab->IsChatListOpen())) {
    return;
  }
  Ref<ChatMessageSocialNotificationPopup>& toast = _toasts[preview.PlayerId];
  if (!toast || !toast->ShowNext(preview)) {
    toast = _uiController->EnqueuePopup<ChatMessageSocialNotificationPopup>(
        preview, {.queue = PopupsQueueType::SocialNotification});
  }
}

bool ChatsService::AddNewMessage(const NewPreview& message) {
  const data::ChatMessageSchema& last = *message.preview.LastMessage;
  LogInfo("AddNewMessage: {0} from {1}", json::NameOf(last.Type), last.FromId);
  bool isNew = AddToPreviews(message);
  if (_chat.PlayerId == message.preview.PlayerId) {
    if (message.preview.PlayerPublic) {
      _chat.PlayerPublic = message.preview.PlayerPublic;
    }
    if (_newMessages) {
      _newMessages->push_back(last);
    }
    isNew |= Insert(_chat.Messages, last);
    ChatChanged.Raise();
  }
  if (_newPreviews) {
    _newPreviews->push_back(message);
  }
  PreviewsChanged.Raise();
  return isNew;
}

bool ChatsService::AddToPreviews(const NewPreview& newMessage) {
  const data::ChatPreviewSchema& preview = newMessage.preview;
  const data::ChatMessageSchema& message = *preview.LastMessage;
  auto known = FindPreview(preview.PlayerId);
  if (known != _previews.end() && known->ChatPreview.LastMessage &&
      known->ChatPreview.LastMessage->Timestamp >= message.Timestamp) {
    return false;
  }
  bool isNew = known == _previews.end();
  ChatListEntry& entry = BringToFront(preview.PlayerId);
  entry.ShowsFriendship = false;
  entry.ChatPreview.LastMessage = message;
  entry.ChatPreview.UpdateTime = message.Timestamp;
  entry.ChatPreview.UnreadMessagesCount += newMessage.isRead ? 0 : 1;
  if (preview.PlayerPublic) {
    entry.ChatPreview.PlayerPublic = preview.PlayerPublic;
    entry.ChatPreview.FriendStatus = preview.FriendStatus;
  } else if (isNew && _chat.PlayerId == preview.PlayerId) {
    entry.ChatPreview.PlayerPublic = _chat.PlayerPublic;
    entry.ChatPreview.FriendStatus = _chat.FriendStatus;
  }
  return true;
}

// What is read and cleared. What comes before the answer is neither.

Task<bool> ChatsService::ReadChat(std::int64_t playerId, bool forceImmediateInternalRead) {
  if (forceImmediateInternalRead) {
    MarkRead(playerId);
  }
  int heard = _heard[playerId];
  auto answer = co_await _server->ReadChatAsync(playerId);
  if (answer.Success() && heard == _heard[playerId]) {
    MarkRead(playerId);
  }
  co_return answer.Success();
}

void ChatsService::MarkRead(std::int64_t playerId) {
  auto entry = FindPreview(playerId);
  if (entry != _previews.end()) {
    entry->ChatPreview.UnreadMessagesCount = 0;
    PreviewsChanged.Raise();
  }
  CountUnread();
}

/// A friend stays in the list, and so does who has asked to become one.
Task<bool> ChatsService::ClearChat(std::int64_t playerId) {
  int heard = _heard[playerId];
  auto answer = co_await _server->ClearChatAsync(playerId);
  if (!answer.Success()) {
    co_return false;
  }
  if (_chat.PlayerId == playerId) {
    _chat = {};
    ChatChanged.Raise();
  }
  auto entry = FindPreview(playerId);
  if (entry != _previews.end() && heard == _heard[playerId]) {
    entry->ChatPreview.LastMessage.reset();
    entry->ChatPreview.UnreadMessagesCount = 0;
    if (!IsWorthShowing(entry->ChatPreview)) {
      _previews.erase(entry);
    }
  }
  CountUnread();
  PreviewsChanged.Raise();
  co_return true;
}

Task<> ChatsService::LoadUnreadChatsCount() {
  constexpr double SecondsBetweenTries = 1;
  _countLoad.Change();
  auto answer = co_await AskUntilSuccess<data::GetUnreadChatsCountResponse>(
      *this, SecondsBetweenTries, _countLoad.Token(),
      [this] { return _server->GetUnreadChatsCountAsync(_countLoad.Token()); });
  if (answer.Success()) {
    PublishUnreadCount(answer.Item.UnreadChatsCount);
  }
}

bool ChatsService::IsAnyChatUnread() const {
  return _unreadChatsCount > 0 ||
         std::ranges::any_of(_previews, [](const ChatListEntry& entry) { return entry.ChatPreview.IsUnread(); });
}

void ChatsService::CountUnread() {
  auto count =
      std::ranges::count_if(_previews, [](const ChatListEntry& entry) { return entry.ChatPreview.IsUnread(); });
  bool isListWhole = _arePreviewsLoaded && _folder == data::ChatsFolder::All;
  if (count == 0 && _unreadChatsCount > 0 && !isListWhole) {
    Start(LoadUnreadChatsCount());
  } else {
    PublishUnreadCount(static_cast<int>(count));
  }
}

void ChatsService::PublishUnreadCount(int count) {
  _unreadChatsCount = count;
  ChatUnreadCountActionHandlers.Invoke(&IChatUnreadCountActionsHandler::OnUnreadChatsCountUpdated, count);
}

// What becomes of friendships.

void ChatsService::SetFriendStatus(std::int64_t playerId, data::FriendStatus status) {
  if (_chat.PlayerId == playerId) {
    _chat.FriendStatus = status;
    ChatChanged.Raise();
  }
}

void ChatsService::ShowFriendship(const data::PlayerPublic& player, data::FriendStatus status) {
  ChatListEntry& entry = BringToFront(player.Id);
  entry.ShowsFriendship = true;
  entry.ChatPreview.PlayerPublic = player;
  entry.ChatPreview.FriendStatus = status;
  PreviewsChanged.Raise();
  SetFriendStatus(player.Id, status);
}

void ChatsService::OnFriendshipProposed(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    ShowFriendship(*data.FriendPublicData, data::FriendStatus::RequestReceived);
    PublishUnreadCount(_unreadChatsCount + 1);
  }
}

void ChatsService::OnFriendshipRequestSent(const data::PlayerPublic& player) {
  ShowFriendship(player, data::FriendStatus::RequestSent);
}

void ChatsService::OnFriendshipAccepted(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    ShowFriendship(*data.FriendPublicData, data::FriendStatus::Friend);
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

/// What has been said stays.
void ChatsService::OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) {
  auto entry = FindPreview(data.PlayerId);
  if (entry != _previews.end() && entry->ChatPreview.LastMessage) {
    entry->ChatPreview.FriendStatus = data::FriendStatus::NotFriend;
    entry->ShowsFriendship = false;
    BringToFront(data.PlayerId);
    CountUnread();
    PreviewsChanged.Raise();
  } else {
    DropPreview(data.PlayerId);
  }
  SetFriendStatus(data.PlayerId, data::FriendStatus::RequestCanceled);
}

}  // namespace client
