/*
 * Issues, renews and checks the tokens of signed-in players. An access token carries signed
 * claims: the player, the session and an expiry time. The matching row in the sessions table holds
 * digests of the refresh tokens and whether the session has ended. Start creates a row, Refresh
 * replaces its digests, and Authenticate looks it up for each access token, so ending a session
 * works at once, even if its tokens haven't expired.
 */
#include "sessions.h"

#include "api_error.h"
#include "engine/core/random.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

// The secret is kept in the database, so that tokens signed before a restart can still be verified
// after it. It is created only when the table has no row.
std::string LoadOrCreateSecret(Database& database) {
  database.Run("create table if not exists secrets (value text not null)");
  if (auto secret = database.Find<std::string>("select value from secrets")) {
    return *secret;
  }
  std::string secret = core::NewId() + core::NewId();
  database.Run("insert into secrets values (?)", secret);
  return secret;
}

}  // namespace

Sessions::Sessions(Database& database, const ServiceSettings& settings)
    : _database(database), _settings(settings), _tokens(LoadOrCreateSecret(database)) {
  // With autoincrement, ids of deleted rows aren't reused, so an old token can't match a later
  // session.
  _database.Run(R"(
    create table if not exists sessions (
      id integer primary key autoincrement,
      player integer not null references players on delete cascade,
      renewal text not null /* digest of the refresh token */,
      last_renewal text not null default '' /* digest of the token before it */,
      has_ended integer not null default 0))");
}

data::TokenResponse Sessions::Start(std::int64_t player) {
  std::string refreshToken = core::NewId();
  // Only the digest is stored. The token itself exists just in the response, so it can't be read
  // back from the database.
  _database.Run("insert into sessions (player, renewal) values (?, ?)", player, DigestOf(refreshToken));
  return MakeTokens(player, _database.LastId(), refreshToken);
}

data::TokenResponse Sessions::Refresh(const data::RefreshTokenRequest& oldTokens) {
  // Unlike in Authenticate, ExpiresAt isn't compared with the clock here, because clients usually
  // refresh when the access token has expired.
  std::optional<Claims> claims = _tokens.Verify(oldTokens.Token);
  if (!claims) {
    throw ApiError(Keys::BadJwtToken);
  }
  // The token before the last one still counts, because the response with its successor may have got lost.
  std::string oldTokenDigest = DigestOf(oldTokens.RefreshToken);
  std::optional<bool> hasEnded = _database.Find<bool>(
      "select has_ended from sessions where id = ? and ? in (renewal, last_renewal)", claims->Session, oldTokenDigest);
  if (!hasEnded.has_value()) {
    throw ApiError(Keys::RefreshTokenNotFound);
  }
  ThrowIfLockedOut(claims->Player);  // first, so that players learn why their session has ended
  if (hasEnded.value()) {
    throw ApiError(Keys::RefreshTokenSessionDeactivated);
  }
  std::string newToken = core::NewId();
  // The token that was just used becomes last_renewal, whichever of the two it matched. Example:
  // refreshing with A stores (B, A). If B gets lost, A works again and stores (C, A), which voids
  // B. If B arrives and is used, (C, B) is stored, which voids A.
  _database.Run("update sessions set renewal = ?, last_renewal = ? where id = ?", DigestOf(newToken), oldTokenDigest,
                claims->Session);
  return MakeTokens(claims->Player, claims->Session, newToken);
}

Claims Sessions::Authenticate(std::string_view token) {
  std::optional<Claims> claims = _tokens.Verify(token);
  // The token is already invalid in the second of its expiry: with ExpiresAt 1000, it is last
  // accepted at 999.
  if (!claims || claims->ExpiresAt <= _settings.NowSeconds()) {
    throw ApiError({.status = 401}, "unauthorized");
  }
  std::optional<bool> hasEnded = _database.Find<bool>("select has_ended from sessions where id = ?", claims->Session);
  if (!hasEnded.has_value()) {
    throw ApiError({.status = 401}, "unauthorized");
  }
  ThrowIfLockedOut(claims->Player);  // first, so that players learn why their session has ended
  if (hasEnded.value()) {
    throw ApiError({.status = 401}, "unauthorized");
  }
  return *claims;
}

// Checks in the order deletion, ban, outdated client, and reports only the first that applies. The
// player must have a row, because deletion is read from a column of it.
void Sessions::ThrowIfLockedOut(std::int64_t player) {
  auto found = _database.Get<std::optional<std::int64_t>, std::optional<std::int64_t>, std::string>(
      "select deleted, banned_until, ban_reason from players where id = ?", player);
  const auto& [deleted, bannedUntil, banReason] = found.at(0);
  if (deleted) {
    throw ApiError(data::PlayerForbidResponse{.ForbidReason = data::PlayerForbidReason::Deletion});
  }
  // A ban needs no cleanup: it stops counting once its end time is reached.
  if (bannedUntil && *bannedUntil > _settings.NowSeconds()) {
    throw ApiError(data::PlayerForbidResponse{.ForbidReason = data::PlayerForbidReason::Ban,
                                              .EndDate = json::Date(std::chrono::seconds(*bannedUntil)),
                                              .ReasonKey = banReason,
                                              .PlayerId = player});
  }
  if (_settings.Outdated && _settings.Outdated->Status == data::UpdateClientStatus::HardUpdate) {
    throw ApiError(data::PlayerForbidResponse{.ForbidReason = data::PlayerForbidReason::ClientOutdated,
                                              .ClientOutdatedInfo = _settings.Outdated,
                                              .PlayerId = player});
  }
}

void Sessions::EndAll(std::int64_t player) {
  // The rows stay, so that Refresh can tell an ended session from an unknown token. Sessions
  // started later aren't affected.
  _database.Run("update sessions set has_ended = 1 where player = ?", player);
}

data::TokenResponse Sessions::MakeTokens(std::int64_t player, std::int64_t session,
                                         const std::string& refreshToken) const {
  // The expiry is fixed at signing, so a changed TokenLifetime affects only new tokens. NowSeconds
  // includes ClockShift, and Authenticate compares against the same clock.
  Claims claims{player, session, _settings.NowSeconds() + _settings.TokenLifetime};
  return {.Token = _tokens.Sign(claims), .RefreshToken = refreshToken, .PlayerId = player};
}

}  // namespace service
