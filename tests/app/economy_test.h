#pragma once

#include "app_test.h"
#include "services/player/player_profile_service.h"

namespace client {

/// A player in the lobby, to whom the service can give something.
class EconomyTest : public AppTest {
 protected:
  void Enter(const Scope::Installer& phone = {}) {
    Start(phone).WaitFor("·");
    _inLobby = &visitor->Find("·");
  }

  template <class T>
  T& Get() const {
    return _inLobby->Home()->Get<T>();
  }

  const data::PlayerWallet& Wallet() const { return Get<PlayerProfileService>().PlayerProfile().Wallet; }

  void Pay(const std::string& currency, std::int64_t amount, const std::string& reason) {
    Control("pay", R"({"playerId":100001,"currency":")" + currency + R"(","amount":)" + std::to_string(amount) +
                       R"(,"reason":")" + reason + "\"}");
    visitor->Wait(0.1);
  }

  void WaitUntil(const std::function<bool()>& isDone) { EXPECT_TRUE(visitor->WaitUntil(isDone)); }

 private:
  Node* _inLobby = nullptr;
};

}  // namespace client
