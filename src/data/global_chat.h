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

/// Parsed as a text message if it has a text, otherwise as a reaction if it has an item id. Anything else becomes an
/// empty text message.
using GlobalChatMessagePayload = std::variant<GlobalChatMessageTextPayload, GlobalChatMessageReactionPayload>;

struct GlobalChatClientMessage {
  std::string Id;
  std::int64_t PlayerId = 0;
  GlobalChatMessageType Type = GlobalChatMessageType::Text;
  std::optional<GlobalChatMessagePayload> Payload;
  std::int64_t Timestamp = 0;  // in milliseconds
  std::optional<data::PlayerPublic> PlayerPublic;
  bool IsHidden = false;      // because its author was banned
  bool IsNewMessage = false;  // received just now and not shown yet

  JSON(Id, PlayerId, As<ByName>(Type), Payload, Timestamp, PlayerPublic, IsHidden, Local(IsNewMessage))
};

/// The latest messages, and whether the player may post.
struct GlobalChatFullState {
  static constexpr int MaxMessagesCount = 100;

  std::vector<GlobalChatClientMessage> Messages;  // oldest first
  bool IsChatAvailable = false;
  bool IsBanned = false;
  std::optional<std::int64_t> BanEndTimestamp;  // in milliseconds; none for a permanent ban
  bool HasBindings = false;                     // the account is linked to another service, which is required to post
  int GamesPlayed = 0;
  int GamesRequired = 0;
  std::optional<std::int64_t> CooldownEndTimestamp;
  int CooldownBetweenMessagesSeconds = 0;

  JSON(Messages, Named("canSendMessages", IsChatAvailable), IsBanned, BanEndTimestamp, HasBindings, GamesPlayed,
       GamesRequired, CooldownEndTimestamp, CooldownBetweenMessagesSeconds)
};

/// The new state of a message that has changed.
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
