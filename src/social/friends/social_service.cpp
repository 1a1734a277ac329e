/*
 * Carries out friendship requests on the server and passes every resulting change, whether made
 * here or reported over the socket, to SocialActionsHandlers. A request made by this player waits
 * for the server's answer and then informs the handlers. A socket notification is logged and sent
 * to the handlers; proposals, acceptances and rejections are also counted per player and may show
 * a toast. The counts link the two paths: RequestFriendship() uses them to notice that a
 * notification overtook its response. The unread counters are loaded when the lobby opens and
 * again when the socket asks for a resync.
 */
#include "social_service.h"

#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/social_server_methods.h"
#include "runtime/gameplay_events.h"
#include "runtime/iui_controller.h"
#include "social/invites/table_invites_service.h"
#include "social/social_tab.h"
#include "social/toasts/friend_invite_accepted_social_notification_popup.h"
#include "social/toasts/friend_invite_proposed_social_notification_popup.h"
#include "social/toasts/friend_invite_rejected_social_notification_popup.h"

namespace client {

namespace {

template <class Data>
void LogNotification(const char* name, const Data& data) {
  LogInfo("{0}: {1}", name, json::ToText(data, {.isIndented = true}));
}

}  // namespace

void SocialService::OnStart() {
  _events->LobbyOpened.Add(this, &SocialService::LoadUnreadCounters);
  _socialSocketActions->ResyncNeeded.Add(this, &SocialService::LoadUnreadCounters);
  _socialSocketActions->FriendshipProposed.Add(this, &SocialService::OnFriendshipProposed);
  _socialSocketActions->FriendshipAborted.Add(this, &SocialService::OnFriendshipAborted);
  _socialSocketActions->FriendshipAccepted.Add(this, &SocialService::OnFriendshipAccepted);
  _socialSocketActions->FriendshipRejected.Add(this, &SocialService::OnFriendshipRejected);
  _socialSocketActions->FriendshipRequestCancelled.Add(this, &SocialService::OnFriendshipRequestCancelled);
}

Task<OperationResultOf<SocialService::Players>> SocialService::SearchPlayers(std::string query, int page, int pageSize,
                                                                             CancellationToken token) {
  auto response = co_await _server->SearchPlayers(std::move(query), page, pageSize, token);
  if (!response.Success()) {
    // The error key is passed on so that the caller can tell why the search failed; a response may
    // fail without one.
    co_return OperationResult{.Key = response.Error ? response.Error->Key : ""};
  }
  co_return {{.Success = true}, std::move(response.Item.Players)};
}

/// If the other player has also sent a request, the two become friends, but the response still says RequestSent. It is
/// outdated if the notification about the friendship has arrived first.
Task<bool> SocialService::RequestFriendship(data::PlayerPublic player) {
  // Copied before the request so it can be compared afterwards. If the count is 2 here and an
  // acceptance arrives during the wait, it becomes 3, and the late RequestSent must not overwrite
  // the friendship the handlers already know about. A player without notifications starts at 0.
  int notificationCount = _notificationCounts[player.Id];
  std::optional<data::FriendStatus> status = co_await _server->RequestFriendship(player.Id);
  bool isResponseOutdated = notificationCount != _notificationCounts[player.Id];
  if (status == data::FriendStatus::Friend) {  // they were already friends, so no notification follows
    // Invokes the handlers directly instead of calling OnFriendshipAccepted(), which would count a
    // notification and show a toast for something this player did.
    SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipAccepted,
                                 data::FriendshipData{.FriendPublicData = player});
  } else if (status && !isResponseOutdated) {
    SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipRequestSent, player);
  }
  // True whenever the server gave a status, even if it was outdated and the handlers were not
  // told.
  co_return status.has_value();
}

Task<bool> SocialService::AcceptFriendship(data::PlayerPublic player) {
  bool isAccepted = co_await _server->AcceptFriendship(player.Id);
  if (isAccepted) {
    // Goes straight to the handlers, so accepting a request yourself shows no toast.
    SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipAccepted,
                                 data::FriendshipData{.FriendPublicData = player});
  }
  co_return isAccepted;
}

Task<bool> SocialService::RejectFriendship(std::int64_t playerId) {
  bool isRejected = co_await _server->RejectFriendship(playerId);
  if (isRejected) {
    // Handlers see a rejection made by this player as an abort. Their OnFriendshipRejected() is
    // for rejections reported by the socket.
    OnFriendshipAborted({.PlayerId = playerId});
  }
  co_return isRejected;
}

