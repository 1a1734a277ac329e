/*
 * Turns calls about table invitations into REST requests through the injected
 * AuthorizedRestService. Loading invitations and counting unread ones are GET queries that can be
 * cancelled. Marking as read and rejecting are idempotent changes, which are sent again if the
 * response is lost.
 */
#include "table_invites_server_methods.h"

#include "data/games.h"
#include "data/table_invites.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/result_keys.h"

namespace client {

template <class Game>
Task<RequestResultOf<data::GetTableInvitesResponse<Game>>> TableInvitesServerMethods::GetTableInvites(
    CancellationToken token) {
  return _rest->Get<data::GetTableInvitesResponse<Game>>("/tableInvites/getTableInvites", token);
}

// The template is defined here and not in the header, so only the games instantiated below can be
// linked. Another game needs its own instantiation.
template Task<RequestResultOf<data::GetTableInvitesResponse<data::QuarnGame>>>
    TableInvitesServerMethods::GetTableInvites<data::QuarnGame>(CancellationToken);
template Task<RequestResultOf<data::GetTableInvitesResponse<data::DominoGame>>>
    TableInvitesServerMethods::GetTableInvites<data::DominoGame>(CancellationToken);

Task<RequestResultOf<data::UnreadInvitesCountData>> TableInvitesServerMethods::GetUnreadInvitesCount(
    CancellationToken token) {
  return _rest->Get<data::UnreadInvitesCountData>("/tableInvites/getUnreadInvitesCount", token);
}

Task<RequestResult> TableInvitesServerMethods::ReadTableInvites(std::vector<std::int64_t> friendIds) {
  return _rest->SendIdempotent({.url = "/tableInvites/readTableInvites", .body = ToJsonBody(friendIds)});
}

Task<RequestResult> TableInvitesServerMethods::RejectTableInvite(std::string roomId, std::int64_t fromPlayerId,
                                                                 bool isCompletely) {
  Path path = Path("/lobby/rejectInvite").With("roomId", roomId).With("fromPlayerId", fromPlayerId);
  // If the first response was lost, the repeated request may find the invitation or its room gone.
  // Both errors then count as a completed rejection.
  return _rest->SendIdempotent({.url = path.With("isCompletely", isCompletely),
                                .alreadyDoneErrors = {ResultKeys::TableInviteNotFound, ResultKeys::RoomDoesNotExist}});
}

}  // namespace client
