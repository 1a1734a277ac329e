#pragma once

#include "net/rest/rest_caller.h"

namespace data {
template <class Game>
struct GetTableInvitesResponse;
struct UnreadInvitesCountData;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Loads and rejects the player's table invitations.
class TableInvitesServerMethods : public Service {
 public:
  /// `Game` must be the current game.
  template <class Game>
  Task<RequestResultOf<data::GetTableInvitesResponse<Game>>> GetTableInvites(CancellationToken token = {});

  Task<RequestResultOf<data::UnreadInvitesCountData>> GetUnreadInvitesCount(CancellationToken token = {});
  Task<RequestResult> ReadTableInvites(std::vector<std::int64_t> friendIds);

  /// If `isCompletely` is true, the invitation can no longer be accepted.
  Task<RequestResult> RejectTableInvite(std::string roomId, std::int64_t fromPlayerId, bool isCompletely);

 private:
  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
