#pragma once

#include "friends.h"

namespace data {

enum class ChatMessageType { Unknown = 0, Text = 1, Reaction = 2, Gift = 3 };

enum class ChatsFolder { All = 0, Friends = 1 };

struct TextPayload {
  std::string Text;

  JSON(Text)
};

/// A smile.
struct ReactionPayload {
  std::string ItemId;

  JSON(ItemId)
};

struct GiftPayload {
  std::string GiftId;
  std::int64_t GiftedAtTimestamp = 0;
  std::string ImageUrl;
  std::optional<std::int64_t> ExpirationTimestamp;  // none for a gift that stays
  std::string TileType;                             // how it looks

  JSON(GiftId, GiftedAtTimestamp, ImageUrl, ExpirationTimestamp, TileType)
};

/// A message between two players. Its type says which payload it has.
struct ChatMessageSchema {
  std::int64_t FromId = 0;
  ChatMessageType Type = ChatMessageType::Unknown;
  json::Raw Data;
  std::int64_t Timestamp = 0;  // in milliseconds; the next page begins after it

  JSON(Named("fromPlayerId", FromId), Named("messageType", Type), Named("payload", Data),
       Named("createDate", Timestamp))

  /// None if there is no payload. One that does not fit is an error.
  template <class T>
  json::Result<std::optional<T>> GetPayload() const {
    return json::FromText<std::optional<T>>(Data.text, json::Plain);
  }
};

/// A chat in the list of all, also when a message has come.
struct ChatPreviewSchema {
  std::int64_t PlayerId = 0;
  std::optional<data::PlayerPublic> PlayerPublic;
  std::optional<ChatMessageSchema> LastMessage;
  data::FriendStatus FriendStatus = data::FriendStatus::Friend;
  int UnreadMessagesCount = 0;
  std::int64_t UpdateTime = 0;  // in milliseconds; the next page begins after it

  JSON(PlayerId, PlayerPublic, LastMessage, FriendStatus, UnreadMessagesCount, UpdateTime)

  bool IsUnread() const { return UnreadMessagesCount > 0; }
};

struct FullChatSchema {
  data::FriendStatus FriendStatus = data::FriendStatus::Friend;
  PlayerPublic Friend;
  std::vector<ChatMessageSchema> Messages;
  int UnreadMessagesCount = 0;
  std::optional<int> MessagesAvailable;  // that may still be sent to a player who is no friend; none for no limit

  JSON(FriendStatus, Friend, Messages, UnreadMessagesCount, MessagesAvailable)
};

struct GetChatsResponse {
  std::vector<ChatPreviewSchema> Chats;

  JSON(Chats)
};

struct GetUnreadChatsCountResponse {
  int UnreadChatsCount = 0;

  JSON(UnreadChatsCount)
};

}  // namespace data
