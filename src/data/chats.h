#pragma once

#include "friends.h"

namespace data {

enum class ChatMessageType { Unknown = 0, Text = 1, Reaction = 2, Gift = 3 };

enum class ChatsFolder { All = 0, Friends = 1 };

struct TextPayload {
  std::string Text;

  JSON(Text)
};

/// An emoji that is sent as a chat message.
struct ReactionPayload {
  std::string ItemId;

  JSON(ItemId)
};

struct GiftPayload {
  std::string GiftId;
  std::int64_t GiftedAtTimestamp = 0;
  std::string ImageUrl;
  std::optional<std::int64_t> ExpirationTimestamp;  // none if the gift is permanent
  std::string TileType;                             // selects the look of the gift

  JSON(GiftId, GiftedAtTimestamp, ImageUrl, ExpirationTimestamp, TileType)
};

/// A private chat message. `Type` determines which payload `Data` contains.
struct ChatMessageSchema {
  std::int64_t FromId = 0;
  ChatMessageType Type = ChatMessageType::Unknown;
  json::Raw Data;
  std::int64_t Timestamp = 0;  // in milliseconds; cursor for the next page

  JSON(Named("fromPlayerId", FromId), Named("messageType", Type), Named("payload", Data),
       Named("createDate", Timestamp))

  /// Parses the payload. Returns std::nullopt if there is none, or an error if it is not a T.
  template <class T>
  json::Result<std::optional<T>> GetPayload() const {
    return json::FromText<std::optional<T>>(Data.text, json::Plain);
  }
};

/// Returns the payload of a message. Returns nullopt if the message is of another type, or if this client can't parse
/// it.
template <class Payload>
std::optional<Payload> FindPayload(const ChatMessageSchema& message, ChatMessageType type) {
  if (message.Type != type) {
    return std::nullopt;
  }
  json::Result<std::optional<Payload>> payload = message.GetPayload<Payload>();
  return payload ? *payload : std::nullopt;
}

/// An entry in the chat list. The server also sends it when a new message arrives.
struct ChatPreviewSchema {
  std::int64_t PlayerId = 0;
  std::optional<data::PlayerPublic> PlayerPublic;
  std::optional<ChatMessageSchema> LastMessage;
  data::FriendStatus FriendStatus = data::FriendStatus::Friend;
  int UnreadMessagesCount = 0;
  std::int64_t UpdateTime = 0;  // in milliseconds; cursor for the next page

  JSON(PlayerId, PlayerPublic, LastMessage, FriendStatus, UnreadMessagesCount, UpdateTime)

  bool IsUnread() const { return UnreadMessagesCount > 0; }
};

struct FullChatSchema {
  data::FriendStatus FriendStatus = data::FriendStatus::Friend;
  PlayerPublic Friend;
  std::vector<ChatMessageSchema> Messages;
  int UnreadMessagesCount = 0;
  std::optional<int> MessagesAvailable;  // messages that can still be sent to a non-friend; unset if unlimited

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
