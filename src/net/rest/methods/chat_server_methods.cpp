#include "chat_server_methods.h"

#include "data/chats.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"

namespace client {

namespace {

struct TextMessage {
  std::string Text;

  JSON(Text)
};

struct Friend {
  std::int64_t FriendId = 0;

  JSON(FriendId)
};

}  // namespace

Task<RequestResultOf<data::FullChatSchema>> ChatServerMethods::GetChatAsync(
    std::int64_t friendId, int messagesCount, std::optional<std::int64_t> lastMessageTimestamp,
    CancellationToken token) {
  Path path = Path("/chats/getChat").With("friendId", friendId).With("messagesCount", messagesCount);
  return _rest->Get<data::FullChatSchema>(path.WithAny("lastMessageTimestamp", lastMessageTimestamp), token);
}

Task<RequestResultOf<data::ChatMessageSchema>> ChatServerMethods::SendTextMessageAsync(std::int64_t friendId,
                                                                                       std::string text, Find find) {
  std::string path = Path("/chats/sendTextMessage").With("friendId", friendId);
  return _rest->DoOnce<data::ChatMessageSchema>({.url = path, .body = Body(TextMessage{std::move(text)})},
                                                std::move(find));
}

Task<RequestResultOf<data::ChatMessageSchema>> ChatServerMethods::SendReactionAsync(std::int64_t friendId,
                                                                                    std::string itemId, Find find) {
  std::string path = Path("/chats/sendReaction").With("friendId", friendId).With("itemId", itemId);
  return _rest->DoOnce<data::ChatMessageSchema>({.url = path, .body = "null"}, std::move(find));
}

Task<RequestResultOf<data::GetChatsResponse>> ChatServerMethods::GetChatsPreviewsAsync(
    data::ChatsFolder folder, int chatsCount, std::optional<std::int64_t> lastMessageTimestamp,
    CancellationToken token) {
  Path path = Path("/chats/getChats").With("folder", folder).With("chatsCount", chatsCount);
  return _rest->Get<data::GetChatsResponse>(path.WithAny("lastMessageTimestamp", lastMessageTimestamp), token);
}

Task<RequestResultOf<data::GetUnreadChatsCountResponse>> ChatServerMethods::GetUnreadChatsCountAsync(
    CancellationToken token) {
  return _rest->Get<data::GetUnreadChatsCountResponse>("/chats/getUnreadChatsCount", token);
}

Task<RequestResult> ChatServerMethods::ReadChatAsync(std::int64_t friendId, CancellationToken) {
  return _rest->Ensure("/chats/readChat?friendId", {}, Body(Friend{friendId}));
}

Task<RequestResult> ChatServerMethods::ClearChatAsync(std::int64_t friendId, CancellationToken) {
  return _rest->Ensure(Path("/chats/clearChat").With("friendId", friendId));
}

}  // namespace client
