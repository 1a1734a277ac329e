#pragma once

#include "client.h"
#include "data/global_chat.h"
#include "engine/core/scope.h"
#include "social/chats/message_draft.h"

namespace data {
struct PlayerBannedNotification;
}  // namespace data

namespace client {

class AuthService;
class GameplayEvents;
class IUIController;
class PlayerProfileService;
class SocialSocketActions;
class SocialSocketService;

/// Returns the payload of a message, or null if it is missing or of another type.
template <class Payload>
const Payload* FindPayload(const data::GlobalChatClientMessage& message) {
  return message.Payload ? std::get_if<Payload>(&*message.Payload) : nullptr;
}

/// Connects to the chat that all players share. Stays connected while the lobby is open, and reconnects automatically.
class GlobalChatService : public Service {
 public:
  Event<> StateUpdated;
  Event<data::GlobalChatClientMessage> MessageReceived;
  Event<data::GlobalChatUpdatedClientMessage> MessageUpdated;
  Event<> AvailabilityChanged;  // raised when the player gains or loses permission to write

  void OnStart() override;

  /// Empty until the server sends the state. Does not contain table invitations.
  const std::optional<data::GlobalChatFullState>& State() const { return _state; }

  void SetGlobalChatActive(bool isActive);

  MessageDraft& Draft() { return _draft; }

  /// The time of the player's last message, in milliseconds.
  std::int64_t LastOwnMessageTimestamp() const { return _lastOwnMessageTimestamp; }

  // These wait until the server confirms the message by sending it back. They return false if it does not.
  Task<bool> SendTextMessage(std::string text);
  Task<bool> SendReaction(std::string itemId);

  /// Lifts the player's ban. Also called when the ban timer expires, because the server's notification may arrive
  /// later.
  void EndBan();

 private:
  void TryConnectToGlobalChat();
  Task<bool> ConfirmDelivery(bool isSent);
  Task<bool> WaitForOwnMessage();
  void TrackOwnMessage(const data::GlobalChatClientMessage& message);
  void OnGlobalChatFullState(const data::GlobalChatFullState& state);
  void OnGlobalChatNewMessage(const data::GlobalChatClientMessage& message);
  void OnGlobalChatMessageUpdated(const data::GlobalChatUpdatedClientMessage& update);
  void OnGlobalChatPlayerBanned(const data::PlayerBannedNotification& ban);
  void OnPlayerBindingsUpdated();

  Inject<AuthService> _auth;
  Inject<GameplayEvents> _events;
  Inject<SocialSocketService> _socialSocket;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<PlayerProfileService> _profile;
  Inject<IUIController> _uiController;
  std::optional<data::GlobalChatFullState> _state;
  MessageDraft _draft;
  std::string _unconfirmedText;  // not confirmed by the server yet
  std::int64_t _lastOwnMessageTimestamp = 0;
  bool _isGlobalChatActive = false;
};

}  // namespace client
