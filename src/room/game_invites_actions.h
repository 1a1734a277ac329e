#pragma once

#include <map>

#include "client.h"
#include "engine/core/scope.h"
#include "util/action_handlers_container.h"

namespace client {

class RoomDataModel;
class RoomServerMethods;
class SocialSocketActions;

enum class PlayerInvitationState { None = 0, Pending = 1, Accepted = 2, Rejected = 3 };

class IPlayerInvitesHandler {
 public:
  virtual ~IPlayerInvitesHandler() = default;

  virtual void OnAnyInvitationStateUpdated() = 0;
};

/// Invites players to the room and tracks whether they accept.
class GameInvitesActions : public Service {
 public:
  ActionHandlersContainer<IPlayerInvitesHandler> PlayerInvitesHandlersContainer;

  void OnStart() override;

  PlayerInvitationState GetPlayerInvitationState(std::int64_t playerId) const;

  /// Reloads the invites from the server. Does not notify the handlers, so the caller has to update its view.
  Task<> LoadRoomInvites();

  /// Keeps the free seats reserved for a while. Returns false if the request fails. Does not change who counts as
  /// invited.
  Task<bool> HoldSeats();

  /// Returns true if the server has sent the invite.
  Task<bool> SendInvite(std::int64_t toPlayerId);

 private:
  void OnRoomUpdated();
  void MarkSeatedPlayersAsAccepted();
  void SetInvitationState(std::int64_t playerId, PlayerInvitationState state);

  Inject<SocialSocketActions> _social;
  Inject<RoomServerMethods> _server;
  Inject<RoomDataModel> _room;
  std::map<std::int64_t, PlayerInvitationState> _invitationStates;
};

}  // namespace client
