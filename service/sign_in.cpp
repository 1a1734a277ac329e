/*
 * Turns a provider name and token into a player account and a session, and registers the routes
 * for signing in, refreshing, linking providers and deleting an account. A sign-in or link request
 * first passes RequireValidProvider; except for guest sign-ins, FindPlayer then searches the
 * identities table by provider and token digest. Both kinds of sign-in end in StartSession.
 * Deleting an account only marks its players row with a time: a sign-in within the removal delay
 * clears the mark, and the first lookup after it deletes the row.
 */
#include <algorithm>

#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// A sign-in provider. The service can't verify third-party tokens, so it treats each token as a separate account.
struct Provider {
  std::string_view id;
  const char* alreadyBoundError = nullptr;  // null if accounts can't be linked
};

// Bind refuses the first three entries, because they have no error key.
constexpr Provider Providers[] = {
    {"guest"},
    {"fingerprint"},
    {"legacy"},
    {"vkid_vk", Keys::BindVkUserAnotherBound},
    {"vkid_ok", Keys::BindOkUserAnotherBound},
    {"telegram_oauth", Keys::BindTelegramUserAnotherBound},
    {"google_play", Keys::BindGooglePlayUserAnotherBound},
    {"apple_oauth", Keys::BindAppleUserAnotherBound},
};

// Even a guest has to send a token that isn't empty, although it is neither looked up nor stored.
// The returned reference points into Providers, so it stays valid after the request.
const Provider& RequireValidProvider(const data::AuthSignInRequest& request) {
  auto provider = std::ranges::find(Providers, request.AuthProvider, &Provider::id);
  if (provider == std::end(Providers)) {
    throw ApiError(Keys::AuthProviderNotFound);
  }
  if (request.ProviderToken.empty()) {
    throw ApiError(Keys::AuthProviderInvalidToken);
  }
  // A JWT consists of three parts with two dots between them: "a.b.c" passes, "a.b" doesn't.
  bool isJwt = std::ranges::count(request.ProviderToken, '.') == 2;
  if (provider->id == "legacy" && !isJwt) {
    throw ApiError(Keys::LegacyTransferInvalidJwtToken);
  }
  return *provider;
}

class SignIn {
 public:
  explicit SignIn(Service& service) : _service(service), _database(service.database) {
    // The unique pair makes a provider's token lead to one player at most. It doesn't stop a
    // player from having two tokens of the same provider, so Bind checks that itself.
    _database.Run(R"(
      create table if not exists identities (
        id integer primary key autoincrement,
        provider text not null,
        token text not null,
        player integer not null references players on delete cascade,
        unique (provider, token)))");
  }

  /// Creates an account if the player is new or signs in as a guest.
  data::TokenResponse SignInOrRegister(const data::AuthSignInRequest& request) {
    bool isGuest = RequireValidProvider(request).id == "guest";
    std::optional<std::int64_t> player = isGuest ? std::nullopt : FindPlayer(request);
    if (!player) {
      // The account and its identity belong together: if the insert fails, no account should
      // remain that its token can't find.
      _database.Transaction([&] {
        player = _service.accounts.Create();
        AddIdentity(request, *player);
      });
    }
    return StartSession(*player);
  }

  // Never creates an account. Guests have no stored identity, so for them this ends in
  // PlayerDoesNotExist.
  data::TokenResponse SignInToExistingAccount(const data::AuthSignInRequest& request) {
    RequireValidProvider(request);
    std::optional<std::int64_t> player = FindPlayer(request);
    if (!player) {
      throw ApiError(Keys::PlayerDoesNotExist);
    }
    return StartSession(*player);
  }

  // If the token belongs to another player, nothing changes and the answer describes that account.
  // If it is already the caller's, the call succeeds without writing, so it can be repeated. A
  // token without an owner is linked, unless the caller already has a different one from this
  // provider.
  data::BindWithAccountCheckResponse Bind(const Call& call, const data::AuthSignInRequest& request) {
    const Provider& provider = RequireValidProvider(request);
    if (!provider.alreadyBoundError) {
      throw ApiError(Keys::AuthProviderBindNotSupported);
    }
    std::optional<std::int64_t> owner = FindPlayer(request);
    if (owner && *owner != call.player) {
      return {.Bounded = false, .AnotherAccount = _service.accounts.GetPublicInfo(*owner)};
    }
    if (!owner) {
      if (FindIdentityId(call.player, request.AuthProvider)) {
        throw ApiError(provider.alreadyBoundError);
      }
      AddIdentity(request, call.player);
    }
    return {.Bounded = true};
  }

