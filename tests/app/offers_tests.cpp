/*
 * Plays the lobby's offers through the real client UI against a service whose answers the tests
 * shape with ConfigureService. A test typically sets offers, faults or the clock, calls Enter,
 * taps through popups, and then compares the wallet, the loaded offers or the visible text.
 * OffersTest adds the shared helpers, which read handlers from OffersService and components from
 * the stage. Configuring the service changes nothing in a running client until it loads again, so
 * the order of ConfigureService, Enter and the reloads decides what a test proves. Time exists
 * twice: clockShift moves the service, and TimeService moves the client.
 */
#include "app/offer_driver.h"
#include "competitions/leagues/league_reel_popup.h"
#include "economy/ads/advertising_service.h"
#include "economy/ads/test_ad.h"
#include "economy/wallet/resources_reward_popup.h"
#include "economy_test.h"
#include "fake_file_picker.h"
#include "game/screens/game_readiness_kick_popup.h"
#include "net/hubs/social_socket_actions.h"
#include "net/rest/methods/offers_server_methods.h"
#include "net/rest/server_methods.h"
#include "offers/bankrupt_offer_popup.h"
#include "offers/daily_bonus_popup.h"
#include "offers/league_rating_multiplier_offer_popup.h"
#include "offers/league_rating_offer_popup.h"
#include "offers/lifetime_offer_popup.h"
#include "offers/name_and_avatar_offer_popup.h"
#include "offers/name_and_avatar_offer_widget.h"
#include "offers/offers_service.h"
#include "offers/rewarded_offer_popup.h"
#include "offers/tournaments_offer_popup.h"
#include "offers/vip_offer_popup.h"
#include "offers/welcome_back_offer_popup.h"
#include "offers/wheel_of_fortune_popup.h"
#include "profile/dialogs/change_name_dialog.h"
#include "profile/photos/image_cropper.h"
#include "room/last_game_data_keeper.h"
#include "runtime/time_service.h"
#include "ui/widgets/currency_widgets.h"
#include "ui/widgets/quarn_mobile_input.h"
#include "util/text_helper.h"

namespace client {

namespace {

// The helpers hand out pointers and references into the live stage, so a result is only usable
// while its popup is open. Tests that watch a popup disappear either search again or hold a
// WeakRef.
class OffersTest : public EconomyTest {
 protected:
  // Gives null if the stage has no such component. Tests rely on this to wait for a popup to open
  // or to go away, and dereference the result only after they have waited for it.
  template <class T>
  T* Find() {
    return app->GetStage().Find<T>();
  }

  /// Taps the last button with this name, because earlier cards may have buttons with the same name.
  void TapIn(const Component& view, std::string_view name) {
    // Callers must make sure that the view contains a button with this name, since there is no
    // fallback for a missing one.
    const Node* found = nullptr;
    view.GetNode().ForEachInTree<Button>([&](Button& button) {
      if (button.GetNode().Name() == name) {
        found = &button.GetNode();
      }
    });
    driver->Tap(*found);
  }

  void ClaimOffer(const std::string& name) { OfferDriver(*app, *driver).Claim(name); }

  // The cast is unchecked, so Response must be the type that belongs to this offer name. The offer
  // must also have been loaded, because a handler has none before that or after the service has
  // withdrawn it.
  template <class Response>
  const Response& GetOffer(const std::string& name) {
    return static_cast<const Response&>(*Get<OffersService>().FindHandler(name)->Offer());
  }

  template <class Popup>
  Popup& WaitForPopup(const std::string& screenshotName) {
    WaitUntil([&] { return Find<Popup>(); });
    driver->Wait(1);
    driver->SaveScreenshot("pictures/" + screenshotName + ".png");
    // Searches again instead of keeping the first result, because the popup may have closed during
    // the second of waiting. The exception then names the screenshot, which tells apart several
    // waits for the same popup type.
    auto* popup = Find<Popup>();
    return popup ? *popup : throw std::runtime_error("no popup to capture for the screenshot " + screenshotName);
  }

  // Uses one reward both as the prize of the next spin and as the only entry on the wheel, so a
  // visible number tells which configuration the client has loaded. OfferWheel("Click", "777")
  // offers 777 chips for the first of three spins. The amount is text because it is pasted into
  // the JSON.
  void OfferWheel(const std::string& claimType, const std::string& amount) {
    std::string reward = R"({"currency":"Chips","amount":)" + amount + "}";
    ConfigureService(R"({"offers":{"wheelOfFortune":{"canClaim":true,"totalChargesAvailable":3,"availableChargeIndex":0,
               "claimType":")" +
                     claimType + R"(","reward":)" + reward + R"(,"wheelRewards":[)" + reward + "]}}}");
  }

  /// Shows all popups that open after a game.
  void SimulateReturnFromTable() {
    // The end of the game must be recorded before the preload, since the offers are meant to be
    // requested as those of a player who has just left a table.
    Get<LastGameDataKeeper>().UpdateLastGameEnd(Get<TimeService>().ServerTimestampSeconds());
    auto load = Get<OffersService>().PreloadOffers();
    WaitUntil([&] { return load.IsDone(); });
    // Only the preload is awaited. The cycle goes on after this method returns, so callers have to
    // wait for its popups themselves.
    core::Start(Get<OffersService>().StartOffersCycle());
  }

  void LoadOffers() {
    auto load = Get<OffersService>().UpdateOffers();
    WaitUntil([&] { return load.IsDone(); });
  }

  // Reloads first, so that the answer reflects what the service has recorded about popups shown so
  // far, not the state from before them. The handler must exist.
  bool NeedsPopup(const std::string& name) {
    LoadOffers();
    return Get<OffersService>().FindHandler(name)->IsPopupNeeded();
  }
};

