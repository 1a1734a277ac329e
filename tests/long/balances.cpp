// Gives and takes chips and tickets at random, while the line drops and the client begins anew, and compares what the
// player sees with what the service has: balances [CHANGES]

#include <iostream>

#include "app/economy_test.h"
#include "economy/wallet/resources_reward_popup.h"
#include "engine/core/random.h"

namespace client {

namespace {

int changes = 1000;

class Balances : public EconomyTest {
 protected:
  ~Balances() override { End(); }

  void Change() {
    constexpr const char* Reasons[] = {"game_end",    "game_bet",      "daily_bonus",      "rewarded_ad",
                                       "rewarded_ad", "league_reward", "wheel_of_fortune", "change_from_dashboard"};
    bool isChips = _random.Integer(0, 3) > 0;
    std::int64_t& balance = isChips ? _chips : _tickets;
    std::int64_t amount = isChips ? _random.Integer(-1000, 2000) : _random.Integer(-5, 9);
    amount = std::max(amount, -balance);
    if (amount != 0) {
      balance += amount;
      Pay(isChips ? "Chips" : "Tickets", amount, Reasons[_random.Integer(0, std::size(Reasons))]);
    }
  }

  void Collect() {
    ResourcesRewardPopup* shown = nullptr;  // others wait behind it
    app->GetStage().Root().ForEachBelow<ResourcesRewardPopup>([&](ResourcesRewardPopup& window) {
      shown = window.GetNode().IsShown() && !window.IsLeaving() ? &window : shown;
    });
    if (shown) {
      visitor->Tap(*shown->GetNode().FindBelow("claim"));
    }
  }

  void Disturb() {
    switch (_random.Integer(0, 60)) {
      case 0:
        Control("hub", R"({"hub":"/social","method":"drop"})");
        break;
      case 1:
        Control("hub", R"({"hub":"/social","method":"hush"})");
        break;
      case 2:
        Enter();
        break;
      default:
        if (_random.Integer(0, 4) == 0) {
          Collect();
        }
    }
  }

  bool IsRight() const { return Wallet().Chips == _chips && Wallet().Tickets == _tickets; }

  Random _random;
  std::int64_t _chips = 0;
  std::int64_t _tickets = 0;
};

TEST_F(Balances, AreRightInTheEnd) {
  AppTest::Change(R"({"tableChanges":0})");
  Enter();
  _chips = Wallet().Chips;
  _tickets = Wallet().Tickets;
  for (int i = 0; i < changes; ++i) {
    Change();
    Disturb();
    if (i % 100 == 99) {
      std::cout << i + 1 << " changes: " << _chips << " chips, " << _tickets << " tickets" << std::endl;
      visitor->WaitUntil([this] {  // a silent line is noticed after 12 seconds
        Collect();
        return IsRight();
      });
      ASSERT_EQ(Wallet().Chips, _chips);
      ASSERT_EQ(Wallet().Tickets, _tickets);
    }
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  testing::InitGoogleTest(&count, arguments);
  if (count > 1) {
    client::changes = std::stoi(arguments[1]);
  }
  return RUN_ALL_TESTS();
}
