/*
 * Drives the running client to check how wallet updates reach the balance, the reward popups and
 * the flying coins. Balance changes go either through the service or, by a raw hub message, past
 * it, which lets a test make the client and the service disagree. The steps within a test depend
 * on each other, as balances, queued popups and flying coins carry over from one step to the next.
 */
#include "economy/wallet/currency_particles_popup.h"
#include "economy/wallet/resources_reward_popup.h"
#include "economy_test.h"
#include "lobby/chips_widget.h"

namespace client {

namespace {

class WalletTest : public EconomyTest {
 protected:
  void SetUp() override { Enter(); }

  /// Sends a wallet update that may differ from the balances in the service.
  void SendWalletUpdate(const std::string& resources, const std::string& reason) {
    // Both arguments are pasted into the JSON unescaped. `resources` holds zero or more
    // comma-separated objects, so an empty string gives an empty list.
    Control("hub", R"({"hub":"/social","method":"Player_Wallet_Update","arguments":[{"reason":")" + reason +
                       R"(","updatedResources":[)" + resources + "]}]}");
    driver->Wait(0.1);
  }
};

TEST_F(WalletTest, ShowsReceivedChipsAndTickets) {
  std::int64_t chips = Wallet().Chips;
  ChangeBalance("Chips", 1500, "daily_bonus");
  EXPECT_EQ(Wallet().Chips, chips + 1500);
  const Text& balanceText = *app->GetStage().Find<ChipsWidget>()->GetNode().FindInTree("amount")->Find<Text>();
  EXPECT_EQ(balanceText.GetText(), "5 000");  // unchanged until the coins land
  driver->WaitFor("+1 500");
  driver->Wait(0.5);
  driver->SaveScreenshot("pictures/flying-chips.png");
  driver->Wait(3);
  EXPECT_FALSE(driver->IsVisible("+1 500"));
  EXPECT_EQ(balanceText.GetText(), "6 500");

  std::int64_t tickets = Wallet().Tickets;
  // Two rewards now wait for their popups, and neither shows in the balance yet.
  ChangeBalance("Tickets", 3, "rewarded_ad");
  ChangeBalance("Chips", 500, "rewarded_ad");
  EXPECT_EQ(Wallet().Chips, chips + 1500);  // unchanged until the popup closes
  EXPECT_EQ(Wallet().Tickets, tickets);
  // The bet reveals the held chips, 1500 + 500 - 100 = 1900, while the tickets stay held until
  // their own popup closes.
  ChangeBalance("Chips", -100, "game_bet");
  EXPECT_EQ(Wallet().Chips, chips + 1900);
  driver->Wait(6);  // the client reloads the balances in the meantime
  EXPECT_EQ(Wallet().Tickets, tickets);
  driver->SaveScreenshot("pictures/reward.png");
  driver->Tap(driver->Find("Collect"));
  driver->WaitFor("+3");
  EXPECT_EQ(Wallet().Tickets, tickets + 3);
  driver->Wait(1);
  const auto* coins = app->GetStage().Find<CurrencyParticlesPopup>();
  const Node& nextPopup = app->GetStage().Find<ResourcesRewardPopup>()->GetNode();
  EXPECT_GT(coins->GetNode().Index(), nextPopup.Index()) << "the next popup must not cover the coins";
  EXPECT_LT(coins->Layer(), ScreenLayer::WaitingScreen) << "the waiting screen must cover the coins";
  driver->WaitFor("Collect");
  driver->Tap(driver->Find("Collect"));
  driver->WaitFor("+500");
  // The total stays at 1900 because the bet already revealed these 500 chips; adding them again on
  // collection would give 2400.
  EXPECT_EQ(Wallet().Chips, chips + 1900);

  SendWalletUpdate("", "rewarded_ad");  // shows nothing and does not block the next update
  SendWalletUpdate(R"({"currency":"LeaguePoints","newValue":5,"changeValue":5})", "league_rating_offer_reward");
  driver->WaitFor("Collect");
  // Listening starts just before the tap, so the coin popups of earlier rewards are not in the
  // log.
  std::string log;
  LogListener listener([&](LogLevel, std::string_view line) { log += line; });
  driver->Tap(driver->Find("Collect"));
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("+5"));
  EXPECT_EQ(log.find("Push popup: CurrencyParticlesPopup"), std::string::npos) << "the balance has no league points";
  ChangeBalance("Chips", 7, "bankrupt_offer_reward");
  driver->WaitFor("+7");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(0.1);
  EXPECT_TRUE(driver->IsVisible("Leaving?")) << "flying coins must not block the Back key";
}

TEST_F(WalletTest, ReloadsAfterAMissedUpdate) {
  std::int64_t chips = Wallet().Chips;
  // A balance of 70 after a change of 10 implies 60 before it, which is not what the client had.
  // The new value is still taken at once.
  SendWalletUpdate(R"({"currency":"Chips","newValue":70,"changeValue":10})", "game_end");
  EXPECT_EQ(Wallet().Chips, 70);
  SendWalletUpdate(R"({"currency":"Chips","newValue":30,"changeValue":10})", "game_end");
  EXPECT_EQ(Wallet().Chips, 30);
  // The service never stored 70 or 30, so only a reload can bring `chips` back, even with failing
  // requests in between.
  ConfigureService(R"({"faults":[{"path":"/api/v1/auth/player","status":500,"times":2}]})");
  WaitUntil([&] { return Wallet().Chips == chips; });
}

/// The player also wins points in games, which changes no balance.
TEST_F(WalletTest, LeaguePointsAreNeverAMissedUpdate) {
  auto& social = Get<SocialSocketActions>();
  WaitForResync(social);
  // Shared with the handler, which stays subscribed after this function returns.
  auto hasResynced = std::make_shared<bool>();
  social.ResyncNeeded.Add(&social, [hasResynced] { *hasResynced = true; });
  SendWalletUpdate(R"({"currency":"LeaguePoints","newValue":50,"changeValue":50})", "league_rating_offer_reward");
  // A change of 10 up to 90 implies 80 before it, not the 50 just sent. For chips such a gap would
  // mean a missed update.
  SendWalletUpdate(R"({"currency":"LeaguePoints","newValue":90,"changeValue":10})", "league_rating_offer_reward");
  driver->Wait(6);
  EXPECT_FALSE(*hasResynced);
}

}  // namespace

}  // namespace client
