#include "data/configs.h"
#include "data/error_response.h"
#include "data/player.h"
#include "data/player_forbid_response.h"
#include "service_test.h"

namespace service {

namespace {

using SignInTest = ServiceTest;

std::string Error(const std::string& key) { return R"(400 {"key":")" + key + R"(","message":""})"; }

TEST_F(SignInTest, KnowsWhoHasComeBefore) {
  auto enter = [&](const char* provider, const char* providerToken) {
    return Get<data::TokenResponse>("POST /api/v1/auth/signIn", SignInBody(provider, providerToken)).PlayerId;
  };
  EXPECT_NE(enter("guest", "guest"), enter("guest", "guest"));
  for (const char* provider : {"fingerprint", "telegram_oauth", "vkid_vk"}) {
    EXPECT_EQ(enter(provider, "one"), enter(provider, "one"));
    EXPECT_NE(enter(provider, "one"), enter(provider, "other"));
  }
  EXPECT_EQ(enter("legacy", "a.b.c"), enter("legacy", "a.b.c"));

  const std::string path = "POST /api/v1/auth/signIn";
  EXPECT_EQ(Say(path, SignInBody("legacy", "abc")), Error("legacy_transfer_invalid_jwt_token"));
  EXPECT_EQ(Say(path, SignInBody("vkid_vk", "")), Error("auth_provider_invalid_token"));
  EXPECT_EQ(Say(path, SignInBody("nobody", "one")), Error("auth_provider_not_found"));
  EXPECT_EQ(Ask(path, "{").status, 400);
}

TEST_F(SignInTest, KeepsPlayersAndTheirSessions) {
  std::int64_t id = SignIn().PlayerId;
  EXPECT_EQ(Say("POST /api/v1/player/changeName?name=%D0%90%D0%BD%D1%8F%20%26%20Co"),
            Error("validation_name_wrong_characters"));
  EXPECT_EQ(Say("POST /api/v1/player/changeName?name=K%C3%A4the"), "200 ");
  EXPECT_EQ(Say("POST /api/v1/player/changeName?name=%D2%89%D2%89%D2%89"), Error("validation_name_wrong_characters"));
  EXPECT_EQ(Say("POST /api/v1/player/changeName?name=%D0%90%D0%BD%D1%8F"), "200 ");
  StartServer();
  auto player = Get<data::CurrentPlayer>("GET /api/v1/auth/player");
  EXPECT_EQ(player.Id, id);
  EXPECT_EQ(player.Name, "Аня");
}

TEST_F(SignInTest, RenewsTokens) {
  data::TokenResponse first = SignIn();
  auto renew = [&](const data::TokenResponse& old) {
    return Ask("POST /api/v1/auth/refresh",
               json::ToText(data::RefreshTokenRequest{old.Token, old.RefreshToken}, json::Plain));
  };
  auto read = [](const net::HttpAnswer& answer) {
    return *json::FromText<data::TokenResponse>(answer.body, json::RestAnswers);
  };
  data::TokenResponse lost = read(renew(first));
  data::TokenResponse second = read(renew(first));  // for the answer was lost
  data::TokenResponse third = read(renew(second));
  EXPECT_EQ(third.PlayerId, first.PlayerId);
  const std::pair<data::TokenResponse, const char*> refused[] = {
      {first, "refresh_token_not_found"},
      {lost, "refresh_token_not_found"},
      {{.Token = third.Token, .RefreshToken = "guess"}, "refresh_token_not_found"},
      {{.Token = third.Token + "A", .RefreshToken = third.RefreshToken}, "bad_jwt_token"},
      {{.Token = "", .RefreshToken = third.RefreshToken}, "bad_jwt_token"},
  };
  for (const auto& [tokens, key] : refused) {
    EXPECT_EQ(json::FromText<data::ErrorResponse>(renew(tokens).body, json::RestAnswers)->Key, key);
  }

  token = third.Token;
  EXPECT_EQ(Ask("GET /api/v1/auth/player").status, 200);
  Change(R"({"clockShift": 3700})");
  EXPECT_EQ(Say("GET /api/v1/auth/player"), "401 ");
  token = read(renew(third)).Token;
  EXPECT_EQ(Ask("GET /api/v1/auth/player").status, 200);
  token.back() = token.back() == 'A' ? 'B' : 'A';
  EXPECT_EQ(Say("GET /api/v1/auth/player"), "401 ");
}

TEST_F(SignInTest, BindsOtherAccounts) {
  std::int64_t bob = SignIn("Bob's phone").PlayerId;
  const std::string bind = "POST /api/v1/auth/bindWithAccountCheck";
  EXPECT_TRUE(Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob")).Bounded);
  EXPECT_TRUE(Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob")).Bounded);
  EXPECT_EQ(Say(bind, SignInBody("google_play", "bobby")), Error("bind_google_play_user_another_bound"));
  EXPECT_EQ(Say(bind, SignInBody("fingerprint", "bob")), Error("auth_provider_bind_not_supported"));
  auto bindings = Get<data::PlayerProviderBindings>("GET /api/v1/auth/bindings");
  EXPECT_FALSE(bindings.GooglePlayId.empty());
  EXPECT_FALSE(bindings.VkId);

  SignIn();
  auto answer = Get<data::BindWithAccountCheckResponse>(bind, SignInBody("google_play", "bob"));
  EXPECT_FALSE(answer.Bounded);
  ASSERT_TRUE(answer.AnotherAccount);
  EXPECT_EQ(answer.AnotherAccount->Id, bob);
  const std::string change = "POST /api/v1/auth/signInFromAnotherAccount";
  EXPECT_EQ(Get<data::TokenResponse>(change, SignInBody("google_play", "bob")).PlayerId, bob);
  EXPECT_EQ(Say(change, SignInBody("google_play", "nobody")), Error("player_does_not_exist"));
}

TEST_F(SignInTest, RestoresADeletedAccountForAWhile) {
  std::int64_t id = SignIn().PlayerId;
  auto forbidReason = [&] {
    net::HttpAnswer answer = Ask("GET /api/v1/auth/player");
    EXPECT_EQ(answer.status, 403);
    return json::FromText<data::PlayerForbidResponse>(answer.body, json::RestAnswers)->ForbidReason;
  };
  EXPECT_EQ(Say("POST /api/v1/auth/deleteAccount"), "200 ");
  EXPECT_EQ(forbidReason(), data::PlayerForbidReason::Deletion);
  data::TokenResponse tokens = SignIn();
  EXPECT_EQ(tokens.PlayerId, id);
  EXPECT_TRUE(tokens.AccountRestored);
  EXPECT_FALSE(SignIn().AccountRestored);

  EXPECT_EQ(Say("POST /api/v1/auth/deleteAccount"), "200 ");
  Change(R"({"clockShift": 2600000})");
  tokens = SignIn();
  EXPECT_NE(tokens.PlayerId, id);
  EXPECT_FALSE(tokens.AccountRestored);

  EXPECT_EQ(Say("POST /control/ban", R"({"playerId":)" + std::to_string(tokens.PlayerId) + R"(,"until":9999999999})"),
            "200 ");
  EXPECT_EQ(forbidReason(), data::PlayerForbidReason::Ban);
  token = SignIn("Bob's phone").Token;
  Change(R"({"outdated": {"status": "HardUpdate"}})");
  EXPECT_EQ(forbidReason(), data::PlayerForbidReason::ClientOutdated);
  EXPECT_EQ(Get<data::AppConfig>("GET /api/v1/clientConfigs/app").ClientOutdatedInfo->Status,
            data::UpdateClientStatus::HardUpdate);
}

TEST_F(SignInTest, AsksForACaptchaWhenThereIsTooMuch) {
  Change(R"({"isCaptchaNeeded": true})");
  auto enter = [&] { return Ask("POST /api/v1/auth/signIn", SignInBody("guest", "guest")); };
  net::HttpAnswer answer = enter();
  EXPECT_EQ(answer.status, 429);
  EXPECT_TRUE(answer.Header("Quarn-Captcha-SiteKey").starts_with("local-"));
  std::string page = Ask("GET /captcha").body;
  std::size_t begin = page.find("quarn://captcha-passed?captchaToken=") + 36;
  captcha = page.substr(begin, page.find('"', begin) - begin);
  EXPECT_EQ(enter().status, 200);
  EXPECT_EQ(enter().status, 429);  // it counts once
  Change(R"({"isCaptchaNeeded": false})");
  int count = 0;
  while (count < 100 && enter().status == 200) {
    ++count;
  }
  EXPECT_GT(count, 10);
  EXPECT_LT(count, 100);
}

}  // namespace

}  // namespace service
