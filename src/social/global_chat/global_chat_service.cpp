#include "global_chat_service.h"

#include "net/hubs/social_socket_actions.h"
#include "runtime/gameplay_events.h"
#include "runtime/iui_controller.h"
#include "services/player/player_profile_service.h"
#include "services/sign_in/auth_service.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

namespace {

/// This client can't show table invitations in the global chat.
bool IsUnsupported(const data::GlobalChatClientMessage& message) {
  return message.Type == data::GlobalChatMessageType::TableInvite;
}

void RemoveExcessMessages(std::vector<data::GlobalChatClientMessage>& messages) {
  constexpr std::size_t MaxCount = data::GlobalChatFullState::MaxMessagesCount;
  messages.erase(messages.begin(), messages.end() - std::min(messages.size(), MaxCount));
}

}  // namespace

void GlobalChatService::OnStart() {
  _events->LobbyOpened.Add(this, [this] { SetGlobalChatActive(true); });
  _events->LobbyClosed.Add(this, [this] { SetGlobalChatActive(false); });
  _auth->PlayerBindingsUpdated.Add(this, &GlobalChatService::OnPlayerBindingsUpdated);
  _socialSocketActions->Connected.Add(this, &GlobalChatService::TryConnectToGlobalChat);
  _socialSocketActions->Reconnected.Add(this, &GlobalChatService::TryConnectToGlobalChat);
  _socialSocketActions->GlobalChatFullState.Add(this, &GlobalChatService::OnGlobalChatFullState);
  _socialSocketActions->GlobalChatNewMessage.Add(this, &GlobalChatService::OnGlobalChatNewMessage);
  _socialSocketActions->GlobalChatMessageUpdated.Add(this, &GlobalChatService::OnGlobalChatMessageUpdated);
  _socialSocketActions->GlobalChatPlayerBanned.Add(this, &GlobalChatService::OnGlobalChatPlayerBanned);
  _socialSocketActions->GlobalChatPlayerUnbanned.Add(this, &GlobalChatService::EndBan);
}

void GlobalChatService::SetGlobalChatActive(bool isActive) {
  _isGlobalChatActive = isActive;
  if (isActive) {
    TryConnectToGlobalChat();
  } else if (_socialSocket->IsConnected()) {
    _socialSocket->DisconnectFromGlobalChat();
  }
}

void GlobalChatService::TryConnectToGlobalChat() {
  if (_isGlobalChatActive && _socialSocket->IsConnected()) {
    _socialSocket->ConnectToGlobalChat();
  }
}

Task<bool> GlobalChatService::SendTextMessage(std::string text) {
  AtomicBool::Guard sending(_draft.IsSending);  // disables the send button, so only one text is sent at a time
  _unconfirmedText = text;
  bool isSent = _socialSocket->SendTextMessageToGlobalChat(text);
  co_await ConfirmDelivery(isSent);
  co_return _unconfirmedText.empty();  // ConfirmDelivery() also accepts other messages, such as an emoji
}

Task<bool> GlobalChatService::SendReaction(std::string itemId) {
  bool isSent = _socialSocket->SendReactionMessageToGlobalChat(itemId);
  return ConfirmDelivery(isSent);
}

/// Shows an error if the message was not sent, or if the server does not send it back.
Task<bool> GlobalChatService::ConfirmDelivery(bool isSent) {
  bool isDelivered = isSent && co_await WaitForOwnMessage();
  if (!isDelivered) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::ServerError});
  }
  co_return isDelivered;
}

/// Waits until the server confirms the player's message by sending it back. Times out, because the server does not
/// report rejected messages. Any message from the player counts, because the server accepts only one per cooldown
/// period.
Task<bool> GlobalChatService::WaitForOwnMessage() {
  constexpr double TimeoutSeconds = 15;
  const Clock& clock = Loop::Current().RealTime;
  std::int64_t previousTimestamp = _lastOwnMessageTimestamp;
  double deadline = clock.Now() + TimeoutSeconds;
  bool hasArrived = false;
  while (!hasArrived && clock.Now() < deadline) {
    co_await NextFrame();
    hasArrived = _lastOwnMessageTimestamp != previousTimestamp;
  }
  co_return hasArrived;
}

void GlobalChatService::TrackOwnMessage(const data::GlobalChatClientMessage& message) {
  if (message.PlayerId != _profile->PlayerProfile().Id) {
    return;
  }
  _lastOwnMessageTimestamp = message.Timestamp;
  const auto* text = FindPayload<data::GlobalChatMessageTextPayload>(message);
  if (text && text->Text == _unconfirmedText) {
    _draft.RemoveSentText(_unconfirmedText);
    _unconfirmedText.clear();
  }
}

void GlobalChatService::OnGlobalChatFullState(const data::GlobalChatFullState& state) {
  _state = state;
  std::erase_if(_state->Messages, IsUnsupported);
  RemoveExcessMessages(_state->Messages);
  for (const data::GlobalChatClientMessage& message : _state->Messages) {
    if (message.Timestamp > _lastOwnMessageTimestamp) {
      TrackOwnMessage(message);
    }
  }
  StateUpdated.Raise();
}

/// Ignores messages that arrive before the full chat state, because the state will include them.
void GlobalChatService::OnGlobalChatNewMessage(const data::GlobalChatClientMessage& message) {
  if (!_state || IsUnsupported(message)) {
    return;
  }
  auto known = std::ranges::find(_state->Messages, message.Id, &data::GlobalChatClientMessage::Id);
  if (known == _state->Messages.end()) {
    _state->Messages.push_back(message);
    RemoveExcessMessages(_state->Messages);
    TrackOwnMessage(message);
    MessageReceived.Raise(message);
  }
}

void GlobalChatService::OnGlobalChatMessageUpdated(const data::GlobalChatUpdatedClientMessage& update) {
  if (!_state) {
    return;
  }
  auto message = std::ranges::find(_state->Messages, update.Id, &data::GlobalChatClientMessage::Id);
  if (message != _state->Messages.end()) {
    message->Payload = update.Payload;
    message->Timestamp = update.Timestamp;
    message->IsHidden = update.IsHidden;
    MessageUpdated.Raise(update);
  }
}

void GlobalChatService::OnGlobalChatPlayerBanned(const data::PlayerBannedNotification& ban) {
  if (_state) {
    _state->IsBanned = true;
    _state->BanEndTimestamp = ban.BanEndTimestamp;
    _state->IsChatAvailable = false;
    AvailabilityChanged.Raise();
  }
}

void GlobalChatService::EndBan() {
  if (_state) {
    _state->IsBanned = false;
    _state->BanEndTimestamp.reset();
    _state->IsChatAvailable = true;  // assumes that the player was allowed to write before the ban
    AvailabilityChanged.Raise();
  }
}

/// The server sends HasBindings only with the full state, so this sets it when the player links an account. It is never
/// reset, because the server may know about accounts that this client does not.
void GlobalChatService::OnPlayerBindingsUpdated() {
  if (_state && !_state->HasBindings && _auth->IsBound()) {
    _state->HasBindings = true;
    _state->IsChatAvailable = !_state->IsBanned && _state->GamesPlayed >= _state->GamesRequired;
    AvailabilityChanged.Raise();
  }
}

}  // namespace client
