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

void KeepLast(std::vector<data::GlobalChatClientMessage>& messages) {
  constexpr std::size_t Most = data::GlobalChatFullState::MaxMessagesCount;
  messages.erase(messages.begin(), messages.end() - std::min(messages.size(), Most));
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
  AtomicBool::Run run(_draft.IsOnItsWay);
  _sentText = text;
  co_await WaitForOwn(_socialSocket->IsConnected() && _socialSocket->SendTextMessageToGlobalChat(text));
  co_return _sentText.empty();
}

Task<bool> GlobalChatService::SendReaction(std::string itemId) {
  return WaitForOwn(_socialSocket->IsConnected() && _socialSocket->SendReactionMessageToGlobalChat(itemId));
}

/// The server says nothing of what it does not take, and the line may be lost before anybody notices. After each
/// message it takes no other for a while, so that words behind a smile are not to be waited for.
Task<bool> GlobalChatService::WaitForOwn(bool isOnItsWay) {
  constexpr double Patience = 15;
  const Clock& time = Loop::Current().RealTime;
  std::int64_t last = _lastOwnTime;
  double end = time.Now() + Patience;
  while (isOnItsWay && _lastOwnTime == last && time.Now() < end) {
    co_await NextFrame();
  }
  if (_lastOwnTime == last) {
    _uiController->EnqueueResultPopup({.Key = ResultKeys::ServerError});
  }
  co_return _lastOwnTime != last;
}

void GlobalChatService::NoteTime(const data::GlobalChatClientMessage& message) {
  if (message.PlayerId != _profile->PlayerProfile().Id || message.Timestamp <= _lastOwnTime) {
    return;
  }
  _lastOwnTime = message.Timestamp;
  const auto* text = message.Payload ? std::get_if<data::GlobalChatMessageTextPayload>(&*message.Payload) : nullptr;
  if (text && text->Text == _sentText) {
    _draft.TakeOut(std::exchange(_sentText, ""));
  }
}

void GlobalChatService::OnGlobalChatFullState(const data::GlobalChatFullState& state) {
  _state = state;
  std::erase_if(_state->Messages, [](const data::GlobalChatClientMessage& message) {
    return message.Type == data::GlobalChatMessageType::TableInvite;
  });
  KeepLast(_state->Messages);
  std::ranges::for_each(_state->Messages, [this](const auto& message) { NoteTime(message); });
  StateUpdated.Raise();
}

/// One that comes before the state is part of that.
void GlobalChatService::OnGlobalChatNewMessage(const data::GlobalChatClientMessage& message) {
  if (!_state || message.Type == data::GlobalChatMessageType::TableInvite) {
    return;
  }
  if (std::ranges::find(_state->Messages, message.Id, &data::GlobalChatClientMessage::Id) == _state->Messages.end()) {
    _state->Messages.push_back(message);
    KeepLast(_state->Messages);
    NoteTime(message);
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
    _state->IsChatAvailable = true;
    AvailabilityChanged.Raise();
  }
}

/// The server tells of bindings only when the chat opens. It may know of some that this game does not.
void GlobalChatService::OnPlayerBindingsUpdated() {
  if (_state && !_state->HasBindings && _auth->IsBound()) {
    _state->HasBindings = true;
    _state->IsChatAvailable = !_state->IsBanned && _state->GamesPlayed >= _state->GamesRequired;
    AvailabilityChanged.Raise();
  }
}

}  // namespace client
