#pragma once

#include <map>

#include "data/chats.h"
#include "message_draft.h"
#include "social/friends/isocial_actions_handler.h"
#include "social/social_pages.h"
#include "util/refresher.h"

namespace client {

class AnalService;
class ChatMessageSocialNotificationPopup;
class ChatServerMethods;
class GiftsService;
class ILobbyTabs;
class IUIController;
class PlayerProfileService;
class SocialService;
class SocialSocketActions;
class TimeService;

/// Receives new messages from other players, after ChatsService has stored them.
class IChatActionsHandler {
 public:
  virtual ~IChatActionsHandler() = default;

  virtual void OnNewChatMessage(const data::ChatPreviewSchema& preview) = 0;
};

struct ChatListEntry {
  data::ChatPreviewSchema ChatPreview;
  bool ShowsFriendshipChange = false;  // the friendship has changed since the last message

  std::int64_t PlayerId() const { return ChatPreview.PlayerId; }
  bool IsUnread() const { return ChatPreview.IsUnread(); }
};

/// A chat with another player, including the messages that have been loaded so far.
struct PlayerChat {
  std::int64_t PlayerId = 0;
  std::optional<data::PlayerPublic> PlayerPublic;
  data::FriendStatus FriendStatus = data::FriendStatus::NotFriend;
  std::optional<int> MessagesAvailable;           // how many more the player may send; empty if unlimited
  std::vector<data::ChatMessageSchema> Messages;  // oldest first
  std::int64_t OldestMessageTimestamp = 0;        // the next page ends with the messages of this time
  bool IsFirstPageLoaded = false;
  bool IsChatLoaded = false;  // with all messages: a request for older ones has returned none
};

/// Keeps the chat list and the open chat up to date, and notifies the views of changes.
class ChatsService : public Service, public IUnreadChats, public ISocialActionsHandler {
 public:
  ChatsService();

  ActionHandlersContainer<IChatActionsHandler> ChatActionsHandlers;
  Event<> PreviewsChanged;
  Event<> ChatChanged;  // raised when Chat() changes

  /// Raised when the friendship with the player in Chat() changes, but not if a reload reveals an earlier change.
  Event<data::FriendStatus> FriendshipChanged;

  void OnStart() override;

  // The chat list, starting with the most recent chat. The Load functions return false if the request fails. Reloading
  // the first page cancels requests for more pages.
  const std::vector<ChatListEntry>& Previews() const { return _previews; }
  std::optional<data::ChatsFolder> LoadedFolder() const { return _loadedFolder; }  // to which the previews belong
  bool AreAllPreviewsLoaded() const { return _areAllPreviewsLoaded; }
  Task<bool> LoadChatPreviews(data::ChatsFolder folder, int count = 20);
  Task<bool> LoadMoreChatPreviews(int count = 20);

  // The chat that was loaded last, even if its view is closed. Reloading it keeps older messages, so that the view does
  // not jump, unless messages may be missing in between. Loading another chat stops loading this one.
  const PlayerChat& Chat() const { return _chat; }
  Task<bool> LoadChatMessages(data::PlayerPublic player, int count);
  Task<bool> LoadMoreChatMessages(std::int64_t playerId, int count);

  /// The message that the player is writing to another player.
  MessageDraft& Draft(std::int64_t playerId) { return _drafts[playerId]; }

  /// Returns true if the server accepts the message.
  Task<bool> SendMessage(std::int64_t playerId, data::ChatMessageType type, std::string textOrSmileId);

  Task<bool> ReadChat(std::int64_t playerId, bool markReadImmediately = false);
  Task<bool> ClearChat(std::int64_t playerId);

  bool IsAnyChatUnread() const override;
  Task<> LoadUnreadChatsCount() override { return _unreadCountRefresher.Refresh(); }

  void OnFriendshipProposed(const data::FriendshipData& data) override;
  void OnFriendshipAccepted(const data::FriendshipData& data) override;
  void OnFriendshipAborted(const data::FriendshipAbortedData& data) override;
  void OnFriendshipRejected(const data::FriendshipData& data) override;
  void OnFriendshipRequestSent(const data::PlayerPublic& player) override;
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) override;

 private:
  Task<bool> SendText(std::int64_t playerId, std::string text);
  Task<bool> SendSmile(std::int64_t playerId, std::string smileId);
  std::int64_t LastMessageTimestamp() const;  // in the open chat
  void AddSentMessage(std::int64_t playerId, data::ChatMessageSchema message);
  void AddSentGift(const data::PlayerPublic& player, const data::GiftPayload& gift);
  void OnChatMessageReceived(const data::ChatPreviewSchema& preview);
  void ShowToast(const data::ChatPreviewSchema& preview);

  struct NewPreview {
    data::ChatPreviewSchema preview;
    bool isOwn = false;  // the local player sent the message, so it does not count as unread
  };

  // These return false if the message has already been added.
  bool AddNewMessage(const NewPreview& newPreview);
  bool AddToPreviews(const NewPreview& newPreview);

  void StoreFirstPage(data::FullChatSchema page, int count);
  void ReplaceNewestMessages(std::vector<data::ChatMessageSchema> page);
  void ReplaceAllMessages(std::vector<data::ChatMessageSchema> page);
  void AddOlderMessages(std::vector<data::ChatMessageSchema> page);
  void RemoveDeliveredTextFromDraft();
  bool IsDelivered(const MessageDraft::UnconfirmedText& unconfirmed) const;

  void ReplacePreviews(std::vector<data::ChatPreviewSchema> previews);
  std::vector<ChatListEntry>::iterator FindPreview(std::int64_t playerId);

  ChatListEntry& MoveOrAddToTop(std::int64_t playerId);
  void UpdateFriendship(const data::PlayerPublic& player, data::FriendStatus status);
  void SetFriendStatusInOpenChat(std::int64_t playerId, data::FriendStatus status);
  void RemovePreview(std::int64_t playerId);
  void MarkReadLocally(std::int64_t playerId);
  void UpdateUnreadCount();
  void PublishUnreadCount(int count);

  Inject<ChatServerMethods> _server;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<SocialService> _social;
  Inject<GiftsService> _gifts;
  Inject<PlayerProfileService> _profile;
  Inject<AnalService> _analytics;
  Inject<TimeService> _timeService;
  Inject<IUIController> _uiController;
  InjectOptional<ILobbyTabs> _lobby;

  std::vector<ChatListEntry> _previews;
  std::optional<data::ChatsFolder> _loadedFolder;
  std::int64_t _oldestChatTimestamp = 0;  // the next page begins with the chats of this time
  bool _areAllPreviewsLoaded = false;
  CancellationScope _previewsCancellation;
  std::optional<std::vector<NewPreview>> _previewsReceivedWhileLoading;  // has a value until the first page has loaded

  PlayerChat _chat;
  CancellationScope _chatCancellation;
  std::optional<std::vector<data::ChatMessageSchema>> _messagesReceivedWhileLoading;  // has a value only while loading

  std::map<std::int64_t, MessageDraft> _drafts;  // by player id
  std::map<std::int64_t, int> _receivedCounts;   // number of messages received, by player id
  std::map<std::int64_t, WeakRef<ChatMessageSocialNotificationPopup>> _toasts;

  int _publishedUnreadCount = 0;
  Refresher _unreadCountRefresher;
};

}  // namespace client
