/*
 * Gives each test a service and a client that calls it over HTTP. Fetch, FetchText, Get and SignIn
 * all pass through Send, which reads address, token, captcha and game at the time of the call, so
 * a test changes later requests by assigning to these fields. Get also expects status 200 and
 * parses the JSON answer.
 */
#pragma once

#include "data/sign_in.h"
#include "engine/net/hub.h"
#include "one_thread_test.h"
#include "service/service.h"
#include "temporary_folder.h"

namespace service {

/// Sends requests to a service, like the client.
class ServiceTest : public OneThreadTest {
 protected:
  ServiceTest() {
    StartServer();
    scope =
        core::Scope::Create("test", [this](core::Scope& scope) { network.Register(scope, {.timeoutSeconds = 20}); });
  }

  // Can be called again to restart the service: the folder stays, while the address is read anew
  // because the port may differ. Without the reset, MakeRoutes would run while the old server
  // still exists, as arguments are evaluated before emplace destroys it.
  void StartServer(std::uint16_t port = 0) {
    server.reset();
    server.emplace(network, MakeRoutes(folder, true), port);
    address = server->Url("");
  }

  /// Example: Fetch("POST /api/v1/auth/signIn", body)
  net::HttpResponse Fetch(const std::string& call, const std::string& body = "") {
    return Await(Send(call, body.empty() ? std::nullopt : std::optional(net::HttpContent{body})));
  }

  core::Task<net::HttpResponse> Send(const std::string& call, std::optional<net::HttpContent> content) {
    // "POST /a" is split at the first space into the method "POST" and the path "/a", so the call
    // must contain one.
    std::size_t path = call.find(' ');
    net::HttpRequest request{.url = address + call.substr(path + 1), .method = call.substr(0, path)};
    request.headers = {{"Quarn-Fingerprint", "device"}, {"Quarn-Captcha", captcha}, {"Tarsel-Game-Type", game}};
    if (!token.empty()) {
      request.headers.emplace_back("Authorization", "Bearer " + token);
    }
    request.content = std::move(content);
    return scope->Get<net::HttpClient>().Send(std::move(request));
  }

  /// Returns the status and the body, separated by a space.
  std::string FetchText(const std::string& call, const std::string& body = "") {
    net::HttpResponse response = Fetch(call, body);
    return std::to_string(response.status) + ' ' + response.body;
  }

  template <class T>
  T Get(const std::string& call, const std::string& body = "") {
    return Read<T>(Fetch(call, body));
  }

  template <class T>
  static T Read(const net::HttpResponse& response) {
    EXPECT_EQ(response.status, 200) << response.body;
    auto result = json::FromText<T>(response.body, json::RestResponses);
    EXPECT_TRUE(result) << result.error;
    return *result;
  }

  static std::string SignInBody(const std::string& provider, const std::string& providerToken) {
    return json::ToText(data::AuthSignInRequest{provider, providerToken}, json::RestRequests);
  }

  /// Signs in. All later requests are sent as this player.
  data::TokenResponse SignIn(const std::string& device = "Ann's phone") {
    // Otherwise Send would add the previous player's token to the sign-in request.
    token.clear();
    auto tokens = Get<data::TokenResponse>("POST /api/v1/auth/signIn", SignInBody("fingerprint", device));
    token = tokens.Token;
    return tokens;
  }

  void ConfigureService(const std::string& settings) {
    // FetchText puts a space after the status even if the body is empty.
    EXPECT_EQ(FetchText("POST /control/situation", settings), "200 ");
  }

  // Declared before the server, so that it is destroyed after it.
  TemporaryFolder folder;
  std::optional<net::TestServer> server;
  std::string address;
  std::string token;
  std::string captcha;
  std::string game = "Quarn";
};

}  // namespace service