Task<std::optional<data::FriendshipStatusResponse>> SocialService::AbortFriendship(std::int64_t friendId) {
  std::optional<data::FriendshipStatusResponse> response = co_await _server->AbortFriendship(friendId);
  if (response) {
    // The handlers receive whole seconds: a missing cooldown becomes 0, and the cast drops any
    // fraction.
    OnFriendshipAborted({.PlayerId = friendId, .CooldownSeconds = static_cast<int>(response->Cooldown.value_or(0))});
  }
  co_return response;
}

Task<std::optional<data::FriendshipStatusResponse>> SocialService::CancelFriendshipRequest(std::int64_t playerId) {
  std::optional<data::FriendshipStatusResponse> response = co_await _server->CancelFriendship(playerId);
  // If the other player has already accepted, the status is still RequestSent. A notification reports the friendship.
  bool isCancelled = response && response->Status != data::FriendStatus::RequestSent;
  // The handlers hear nothing if the request failed or came too late, but the caller can tell the
  // two apart: nullopt for a failure, RequestSent for too late.
  if (isCancelled) {
    SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipRequestCancelled,
                                 data::FriendshipRequestCancelledData{.PlayerId = playerId});
  }
  co_return response;
}

Task<std::optional<data::FriendshipStatusResponse>> SocialService::GetFriendship(std::int64_t playerId) {
  return _server->GetFriendship(playerId);
}

void SocialService::LoadUnreadCounters() {
  Start(_tableInvites->LoadUnreadTableInvitesCount());
  // Looked up on each call, and skipped if the scope has no such service.
  if (auto* chats = _scope.Find<IUnreadChats>()) {  // can't be injected, because ChatsService depends on this service
    Start(chats->LoadUnreadChatsCount());
  }
}

// RequestFriendship() only checks whether the count has changed, so its size has no meaning. Data
// without a public profile has no player id to count under.
void SocialService::CountNotification(const data::FriendshipData& data) {
  if (data.FriendPublicData) {
    ++_notificationCounts[data.FriendPublicData->Id];
  }
}

void SocialService::OnFriendshipProposed(const data::FriendshipData& data) {
  LogNotification("OnFriendshipProposed", data);
  // Counted before the handlers run, so that anything they set off already sees the new count.
  CountNotification(data);
  SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipProposed, data);
  ShowToast<FriendInviteProposedSocialNotificationPopup>(data);
}

void SocialService::OnFriendshipAccepted(const data::FriendshipData& data) {
  LogNotification("OnFriendshipAccepted", data);
  CountNotification(data);
  SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipAccepted, data);
  ShowToast<FriendInviteAcceptedSocialNotificationPopup>(data);
}

void SocialService::OnFriendshipRejected(const data::FriendshipData& data) {
  LogNotification("OnFriendshipRejected", data);
  CountNotification(data);
  SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipRejected, data);
  ShowToast<FriendInviteRejectedSocialNotificationPopup>(data);
}

// Reached from the socket as well as from RejectFriendship() and AbortFriendship(), so the
// player's table invite is removed in all three cases. It shows no toast, which makes it suitable
// for this player's own actions too.
void SocialService::OnFriendshipAborted(const data::FriendshipAbortedData& data) {
  LogNotification("OnFriendshipAborted", data);
  SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipAborted, data);
  _tableInvites->RemoveTableInviteFromPlayer(data.PlayerId);
}

// Handles only the socket's report; CancelFriendshipRequest() informs the handlers itself.
void SocialService::OnFriendshipRequestCancelled(const data::FriendshipRequestCancelledData& data) {
  LogNotification("OnFriendshipRequestCancelled", data);
  SocialActionsHandlers.Invoke(&ISocialActionsHandler::OnFriendshipRequestCancelled, data);
}

template <class Toast>
void SocialService::ShowToast(const data::FriendshipData& data) {
  // Without a lobby or an open social tab, the change counts as not visible and the toast is
  // shown.
  const SocialTab* tab = _lobby ? _lobby->FindOpen<SocialTab>() : nullptr;
  bool isChangeVisible = tab && tab->IsChatListOpen();
  if (data.FriendPublicData && !isChangeVisible) {
    // All friendship toasts go into the same queue.
    _uiController->EnqueuePopup<Toast>(data, {.queue = PopupsQueueType::SocialNotification});
  }
}

}  // namespace client
