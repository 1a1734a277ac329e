#pragma once

#include "player.h"

namespace data {

enum class GlobalChatMessageType { Text = 0, Reaction = 1, TableInvite = 2 };

struct GlobalChatMessageTextPayload {
  std::string Text;

  JSON(Text)
};

struct GlobalChatMessageReactionPayload {
  std::string ItemId;

  JSON(ItemId)
};

/// A text message or a reaction. JSON that contains neither text nor an item id is parsed as an empty text message.
using GlobalChatMessagePayload = std::variant<GlobalChatMessageTextPayload, GlobalChatMessageReactionPayload>;

struct GlobalChatClientMessage {
  std::string Id;
  std::int64_t PlayerId = 0;
  GlobalChatMessageType Type = GlobalChatMessageType::Text;
  std::optional<GlobalChatMessagePayload> Payload;
  std::int64_t Timestamp = 0;  // in milliseconds
  std::optional<data::PlayerPublic> PlayerPublic;
  bool IsHidden = false;      // because its author was banned
  bool IsNewMessage = false;  // has not been shown yet

  JSON(Id, PlayerId, As<ByName>(Type), Payload, Timestamp, PlayerPublic, IsHidden, Local(IsNewMessage))
};

/// The latest messages, and the conditions under which the local player may post.
struct GlobalChatFullState {
  static constexpr int MaxMessagesCount = 100;

  std::vector<GlobalChatClientMessage> Messages;  // oldest first
  bool IsChatAvailable = false;
  bool IsBanned = false;
  std::optional<std::int64_t> BanEndTimestamp;  // in milliseconds; none for a permanent ban
  bool HasBindings = false;                     // an external account is linked, as required to post
  int GamesPlayed = 0;
  int GamesRequired = 0;
  std::optional<std::int64_t> CooldownEndTimestamp;
  int CooldownBetweenMessagesSeconds = 0;

  JSON(Messages, Named("canSendMessages", IsChatAvailable), IsBanned, BanEndTimestamp, HasBindings, GamesPlayed,
       GamesRequired, CooldownEndTimestamp, CooldownBetweenMessagesSeconds)
};

/// Sent when a message changes, for example because it was hidden.
struct GlobalChatUpdatedClientMessage {
  std::string Id;
  std::optional<GlobalChatMessagePayload> Payload;
  std::int64_t Timestamp = 0;  // in milliseconds
  bool IsHidden = false;

  JSON(Id, Payload, Timestamp, IsHidden)

  GlobalChatMessageType Type() const {
    return Payload && Payload->index() == 1 ? GlobalChatMessageType::Reaction : GlobalChatMessageType::Text;
  }
};

}  // namespace data