// Enters three times, one day apart, and goes through the daily bonus and then the wheel each
// time. The bonus has to grow from 100 to 200 to 300 chips.
TEST_F(OffersTest, PayRewardsEachDay) {
  constexpr int Chips[] = {100, 200, 300};
  for (int day = 0; day < 3; ++day) {
    SCOPED_TRACE("day " + std::to_string(day + 1));
    // The shift is always counted from the fixture's own clockShift, which stays unchanged here.
    // The rounds therefore lie 0, 1 and 2 days after it, and don't add up to 0, 1 and 3.
    ConfigureService(R"({"tokenLifetime":100000000,"doOffersComeUp":true,"offerPause":0,"clockShift":)" +
                     std::to_string(clockShift + day * Day) + "}");
    Enter();
    data::PlayerWallet before = Wallet();
    WaitUntil([&] { return Find<DailyBonusPopup>(); });
    driver->Wait(1);
    driver->SaveScreenshot("pictures/daily-bonus-" + std::to_string(day + 1) + ".png");
    TapIn(*Find<DailyBonusPopup>(), "claim");
    // If both taps counted, the exact check of the balance below would fail: on the first day it
    // may rise by 100 chips, not by 200.
    TapIn(*Find<DailyBonusPopup>(), "claim");  // taps twice
    // Watches both currencies, so that a payment in the wrong one also ends the wait and is then
    // reported by the two checks below.
    WaitUntil([&] { return Wallet().Chips != before.Chips || Wallet().Tickets != before.Tickets; });
    WaitUntil([&] { return !Find<DailyBonusPopup>(); });
    EXPECT_EQ(Wallet().Chips, before.Chips + Chips[day]);
    EXPECT_EQ(Wallet().Tickets, before.Tickets);

    WaitUntil([&] { return Find<WheelOfFortunePopup>(); });
    driver->Wait(1);
    driver->SaveScreenshot("pictures/wheel.png");
    before = Wallet();
    // Copied before the spin, because the loaded offer moves on to the next spin's prize once this
    // one is claimed.
    data::MultipliedResource reward = GetOffer<data::WheelOfFortuneOfferResponse>("wheelOfFortune").Reward;
    TapIn(*Find<WheelOfFortunePopup>(), "claim");
    driver->Wait(3);
    driver->SaveScreenshot("pictures/wheel-spinning.png");
    WaitUntil([&] { return Wallet().Chips != before.Chips || Wallet().Tickets != before.Tickets; });
    driver->SaveScreenshot("pictures/wheel-stopped.png");
    // The prize may be in either currency, so the check looks up the balance that belongs to the
    // reward instead of assuming chips.
    EXPECT_EQ(Wallet().GetResourceAmount(reward.Currency), before.GetResourceAmount(reward.Currency) + reward.Amount);
    driver->Wait(3);
    TapIn(*Find<WheelOfFortunePopup>(), "reject");
    WaitUntil([&] { return !Find<WheelOfFortunePopup>(); });
  }
}

/// The bonus appears even if the first game was very short, and if the first request for it fails.
TEST_F(OffersTest, ShowNewcomersTheBonusAfterTheirFirstGame) {
  ConfigureService(R"({"doOffersComeUp":true})");
  Enter();
  // Without this wait, the next check could pass merely because the lobby was still loading.
  WaitForResync(Get<SocialSocketActions>());
  EXPECT_FALSE(Find<DailyBonusPopup>());
  Control("games", R"({"playerId":100001,"won":1})");
  // The fault applies once, so the popup can only come from a later request that the client sends
  // on its own.
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby","status":500,"times":1}]})");
  SimulateReturnFromTable();
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

/// The connection may have been lost near the end of the game, so that the offers were reloaded too early.
TEST_F(OffersTest, ComeUpAfterAGameThatEndedDuringARequest) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  // The first request takes two seconds and the game ends half a second after it was sent. Its
  // response thus arrives about 1.5 seconds after the game, but was asked for before it.
  ConfigureService(R"({"doOffersComeUp":true,"offerPause":0,
                       "faults":[{"path":"/api/v1/offers/lobby","delay":2,"times":1}]})");
  core::Start(Get<OffersService>().UpdateOffers());
  driver->Wait(0.5);
  SimulateReturnFromTable();
  // There is no wait before this check, so the preload must not count as done on the strength of
  // the older request alone.
  EXPECT_TRUE(Get<OffersService>().FindHandler("rewarded")->IsPopupNeeded());
}

