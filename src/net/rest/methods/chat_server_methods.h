#pragma once

#include "net/rest/rest_caller.h"

namespace data {
enum class ChatsFolder;
struct ChatMessageSchema;
struct FullChatSchema;
struct GetChatsResponse;
struct GetUnreadChatsCountResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads private chats with other players, and sends messages to them.
class ChatServerMethods : public Service {
 public:
  Task<RequestResultOf<data::FullChatSchema>> GetChatAsync(std::int64_t friendId, int messagesCount = 100,
                                                           std::optional<std::int64_t> lastMessageTimestamp = {},
                                                           CancellationToken token = {});
  /// `lastKnownTimestamp` is the time of the last message in the chat before this one. If the response is lost, the
  /// client looks for the new message among those that are more recent.
  Task<RequestResultOf<data::ChatMessageSchema>> SendTextMessageAsync(std::int64_t friendId, std::string text,
                                                                      std::int64_t lastKnownTimestamp);
  Task<RequestResultOf<data::ChatMessageSchema>> SendReactionAsync(std::int64_t friendId, std::string itemId,
                                                                   std::int64_t lastKnownTimestamp);
  Task<RequestResultOf<data::GetChatsResponse>> GetChatsPreviewsAsync(
      data::ChatsFolder folder, int chatsCount = 100, std::optional<std::int64_t> lastMessageTimestamp = {},
      CancellationToken token = {});
  Task<RequestResultOf<data::GetUnreadChatsCountResponse>> GetUnreadChatsCountAsync(CancellationToken token = {});
  Task<RequestResult> ReadChatAsync(std::int64_t friendId);
  Task<RequestResult> ClearChatAsync(std::int64_t friendId);

 private:
  Task<RequestResultOf<data::ChatMessageSchema>> FindSentMessage(
      std::int64_t friendId, std::int64_t lastKnownTimestamp,
      std::function<bool(const data::ChatMessageSchema&)> isMatch);

  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
