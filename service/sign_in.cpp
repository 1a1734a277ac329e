#include <algorithm>

#include "service.h"
#include "util/result_keys.h"

namespace service {

namespace {

namespace Keys = client::ResultKeys;

/// What the client can sign in with. There is nobody here to ask whose a token is, so each stands for an account of its
/// own at that provider.
struct Provider {
  std::string_view id;
  const char* otherIsBound = nullptr;  // the error when another account there is bound already; none if it can't be
};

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

const Provider& Check(const data::AuthSignInRequest& request) {
  auto provider = std::ranges::find(Providers, request.AuthProvider, &Provider::id);
  if (provider == std::end(Providers)) {
    throw Refusal(Keys::AuthProviderNotFound);
  }
  if (request.ProviderToken.empty()) {
    throw Refusal(Keys::AuthProviderInvalidToken);
  }
  if (provider->id == "legacy" && std::ranges::count(request.ProviderToken, '.') != 2) {
    throw Refusal(Keys::LegacyTransferInvalidJwtToken);
  }
  return *provider;
}

class SignIn {
 public:
  explicit SignIn(Service& service) : _service(service), _database(service.database) {
    _database.Run(R"(
      create table if not exists identities (
        id integer primary key autoincrement,
        provider text not null,
        token text not null,
        player integer not null references players on delete cascade,
        unique (provider, token)))");
  }

  /// Whoever comes for the first time gets an account.
  data::TokenResponse Enter(const data::AuthSignInRequest& request) {
    const Provider& provider = Check(request);
    std::int64_t now = _service.situation.Seconds();
    _database.Run("delete from players where deleted < ?", now - Accounts::RemovalDelayDays * 24 * 3600);
    std::optional<std::int64_t> player = provider.id == "guest" ? std::nullopt : Find(request);
    if (!player) {
      _database.AtOnce([&] {
        player = _service.accounts.Create();
        Remember(request, *player);
      });
    }
    return StartSession(*player);
  }

  data::TokenResponse Switch(const data::AuthSignInRequest& request) {
    Check(request);
    std::optional<std::int64_t> player = Find(request);
    if (!player) {
      throw Refusal(Keys::PlayerDoesNotExist);
    }
    return StartSession(*player);
  }

  data::BindWithAccountCheckResponse Bind(const Call& call, const data::AuthSignInRequest& request) {
    const Provider& provider = Check(request);
    if (!provider.otherIsBound) {
      throw Refusal(Keys::AuthProviderBindNotSupported);
    }
    if (std::optional<std::int64_t> owner = Find(request)) {
      return *owner == call.player ? data::BindWithAccountCheckResponse{.Bounded = true}
                                   : data::BindWithAccountCheckResponse{
                                         .Bounded = false, .AnotherAccount = _service.accounts.GetCard(*owner)};
    }
    if (IdOf(call.player, request.AuthProvider)) {
      throw Refusal(provider.otherIsBound);
    }
    Remember(request, call.player);
    return {.Bounded = true};
  }

  /// By what a provider knows the player.
  std::optional<std::int64_t> IdOf(std::int64_t player, const std::string& provider) {
    return _database.Find<std::int64_t>("select id from identities where player = ? and provider = ?", player,
                                        provider);
  }

 private:
  std::optional<std::int64_t> Find(const data::AuthSignInRequest& request) {
    return _database.Find<std::int64_t>("select player from identities where provider = ? and token = ?",
                                        request.AuthProvider, DigestOf(request.ProviderToken));
  }

  void Remember(const data::AuthSignInRequest& request, std::int64_t player) {
    if (request.AuthProvider != "guest") {
      _database.Run("insert into identities (provider, token, player) values (?, ?, ?)", request.AuthProvider,
                    DigestOf(request.ProviderToken), player);
    }
  }

  data::TokenResponse StartSession(std::int64_t player) {
    bool isRestored = _database.Run("update players set deleted = null where id = ? and deleted is not null", player);
    data::TokenResponse tokens = _service.sessions.Start(player);
    _service.sessions.Check(tokens.Token);  // refuses those who are banned
    tokens.AccountRestored = isRestored;
    return tokens;
  }

  Service& _service;
  Database& _database;
};

std::string TextOf(std::optional<std::int64_t> id) { return id ? std::to_string(*id) : ""; }

}  // namespace

void AddSignIn(Service& service) {
  auto signIn = std::make_shared<SignIn>(service);
  constexpr Limits ForVisitors{.isForAnybody = true, .aMinute = 30, .isForPeople = true};

  service.api.Add("POST /auth/signIn", ForVisitors,
                  [=](const Call&, const data::AuthSignInRequest& request) { return signIn->Enter(request); });
  service.api.Add("POST /auth/signInFromAnotherAccount", ForVisitors,
                  [=](const Call&, const data::AuthSignInRequest& request) { return signIn->Switch(request); });
  service.api.Add("POST /auth/refresh", {.isForAnybody = true},
                  [&](const Call&, const data::RefreshTokenRequest& old) { return service.sessions.Renew(old); });
  service.api.Add("POST /auth/bindWithAccountCheck", [=](const Call& call, const data::AuthSignInRequest& request) {
    return signIn->Bind(call, request);
  });
  service.api.Add("GET /auth/bindings", [=](const Call& call) {
    return data::PlayerProviderBindings{.VkId = signIn->IdOf(call.player, "vkid_vk"),
                                        .OkId = signIn->IdOf(call.player, "vkid_ok"),
                                        .TelegramId = signIn->IdOf(call.player, "telegram_oauth"),
                                        .GooglePlayId = TextOf(signIn->IdOf(call.player, "google_play")),
                                        .AppleId = TextOf(signIn->IdOf(call.player, "apple_oauth"))};
  });
  service.api.Add("POST /auth/deleteAccount", [&](const Call& call) {
    service.database.Run("update players set deleted = ? where id = ?", service.situation.Seconds(), call.player);
    service.sessions.EndAll(call.player);
    for (Hub* hub : service.hubs) {
      for (Client* client : hub->Find(call.player)) {
        client->peer->Close();
      }
    }
  });
}

}  // namespace service
