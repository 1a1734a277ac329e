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

/// Makes friends and parts from them, and finds players. Whatever happens, here or on the other side, all
/// SocialActionsHandlers hear of it; what the other side has done is also told to the player.
class SocialService : public Service {
 public:
  using Players = std::vector<data::PlayerPublicFromSearchResponse>;

  ActionHandlersContainer<ISocialActionsHandler> SocialActionsHandlers;

  void OnStart() override;

  /// The first page is 0.
  Task<OperationResultOf<Players>> SearchPlayers(std::string query, int page, int pageSize,
                                                 CancellationToken token = {});

  // These tell whether it was done.
  Task<bool> RequestFriendship(data::PlayerPublic player);
  Task<bool> AcceptFriendship(data::PlayerPublic player);
  Task<bool> RejectFriendship(std::int64_t playerId);

  // These give what the players are to each other now, or none if it has failed. A request that has been accepted
  // meanwhile is no longer there to be cancelled.
  Task<std::optional<data::FriendshipStatusResponse>> AbortFriendship(std::int64_t friendId);
  Task<std::optional<data::FriendshipStatusResponse>> CancelFriendshipRequest(std::int64_t playerId);
  Task<std::optional<data::FriendshipStatusResponse>> GetFriendship(std::int64_t playerId);

  /// What the red dots show.
  Task<> LoadUnreadCounters();

 private:
  void OnFriendshipProposed(const data::FriendshipData& data);
  void OnFriendshipAccepted(const data::FriendshipData& data);
  void OnFriendshipRejected(const data::FriendshipData& data);
  void OnFriendshipAborted(const data::FriendshipAbortedData& data);
  void OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data);

  void CountNews(const data::FriendshipData& data);

  /// Says it to a player who does not look at the list of chats, where it is to be seen anyway.
  template <class Toast>
  void Notify(const data::FriendshipData& data);

  Inject<GameplayEvents> _events;
  Inject<SocialSocketActions> _socialSocketActions;
  Inject<SocialServerMethods> _server;
  Inject<TableInvitesService> _tableInvites;
  Inject<IUIController> _uiController;
  InjectIfAny<ILobbyTabs> _lobby;
  Scope& _scope = Scope::Current();
  std::map<std::int64_t, int> _news;  // how many steps of each player have been told
};

}  // namespace client
