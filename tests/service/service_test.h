#pragma once

#include "data/sign_in.h"
#include "service/service.h"
#include "temporary_folder.h"
#include "tests/engine/net/net_test.h"

namespace service {

/// Talks to a service as the client does.
class ServiceTest : public net::NetTest {
 protected:
  ServiceTest() {
    StartServer();
    scope = core::Scope::Create("test", [this](core::Scope& scope) {
      scope.Singleton<net::HttpClient>(net::HttpSettings{.timeout = 20, .trusted = trusted});
      scope.Singleton<net::HubThread>(trusted);
    });
  }

  void StartServer() {
    server.reset();
    server.emplace(MakeRoutes(folder, true), identity);
    address = server->Url("");
  }

  /// Ask("POST /api/v1/auth/signIn", body)
  net::HttpAnswer Ask(const std::string& call, const std::string& body = "") {
    return Await(Send(call, body.empty() ? std::nullopt : std::optional(net::HttpContent{body})));
  }

  core::Task<net::HttpAnswer> Send(const std::string& call, std::optional<net::HttpContent> content) {
    std::size_t path = call.find(' ');
    net::HttpRequest request{.url = address + call.substr(path + 1), .method = call.substr(0, path)};
    request.headers = {{"Quarn-Fingerprint", "device"}, {"Quarn-Captcha", captcha}, {"Tarsel-Game-Type", game}};
    if (!token.empty()) {
      request.headers.emplace_back("Authorization", "Bearer " + token);
    }
    request.content = std::move(content);
    return scope->Get<net::HttpClient>().Send(std::move(request));
  }

  /// The status of the answer and what it says.
  std::string Say(const std::string& call, const std::string& body = "") {
    net::HttpAnswer answer = Ask(call, body);
    return std::to_string(answer.status) + ' ' + answer.body;
  }

  template <class T>
  T Get(const std::string& call, const std::string& body = "") {
    return Read<T>(Ask(call, body));
  }

  template <class T>
  static T Read(const net::HttpAnswer& answer) {
    EXPECT_EQ(answer.status, 200) << answer.body;
    auto result = json::FromText<T>(answer.body, json::RestAnswers);
    EXPECT_TRUE(result) << result.error;
    return *result;
  }

  static std::string SignInBody(const std::string& provider, const std::string& providerToken) {
    return json::ToText(data::AuthSignInRequest{provider, providerToken}, json::RestBodies);
  }

  /// From then on all calls are those of this player.
  data::TokenResponse SignIn(const std::string& device = "Ann's phone") {
    token.clear();
    auto tokens = Get<data::TokenResponse>("POST /api/v1/auth/signIn", SignInBody("fingerprint", device));
    token = tokens.Token;
    return tokens;
  }

  void Change(const std::string& situation) { EXPECT_EQ(Say("POST /control/situation", situation), "200 "); }

  TemporaryFolder folder;
  std::optional<net::Server> server;
  std::string address;
  std::string token;
  std::string captcha;
  std::string game = "Quarn";
};

}  // namespace service