  /// Returns the id of the player's link with this provider, if any. Clients only check whether there is one, so it
  /// doesn't have to be the id that the provider uses.
  std::optional<std::int64_t> FindIdentityId(std::int64_t player, const std::string& provider) {
    return _database.Find<std::int64_t>("select id from identities where player = ? and provider = ?", player,
                                        provider);
  }

 private:
  void RemoveExpiredAccounts() {
    constexpr std::int64_t RemovalDelaySeconds = Accounts::RemovalDelayDays * 24 * 3600;
    // Accounts that aren't marked have null in this column. The comparison is then not true, so
    // they are kept.
    _database.Run("delete from players where deleted < ?", _service.settings.NowSeconds() - RemovalDelaySeconds);
  }

  std::optional<std::int64_t> FindPlayer(const data::AuthSignInRequest& request) {
    RemoveExpiredAccounts();  // it is too late to restore them
    return _database.Find<std::int64_t>("select player from identities where provider = ? and token = ?",
                                        request.AuthProvider, DigestOf(request.ProviderToken));
  }

  // Guests get no row, so each guest sign-in creates a new account. With rows, two guests sending
  // the same token would violate the unique constraint.
  void AddIdentity(const data::AuthSignInRequest& request, std::int64_t player) {
    if (request.AuthProvider != "guest") {
      _database.Run("insert into identities (provider, token, player) values (?, ?, ?)", request.AuthProvider,
                    DigestOf(request.ProviderToken), player);
    }
  }

  data::TokenResponse StartSession(std::int64_t player) {
    // The second condition limits the count to accounts that were marked as deleted: 1 if this
    // sign-in restores the account, otherwise 0. AccountRestored depends on it.
    int restoredCount = _database.Run("update players set deleted = null where id = ? and deleted is not null", player);
    data::TokenResponse tokens = _service.sessions.Start(player);
    _service.sessions.Authenticate(tokens.Token);  // throws if the player is banned
    tokens.AccountRestored = restoredCount > 0;
    return tokens;
  }

  Service& _service;
  Database& _database;
};

std::string IdToText(std::optional<std::int64_t> id) { return id ? std::to_string(*id) : ""; }

}  // namespace

void AddSignInRoutes(Service& service) {
  // The handlers that capture by value share ownership of this object, which keeps it alive after
  // the function returns. Those that capture by reference need the service to outlive its routes.
  auto signIn = std::make_shared<SignIn>(service);
  constexpr RouteOptions SignInRoute{.isPublic = true, .callsPerMinute = 30, .hasCaptcha = true};

  service.api.Add("POST /auth/signIn", SignInRoute, [=](const Call&, const data::AuthSignInRequest& request) {
    return signIn->SignInOrRegister(request);
  });
  service.api.Add(
      "POST /auth/signInFromAnotherAccount", SignInRoute,
      [=](const Call&, const data::AuthSignInRequest& request) { return signIn->SignInToExistingAccount(request); });
  service.api.Add(
      "POST /auth/refresh", {.isPublic = true},
      [&](const Call&, const data::RefreshTokenRequest& oldTokens) { return service.sessions.Refresh(oldTokens); });
  service.api.Add("POST /auth/bindWithAccountCheck", [=](const Call& call, const data::AuthSignInRequest& request) {
    return signIn->Bind(call, request);
  });
  service.api.Add("GET /auth/bindings", [=](const Call& call) {
    return data::PlayerProviderBindings{.VkId = signIn->FindIdentityId(call.player, "vkid_vk"),
                                        .OkId = signIn->FindIdentityId(call.player, "vkid_ok"),
                                        .TelegramId = signIn->FindIdentityId(call.player, "telegram_oauth"),
                                        .GooglePlayId = IdToText(signIn->FindIdentityId(call.player, "google_play")),
                                        .AppleId = IdToText(signIn->FindIdentityId(call.player, "apple_oauth"))};
  });
  service.api.Add("POST /auth/deleteAccount", [&](const Call& call) {
    // The row has to stay, because StartSession can still restore the account. A repeated call
    // would restart the delay.
    service.database.Run("update players set deleted = ? where id = ?", service.settings.NowSeconds(), call.player);
    service.sessions.EndAll(call.player);
    for (Hub* hub : service.hubs) {
      for (Client* client : hub->Find(call.player)) {
        client->peer->Close();
      }
    }
  });
}

}  // namespace service
