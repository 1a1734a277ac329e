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
                                                                                       std::string text,
                                                                                       CancellationToken token) {
  std::string path = Path("/chats/sendTextMessage").With("friendId", friendId);
  return _rest->Post<data::ChatMessageSchema>(path, Body(TextMessage{std::move(text)}), token);
}

Task<RequestResultOf<data::ChatMessageSchema>> ChatServerMethods::SendReactionAsync(std::int64_t friendId,
                                                                                    std::string itemId,
                                                                                    CancellationToken token) {
  std::string path = Path("/chats/sendReaction").With("friendId", friendId).With("itemId", itemId);
  return _rest->Post<data::ChatMessageSchema>(path, "null", token);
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

Task<RequestResult> ChatServerMethods::ReadChatAsync(std::int64_t friendId, CancellationToken token) {
  return _rest->Post("/chats/readChat?friendId", Body(Friend{friendId}), token);
}

Task<RequestResult> ChatServerMethods::ClearChatAsync(std::int64_t friendId, CancellationToken token) {
  return _rest->Post(Path("/chats/clearChat").With("friendId", friendId), {}, token);
}

}  // namespace client
