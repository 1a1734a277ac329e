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

/// The private chats.
class ChatServerMethods : public Service {
 public:
  /// Looks for a message whose answer is lost.
  using Find = std::function<Task<RequestResultOf<data::ChatMessageSchema>>()>;

  Task<RequestResultOf<data::FullChatSchema>> GetChatAsync(std::int64_t friendId, int messagesCount = 100,
                                                           std::optional<std::int64_t> lastMessageTimestamp = {},
                                                           CancellationToken token = {});
  Task<RequestResultOf<data::ChatMessageSchema>> SendTextMessageAsync(std::int64_t friendId, std::string text, Find find);
  Task<RequestResultOf<data::ChatMessageSchema>> SendReactionAsync(std::int64_t friendId, std::string itemId, Find find);
  Task<RequestResultOf<data::GetChatsResponse>> GetChatsPreviewsAsync(
      data::ChatsFolder folder, int chatsCount = 100, std::optional<std::int64_t> lastMessageTimestamp = {},
      CancellationToken token = {});
  Task<RequestResultOf<data::GetUnreadChatsCountResponse>> GetUnreadChatsCountAsync(CancellationToken token = {});
  Task<RequestResult> ReadChatAsync(std::int64_t friendId, CancellationToken token = {});
  Task<RequestResult> ClearChatAsync(std::int64_t friendId, CancellationToken token = {});

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
