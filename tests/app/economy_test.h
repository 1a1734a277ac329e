/*
 * Starts the client, remembers a node of the lobby and uses its scope to reach services, while
 * balances are changed from the service's side through control commands.
 */
#pragma once

#include "app_test.h"
#include "services/player/player_profile_service.h"

namespace client {

/// Base class of tests that change the balances of a player in the lobby.
class EconomyTest : public AppTest {
 protected:
  // Must run before Get() and Wallet(), which dereference the node stored here. That node has to
  // stay alive as long as they are used.
  void Enter(const Scope::Installer& phone = {}) {
    Start(phone).WaitFor("·");
    _lobbyNode = &driver->Find("·");
  }

  template <class T>
  T& Get() const {
    return _lobbyNode->GetScope()->Get<T>();
  }

  const data::PlayerWallet& Wallet() const { return Get<PlayerProfileService>().PlayerProfile().Wallet; }

  void ChangeBalance(const std::string& currency, std::int64_t amount, const std::string& reason) {
    Control("pay", R"({"playerId":100001,"currency":")" + currency + R"(","amount":)" + std::to_string(amount) +
                       R"(,"reason":")" + reason + "\"}");
    driver->Wait(0.1);
  }

  void WaitUntil(const std::function<bool()>& isDone) { EXPECT_TRUE(driver->WaitUntil(isDone)); }

 private:
  Node* _lobbyNode = nullptr;
};

}  // namespace client
