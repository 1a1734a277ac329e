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

/// The chat of all players. The player hears of it while the lobby is open, also after the connection was lost.
class GlobalChatService : public Service {
 public:
  Event<> StateUpdated;
  Event<data::GlobalChatClientMessage> MessageReceived;
  Event<data::GlobalChatUpdatedClientMessage> MessageUpdated;
  Event<> AvailabilityChanged;  // the player may write now, or may not any more

  void OnStart() override;

  /// None before the server has told it. Invitations to tables are left out.
  const std::optional<data::GlobalChatFullState>& State() const { return _state; }

  void SetGlobalChatActive(bool isActive);

  /// What the player is writing to all.
  MessageDraft& Draft() { return _draft; }

  /// When the player has last said something here, in milliseconds.
  std::int64_t LastOwnTime() const { return _lastOwnTime; }

  // What the player has said comes back from the server. These wait for that, and tell whether it has.
  Task<bool> SendTextMessage(std::string text);
  Task<bool> SendReaction(std::string itemId);

  /// The player may have got to know of it before the server tells.
  void EndBan();

 private:
  void TryConnectToGlobalChat();
  Task<bool> WaitForOwn(bool isOnItsWay);
  void NoteTime(const data::GlobalChatClientMessage& message);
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
  std::string _sentText;  // that the server has not told yet, as it may do late
  std::int64_t _lastOwnTime = 0;
  bool _isGlobalChatActive = false;
};

}  // namespace client