/// They may only look in, and not come back from a table.
TEST_F(OffersTest, GiveReturningPlayersBothBonuses) {
  Enter();
  WaitUntil([&] { return Get<OffersService>().FindHandler("dailyBonus")->Offer(); });
  // Moves the service a week ahead between two visits. No end of a game is recorded, so both
  // popups have to come from entering the lobby alone.
  ConfigureService(R"({"doOffersComeUp":true,"clockShift":)" + std::to_string(clockShift + 7 * Day) + "}");
  Enter();
  TapIn(WaitForPopup<WelcomeBackOfferPopup>("offer-welcome-back"), "claim");
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

TEST_F(OffersTest, LoadAfterAnOutage) {
  // A fault without "times" lasts until the list of faults is replaced, so every attempt to load
  // the offers fails until the test ends the outage.
  ConfigureService(R"({"doOffersComeUp":false,"faults":[{"path":"/api/v1/offers/lobby","isCut":true}]})");
  Enter();
  for (int i = 0; i < 10; ++i) {
    driver->WaitForPictures();
  }
  // Proves that the outage really kept the offers away. Otherwise the wait at the end would say
  // nothing about a recovery.
  EXPECT_FALSE(driver->IsVisible("Free chips"));
  ConfigureService(R"({"faults":[]})");
  driver->WaitFor("Free chips");
}

/// The bonus can only be claimed in its popup.
TEST_F(OffersTest, ShowTheDailyBonusAfterAnOutage) {
  ConfigureService(R"({"doOffersComeUp":true,"offerPause":0,"faults":[{"path":"/api/v1/offers/lobby","status":503}]})");
  Enter();
  // Lets the first attempts fail. Nothing but the end of the outage happens afterwards, so the
  // client must both retry and start showing popups by itself.
  driver->Wait(10);
  ConfigureService(R"({"faults":[]})");
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

/// The delay between retries must not grow with the length of the outage.
TEST_F(OffersTest, LoadSoonAfterALongOutage) {
  ConfigureService(R"({"doOffersComeUp":false,"faults":[{"path":"/api/v1/offers/lobby","status":503}]})");
  Enter();
  // Long enough to expose a delay that keeps doubling. Starting at one second, retries would come
  // 127 and then 255 seconds after the first failure, which is 55 seconds after the outage and too
  // late for the 50 seconds allowed below.
  driver->Wait(200);
  ConfigureService(R"({"faults":[]})");
  driver->Wait(50);
  EXPECT_TRUE(driver->IsVisible("Free chips"));
}

TEST_F(OffersTest, WaitBehindTheKickReason) {
  // Popups are switched on only after entering, so that the simulated return from a table is what
  // brings them up, with the kick popup already in place.
  ConfigureService(R"({"offerPause":0})");
  Enter();
  ConfigureService(R"({"doOffersComeUp":true})");
  // Must be enqueued before the offers cycle starts, or the bonus could open first. The pointer is
  // used again after ten seconds, so nothing else may close this popup in between.
  auto* kickPopup = Get<IUIController>().EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  SimulateReturnFromTable();
  driver->Wait(10);
  EXPECT_FALSE(Find<DailyBonusPopup>());
  kickPopup->Close();
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

TEST_F(OffersTest, WaitBehindTheUpdateNotice) {
  ConfigureService(R"({"doOffersComeUp":true,"offerPause":0,"outdated":{"status":"SoftUpdate","title":"New cards"}})");
  Enter();
  driver->Wait(10);
  // The notice has to be visible for the next check to mean anything: the bonus is absent because
  // it waits, not because the lobby is still empty.
  EXPECT_TRUE(driver->IsVisible("New cards"));
  EXPECT_FALSE(Find<DailyBonusPopup>());
  Get<IUIController>().PopScreen<ClientOutdatedDialog>();
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

// The wheel is open with one prize when the day changes, and a claim right after midnight must
// play for the new prize.
TEST_F(OffersTest, AnOpenWheelUpdatesAtMidnight) {
  OfferWheel("Click", "111");
  Enter();
  WaitUntil([&] { return Get<OffersService>().FindHandler("wheelOfFortune")->Offer(); });
  core::Start(Get<OffersService>().ManualShowOfferPopup("wheelOfFortune"));
  driver->WaitFor("111");
  // The client still holds 111 here. Only a reload caused by the change of day can bring it 777.
  OfferWheel("Click", "777");
  auto& time = Get<TimeService>();
  // Adding a whole day passes exactly one midnight, whatever the time of day was before.
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day);
  // Tapped at once, without waiting for the new offer, so the claim itself has to cope with a
  // wheel that is out of date.
  TapIn(*Find<WheelOfFortunePopup>(), "claim");
  driver->Wait(2);
  EXPECT_TRUE(driver->IsVisible("777"));
  EXPECT_FALSE(driver->IsVisible("111"));
}

TEST_F(OffersTest, AreReloadedIfMidnightPassesDuringARequest) {
  OfferWheel("Click", "111");
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  auto& time = Get<TimeService>();
  // Integer division drops the time of day, so this is one second before the next midnight. With
  // 86400 seconds a day, 200000 becomes (2 + 1) * 86400 - 1 = 259199.
  time.SetServerTimestamp((time.ServerTimestampSeconds() / Day + 1) * Day - 1);
  // Sent one second before midnight, the delayed request is answered about 4.5 seconds after it.
  // The client must then notice that the day has changed since it asked.
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby","delay":5.5,"times":1}]})");
  int requestCount = 0;
  // Has to listen before the update starts, or the first request would be missed. Each matching
  // line adds 1, and the expected total of 2 is the delayed request plus a single reload.
  LogListener log([&](LogLevel, std::string_view line) {
    requestCount += line.starts_with("Request") && line.find("/offers/lobby") != line.npos;
  });
  core::Start(Get<OffersService>().UpdateOffers());
  driver->Wait(1);
  OfferWheel("Click", "777");
  driver->Wait(15);
  EXPECT_EQ(GetOffer<data::WheelOfFortuneOfferResponse>("wheelOfFortune").Reward.Amount, 777);
  EXPECT_EQ(requestCount, 2) << "midnight is the same for all clients, so each must send only one more request";
}

TEST_F(OffersTest, AWheelUpdatesIfMidnightPassesDuringItsAd) {
  OfferWheel("WatchAd", "111");
  Enter();
  auto& time = Get<TimeService>();
  std::int64_t midnight = (time.ServerTimestampSeconds() / Day + 1) * Day;
  // A minute is left for loading the offers, opening the wheel and watching the ad, all of which
  // must happen before midnight.
  time.SetServerTimestamp(midnight - 60);
  LoadOffers();
  auto& wheel = OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("wheelOfFortune"));
  TapIn(wheel, "claim");
  // The ad has earned its reward but is still open, so midnight passes between watching and
  // claiming.
  driver->WaitFor("The reward is yours");
  OfferWheel("Click", "777");
  time.SetServerTimestamp(midnight);
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  driver->Wait(2);
  EXPECT_TRUE(driver->IsVisible("777"));
  EXPECT_FALSE(driver->IsVisible("111"));
  // A third amount shows whether a resync during the spin replaces the offer: 777 must stay until
  // the wheel has stopped.
  OfferWheel("Click", "999");
  Get<SocialSocketActions>().ResyncNeeded.Raise();
  driver->Wait(1);
  EXPECT_EQ(GetOffer<data::WheelOfFortuneOfferResponse>("wheelOfFortune").Reward.Amount, 777)
      << "the reward must not change while the wheel is spinning";
  WaitUntil([&] { return Get<AdvertisingService>().HasUnclaimedReward(); });  // the ad was not needed for this spin
}

// Half a day passes while the ad is open, and the player must still get the number of tickets that
// the popup promised beforehand.
TEST_F(OffersTest, TicketsClaimedAcrossMidnightMatchWhatWasShown) {
  Enter();
  for (int i = 0; i < 3; ++i) {
    ClaimOffer("ticketsAd");
  }
  // Taken after the three claims, so the 5 tickets expected at the end belong to the fourth claim
  // alone.
  std::int64_t tickets = Wallet().Tickets;
  auto& popup = OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("ticketsAd"));
  TapIn(popup, "claim");
  driver->WaitFor("The reward is yours");
  // The service and the client are moved by the same half day, so their clocks still agree after
  // the jump.
  ConfigureService(R"({"clockShift":)" + std::to_string(clockShift + Day / 2) + "}");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day / 2);
  Get<SocialSocketActions>().ResyncNeeded.Raise();
  // Gives the resync time to bring in the new offers while the ad still covers the popup. Closing
  // the ad earlier would not test the claim against changed offers.
  driver->Wait(10);
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  TapIn(WaitForPopup<ResourcesRewardPopup>("offer-tickets-at-midnight"), "button");
  WaitUntil([&] { return Wallet().Tickets != tickets; });
  EXPECT_EQ(Wallet().Tickets, tickets + 5);
}

/// No tile has a timer that would trigger this update.
TEST_F(OffersTest, AnOpenTicketsOfferUpdatesAtMidnight) {
  // The text becomes the only tier, so setOffer("111") sends "tiers":[111] with index 0 and the
  // popup shows just this number.
  auto setOffer = [this](const std::string& tickets) {
    ConfigureService(
        R"({"offers":{"ticketsAd":{"canClaim":true,"claimType":"WatchAd","availableTierIndex":0,"tiers":[)" + tickets +
        "]}}}");
  };
  setOffer("111");
  Enter();
  OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("ticketsAd"));
  EXPECT_TRUE(driver->IsVisible("111"));
  setOffer("777");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day);
  // Nobody taps or reloads after the jump, so the open popup has to fetch and show the new tier by
  // itself.
  driver->WaitFor("777");
}

