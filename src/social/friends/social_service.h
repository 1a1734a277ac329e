#pragma once

#include <map>

#include "engine/core/scope.h"
#include "isocial_actions_handler.h"
#include "util/action_handlers_container.h"
#include "util/operation_result.h"

namespace client {

class GameplayEvents;
class ILobbyTabs;
class IUIController;
class SocialServerMethods;
class SocialSocketActions;
class TableInvitesService;

/// Manages friendships and searches for players. Notifies SocialActionsHandlers of all friendship changes, and shows
/// toasts for those that other players make.
class SocialService : public Service {
 public:
  using Players = std::vector<data::PlayerPublicFromSearchResponse>;

  ActionHandlersContainer<ISocialActionsHandler> SocialActionsHandlers;

  void OnStart() override;

  /// `page` starts at 0.
  Task<OperationResultOf<Players>> SearchPlayers(std::string query, int page, int pageSize,
                                                 CancellationToken token = {});

  // These return true if the request succeeds.
  Task<bool> RequestFriendship(data::PlayerPublic player);
  Task<bool> AcceptFriendship(data::PlayerPublic player);
  Task<bool> RejectFriendship(std::int64_t playerId);

  // These return the friendship status, or nullopt if the request fails. If it is too late to cancel a friend request
  // because the other player has accepted it, CancelFriendshipRequest() still returns RequestSent.
  Task<std::optional<data::FriendshipStatusResponse>> AbortFriendship(std::int64_t friendId);
  Task<std::optional<data::FriendshipStatusResponse>> CancelFriendshipRequest(std::int64_t playerId);
  Task<std::optional<data::FriendshipStatusResponse>> GetFriendship(std::int64_t playerId);

  /// Loads the numbers of unread chats and invitations, for the red dots.
  void LoadUnreadCounters();

 private:
  void OnFriendshipProposed(const data::FriendshipData& data);
  void OnFriendshipAccepted(const data::FriendshipData& data);
  void OnFriendshipRejected(const data::FriendshipData& data);
  void OnFriendshipAborted(const data::FriendshipAbortedData& data);
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data);

  void CountNotification(const data::FriendshipData& data);

  /// Shows a toast, unless the player is looking at the chat list, which also shows the change.
  template <class Toast>
  void ShowToast(const data::FriendshipData& data);

  Inject<GameplayEvents> _events;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<SocialServerMethods> _server;
  Inject<TableInvitesService> _tableInvites;
  Inject<IUIController> _uiController;
  InjectOptional<ILobbyTabs> _lobby;
  Scope& _scope = Scope::Current();
  std::map<std::int64_t, int> _notificationCounts;  // requests, acceptances and rejections received, by player id
};

}  // namespace client
