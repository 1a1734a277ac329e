// Changes the player's chips and tickets at random while connections drop and the client restarts. Compares the
// balances of client and service. Usage: balances [CHANGES]

#include <iostream>

#include "app/economy_test.h"
#include "economy/wallet/resources_reward_popup.h"
#include "engine/core/random.h"

namespace client {

namespace {

int changeCount = 1000;

class Balances : public EconomyTest {
 protected:
  ~Balances() override { End(); }

  void ApplyRandomChange() {
    constexpr const char* Reasons[] = {"game_end",    "game_bet",      "daily_bonus",      "rewarded_ad",
                                       "rewarded_ad", "league_reward", "wheel_of_fortune", "change_from_dashboard"};
    // The upper bound of Integer is exclusive, as the index into Reasons relies on, so two changes
    // in three are for chips.
    bool isChips = _random.Integer(0, 3) > 0;
    std::int64_t& balance = isChips ? _chips : _tickets;
    std::int64_t amount = isChips ? _random.Integer(-1000, 2000) : _random.Integer(-5, 9);
    // A debit takes at most what is there, which keeps the expected balance from falling below
    // zero. With 300 chips, -1000 becomes -300; with none it becomes 0 and no change is sent.
    amount = std::max(amount, -balance);
    if (amount != 0) {
      balance += amount;
      ChangeBalance(isChips ? "Chips" : "Tickets", amount, Reasons[_random.Integer(0, std::size(Reasons))]);
    }
  }

  void ClaimReward() {
    ResourcesRewardPopup* visiblePopup = nullptr;  // other popups are queued behind it
    app->GetStage().Root().ForEachInTree<ResourcesRewardPopup>([&](ResourcesRewardPopup& popup) {
      // The last popup in the tree that is shown and not closing wins, so one that is on its way
      // out isn't tapped again.
      visiblePopup = popup.GetNode().IsShown() && !popup.IsClosing() ? &popup : visiblePopup;
    });
    if (visiblePopup) {
      driver->Tap(*visiblePopup->GetNode().FindInTree("claim"));
    }
  }

  void TriggerRandomEvent() {
    // Draws 0 to 59: each of the three events has a chance of 1 in 60, and a quarter of the other
    // draws claim a reward. None of them touches the expected balances.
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
          ClaimReward();
        }
    }
  }

  bool AreBalancesCorrect() const { return Wallet().Chips == _chips && Wallet().Tickets == _tickets; }

  Random _random;
  std::int64_t _chips = 0;
  std::int64_t _tickets = 0;
};

TEST_F(Balances, MatchTheService) {
  AppTest::ConfigureService(R"({"tableChanges":0})");
  Enter();
  // Has to follow Enter: the wallet's content at this point is the base to which later changes are
  // added.
  _chips = Wallet().Chips;
  _tickets = Wallet().Tickets;
  for (int i = 0; i < changeCount; ++i) {
    ApplyRandomChange();
    TriggerRandomEvent();
    if (i % 100 == 99) {
      std::cout << i + 1 << " changes: " << _chips << " chips, " << _tickets << " tickets" << std::endl;
      driver->WaitUntil([this] {  // a silent connection is detected after 12 seconds
        ClaimReward();
        return AreBalancesCorrect();
      });
      // Unlike the condition above, these print both numbers when they differ.
      ASSERT_EQ(Wallet().Chips, _chips);
      ASSERT_EQ(Wallet().Tickets, _tickets);
    }
  }
}

}  // namespace

}  // namespace client

int main(int count, char** arguments) {
  // Comes first because GoogleTest removes its own flags from the arguments, which leaves the
  // number of changes at index 1.
  testing::InitGoogleTest(&count, arguments);
  if (count > 1) {
    client::changeCount = std::stoi(arguments[1]);
  }
  return RUN_ALL_TESTS();
}
