#pragma once

#include "client.h"
#include "data/global_chat.h"
#include "engine/core/scope.h"

namespace data {
struct PlayerBannedNotification;
}  // namespace data

namespace client {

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

  // These tell whether there is a connection. What the player has said comes back from the server.
  bool SendTextMessage(const std::string& text);
  bool SendReaction(const std::string& itemId);

  // What the player has got to know before the server tells.
  void EndBan();
  void SetHasBindings(bool hasBindings);

 private:
  void TryConnectToGlobalChat();
  void OnGlobalChatFullState(const data::GlobalChatFullState& state);
  void OnGlobalChatNewMessage(const data::GlobalChatClientMessage& message);
  void OnGlobalChatMessageUpdated(const data::GlobalChatUpdatedClientMessage& update);
  void OnGlobalChatPlayerBanned(const data::PlayerBannedNotification& ban);

  Inject<SocialSocketService> _socialSocket;
  Inject<SocialSocketActions> _socialSocketActions;
  std::optional<data::GlobalChatFullState> _state;
  bool _isGlobalChatActive = false;
};

}  // namespace client
