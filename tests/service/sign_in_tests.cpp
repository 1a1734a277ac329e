/*
 * Exercises sign-in, token refresh, account binding, deletion and the captcha limit through
 * requests to the service, and compares the ids, statuses and error texts that come back. Requests
 * act as the player whose token the fixture holds, so a sign-in or an assignment to token decides
 * who the next call speaks for. ConfigureService changes the service in the middle of a test, for
 * example by shifting its clock, and the steps after it depend on that change, so the order of
 * calls matters.
 */
#include "data/configs.h"
#include "data/error_response.h"
#include "data/player.h"
#include "data/player_forbid_response.h"
#include "service_test.h"

namespace service {

namespace {

using SignInServiceTest = ServiceTest;

// Builds what FetchText gives for a refused call: the status, a space and the body. One comparison
// thus pins the status 400, the key and the empty message together; a success without a body reads
// "200 ".
std::string ErrorText(const std::string& key) { return R"(400 {"key":")" + key + R"(","message":""})"; }

TEST_F(SignInServiceTest, RecognizesReturningPlayers) {
  auto signIn = [&](const char* provider, const char* providerToken) {
    return Get<data::TokenResponse>("POST /api/v1/auth/signIn", SignInBody(provider, providerToken)).PlayerId;
  };
  // A guest token identifies nobody, so the same request twice must create two players. The
  // providers below must map an equal token to the same player.
  EXPECT_NE(signIn("guest", "guest"), signIn("guest", "guest"));
  for (const char* provider : {"fingerprint", "telegram_oauth", "vkid_vk"}) {
    EXPECT_EQ(signIn(provider, "one"), signIn(provider, "one"));
    EXPECT_NE(signIn(provider, "one"), signIn(provider, "other"));
  }
  // The legacy provider takes a token of three parts joined by dots; "abc" below has no dots and
  // is refused.
  EXPECT_EQ(signIn("legacy", "a.b.c"), signIn("legacy", "a.b.c"));

  const std::string path = "POST /api/v1/auth/signIn";
  EXPECT_EQ(FetchText(path, SignInBody("legacy", "abc")), ErrorText("legacy_transfer_invalid_jwt_token"));
  EXPECT_EQ(FetchText(path, SignInBody("vkid_vk", "")), ErrorText("auth_provider_invalid_token"));
  EXPECT_EQ(FetchText(path, SignInBody("nobody", "one")), ErrorText("auth_provider_not_found"));
  // The body is cut off after the brace, so it is no valid JSON. Just the status is compared here.
  EXPECT_EQ(Fetch(path, "{").status, 400);
}

TEST_F(SignInServiceTest, KeepsPlayersAndTheirSessions) {
  std::int64_t id = SignIn().PlayerId;
  // The name decodes to "Аня & Co".
  EXPECT_EQ(FetchText("POST /api/v1/player/changeName?name=%D0%90%D0%BD%D1%8F%20%26%20Co"),
            ErrorText("validation_name_wrong_characters"));
  EXPECT_EQ(FetchText("POST /api/v1/player/changeName?name=K%C3%A4the"), "200 ");
  // Three combining marks (U+0489) without a base letter: characters outside ASCII are accepted in
  // "Käthe" above, but marks alone make no name.
  EXPECT_EQ(FetchText("POST /api/v1/player/changeName?name=%D2%89%D2%89%D2%89"),
            ErrorText("validation_name_wrong_characters"));
  // The name has 15 letters, one more than the limit.
  EXPECT_EQ(FetchText("POST /api/v1/player/changeName?name=MaximilianPower"), ErrorText("validation_name_wrong_length"))
      << "the search takes only 14 characters";
  EXPECT_EQ(FetchText("POST /api/v1/player/changeName?name=%D0%90%D0%BD%D1%8F"), "200 ");
  // Starts the server anew while the test keeps its old token. The next request succeeds only if
  // both the player and the session outlived the restart.
  StartServer();
  auto player = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
  EXPECT_EQ(player.Id, id);
  EXPECT_EQ(player.Name, "Аня");
}

TEST_F(SignInServiceTest, RefreshesTokens) {
  data::TokenResponse first = SignIn();
  auto refresh = [&](const data::TokenResponse& old) {
    return Fetch("POST /api/v1/auth/refresh",
                 json::ToText(data::RefreshTokenRequest{old.Token, old.RefreshToken}, json::Plain));
  };
  // Dereferences the parsed result unchecked, so it is for refreshes that are expected to succeed.
  auto read = [](const net::HttpResponse& response) {
    return *json::FromText<data::TokenResponse>(response.body, json::RestResponses);
  };
  data::TokenResponse lost = read(refresh(first));
  data::TokenResponse second = read(refresh(first));  // as if the first response had been lost
  // Using the second pair settles which answer reached the client. From here on both the first
  // pair and the lost one are refused, as the cases below check.
  data::TokenResponse third = read(refresh(second));
  EXPECT_EQ(third.PlayerId, first.PlayerId);
  // The first three rows have a token the service issued but a refresh token that is spent or
  // invented; the last two have a good refresh token beside a damaged or empty token. The
  // differing keys show that both halves are checked.
  const std::pair<data::TokenResponse, const char*> cases[] = {
      {first, "refresh_token_not_found"},
      {lost, "refresh_token_not_found"},
      {{.Token = third.Token, .RefreshToken = "guess"}, "refresh_token_not_found"},
      {{.Token = third.Token + "A", .RefreshToken = third.RefreshToken}, "bad_jwt_token"},
      {{.Token = "", .RefreshToken = third.RefreshToken}, "bad_jwt_token"},
  };
  for (const auto& [tokens, key] : cases) {
    EXPECT_EQ(json::FromText<data::ErrorResponse>(refresh(tokens).body, json::RestResponses)->Key, key);
  }

  token = third.Token;
  EXPECT_EQ(Fetch("GET /api/v1/auth/player").status, 200);
  // Moves the clock far enough for the token to expire, while the refresh token of the same pair
  // must still work.
  ConfigureService(R"({"clockShift": 3700})");
  EXPECT_EQ(FetchText("GET /api/v1/auth/player"), "401 ");
  token = read(refresh(third)).Token;
  EXPECT_EQ(Fetch("GET /api/v1/auth/player").status, 200);
  // Picks a letter that differs from the present last one, so the token is sure to change even if
  // it ends in A.
  token.back() = token.back() == 'A' ? 'B' : 'A';
  EXPECT_EQ(FetchText("GET /api/v1/auth/player"), "401 ");
}

TEST_F(SignInServiceTest, BindsOtherAccounts) {
  std::int64_t bob = SignIn("Bob's phone").PlayerId;
  const std::string bind = "POST /api/v1/auth/bindWithAccountCheck";
  EXPECT_TRUE(Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob")).Bounded);
  // Binding the same account again must succeed like the first time.
  EXPECT_TRUE(Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob")).Bounded);
  EXPECT_EQ(FetchText(bind, SignInBody("google_play", "bobby")), ErrorText("bind_google_play_user_another_bound"));
  EXPECT_EQ(FetchText(bind, SignInBody("fingerprint", "bob")), ErrorText("auth_provider_bind_not_supported"));
  auto bindings = Get<data::PlayerProviderBindings>("GET /api/v1/auth/bindings");
  EXPECT_FALSE(bindings.GooglePlayId.empty());
  EXPECT_FALSE(bindings.VkId);

  // Switches to another player. The account belongs to Bob by now, so the answer is no error but
  // names its owner, whom the client can then switch to.
  SignIn();
  auto response = Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob"));
  EXPECT_FALSE(response.Bounded);
  ASSERT_TRUE(response.AnotherAccount);
  EXPECT_EQ(response.AnotherAccount->Id, bob);
  const std::string change = "POST /api/v1/auth/signInFromAnotherAccount";
  EXPECT_EQ(Get<data::TokenResponse>(change, SignInBody("google_play", "bob")).PlayerId, bob);
  // Unlike signIn, this call creates no player for an unknown account.
  EXPECT_EQ(FetchText(change, SignInBody("google_play", "nobody")), ErrorText("player_does_not_exist"));
}

TEST_F(SignInServiceTest, RestoresADeletedAccountForAWhile) {
  data::TokenResponse tokens = SignIn();
  std::int64_t id = tokens.PlayerId;
  // Expects status 403 on each use, then returns the reason from the body. By default it asks for
  // the current player.
  auto forbidReason = [&](const std::string& call = "GET /api/v1/auth/player", const std::string& body = "") {
    net::HttpResponse response = Fetch(call, body);
    EXPECT_EQ(response.status, 403);
    return json::FromText<data::PlayerForbidResponse>(response.body, json::RestResponses)->ForbidReason;
  };
  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  EXPECT_EQ(forbidReason(), data::PlayerForbidReason::Deletion);
  std::string oldTokens = json::ToText(data::RefreshTokenRequest{tokens.Token, tokens.RefreshToken}, json::Plain);
  EXPECT_EQ(forbidReason("POST /api/v1/auth/refresh", oldTokens), data::PlayerForbidReason::Deletion);
  tokens = SignIn();
  EXPECT_EQ(tokens.PlayerId, id);
  EXPECT_TRUE(tokens.AccountRestored);
  // The flag belongs to the sign-in that restored the account; the next one is an ordinary
  // sign-in.
  EXPECT_FALSE(SignIn().AccountRestored);

  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  // The shift ends the time in which the account can be restored, so the same device gets a new
  // player.
  ConfigureService(R"({"clockShift": 2600000})");
  tokens = SignIn();
  EXPECT_NE(tokens.PlayerId, id);
  EXPECT_FALSE(tokens.AccountRestored);

  EXPECT_EQ(
      FetchText("POST /control/ban", R"({"playerId":)" + std::to_string(tokens.PlayerId) + R"(,"until":9999999999})"),
      "200 ");
  EXPECT_EQ(forbidReason(), data::PlayerForbidReason::Ban);
  // This player is neither deleted nor banned, so the next refusal can come only from the outdated
  // client.
  token = SignIn("Bob's phone").Token;
  ConfigureService(R"({"outdated": {"status": "HardUpdate"}})");
  EXPECT_EQ(forbidReason(), data::PlayerForbidReason::ClientOutdated);
  // The configuration stays readable for an outdated client, which can learn from it that it must
  // update.
  EXPECT_EQ(Get<data::AppConfig>("GET /api/v1/clientConfigs/app").ClientOutdatedInfo->Status,
            data::UpdateClientStatus::HardUpdate);
}

TEST_F(SignInServiceTest, AnExpiredAccountBlocksNoProvider) {
  const std::string bind = "POST /api/v1/auth/bindWithAccountCheck";
  // The lifetime exceeds the clock shift of 2600000 below, so the second player's token is still
  // valid after it.
  ConfigureService(R"({"tokenLifetime": 9999999})");
  SignIn("Bob's phone");
  EXPECT_TRUE(Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob")).Bounded);
  EXPECT_EQ(FetchText("POST /api/v1/auth/deleteAccount"), "200 ");
  SignIn();
  ConfigureService(R"({"clockShift": 2600000})");
  // Before the shift this account belonged to the deleted player. Once that player is past
  // restoring, someone else can bind it.
  EXPECT_TRUE(Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob")).Bounded);
}

TEST_F(SignInServiceTest, RequiresACaptchaAfterTooManyCalls) {
  ConfigureService(R"({"isCaptchaNeeded": true})");
  auto signIn = [&] { return Fetch("POST /api/v1/auth/signIn", SignInBody("guest", "guest")); };
  net::HttpResponse response = signIn();
  EXPECT_EQ(response.status, 429);
  EXPECT_TRUE(response.Header("Quarn-Captcha-SiteKey").starts_with("local-"));
  std::string page = Fetch("GET /captcha").body;
  // The prefix is 36 characters long, so begin is the first character of the proof, which runs up
  // to the closing quote. Requests after the assignment to captcha carry it.
  std::size_t begin = page.find("quarn://captcha-passed?captchaToken=") + 36;
  captcha = page.substr(begin, page.find('"', begin) - begin);
  EXPECT_EQ(signIn().status, 200);
  EXPECT_EQ(signIn().status, 429);  // the proof is valid only once
  ConfigureService(R"({"isCaptchaNeeded": false})");
  int count = 0;
  // The bound of 100 ends the loop even if the service sets no limit, and the last check then
  // fails. Between 11 and 99 sign-ins must pass before the first refusal.
  while (count < 100 && signIn().status == 200) {
    ++count;
  }
  EXPECT_GT(count, 10);
  EXPECT_LT(count, 100);
}

}  // namespace

}  // namespace service