/// The player has missed a day, so the series of days starts again. Its last day has no countdown to the next one.
TEST_F(OffersTest, AnOpenDailyBonusUpdatesAtMidnight) {
  Enter();
  auto& time = Get<TimeService>();
  auto setOffer = [this](int today, std::int64_t tomorrow) {
    data::DailyBonusOfferResponse bonus;
    bonus.CanClaim = true;
    for (int day = 1; day <= 7; ++day) {
      // The number of rewards marks each card by its distance from today. For today = 5 the seven
      // cards get 4, 3, 2, 1, 0, 1, 2 rewards, and for today = 1 they get 0 to 6, so cards left
      // over from the old day show up in the text compared below.
      std::vector rewards(std::abs(day - today), data::MakeMultipliedResource(100, data::Currency::Chips, {}));
      bonus.Days.push_back({.DayNum = day, .Claimed = day < today, .CanClaim = day == today, .Rewards = rewards});
    }
    // Days counts from 0 but day numbers from 1, so Days[today] is tomorrow's card. On day 7 that
    // index would lie past the end of the seven cards, and there is no next day to count down to.
    if (today < 7) {
      bonus.Days[today].Timestamp = tomorrow;
    }
    ConfigureService(R"({"offers":{"dailyBonus":)" + json::ToText(bonus, json::Plain) + "}}");
  };
  // Day 7 starts without a countdown and day 5 with one. The midnight is computed anew in each
  // round because the first round has moved the clock.
  for (int dayBeforeMidnight : {7, 5}) {
    std::int64_t midnight = (time.ServerTimestampSeconds() / Day + 1) * Day;
    setOffer(dayBeforeMidnight, midnight);
    LoadOffers();
    core::Start(Get<OffersService>().ManualShowOfferPopup("dailyBonus"));
    auto& popup = WaitForPopup<DailyBonusPopup>("daily-bonus-before-a-night");
    setOffer(1, midnight + Day);
    time.SetServerTimestamp(midnight + Day / 3);  // as if the device had been asleep
    driver->Wait(5);
    std::string cardStates;
    popup.GetNode().ForEachInTree<DailyBonusDayCard>([&](const DailyBonusDayCard& card) {
      for (const char* marker : {"done", "timer", "today"}) {
        const Node& node = *card.GetNode().FindInTree(marker);
        // A marker can be hidden by its scale or by its opacity, so it only counts as visible if
        // neither is zero.
        cardStates += node.Get(Property::ScaleX) * node.Get(Property::Opacity) > 0 ? marker : "";
      }
      cardStates += card.GetNode().FindInTree("claim")->Find<Button>()->IsInteractable() ? "! " : " ";
      card.GetNode().ForEachInTree<ResourceRewardComponent>(
          [&](const ResourceRewardComponent& reward) { cardStates += reward.GetNode().IsShown() ? "+" : ""; });
    });
    // Each card adds its markers, then "! " if it can be claimed or else a space, then a plus for
    // each visible reward. Day 1 gives "today! " without rewards, day 2 gives "timer +", day 3
    // gives " ++", and so on up to six for day 7.
    EXPECT_EQ(cardStates, "today! timer + ++ +++ ++++ +++++ ++++++") << "day " << dayBeforeMidnight;
    Get<OffersService>().PauseOffersCycle();  // closes the popup
    driver->Wait(1);
  }
}

/// Both games can be open at the same time, with the same account.
TEST_F(OffersTest, NoticeWhatWasClaimedInTheOtherGame) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  core::Start(Get<OffersService>().ManualShowOfferPopup("dailyBonus"));
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
  const auto& claimButton = *Find<DailyBonusPopup>()->GetNode().FindInTree("claim")->Find<Button>();
  EXPECT_TRUE(claimButton.IsInteractable());
  // Goes straight to the server method and past this client's offer handler, as a claim from
  // another client would. The popup can therefore only learn of it from the service.
  auto claim = Get<ServerMethods>().Offers->ClaimOffer("dailyBonus", {"null"}, {}, {});
  WaitUntil([&] { return !claimButton.IsInteractable(); });
}

// The service lists a single prize and no spin to claim. The wheel still has to fill its eight
// fields, so the prize of 111 must be counted eight times.
TEST_F(OffersTest, AWheelWithoutSpinsShowsAllItsPrizes) {
  ConfigureService(
      R"({"offers":{"wheelOfFortune":{"totalChargesAvailable":3,"wheelRewards":[{"currency":"Chips","amount":111}]}}})");
  Enter();
  int prizes = 0;
  OfferDriver(*app, *driver)
      .Open(*Get<OffersService>().FindHandler("wheelOfFortune"))
      .GetNode()
      .ForEachInTree<CurrencyContainer>(
          [&](const CurrencyContainer& prize) { prizes += prize.GetText().ends_with("111"); });
  EXPECT_EQ(prizes, 8);
}

/// The offers reappear without a restart or a game.
TEST_F(OffersTest, ReappearAfterTheirCooldown) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  auto& time = Get<TimeService>();
  const OfferHandler& wheel = *Get<OffersService>().FindHandler("wheelOfFortune");
  // An unfinished piece of JSON that both configurations complete. The three braces added later
  // close the wheel, the offers and the whole object.
  const std::string offer = R"({"offers":{"wheelOfFortune":{"claimType":"Click",)";
  constexpr std::int64_t WaitSeconds = Day / 4;  // on the same day
  ConfigureService(offer + R"("chargesResetTime":)" + std::to_string(time.ServerTimestampSeconds() + WaitSeconds) +
                   "}}}");
  auto load = Get<OffersService>().UpdateOffers();
  // The cooldown must have reached the client before the offer is made claimable again, or the
  // last wait could succeed on an old state.
  WaitUntil([&] { return load.IsDone() && !wheel.CanClaim(); });
  ConfigureService(offer + R"("canClaim":true}}})");
  // Only the client's clock moves and nothing asks for a reload, so reaching chargesResetTime has
  // to trigger it.
  time.SetServerTimestamp(time.ServerTimestampSeconds() + WaitSeconds);
  WaitUntil([&] { return wheel.CanClaim(); });
}

TEST_F(OffersTest, NameAndAvatarCanBeChangedFromTheirOffer) {
  ConfigureService(R"({"doOffersComeUp":false,"offers":{"nameAndAvatar":{"popupWeight":500,"claimType":"Click",
             "reward":{"currency":"Chips","amount":1500}}}})");
  Enter();
  std::int64_t chips = Wallet().Chips;
  driver->Tap(*Find<NameAndAvatarOfferWidget>());
  WaitUntil([&] { return Find<NameAndAvatarOfferPopup>(); });
  driver->Wait(1);
  // Neither the name nor the avatar has been changed yet, so this tap must not pay. The unchanged
  // balance is checked further down.
  TapIn(*Find<NameAndAvatarOfferPopup>(), "claim");  // too early
  TapIn(*Find<NameAndAvatarOfferPopup>(), "changeName");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/offer-change-name.png");
  EXPECT_TRUE(Find<ChangeNameDialog>());
  // Back must close the name dialog but not the offer beneath it, which is still needed for the
  // tap on "close".
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  EXPECT_FALSE(Find<ChangeNameDialog>());
  EXPECT_EQ(Wallet().Chips, chips);
  TapIn(*Find<NameAndAvatarOfferPopup>(), "close");
  WaitUntil([&] { return !Find<NameAndAvatarOfferPopup>(); });
  driver->SaveScreenshot("pictures/offer-tiles.png");
}

TEST_F(OffersTest, NameAndAvatarProgressIsReloadedOnlyAfterAChange) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("nameAndAvatar"));
  driver->WaitForPictures();
  // Counting starts after the popup's own requests have settled, so any successful getOffer from
  // here on would come from the resync, although nothing about the profile has changed.
  int requestCount = 0;
  LogListener log([&](LogLevel, std::string_view line) {
    requestCount += line.find("getOffer") != std::string_view::npos && line.find("(Success)") != std::string_view::npos;
  });
  Get<SocialSocketActions>().ResyncNeeded.Raise();
  driver->Wait(3);
  driver->WaitForPictures();
  EXPECT_EQ(requestCount, 0);
}

TEST_F(OffersTest, NeverMentionAdsToVips) {
  Enter();
  // Shows that the offer does mention ads to ordinary players, without which the check after the
  // change to VIP would prove nothing.
  driver->WaitFor("for 4 ads");
  Control("vip", R"({"playerId":100001,"seconds":4000})");
  LoadOffers();
  EXPECT_FALSE(driver->IsVisible("ads"));
  OfferDriver(*app, *driver).Claim("ticketsAd", [this] {
    driver->SaveScreenshot("pictures/offer-tickets-vip.png");
    EXPECT_FALSE(driver->IsVisible("watching"));
  });
}

