#include "economy/wallet/currency_particles_popup.h"
#include "economy/wallet/resources_reward_popup.h"
#include "economy_test.h"
#include "lobby/chips_widget.h"

namespace client {

namespace {

class WalletTest : public EconomyTest {
 protected:
  void SetUp() override { Enter(); }

  /// What the server says, which need not be true.
  void Say(const std::string& resources, const std::string& reason) {
    Control("hub", R"({"hub":"/social","method":"Player_Wallet_Update","arguments":[{"reason":")" + reason +
                       R"(","updatedResources":[)" + resources + "]}]}");
    visitor->Wait(0.1);
  }
};

TEST_F(WalletTest, ShowsWhatThePlayerHasGot) {
  std::int64_t chips = Wallet().Chips;
  Pay("Chips", 1500, "daily_bonus");
  EXPECT_EQ(Wallet().Chips, chips + 1500);
  const Text& shown = *app->GetStage().Find<ChipsWidget>()->GetNode().FindBelow("amount")->Find<Text>();
  EXPECT_EQ(shown.GetText(), "5 000");  // until the coins land
  visitor->WaitFor("+1 500");
  visitor->Wait(0.5);
  visitor->SavePicture("pictures/flying-chips.png");
  visitor->Wait(3);
  EXPECT_FALSE(visitor->Sees("+1 500"));
  EXPECT_EQ(shown.GetText(), "6 500");

  std::int64_t tickets = Wallet().Tickets;
  Pay("Tickets", 3, "rewarded_ad");
  Pay("Chips", 500, "rewarded_ad");
  EXPECT_EQ(Wallet().Chips, chips + 1500);  // until the window closes
  EXPECT_EQ(Wallet().Tickets, tickets);
  Pay("Chips", -100, "game_bet");
  EXPECT_EQ(Wallet().Chips, chips + 1900);
  visitor->Wait(6);  // in which the balances are asked for
  EXPECT_EQ(Wallet().Tickets, tickets);
  visitor->SavePicture("pictures/reward.png");
  visitor->Tap(visitor->Find("Collect"));
  visitor->WaitFor("+3");
  EXPECT_EQ(Wallet().Tickets, tickets + 3);
  visitor->Wait(1);
  const auto* coins = app->GetStage().Find<CurrencyParticlesPopup>();
  const Node& next = app->GetStage().Find<ResourcesRewardPopup>()->GetNode();
  EXPECT_GT(coins->GetNode().Index(), next.Index()) << "the next window covers no coins";
  EXPECT_LT(coins->Layer(), ScreenLayer::WaitingScreen) << "but on the way to a table nothing flies";
  visitor->WaitFor("Collect");
  visitor->Tap(visitor->Find("Collect"));
  visitor->WaitFor("+500");
  EXPECT_EQ(Wallet().Chips, chips + 1900);

  Say("", "rewarded_ad");  // shows nothing, and holds nothing up
  Say(R"({"currency":"LeaguePoints","newValue":5,"changeValue":5})", "league_rating_offer_reward");
  visitor->WaitFor("Collect");
  visitor->Tap(visitor->Find("Collect"));
  visitor->Wait(1);
  EXPECT_FALSE(visitor->Sees("+5"));
  Pay("Chips", 7, "bankrupt_offer_reward");
  visitor->WaitFor("+7");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(0.1);
  EXPECT_TRUE(visitor->Sees("Leaving?")) << "as coins that fly are in nobody's way";
}

TEST_F(WalletTest, AsksWhenSomethingHasNotBeenTold) {
  std::int64_t chips = Wallet().Chips;
  Say(R"({"currency":"Chips","newValue":70,"changeValue":10})", "game_end");
  EXPECT_EQ(Wallet().Chips, 70);
  Say(R"({"currency":"Chips","newValue":30,"changeValue":10})", "game_end");
  EXPECT_EQ(Wallet().Chips, 30);
  Change(R"({"faults":[{"path":"/api/v1/auth/player","status":500,"times":2}]})");
  WaitUntil([&] { return Wallet().Chips == chips; });
}

}  // namespace

}  // namespace client
