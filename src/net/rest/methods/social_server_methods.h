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

/// Manages friendships and loads player profiles.
class SocialServerMethods : public Service {
 public:
  Task<RequestResultOf<data::GetFriendsResponse>> GetFriendsAsync(int friendsCount = 20,
                                                                  std::optional<std::int64_t> lastFriendTimestamp = {},
                                                                  std::optional<std::int64_t> lastRequestTimestamp = {},
                                                                  CancellationToken token = {});
  /// Returns the new friendship status, or std::nullopt if the request fails.
  Task<std::optional<data::FriendStatus>> RequestFriendship(std::int64_t toPlayerId);
  Task<bool> AcceptFriendship(std::int64_t playerId);
  Task<bool> RejectFriendship(std::int64_t playerId);
  // These methods return the friendship status, or std::nullopt if the request fails.
  Task<std::optional<data::FriendshipStatusResponse>> AbortFriendship(std::int64_t friendId);
  Task<std::optional<data::FriendshipStatusResponse>> CancelFriendship(std::int64_t friendId);
  Task<std::optional<data::FriendshipStatusResponse>> GetFriendship(std::int64_t playerId);
  /// Returns the status that the local player shows on their profile, or an empty string if they have none.
  Task<OperationResultOf<std::string>> GetPlayerProfileStatusId(CancellationToken token = {});
  // These methods return std::nullopt if the request fails.
  Task<std::optional<data::PlayerProfileSchema>> GetSelfProfile(CancellationToken token = {});
  Task<std::optional<data::PlayerProfileSchema>> GetSelfProfileStatsOnly(CancellationToken token = {});
  Task<std::optional<data::PlayerProfileSchema>> GetProfile(std::int64_t playerId, CancellationToken token = {});
  Task<RequestResultOf<data::SearchPlayerResponse>> SearchPlayers(std::string query, int page, int pageSize,
                                                                  CancellationToken token = {});

 private:
  using ProfileResult = RequestResultOf<std::optional<data::PlayerProfileSchema>>;

  /// Ends a friendship or cancels a friend request.
  Task<std::optional<data::FriendshipStatusResponse>> EndFriendship(data::FriendStatus currentStatus, std::string url,
                                                                    std::int64_t friendId);
  Task<RequestResultOf<data::FriendshipStatusResponse>> FindNewFriendshipStatus(data::FriendStatus previousStatus,
                                                                                std::int64_t friendId);
  Task<ProfileResult> GetProfile(std::string url, data::PlayerProfileScopes scopes, CancellationToken token);

  Inject<AuthorizedRestService> _rest;
};

}  // namespace client