TEST_F(OffersTest, AnOfferMayExpireWhileItsPopupReloads) {
  const std::string offer = R"({"popupWeight":500,"claimType":"Click","reward":{"currency":"Chips","amount":1500}})";
  ConfigureService(R"({"doOffersComeUp":false,"offers":{"nameAndAvatar":)" + offer + "}}");
  Enter();
  // The list of offers no longer contains this one, while the popup's own request for it succeeds
  // a second later with old data. The list can thus overtake it, and the popup must close instead
  // of keeping the withdrawn offer alive. The quotes in the body are escaped because it is a JSON
  // string within JSON.
  ConfigureService(
      R"({"offers":{"nameAndAvatar":null},"faults":[{"path":"/api/v1/offers/lobby/getOffer","delay":1,"status":200,
             "body":")" +
      std::string(R"({\"offer\":{\"popupWeight\":500}})") + R"("}]})");
  driver->Tap(*Find<NameAndAvatarOfferWidget>());
  WaitUntil([&] { return Find<NameAndAvatarOfferPopup>(); });
  LoadOffers();
  EXPECT_FALSE(Get<OffersService>().FindHandler("nameAndAvatar")->Offer());
  WaitUntil([&] { return !Find<NameAndAvatarOfferPopup>(); });
}

/// An open popup updates as well, both after a breakthrough and in a new season.
TEST_F(OffersTest, FreeChipsMatchTheCurrentLeague) {
  constexpr int SeasonSeconds = 600;
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  auto& popup = OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("rewarded"));
  auto waitFor = [&](std::int64_t chips) {
    const auto& reward = *popup.GetNode().FindInTree("reward")->FindInTree<Text>();
    // The leading space asks for a separate number at the end of the text, so a longer number
    // written without a gap doesn't match by its last digits.
    WaitUntil([&] { return reward.GetText().ends_with(" " + ToSeparatedString(chips)); });
  };
  waitFor(500);
  Control("league", R"({"playerId":100001,"amount":1000})");
  waitFor(1000);
  Control("league", R"({"playerId":100001,"amount":1900})");
  ConfigureService(R"({"seasonSeconds":)" + std::to_string(SeasonSeconds) + "}");
  driver->WaitForPictures();
  // A shift by exactly one season length passes one change of season, wherever in the season the
  // clock stood before.
  ConfigureService(R"({"clockShift":)" + std::to_string(clockShift + SeasonSeconds) + "}");
  waitFor(1500);
}

/// The booster may expire during the ad.
TEST_F(OffersTest, LeaguePointsMatchWhatWasShown) {
  Enter();
  Control("league", R"({"playerId":100001,"amount":10})");
  WaitUntil([&] { return Find<LeagueReelPopup>(); });
  // The reel that the league points cause has to be gone before the offers are opened and tapped.
  WaitUntil([&] { return !Find<LeagueReelPopup>(); });
  ClaimOffer("leagueRatingMultiplier");
  Get<LastGameDataKeeper>().UpdateLastGameEnd(Get<TimeService>().ServerTimestampSeconds());
  LoadOffers();
  core::Start(Get<OffersService>().ManualShowOfferPopup("leagueRatingOffer"));
  auto shows80 = [](const Component& popup) {
    bool isFound = false;
    // With the space, 80 matches but 180 does not. The 80 points include the booster and would be
    // 40 without it.
    popup.GetNode().ForEachInTree<Text>([&](const Text& label) { isFound |= label.GetText().ends_with(" 80"); });
    return isFound;
  };
  auto& popup = WaitForPopup<LeagueRatingOfferPopup>("offer-rating-at-its-end");
  EXPECT_TRUE(shows80(popup));
  TapIn(popup, "claim");
  driver->WaitFor("The reward is yours");
  // The booster lasts 30 minutes, so 31 minutes end it while the ad is still open. The reward
  // popup must nevertheless show the doubled points.
  ConfigureService(R"({"clockShift":)" + std::to_string(clockShift + 31 * 60) + "}");
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  EXPECT_TRUE(shows80(WaitForPopup<ResourcesRewardPopup>("offer-rating-at-its-end-paid")));
}

TEST_F(OffersTest, ADoubleClickUsesOnlyOneBoost) {
  Enter();
  Control("league", R"({"playerId":100001,"amount":10})");
  Control("vip", R"({"playerId":100001,"seconds":4000})");  // without ads, the response arrives before the second click
  LoadOffers();
  core::Start(Get<OffersService>().ManualShowOfferPopup("leagueRatingMultiplier"));
  auto& popup = WaitForPopup<LeagueRatingMultiplierOfferPopup>("offer-boost-vip");
  DoubleClick(*popup.GetNode().FindInTree("claim"));
  driver->Wait(2);
  LoadOffers();
  std::int64_t boostEnd = GetOffer<data::LeagueRatingMultiplierOfferResponse>("leagueRatingMultiplier")
                              .ActiveMultiplierExpiredTimestamp.value();
  // One boost leaves at most 1800 seconds, while two that add up would leave almost 3600. If
  // neither click had counted, value() would already have thrown for the missing end time.
  EXPECT_LE(boostEnd - Get<TimeService>().ServerTimestampSeconds(), 30 * 60);
}

TEST_F(OffersTest, LeaguesAreListedInOrder) {
  Enter();
  TapIn(OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("rewarded")), "hint");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/offer-rewarded-leagues.png");
  // Compares positions on the stage, because coordinates within different parents could not be
  // compared with each other. A smaller y is expected for the league that is listed first.
  auto getY = [this](std::string_view league) { return driver->Find(league).ToStage()({}).y; };
  EXPECT_LT(getY("Bronze league"), getY("Silver league"));
  EXPECT_LT(getY("Silver league"), getY("Gold league"));

  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  EXPECT_FALSE(driver->IsVisible("Gold league"));
  EXPECT_TRUE(Find<RewardedOfferPopup>()) << "only the list closes";
}

/// The service would no longer pay out this offer.
TEST_F(OffersTest, TheBankruptOfferClosesOnceChipsArrive) {
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  // Brings the balance to exactly 100 whatever it was: with 5000 chips, the change is -4900.
  ChangeBalance("Chips", 100 - Wallet().Chips, "game_bet");
  LoadOffers();
  OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("bankrupt"));
  ChangeBalance("Chips", 1000, "league_reward");
  WaitUntil([&] { return !Find<BankruptOfferPopup>(); });
  EXPECT_FALSE(Get<OffersService>().FindHandler("bankrupt")->Offer());
}

/// Without chips, the player can't start a game, after which the client would reload the offers.
TEST_F(OffersTest, HelpABankruptPlayerAgainAfterAnHour) {
  ConfigureService(R"({"tokenLifetime":100000000})");
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  ChangeBalance("Chips", -Wallet().Chips, "game_bet");
  LoadOffers();
  ClaimOffer("bankrupt");
  ChangeBalance("Chips", -Wallet().Chips, "game_bet");
  driver->Wait(5);  // until all updates that the claim has caused are over
  ConfigureService(R"({"clockShift":)" + std::to_string(clockShift + 3601) + "}");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + 3601);
  // The jump of an hour and a second alone doesn't bring the offer back. The tap on "Play" is what
  // has to make the client ask again.
  EXPECT_FALSE(Get<OffersService>().FindHandler("bankrupt")->Offer());
  driver->Tap(driver->Find("Play"));
  WaitUntil([&] { return Get<OffersService>().FindHandler("bankrupt")->Offer(); });
}

