#pragma once

#include <map>

#include "data/chats.h"
#include "message_draft.h"
#include "social/friends/isocial_actions_handler.h"
#include "social/social_pages.h"
#include "util/shown_item.h"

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

/// Hears of messages from other players, when they are in their places.
class IChatActionsHandler {
 public:
  virtual ~IChatActionsHandler() = default;

  virtual void OnNewChatMessage(const data::ChatPreviewSchema& preview) = 0;
};

/// A chat in the list of all.
struct ChatListEntry {
  data::ChatPreviewSchema ChatPreview;
  bool ShowsFriendship = false;  // something has happened to that after the last message

  bool operator==(std::int64_t playerId) const { return ChatPreview.PlayerId == playerId; }
};

/// The chat with one player, as far back as somebody has looked.
struct PlayerChat {
  std::int64_t PlayerId = 0;
  std::optional<data::PlayerPublic> PlayerPublic;
  data::FriendStatus FriendStatus = data::FriendStatus::NotFriend;
  std::optional<int> MessagesAvailable;           // that the player may still send; none for no limit
  std::vector<data::ChatMessageSchema> Messages;  // the oldest first
  std::int64_t OldestMessageTimestamp = 0;        // the next page begins before it
  bool HasFirstPage = false;
  bool IsChatLoaded = false;  // back to its beginning
};

/// The private chats. Views show what is here and ask for more; whatever happens, on either side, is put in its place
/// here, and then they are told.
class ChatsService : public Service, public IUnreadChats, public ISocialActionsHandler {
 public:
  ActionHandlersContainer<IChatActionsHandler> ChatActionsHandlers;
  Event<> PreviewsChanged;
  Event<> ChatChanged;  // the one that was opened last

  void OnStart() override;

  // The list, the newest first. These tell whether the server has answered. Who is overtaken by the first page of
  // another folder is cancelled.
  const std::vector<ChatListEntry>& Previews() const { return _previews; }
  bool ArePreviewsLoaded() const { return _arePreviewsLoaded; }  // there are no more
  Task<bool> LoadChatPreviews(data::ChatsFolder folder, int count = 20);
  Task<bool> LoadMoreChatPreviews(int count = 20);

  // One chat. Loaded once more it keeps what it has, so that nothing moves before the eyes of the player. Who waits
  // for a chat when another one is opened is cancelled.
  const PlayerChat& Chat() const { return _chat; }
  Task<bool> LoadChatMessages(data::PlayerPublic player, int count);
  Task<bool> LoadMoreChatMessages(std::int64_t playerId, int count);

  /// What the player is writing to somebody.
  MessageDraft& Draft(std::int64_t playerId) { return _drafts[playerId]; }

  /// Texts, and smiles by their id. Tells whether the server has it.
  Task<bool> SendMessage(std::int64_t playerId, data::ChatMessageType type, std::string data);

  Task<bool> ReadChat(std::int64_t playerId, bool forceImmediateInternalRead = false);
  Task<bool> ClearChat(std::int64_t playerId);

  bool IsAnyChatUnread() const override;
  Task<> LoadUnreadChatsCount() override;

  void OnFriendshipProposed(const data::FriendshipData& data) override;
  void OnFriendshipAccepted(const data::FriendshipData& data) override;
  void OnFriendshipAborted(const data::FriendshipAbortedData& data) override;
  void OnFriendshipRejected(const data::FriendshipData& data) override;
  void OnFriendshipRequestSent(const data::PlayerPublic& player) override;
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) override;

 private:
  Task<bool> SendText(std::int64_t playerId, std::string text);
  std::int64_t LastTimestamp() const;  // of the open chat
  void AddSentMessage(std::int64_t playerId, data::ChatMessageSchema message);
  void AddSentGift(const data::PlayerPublic& player, const data::GiftPayload& gift);
  void OnChatMessageReceived(const data::ChatPreviewSchema& preview);
  void NotifyOf(const data::ChatPreviewSchema& preview);

  struct NewPreview {
    data::ChatPreviewSchema preview;
    bool isRead = false;
  };

  // These tell whether it was not there before.
  bool AddNewMessage(const NewPreview& message);
  bool AddToPreviews(const NewPreview& message);

  void TakeFirstPage(data::FullChatSchema page, int count);
  void TakeOutLostWords();

  std::vector<ChatListEntry>::iterator FindPreview(std::int64_t playerId);

  /// Puts a chat first, where it may be new.
  ChatListEntry& BringToFront(std::int64_t playerId);
  void ShowFriendship(const data::PlayerPublic& player, data::FriendStatus status);
  void SetFriendStatus(std::int64_t playerId, data::FriendStatus status);
  void DropPreview(std::int64_t playerId);
  void MarkRead(std::int64_t playerId);

  /// Whether any is unread that the list does not have yet, the server tells.
  void CountUnread();
  void PublishUnreadCount(int count);

  Inject<ChatServerMethods> _server;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<SocialService> _social;
  Inject<GiftsService> _gifts;
  Inject<PlayerProfileService> _profile;
  Inject<AnalService> _analService;
  Inject<TimeService> _timeService;
  Inject<IUIController> _uiController;
  InjectIfAny<ILobbyTabs> _lobby;

  std::vector<ChatListEntry> _previews;
  data::ChatsFolder _folder = data::ChatsFolder::All;
  std::int64_t _oldestChatTimestamp = 0;
  bool _arePreviewsLoaded = false;
  ShownItem _previewsLoad;
  std::optional<std::vector<NewPreview>> _newPreviews;  // until the first page has come

  PlayerChat _chat;
  ShownItem _chatLoad;
  std::optional<std::vector<data::ChatMessageSchema>> _newMessages;  // the same of the chat

  std::map<std::int64_t, MessageDraft> _drafts;  // by the other player
  std::map<std::int64_t, int> _heard;            // how many messages of each player have come
  std::map<std::int64_t, Ref<ChatMessageSocialNotificationPopup>> _toasts;

  ShownItem _countLoad;
  int _unreadChatsCount = 0;
};

}  // namespace client
