/*
 * Loads chats and chat previews, sends messages, and marks chats as read or clears them. Each of
 * the two sending methods builds a predicate that recognizes its own message, and passes it to
 * SendOnceOrFindOutcome within a callback. If the outcome is unclear, the callback runs
 * FindSentMessage, which loads the chat again and searches it with that predicate. Marking as read
 * and clearing can be repeated without further effect, so they need no such search.
 */
#include "chat_server_methods.h"

#include <ranges>

#include "data/chats.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

namespace {

struct TextMessage {
  std::string Text;

  JSON(Text)
};

struct ReadChatRequest {
  std::int64_t FriendId = 0;

  JSON(FriendId)
};

}  // namespace

Task<RequestResultOf<data::FullChatSchema>> ChatServerMethods::GetChatAsync(
    std::int64_t friendId, int messagesCount, std::optional<std::int64_t> lastMessageTimestamp,
    CancellationToken token) {
  Path path = Path("/chats/getChat").With("friendId", friendId).With("messagesCount", messagesCount);
  return _rest->Get<data::FullChatSchema>(path.WithOptional("lastMessageTimestamp", lastMessageTimestamp), token);
}

Task<RequestResultOf<data::ChatMessageSchema>> ChatServerMethods::SendTextMessageAsync(
    std::int64_t friendId, std::string text, std::int64_t lastKnownTimestamp) {
  // Needs its own copy of `text`, and must be created before the request, which moves `text` into
  // the body. Messages without a text payload do not match.
  auto isMatch = [text](const data::ChatMessageSchema& message) {
    auto payload = FindPayload<data::TextPayload>(message, data::ChatMessageType::Text);
    return payload && payload->Text == text;
  };
  // The callback can run after this method has returned, so it copies the ids, the time and the
  // predicate.
  return _rest->SendOnceOrFindOutcome<data::ChatMessageSchema>(
      {.url = Path("/chats/sendTextMessage").With("friendId", friendId),
       .body = ToJsonBody(TextMessage{std::move(text)}),
       .stateBeforeCall = std::to_string(lastKnownTimestamp)},
      [=, this] { return FindSentMessage(friendId, lastKnownTimestamp, isMatch); });
}

Task<RequestResultOf<data::ChatMessageSchema>> ChatServerMethods::SendReactionAsync(std::int64_t friendId,
                                                                                    std::string itemId,
                                                                                    std::int64_t lastKnownTimestamp) {
  // A reaction has no text, so it is recognized by its item. The item's id is also all that the
  // request has to send, and it fits in the URL.
  auto isMatch = [itemId](const data::ChatMessageSchema& message) {
    auto payload = FindPayload<data::ReactionPayload>(message, data::ChatMessageType::Reaction);
    return payload && payload->ItemId == itemId;
  };
  return _rest->SendOnceOrFindOutcome<data::ChatMessageSchema>(
      {.url = Path("/chats/sendReaction").With("friendId", friendId).With("itemId", itemId),
       .stateBeforeCall = std::to_string(lastKnownTimestamp)},
      [=, this] { return FindSentMessage(friendId, lastKnownTimestamp, isMatch); });
}

// Looks for a message that the player sent after `lastKnownTimestamp`. If that is 100 and the
// player's matching messages are from 90 and 120, the one from 120 is returned. A friend's message
// with the same text from 130 is skipped, because its `FromId` is `friendId`.
Task<RequestResultOf<data::ChatMessageSchema>> ChatServerMethods::FindSentMessage(
    std::int64_t friendId, std::int64_t lastKnownTimestamp,
    std::function<bool(const data::ChatMessageSchema&)> isMatch) {
  constexpr int Count = 20;
  auto chat = co_await GetChatAsync(friendId, Count);
  if (!chat.Success()) {
    // If the chat can't be loaded, it stays unknown whether the message was sent. The loading
    // error is passed on, because ChangeNotMadeError would claim that it was not.
    co_return chat.WithoutItem();
  }
  // Starts at the end of the list, so if several messages match, the last one in the list is
  // returned. The reference is not const, so that the message can be moved out of the local
  // result.
  for (data::ChatMessageSchema& message : chat.Item.Messages | std::views::reverse) {
    if (message.Timestamp > lastKnownTimestamp && message.FromId != friendId && isMatch(message)) {
      co_return RequestResultOf<data::ChatMessageSchema>::CreateSuccess(std::move(message));
    }
  }
  co_return ChangeNotMadeError();
}

Task<RequestResultOf<data::GetChatsResponse>> ChatServerMethods::GetChatsPreviewsAsync(
    data::ChatsFolder folder, int chatsCount, std::optional<std::int64_t> lastMessageTimestamp,
    CancellationToken token) {
  Path path = Path("/chats/getChats").With("folder", folder).With("chatsCount", chatsCount);
  return _rest->Get<data::GetChatsResponse>(path.WithOptional("lastMessageTimestamp", lastMessageTimestamp), token);
}

Task<RequestResultOf<data::GetUnreadChatsCountResponse>> ChatServerMethods::GetUnreadChatsCountAsync(
    CancellationToken token) {
  return _rest->Get<data::GetUnreadChatsCountResponse>("/chats/getUnreadChatsCount", token);
}

/// The server expects the parameter's name in the URL, but its value in the body.
Task<RequestResult> ChatServerMethods::ReadChatAsync(std::int64_t friendId) {
  // A chat that does not exist has nothing left to read, so this error counts as "already done".
  return _rest->SendIdempotent({.url = "/chats/readChat?friendId",
                                .body = ToJsonBody(ReadChatRequest{friendId}),
                                .alreadyDoneErrors = {ResultKeys::SocialChatDoesNotExist}});
}

// A missing chat counts as cleared, for example when a request is repeated after its response was
// lost.
Task<RequestResult> ChatServerMethods::ClearChatAsync(std::int64_t friendId) {
  return _rest->SendIdempotent({.url = Path("/chats/clearChat").With("friendId", friendId),
                                .alreadyDoneErrors = {ResultKeys::SocialChatDoesNotExist}});
}

}  // namespace client