/// The offer can change during an ad, because offers that were requested earlier may still arrive.
TEST_F(OffersTest, TheBankruptOfferShowsThatItNoLongerNeedsAnAd) {
  ConfigureService(R"({"doOffersComeUp":false,
             "offers":{"bankrupt":{"canClaim":true,"claimType":"WatchAd","chipsReward":500}}})");
  Enter();
  WaitForResync(Get<SocialSocketActions>());
  // The typed handler is needed to pass a modified response to RefreshState, which the untyped
  // handler from FindHandler doesn't offer in this form.
  auto* handler =
      dynamic_cast<OfferHandlerOf<data::BankruptOfferResponse>*>(Get<OffersService>().FindHandler("bankrupt"));
  auto& popup = OfferDriver(*app, *driver).Open(*handler);
  auto& claimButton = *popup.GetNode().FindInTree("claim")->Find<Button>();
  auto getClaimText = [&] { return claimButton.GetNode().FindInTree<Text>()->GetText(); };
  WaitUntil([&] { return claimButton.IsInteractable(); });
  EXPECT_EQ(getClaimText(), "Watch");
  TapIn(popup, "claim");
  WaitUntil([&] { return app->GetStage().Root().FindInTree<TestAd>(); });
  driver->Wait(1);
  // Works on a copy and hands it back through RefreshState, just as a late response would arrive.
  // The open popup must then change its button from "Watch" to "Collect" once the ad closes.
  data::BankruptOfferResponse offer = *handler->Offer();
  offer.ClaimType = data::ClaimType::Click;
  handler->RefreshState(offer);
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  WaitUntil([&] { return claimButton.IsInteractable(); });
  driver->Wait(1);
  EXPECT_EQ(getClaimText(), "Collect");
}

TEST_F(OffersTest, AFailedClaimNeedsNoSecondAd) {
  // Only the first claim fails, and it does so after the ad has been watched. The second attempt
  // must use the reward already earned by that ad.
  ConfigureService(
      R"({"doOffersComeUp":false,"faults":[{"path":"/api/v1/offers/lobby/claim","status":500,"times":1}]})");
  Enter();
  std::int64_t chips = Wallet().Chips;
  OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("rewarded"));
  auto& popup = WaitForPopup<RewardedOfferPopup>("offer-rewarded");
  TapIn(popup, "claim");
  driver->WaitFor("The reward is yours");
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  WaitUntil([&] { return popup.GetNode().FindInTree("claim")->Find<Button>()->IsInteractable(); });
  driver->SaveScreenshot("pictures/offer-rewarded-failed.png");
  EXPECT_EQ(Wallet().Chips, chips);
  TapIn(popup, "claim");
  driver->Wait(0.5);
  // Half a second after the second tap, a new ad would already be on the stage.
  EXPECT_FALSE(app->GetStage().Root().FindInTree<TestAd>());
  driver->WaitFor("Collect");
  TapIn(WaitForPopup<ResourcesRewardPopup>("offer-rewarded-paid"), "button");
  WaitUntil([&] { return Wallet().Chips == chips + 500; });
}

/// The offers have changed since they were loaded, because a cooldown and a multiplier have ended.
TEST_F(OffersTest, AClaimThatNeverArrivedHasFailed) {
  Enter();
  Control("league", R"({"playerId":100001,"amount":10})");
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","isLost":true}]})");
  // These stand for what the client knew before the claim. They differ from the current offers
  // only because time has passed, and such differences must not be taken as a sign that the lost
  // claim went through.
  constexpr std::pair<const char*, const char*> OldOffers[] = {
      {"rewarded", R"({"canClaim":false})"},
      {"leagueRatingMultiplier", R"({"canClaim":true,"activeMultiplierExpiredTimestamp":5})"}};
  for (const auto& [name, offer] : OldOffers) {
    auto claim = Get<ServerMethods>().Offers->ClaimOffer(name, {offer}, {}, {});
    WaitUntil([&] { return claim.IsDone(); });
    EXPECT_FALSE(claim.Result().Success()) << name;
  }
}

TEST_F(OffersTest, NameAndAvatarAreRewardedOnce) {
  FakeFilePicker::SavePhoto(folder / "photo.png");
  // Replaces the device's file picker before the client starts, so that each choice of a photo
  // returns this file. The test can then change the outcome by rewriting the file.
  Enter([this](Scope& scope) { scope.Singleton<FakeFilePicker>(folder / "photo.png").As<device::FilePicker>(); });
  WaitForResync(Get<SocialSocketActions>());  // the resync also reloads the profile
  OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("nameAndAvatar"));
  auto& popup = WaitForPopup<NameAndAvatarOfferPopup>("offer-name-new");
  std::string photo = *ReadFile(folder / "photo.png");
  WriteFile(folder / "photo.png", "no picture");
  TapIn(popup, "changeAvatar");
  driver->WaitFor("We can't open this picture");
  WriteFile(folder / "photo.png", photo);
  // For one request, the profile holds one photo with a limit of one, so there is no room for
  // another. The attempt after that gets the normal profile again.
  ConfigureService(R"({"faults":[{"path":"/api/v1/player/profile","times":1,"status":200,
             "body":"{\"photos\":[{\"id\":1}],\"photosLimits\":{\"defaultLimit\":1}}"}]})");
  // The button must have recovered from the previous attempt, otherwise the next tap would be
  // lost.
  WaitUntil([&] { return popup.GetNode().FindInTree("changeAvatar")->Find<Button>()->IsInteractable(); });
  TapIn(popup, "changeAvatar");
  driver->WaitFor("No room for more photos");
  WaitUntil([&] { return popup.GetNode().FindInTree("changeAvatar")->Find<Button>()->IsInteractable(); });
  TapIn(popup, "changeAvatar");
  driver->WaitFor("Which part shall we show?");
  driver->Tap(*Find<ImageCropper>()->GetNode().FindInTree("done"));
  WaitUntil([&] { return !Get<PlayerProfileService>().PlayerProfile().Avatar.empty(); });
  TapIn(popup, "changeName");
  driver->Wait(0.5);
  auto& field = *Find<QuarnMobileInput>();
  field.Focus();
  field.SelectAll();
  app->OnText("Margo");
  driver->Wait(0.1);
  // The first reload of the progress after the new name fails. The claim button can only become
  // usable if the client tries again.
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby/getOffer","times":1,"status":503}]})");
  TapIn(*Find<ChangeNameDialog>(), "change");
  WaitUntil([&] { return popup.GetNode().FindInTree("claim")->Find<Button>()->IsInteractable(); });
  driver->SaveScreenshot("pictures/offer-name-done.png");
  WaitUntil([&] { return Find<NameAndAvatarOfferWidget>()->GetNode().FindInTree("badge")->IsActive(); });
  std::int64_t chips = Wallet().Chips;
  ClaimOffer("nameAndAvatar");
  EXPECT_EQ(Wallet().Chips, chips + 1500);
  EXPECT_FALSE(Find<NameAndAvatarOfferWidget>());
}

