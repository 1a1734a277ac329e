#pragma once

#include "net/rest/rest_caller.h"
#include "util/operation_result.h"

namespace data {
enum class FriendStatus;
enum class PlayerProfileScopes;
struct FriendshipStatusResponse;
struct GetFriendsResponse;
struct PlayerProfileSchema;
struct SearchPlayerResponse;
}  // namespace data

namespace client {

class AuthorizedRestService;

/// Friends, and what is known of other players.
class SocialServerMethods : public Service {
 public:
  Task<RequestResultOf<data::GetFriendsResponse>> GetFriendsAsync(int friendsCount = 20,
                                                                  std::optional<std::int64_t> lastFriendTimestamp = {},
                                                                  std::optional<std::int64_t> lastRequestTimestamp = {},
                                                                  CancellationToken token = {});
  /// Gives what the players are to each other now, or none if it has failed.
  Task<std::optional<data::FriendStatus>> RequestFriendship(std::int64_t toPlayerId);
  /// These end with whether it was done.
  Task<bool> AcceptFriendship(std::int64_t playerId);
  Task<bool> RejectFriendship(std::int64_t playerId);
  /// These give the new status, or none if it has failed.
  Task<std::optional<data::FriendshipStatusResponse>> AbortFriendship(std::int64_t friendId);
  Task<std::optional<data::FriendshipStatusResponse>> CancelFriendship(std::int64_t friendId);
  Task<std::optional<data::FriendshipStatusResponse>> GetFriendship(std::int64_t playerId);
  /// Of the player; empty if there is none.
  Task<OperationResultOf<std::string>> GetPlayerProfileStatusId(CancellationToken token = {});
  /// Profiles know what was asked of them. There is none if that has failed.
  Task<std::optional<data::PlayerProfileSchema>> GetSelfProfile(CancellationToken token = {});
  Task<std::optional<data::PlayerProfileSchema>> GetSelfProfileStatsOnly(CancellationToken token = {});
  Task<std::optional<data::PlayerProfileSchema>> GetProfile(std::int64_t playerId, CancellationToken token = {});
  Task<RequestResultOf<data::SearchPlayerResponse>> SearchPlayers(std::string query, int page, int pageSize,
                                                                  CancellationToken token = {});

 private:
  using Profile = RequestResultOf<std::optional<data::PlayerProfileSchema>>;

  Task<bool> Ensure(std::string url, std::vector<std::string_view> doneKeys);

  /// Ends what there is with the other player.
  Task<std::optional<data::FriendshipStatusResponse>> End(data::FriendStatus present, std::string url,
                                                          std::int64_t friendId);
  Task<RequestResultOf<data::FriendshipStatusResponse>> FindEnd(data::FriendStatus before, std::int64_t friendId);
  Task<Profile> GetProfile(std::string url, data::PlayerProfileScopes scopes, CancellationToken token);

  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
