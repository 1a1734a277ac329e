/*
 * Sends friendship changes and loads player profiles. Requests to befriend, accept or reject are
 * idempotent and judged by the server's error keys. Ending a friendship or withdrawing a request
 * must also return the new status, so it can fall back on loading the other player's profile and
 * comparing the status with the one before the call. All profile loads go through one private
 * method, which adds the requested scope to the URL and records it in the profile.
 */
#include "social_server_methods.h"

#include "data/friends.h"
#include "data/player.h"
#include "data/player_profile.h"
#include "net/rest/authorized_rest_service.h"
#include "net/rest/url.h"
#include "util/operation_result.h"
#include "util/result_keys.h"

namespace client {

Task<RequestResultOf<data::GetFriendsResponse>> SocialServerMethods::GetFriendsAsync(
    int friendsCount, std::optional<std::int64_t> lastFriendTimestamp, std::optional<std::int64_t> lastRequestTimestamp,
    CancellationToken token) {
  // With() changes the path in place, which is why the next statement can ignore its return value.
  Path path = Path("/friends/getFriends").With("friendsCount", friendsCount);
  path.WithOptional("lastFriendTimestamp", lastFriendTimestamp)
      .WithOptional("lastRequestTimestamp", lastRequestTimestamp);
  return _rest->Get<data::GetFriendsResponse>(path, token);
}

Task<std::optional<data::FriendStatus>> SocialServerMethods::RequestFriendship(std::int64_t toPlayerId) {
  using enum data::FriendStatus;
  // A request that was sent before counts as done. Being friends already is listed separately,
  // because it leads to a different status and must still be recognizable in the result.
  RequestResult result =
      co_await _rest->SendIdempotent({.url = Path("/friends/requestFriendship").With("toPlayerId", toPlayerId),
                                      .alreadyDoneErrors = {ResultKeys::SocialFriendshipRequestAlreadySent},
                                      .handledErrors = {ResultKeys::SocialFriendshipAlreadyFriends}});
  // This has to come before the general check below, which knows only RequestSent or failure.
  if (result.HasError(ResultKeys::SocialFriendshipAlreadyFriends)) {
    co_return Friend;
  }
  co_return result.Success() ? std::optional(RequestSent) : std::nullopt;
}

// Already being friends is the state that the caller wants, so it counts as success here, unlike
// in RejectFriendship.
Task<bool> SocialServerMethods::AcceptFriendship(std::int64_t playerId) {
  RequestResult result =
      co_await _rest->SendIdempotent({.url = Path("/friends/acceptFriendship").With("playerId", playerId),
                                      .alreadyDoneErrors = {ResultKeys::SocialFriendshipAlreadyFriends}});
  co_return result.Success();
}

/// The players may already be friends: a rejection is sent with a delay, and the request can be accepted until then.
Task<bool> SocialServerMethods::RejectFriendship(std::int64_t playerId) {
  // A friendship that doesn't exist or was already rejected counts as done. Already being friends
  // doesn't, since the rejection then came too late.
  RequestResult result = co_await _rest->SendIdempotent(
      {.url = Path("/friends/rejectFriendship").With("playerId", playerId),
       .alreadyDoneErrors = {ResultKeys::SocialFriendshipDoesNotExist, ResultKeys::SocialFriendshipRejected},
       .handledErrors = {ResultKeys::SocialFriendshipAlreadyFriends}});
  co_return result.Success();
}

// Passes Friend as the status to leave: if a later lookup still finds it, the friendship hasn't
// ended.
Task<std::optional<data::FriendshipStatusResponse>> SocialServerMethods::AbortFriendship(std::int64_t friendId) {
  return EndFriendship(data::FriendStatus::Friend, Path("/friends/abortFriendship").With("friendId", friendId),
                       friendId);
}

// Passes RequestSent as the status to leave. If the other player accepted in the meantime, a
// lookup finds Friend, which differs, and the caller receives that status.
Task<std::optional<data::FriendshipStatusResponse>> SocialServerMethods::CancelFriendship(std::int64_t friendId) {
  return EndFriendship(data::FriendStatus::RequestSent, Path("/friends/cancelFriendRequest").With("friendId", friendId),
                       friendId);
}

/// Loads the new status with a separate request if the response is lost or empty, or if the friendship had already
/// ended.
Task<std::optional<data::FriendshipStatusResponse>> SocialServerMethods::EndFriendship(data::FriendStatus currentStatus,
                                                                                       std::string url,
                                                                                       std::int64_t friendId) {
  // The same lookup serves as the outcome finder of the call and as the fallback below, so both
  // judge the new status by the same rule.
  auto findNewStatus = [=, this] { return FindNewFriendshipStatus(currentStatus, friendId); };
  auto result = co_await _rest->SendOnceOrFindOutcome<data::FriendshipStatusResponse>(
      {.url = std::move(url), .handledErrors = {ResultKeys::SocialFriendshipDoesNotExist}}, findNewStatus);
  // An empty response leaves this default status, which the server doesn't send once it has ended the friendship.
  bool isResponseEmpty = result.Success() && result.Item.Status == data::FriendStatus::Friend;
  // Other errors skip the lookup and become std::nullopt below. For example, an empty reply to
  // AbortFriendship leads to a profile load; if that still says Friend, the result turns into an
  // error.
  if (isResponseEmpty || result.HasError(ResultKeys::SocialFriendshipDoesNotExist)) {
    result = co_await findNewStatus();
  }
  co_return result.Success() ? std::optional(std::move(result.Item)) : std::nullopt;
}

// Any status other than the previous one counts as a completed change, whichever side caused it.
Task<RequestResultOf<data::FriendshipStatusResponse>> SocialServerMethods::FindNewFriendshipStatus(
    data::FriendStatus previousStatus, std::int64_t friendId) {
  std::optional<data::FriendshipStatusResponse> friendship = co_await GetFriendship(friendId);
  // No status could be read, so it must not be taken for either a change or the lack of one.
  if (!friendship) {
    co_return OutcomeUnknownError();
  }
  if (friendship->Status == previousStatus) {
    co_return ChangeNotMadeError();
  }
  co_return RequestResultOf<data::FriendshipStatusResponse>::CreateSuccess(*friendship);
}

Task<std::optional<data::FriendshipStatusResponse>> SocialServerMethods::GetFriendship(std::int64_t playerId) {
  // The friendship status is read from the player's profile, with only the Friendship scope
  // requested. The empty token means that callers can't cancel this lookup.
  auto profile =
      co_await GetProfile("/player/profile/" + std::to_string(playerId), data::PlayerProfileScopes::Friendship, {});
  // A profile can arrive without a friendship status. That is treated like a failed load, because
  // dereferencing the empty optional below would be undefined behavior.
  if (!profile.Item || !profile.Item->FriendStatus) {
    co_return std::nullopt;
  }
  co_return data::FriendshipStatusResponse{*profile.Item->FriendStatus, profile.Item->FriendshipRequestCooldown};
}

Task<OperationResultOf<std::string>> SocialServerMethods::GetPlayerProfileStatusId(CancellationToken token) {
  // In this call, the protocol has a final slash.
  auto profile = co_await GetProfile("/player/profile/", data::PlayerProfileScopes::ProfileStatus, token);
  // Failure is reported before the item is examined, so that it isn't confused with a player who
  // has no status.
  if (!profile.Success()) {
    co_return OperationResult();
  }
  // A successful response without a profile gives an empty string too.
  co_return {{.Success = true}, profile.Item ? profile.Item->ProfileStatusId : ""};
}

// Without an id in the path, the server returns the local player's own profile.
Task<std::optional<data::PlayerProfileSchema>> SocialServerMethods::GetSelfProfile(CancellationToken token) {
  auto profile = co_await GetProfile("/player/profile", data::PlayerProfileScopes::Full, token);
  co_return std::move(profile.Item);
}

// Uses the same address as GetSelfProfile; only the scope differs, so the other parts of the
// profile aren't requested.
Task<std::optional<data::PlayerProfileSchema>> SocialServerMethods::GetSelfProfileStatsOnly(CancellationToken token) {
  auto profile = co_await GetProfile("/player/profile", data::PlayerProfileScopes::Stats, token);
  co_return std::move(profile.Item);
}

// For player 42 the path is "/player/profile/42". The private overload takes a complete path
// instead of an id.
Task<std::optional<data::PlayerProfileSchema>> SocialServerMethods::GetProfile(std::int64_t playerId,
                                                                               CancellationToken token) {
  auto profile =
      co_await GetProfile("/player/profile/" + std::to_string(playerId), data::PlayerProfileScopes::Full, token);
  co_return std::move(profile.Item);
}

Task<RequestResultOf<data::SearchPlayerResponse>> SocialServerMethods::SearchPlayers(std::string query, int page,
                                                                                     int pageSize,
                                                                                     CancellationToken token) {
  // The page number and size are passed on as given, with no range check here.
  Path path = Path("/social/searchPlayer").With("query", query).With("page", page).With("pageSize", pageSize);
  return _rest->Get<data::SearchPlayerResponse>(path, token);
}

// Callers choose the path and the scope, and get the full result so that they can still tell a
// failure from an empty profile.
Task<SocialServerMethods::ProfileResult> SocialServerMethods::GetProfile(std::string url,
                                                                         data::PlayerProfileScopes scopes,
                                                                         CancellationToken token) {
  // The same query object is sent as text and later stored in the profile, so the two can't
  // disagree.
  data::PlayerScopedProfileQuery query(scopes);
  Path path = Path(std::move(url)).With("scope", query.ToText());
  ProfileResult profile = co_await _rest->Get<std::optional<data::PlayerProfileSchema>>(path, token);
  // The scopes let later readers distinguish a part that wasn't requested from one that is empty.
  // A failed or null response has no profile to mark.
  if (profile.Item) {
    profile.Item->RequestedScopes = query;
  }
  co_return profile;
}

}  // namespace client