// Follows the whole series of popups over several games. Each one has to be finished before the
// next can open, so the order of the steps below is the order in which the offers come up.
TEST_F(OffersTest, EachPopupAfterAGameCanBeCompleted) {
  ConfigureService(R"({"offerPause":0})");
  Enter();
  Control("games", R"({"playerId":100001,"won":30})");
  Control("league", R"({"playerId":100001,"amount":10})");
  WaitUntil([&] { return Find<LeagueReelPopup>(); });
  WaitUntil([&] { return !Find<LeagueReelPopup>(); });
  // No game has ended yet in this session, so the offer must not ask for a popup.
  EXPECT_FALSE(NeedsPopup("rewarded"));
  ConfigureService(R"({"doOffersComeUp":true})");
  // Claimed before the game ends, so that the rating offer later in the series is doubled.
  ClaimOffer("leagueRatingMultiplier");
  SimulateReturnFromTable();
  ClaimOffer("dailyBonus");
  ClaimOffer("wheelOfFortune");
  ClaimOffer("rewarded");

  auto& rating = WaitForPopup<LeagueRatingOfferPopup>("offer-rating");
  EXPECT_TRUE(driver->IsVisible("80"));  // twice as many as without the booster
  TapIn(rating, "claim");
  driver->WaitFor("The reward is yours");
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  WaitUntil([&] { return Find<LeagueReelPopup>(); });
  for (int i = 0; i < 6; ++i) {
    driver->Wait(0.6);
    driver->SaveScreenshot("pictures/offer-rating-" + std::to_string(i) + ".png");
  }
  TapIn(WaitForPopup<ResourcesRewardPopup>("offer-rating-reward"), "button");
  WaitUntil([&] { return !Find<LeagueRatingOfferPopup>(); });

  TapIn(WaitForPopup<LifetimeOfferPopup>("offer-sale"), "ok");
  WaitUntil([&] { return !Find<OfferPopup>(); });
  // An offer that has been shown must not ask for its popup again, or it would take the place of
  // the next one after the following game. The same holds for the similar checks below.
  EXPECT_FALSE(NeedsPopup("lifetimeOffer"));
  SimulateReturnFromTable();
  TapIn(WaitForPopup<TournamentsOfferPopup>("offer-tournaments"), "close");
  WaitUntil([&] { return !Find<OfferPopup>(); });
  SimulateReturnFromTable();
  auto& vip = WaitForPopup<VipOfferPopup>("offer-vip");
  EXPECT_TRUE(vip.GetNode().FindInTree<DecorDisplayer>()->GetPicture());
  TapIn(vip, "close");
  WaitUntil([&] { return !Find<OfferPopup>(); });
  EXPECT_FALSE(NeedsPopup("vip"));
  SimulateReturnFromTable();  // the next one asks for a store rating, which shows nothing on a desktop
  WaitUntil([&] { return !Get<OffersService>().InProcessingCycle(); });
  EXPECT_FALSE(NeedsPopup("rateUs"));
  SimulateReturnFromTable();
  driver->WaitFor("Your ad could be here");
  driver->Wait(1);
  driver->SaveScreenshot("pictures/offer-interstitial.png");
  EXPECT_FALSE(driver->IsVisible("Reward")) << "players only get a reward for ads that they choose to watch";
  TapIn(*app->GetStage().Root().FindInTree<TestAd>(), "close");
  WaitUntil([&] { return !Get<OffersService>().InProcessingCycle(); });
  EXPECT_FALSE(NeedsPopup("interstitial"));
}

// Disturbs three claims in different ways: a popup closes too early, a response is cut off, and
// the social connection is gone. Each reward must still arrive exactly once.
TEST_F(OffersTest, AClaimCompletesDespiteInterruptions) {
  ConfigureService(R"({"doOffersComeUp":true,"offerPause":0})");
  Enter();
  std::int64_t chips = Wallet().Chips;
  auto& daily = WaitForPopup<DailyBonusPopup>("offer-daily");
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","delay":1,"times":1},
                       {"path":"/socialSocket","status":503}]})");  // prevents a reconnect
  TapIn(daily, "claim");
  Get<OffersService>().PauseOffersCycle();  // closes the popup, as if something else opened
  WaitUntil([&] { return Wallet().Chips != chips; });
  driver->Wait(1);
  EXPECT_EQ(Wallet().Chips, chips + 100);
  EXPECT_FALSE(Find<DailyBonusPopup>());
  // The cycle may only resume once the client knows that the bonus is taken, or it could open the
  // same popup again instead of the wheel.
  WaitUntil([&] { return !Get<OffersService>().FindHandler("dailyBonus")->CanClaim(); });
  Get<OffersService>().ResumeOffersCycle();
  auto& wheel = WaitForPopup<WheelOfFortunePopup>("offer-wheel");
  // The service still processes a claim whose connection is cut, but the client gets no response.
  // It has to find out from the offers that the first spin was used and go on to the second.
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","isCut":true,"times":1}]})");
  TapIn(wheel, "claim");
  WaitUntil([&] { return driver->IsVisible("Spin 2/3"); });  // the next spin has another prize
  driver->Wait(1);
  TapIn(wheel, "reject");
  WaitUntil([&] { return !Find<OfferPopup>(); });

  ChangeBalance("Chips", 50 - Wallet().Chips, "game_bet");
  EXPECT_TRUE(NeedsPopup("bankrupt"));
  OfferDriver(*app, *driver).Open(*Get<OffersService>().FindHandler("bankrupt"));
  // Must be set before the hub is dropped, so that the client can't reconnect and receive the new
  // balance.
  ConfigureService(R"({"faults":[{"path":"/socialSocket","status":503}]})");
  Control("hub", R"({"hub":"/social","method":"drop"})");
  TapIn(WaitForPopup<BankruptOfferPopup>("offer-help"), "claim");
  driver->Wait(3);
  driver->SaveScreenshot("pictures/offer-without-hub.png");
  app->OnKey(device::Key::Back, false, false);
  driver->Wait(1);
  // Back is ignored while the claim is still waiting for the balance. The popup gives up and
  // closes later by itself.
  EXPECT_TRUE(Find<BankruptOfferPopup>());
  WaitUntil([&] { return !Find<BankruptOfferPopup>(); });
  // The claim has been made but the client can't see it yet. Once the connection returns, the
  // balance becomes 50 + 500 = 550.
  EXPECT_EQ(Wallet().Chips, 50);
  ConfigureService(R"({"faults":[]})");
  WaitUntil([&] { return Wallet().Chips == 550; });
}

