// How to use engine/net: a service that loads data with a request, and receives changes from a hub.

#include <iostream>
#include <thread>

#include "engine/net/hub.h"
#include "engine/net/network.h"
#include "service/server.h"

using namespace net;

struct Wallet {
  int Chips = 0;

  JSON(Chips)
};

class WalletService : public core::Service {
 public:
  explicit WalletService(std::string server) : _server(std::move(server)) {}

 private:
  void OnStart() override {
    _hub = &_scope->Make<HubConnection>(HubSettings{.url = _server + "/social"});
    _hub->On("Player_Wallet_Update", this, &WalletService::Show);  // called by the server
    Start(Load());
  }

  core::Task<> Load() {
    HttpResponse response = co_await _http->Send({.url = _server + "/wallet"});
    if (response.status == 200) {
      Show(*json::FromText<Wallet>(response.body, json::RestResponses));
    }
    if (std::string error = co_await _hub->Start(); !error.empty()) {
      std::cout << "Can't connect to the hub: " << error << '\n';
      co_return;
    }
    // Calls a method of the server, and waits for the result or an error.
    auto bonus = co_await _hub->Invoke<int>("ClaimBonus", "daily");
    std::cout << (bonus ? "bonus: " + std::to_string(*bonus) : bonus.error) << '\n';
  }

  void Show(const Wallet& wallet) { std::cout << "chips: " << wallet.Chips << '\n'; }

  std::string _server;
  core::Inject<core::Scope> _scope;
  core::Inject<HttpClient> _http;
  core::WeakRef<HubConnection> _hub;
};

/// The server's side of the hub: returns a result to the client, and then calls one of its methods.
void GiveBonus(const std::shared_ptr<HubPeer>& player, const HubMessage& message) {
  if (message.Target == "ClaimBonus") {
    player->SendResult(message, 500);
    player->Call("Player_Wallet_Update", Wallet{1500});
  }
}

int main() {
  Identity identity = MakeIdentity();
  Server server({.handlers = {{"/wallet", [](const HttpRequest&) { return Reply{.body = R"({"chips": 1000})"}; }}},
                 .hubs = {{"/social", {.onMessage = GiveBonus}}}},
                identity);
  SelfSignedServer trusted{"localhost", identity.certificate};  // needed because the certificate is self-signed
  core::Loop loop;
  auto game = core::Scope::Create("game", [&](core::Scope& game) {
    RegisterNetwork(game, {.selfSignedServer = trusted});
    game.Singleton<WalletService>(server.Url(""));
  });
  for (int frame = 0; frame < 30; ++frame) {
    loop.Step(1 / 60.0);
    std::this_thread::sleep_for(std::chrono::milliseconds(16));
  }
}