/// The connection is lost together with the response to the first spin.
TEST_F(OffersTest, ANewSpinIsNotMistakenForTheLostOne) {
  Enter();
  auto& offers = Get<OffersService>();
  WaitUntil([&] { return offers.FindHandler("wheelOfFortune"); });
  // Claims through the handler without any UI, so that the result of the claim itself can be
  // checked.
  auto spin = [&] {
    auto claim = offers.FindHandler("wheelOfFortune")->ClaimOffer({});
    WaitUntil([&] { return claim.IsDone(); });
    return claim.Result();
  };
  auto getNextSpinIndex = [&] {
    LoadOffers();
    // A missing index becomes -1, which fails the comparison with the expected spin instead of
    // throwing.
    return GetOffer<data::WheelOfFortuneOfferResponse>("wheelOfFortune").AvailableChargeIndex.value_or(-1);
  };
  // The first fault lets the spin count but cuts off its response, and the second keeps the client
  // from looking up what happened. The spin must be reported as failed, although the index then
  // moves from 0 to 1.
  ConfigureService(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","isCut":true,"times":1},
                       {"path":"/api/v1/offers","isLost":true}]})");
  EXPECT_FALSE(spin());
  ConfigureService(R"({"faults":[]})");
  EXPECT_EQ(getNextSpinIndex(), 1);
  EXPECT_TRUE(spin());
  EXPECT_EQ(getNextSpinIndex(), 2) << "the new spin must count, too";
}

TEST_F(OffersTest, InvalidOffersDoNotBlockTheLobby) {
  // All of these ask for a popup, but their data is incomplete, inconsistent or expired. The
  // client has to skip or close them and reach the end of the cycle.
  constexpr std::pair<const char*, const char*> Offers[] = {
      {"tournamentTicketsOffer", R"("shopItemKey":7)"},
      {"dailyBonus", R"("days":[{"dayNum":9,"canClaim":true}])"},
      {"wheelOfFortune", R"("totalChargesAvailable":3)"},
      {"rewarded", R"("rewardsLeague":"gold","availableRewards":{"gold":[]})"},
      {"ticketsAd", R"("availableTierIndex":5)"},
      {"emaOffer", R"("shopItemKey":"offer_chips_25000","expirationDate":5)"},
      {"lifetimeOffer", R"("shopItemKey":"nothing","expirationDate":99999999999)"},
      {"leagueRatingMultiplier", R"("canClaim":false,"activeMultiplierExpiredTimestamp":5)"},
      {"bankrupt", R"("chipsReward":500)"},  // the service has withdrawn it
  };
  std::string offers;
  for (auto& [name, members] : Offers) {
    offers += (offers.empty() ? "\"" : ",\"") + std::string(name) + R"(":{"showPopup":true,"claimType":"Click",
        "ignoreCooldownBetweenPopupsAfterShow":true,"popupWeight":9,"canClaim":true,)" +
              members + "}";
  }
  ConfigureService(R"({"offers":{)" + offers + "}}");
  Enter();
  std::int64_t chips = Wallet().Chips;
  int closedCount = 0;
  WeakRef<OfferPopup> lastPopup;
  WaitUntil([&] {
    if (auto* popup = Find<OfferPopup>(); popup && !popup->IsCompleted()) {
      // Once the previous popup is destroyed, the WeakRef is empty, so a new popup counts as new
      // even if it happens to have the same address.
      if (!lastPopup || popup != &*lastPopup) {
        driver->SaveScreenshot("pictures/offer-odd-" + std::to_string(closedCount++) + ".png");
        lastPopup = popup;
      }
      TapIn(*popup, dynamic_cast<BankruptOfferPopup*>(popup) ? "claim" : "close");
    }
    // The cycle may not have begun at the first check, so its end only counts after at least one
    // popup has been seen.
    return closedCount > 0 && !Get<OffersService>().InProcessingCycle();
  });
  EXPECT_EQ(closedCount, 3);
  // The bankrupt offer is claimed rather than closed, but the service has withdrawn it, so no
  // chips may arrive.
  EXPECT_EQ(Wallet().Chips, chips);
}

/// These offers have the same weight, so they appear in this order.
TEST_F(OffersTest, NoPopupBlocksTheNext) {
  // Serves both as the configuration and as the expected order, because the loop below compares
  // each popup's offer with the entry at the same place.
  constexpr std::pair<const char*, const char*> Offers[] = {
      {"dailyBonus", R"("days":[{"dayNum":1,"canClaim":true,"rewards":[{"currency":"Chips","amount":100}]}])"},
      {"rewarded", R"("availableRewards":{"none":[{"currency":"Chips","amount":500}]},"rewardsLeague":"none")"},
      {"ticketsAd", R"("tiers":[1,2,3],"availableTierIndex":0)"},
      {"leagueRatingOffer", R"("availableRating":300,"multiplier":2)"},
      {"leagueRatingMultiplier", R"("multiplier":2,"multiplierDurationSeconds":1800)"},
      {"bankrupt", R"("chipsReward":500)"},
      {"welcomeBackBonus", R"("chipsReward":1000)"},
      {"wheelOfFortune", R"("reward":{"currency":"Chips","amount":100},"totalChargesAvailable":3,
                            "availableChargeIndex":0,"wheelRewards":[{"currency":"Chips","amount":100}])"},
      {"nameAndAvatar", R"("isAvatarSet":true,"isNameChanged":true,"reward":{"currency":"Chips","amount":1500})"},
  };
  std::string offers;
  for (auto& [name, members] : Offers) {
    offers += (offers.empty() ? "\"" : ",\"") + std::string(name) + R"(":{"canClaim":true,"showPopup":true,
        "claimType":"Click","ignoreCooldownBetweenPopupsAfterShow":true,)" +
              members + "}";
  }
  // Every claim is refused for as long as the test runs, so each popup must cope with a failed
  // claim and still make way for the next.
  ConfigureService(R"({"doOffersComeUp":false,"offers":{)" + offers +
                   R"(},"faults":[{"path":"/api/v1/offers/lobby/claim",
             "status":400,"body":"{\"key\":\"offer_not_claimable_by_player\"}"}]})");
  Enter();
  for (auto& [name, members] : Offers) {
    SCOPED_TRACE(name);
    // A popup can be on the stage without being shown yet, and taps should only start once it is.
    WaitUntil([&] { return Find<OfferPopup>() && Find<OfferPopup>()->GetNode().IsShown(); });
    driver->Wait(1);
    driver->SaveScreenshot(std::string("pictures/offer-") + name + ".png");
    WeakRef<OfferPopup> popup(Find<OfferPopup>());
    EXPECT_EQ(popup->Handler().OfferName(), name);
    TapIn(*popup, "claim");
    // Two rounds are left for the claim to finish, and from the third on "close" is tapped once a
    // second. The popup is checked again after each wait because it may have been destroyed in the
    // meantime.
    for (int i = 0; i < 12 && popup && !popup->IsCompleted(); ++i) {  // the wheel spins for a few seconds
      driver->Wait(1);
      if (popup && i > 1) {
        TapIn(*popup, "close");
      }
    }
    // Waits until the popup is really gone, or the next round could find it again and compare it
    // with the wrong name.
    WaitUntil([&] { return !popup; });
    // Stops at the first mismatch, since all later popups would then be compared with the wrong
    // entries.
    ASSERT_FALSE(HasFailure());
  }
}

}  // namespace

}  // namespace client
