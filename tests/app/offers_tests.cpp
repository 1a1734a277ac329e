#include "album.h"
#include "app/offers_visitor.h"
#include "competitions/leagues/league_reel_popup.h"
#include "economy/ads/advertising_service.h"
#include "economy/ads/test_ad.h"
#include "economy/wallet/resources_reward_popup.h"
#include "economy_test.h"
#include "game/screens/game_readiness_kick_popup.h"
#include "net/hubs/social_socket_actions.h"
#include "offers/bankrupt_offer_popup.h"
#include "offers/daily_bonus_popup.h"
#include "offers/league_rating_offer_popup.h"
#include "offers/lifetime_offer_popup.h"
#include "offers/name_and_avatar_offer_popup.h"
#include "offers/name_and_avatar_offer_widget.h"
#include "offers/offers_service.h"
#include "offers/rewarded_offer_popup.h"
#include "offers/tournaments_offer_popup.h"
#include "offers/vip_offer_popup.h"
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

class OffersTest : public EconomyTest {
 protected:
  template <class T>
  T* Find() {
    return app->GetStage().Find<T>();
  }

  /// The last button of this name, as those of cards come before.
  void TapIn(const Component& view, std::string_view name) {
    const Node* found = nullptr;
    view.GetNode().ForEachBelow<Button>([&](Button& button) {
      if (button.GetNode().Name() == name) {
        found = &button.GetNode();
      }
    });
    visitor->Tap(*found);
  }

  void Take(const std::string& name) { OffersVisitor(*app, *visitor).Take(name); }

  template <class Response>
  const Response& Offered(const std::string& name) {
    return static_cast<const Response&>(*Get<OffersService>().FindHandler(name)->Offer());
  }

  /// Waits until an offer has come up.
  template <class Popup>
  Popup& See(const std::string& picture) {
    WaitUntil([&] { return Find<Popup>(); });
    visitor->Wait(1);
    visitor->SavePicture("pictures/" + picture + ".png");
    auto* popup = Find<Popup>();
    return popup ? *popup : throw std::runtime_error("nobody sees what should be in " + picture);
  }

  void OfferWheel(const std::string& claimType, const std::string& amount) {
    std::string reward = R"({"currency":"Chips","amount":)" + amount + "}";
    Change(R"({"offers":{"wheelOfFortune":{"canClaim":true,"totalChargesAvailable":3,"availableChargeIndex":0,
               "claimType":")" +
           claimType + R"(","reward":)" + reward + R"(,"wheelRewards":[)" + reward + "]}}}");
  }

  /// Everything that comes up after a game does so.
  void ComeFromTable() {
    Get<LastGameDataKeeper>().UpdateLastGameEnd(Get<TimeService>().ServerTimestampSeconds());
    auto load = Get<OffersService>().PreloadOffers();
    WaitUntil([&] { return load.IsDone(); });
    core::Start(Get<OffersService>().StartOffersCycle());
  }

  void Load() {
    auto load = Get<OffersService>().UpdateOffers();
    WaitUntil([&] { return load.IsDone(); });
  }

  bool IsWanted(const std::string& name) {
    Load();
    return Get<OffersService>().FindHandler(name)->IsPopupNeeded();
  }
};

TEST_F(OffersTest, BringsSomethingEachDay) {
  constexpr int Chips[] = {100, 200, 300};
  for (int day = 0; day < 3; ++day) {
    SCOPED_TRACE("day " + std::to_string(day + 1));
    Change(R"({"tokenLifetime":100000000,"doOffersComeUp":true,"offerPause":0,"clockShift":)" +
           std::to_string(clockShift + day * Day) + "}");
    Enter();
    data::PlayerWallet before = Wallet();
    WaitUntil([&] { return Find<DailyBonusPopup>(); });
    visitor->Wait(1);
    visitor->SavePicture("pictures/daily-bonus-" + std::to_string(day + 1) + ".png");
    TapIn(*Find<DailyBonusPopup>(), "claim");
    TapIn(*Find<DailyBonusPopup>(), "claim");  // once more
    WaitUntil([&] { return Wallet().Chips != before.Chips || Wallet().Tickets != before.Tickets; });
    WaitUntil([&] { return !Find<DailyBonusPopup>(); });
    EXPECT_EQ(Wallet().Chips, before.Chips + Chips[day]);
    EXPECT_EQ(Wallet().Tickets, before.Tickets);

    WaitUntil([&] { return Find<WheelOfFortunePopup>(); });
    visitor->Wait(1);
    visitor->SavePicture("pictures/wheel.png");
    before = Wallet();
    data::MultipliedResource reward = Offered<data::WheelOfFortuneOfferResponse>("wheelOfFortune").Reward;
    TapIn(*Find<WheelOfFortunePopup>(), "claim");
    visitor->Wait(3);
    visitor->SavePicture("pictures/wheel-turning.png");
    WaitUntil([&] { return Wallet().Chips != before.Chips || Wallet().Tickets != before.Tickets; });
    visitor->SavePicture("pictures/wheel-stopped.png");
    EXPECT_EQ(Wallet().GetResourceAmount(reward.Currency), before.GetResourceAmount(reward.Currency) + reward.Amount);
    visitor->Wait(3);
    TapIn(*Find<WheelOfFortunePopup>(), "reject");
    WaitUntil([&] { return !Find<WheelOfFortunePopup>(); });
  }
}

/// However soon that was over.
TEST_F(OffersTest, ANewcomerHasHisBonusAfterTheFirstGame) {
  Change(R"({"doOffersComeUp":true})");
  Enter();
  WaitForNews(Get<SocialSocketActions>());
  EXPECT_FALSE(Find<DailyBonusPopup>());
  Control("games", R"({"playerId":100001,"won":1})");
  ComeFromTable();
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

TEST_F(OffersTest, ComeAlsoAfterAnOutage) {
  Change(R"({"doOffersComeUp":false,"faults":[{"path":"/api/v1/offers/lobby","isCut":true}]})");
  Enter();
  for (int i = 0; i < 10; ++i) {
    visitor->WaitForPictures();
  }
  EXPECT_FALSE(visitor->Sees("Free chips"));
  Change(R"({"faults":[]})");
  visitor->WaitFor("Free chips");
}

/// However long it was, nobody waits as long again.
TEST_F(OffersTest, ComeSoonAfterALongOutage) {
  Change(R"({"doOffersComeUp":false,"faults":[{"path":"/api/v1/offers/lobby","status":503}]})");
  Enter();
  visitor->Wait(200);
  Change(R"({"faults":[]})");
  visitor->Wait(50);
  EXPECT_TRUE(visitor->Sees("Free chips"));
}

TEST_F(OffersTest, DontCoverWhyOneIsBackInTheLobby) {
  Change(R"({"offerPause":0})");
  Enter();
  Change(R"({"doOffersComeUp":true})");
  auto* reason = Get<IUIController>().EnqueuePopup<GameReadinessKickPopup>({.queue = PopupsQueueType::KickReason});
  ComeFromTable();
  visitor->Wait(10);
  EXPECT_FALSE(Find<DailyBonusPopup>());
  reason->Close();
  WaitUntil([&] { return Find<DailyBonusPopup>(); });
}

TEST_F(OffersTest, AWheelThatWasOpenOverANightShowsWhatItPaysNow) {
  OfferWheel("Click", "111");
  Enter();
  WaitUntil([&] { return Get<OffersService>().FindHandler("wheelOfFortune")->Offer(); });
  core::Start(Get<OffersService>().ManualShowOfferPopup("wheelOfFortune"));
  visitor->WaitFor("111");
  OfferWheel("Click", "777");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day);
  TapIn(*Find<WheelOfFortunePopup>(), "claim");
  visitor->Wait(2);
  EXPECT_TRUE(visitor->Sees("777"));
  EXPECT_FALSE(visitor->Sees("111"));
}

TEST_F(OffersTest, AWheelShowsWhatItPaysAlsoIfTheDayEndsDuringItsAd) {
  OfferWheel("WatchAd", "111");
  Enter();
  auto& time = Get<TimeService>();
  std::int64_t midnight = (time.ServerTimestampSeconds() / Day + 1) * Day;
  time.SetServerTimestamp(midnight - 60);
  Load();
  auto& wheel = OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("wheelOfFortune"));
  TapIn(wheel, "claim");
  visitor->WaitFor("The reward is yours");
  OfferWheel("Click", "777");
  time.SetServerTimestamp(midnight);
  TapIn(*app->GetStage().Root().FindBelow<TestAd>(), "close");
  visitor->Wait(2);
  EXPECT_TRUE(visitor->Sees("777"));
  EXPECT_FALSE(visitor->Sees("111"));
  OfferWheel("Click", "999");
  Get<SocialSocketActions>().NewsMissed.Raise();
  visitor->Wait(1);
  EXPECT_EQ(Offered<data::WheelOfFortuneOfferResponse>("wheelOfFortune").Reward.Amount, 777) << "while it turns";
  WaitUntil([&] { return Get<AdvertisingService>().IsRewardKept(); });  // as this turn was free
}

/// The player gets what he has watched the ad for, whatever happens meanwhile.
TEST_F(OffersTest, TicketsThatAreTakenOverMidnightAreThoseThatWereShown) {
  Enter();
  for (int i = 0; i < 3; ++i) {
    Take("ticketsAd");
  }
  std::int64_t tickets = Wallet().Tickets;
  auto& popup = OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("ticketsAd"));
  TapIn(popup, "claim");
  visitor->WaitFor("The reward is yours");
  Change(R"({"clockShift":)" + std::to_string(clockShift + Day / 2) + "}");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day / 2);
  Get<SocialSocketActions>().NewsMissed.Raise();
  visitor->Wait(10);
  TapIn(*app->GetStage().Root().FindBelow<TestAd>(), "close");
  TapIn(See<ResourcesRewardPopup>("offer-tickets-at-midnight"), "button");
  WaitUntil([&] { return Wallet().Tickets != tickets; });
  EXPECT_EQ(Wallet().Tickets, tickets + 5);
}

/// Though no tile counts down to that.
TEST_F(OffersTest, TicketsThatAreOpenOverANightAreThoseOfTheNewDay) {
  auto offer = [this](const std::string& tickets) {
    Change(R"({"offers":{"ticketsAd":{"canClaim":true,"claimType":"WatchAd","availableTierIndex":0,"tiers":[)" +
           tickets + "]}}}");
  };
  offer("111");
  Enter();
  OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("ticketsAd"));
  EXPECT_TRUE(visitor->Sees("111"));
  offer("777");
  auto& time = Get<TimeService>();
  time.SetServerTimestamp(time.ServerTimestampSeconds() + Day);
  visitor->WaitFor("777");
}

/// As a day was left out, the run has begun anew.
TEST_F(OffersTest, ADailyBonusThatWasOpenOverANightShowsTheDaysAsTheyAreNow) {
  Enter();
  auto& time = Get<TimeService>();
  std::int64_t midnight = (time.ServerTimestampSeconds() / Day + 1) * Day;
  auto offer = [this](int today, std::int64_t tomorrow) {
    data::DailyBonusOfferResponse bonus;
    bonus.CanClaim = true;
    for (int day = 1; day <= 7; ++day) {
      std::vector rewards(std::abs(day - today), data::MakeMultipliedResource(100, data::Currency::Chips, {}));
      bonus.Days.push_back({.DayNum = day, .Claimed = day < today, .CanClaim = day == today, .Rewards = rewards});
    }
    bonus.Days[today].Timestamp = tomorrow;
    Change(R"({"offers":{"dailyBonus":)" + json::ToText(bonus, json::Plain) + "}}");
  };
  offer(5, midnight);
  Load();
  core::Start(Get<OffersService>().ManualShowOfferPopup("dailyBonus"));
  auto& popup = See<DailyBonusPopup>("daily-bonus-before-a-night");
  offer(1, midnight + Day);
  time.SetServerTimestamp(midnight + Day / 3);  // the device has slept
  visitor->Wait(2);
  std::string looks;
  popup.GetNode().ForEachBelow<DailyBonusDayCard>([&](const DailyBonusDayCard& card) {
    for (const char* sign : {"done", "timer", "today"}) {
      const Node& node = *card.GetNode().FindBelow(sign);
      looks += node.Get(Property::ScaleX) * node.Get(Property::Opacity) > 0 ? sign : "";
    }
    looks += card.GetNode().FindBelow("claim")->Find<Button>()->IsInteractable() ? "! " : " ";
    card.GetNode().ForEachBelow<ResourceRewardComponent>(
        [&](const ResourceRewardComponent& reward) { looks += reward.GetNode().IsShown() ? "+" : ""; });
  });
  EXPECT_EQ(looks, "today! timer + ++ +++ ++++ +++++ ++++++");
}

TEST_F(OffersTest, AWheelWithoutTurnsHasAllItsPrizes) {
  Change(
      R"({"offers":{"wheelOfFortune":{"totalChargesAvailable":3,"wheelRewards":[{"currency":"Chips","amount":111}]}}})");
  Enter();
  int prizes = 0;
  OffersVisitor(*app, *visitor)
      .Open(*Get<OffersService>().FindHandler("wheelOfFortune"))
      .GetNode()
      .ForEachBelow<CurrencyContainer>(
          [&](const CurrencyContainer& prize) { prizes += prize.GetText().ends_with("111"); });
  EXPECT_EQ(prizes, 8);
}

/// Without a new start and without a game.
TEST_F(OffersTest, WhatIsThereAgainAfterAWhileIsOffered) {
  Enter();
  WaitForNews(Get<SocialSocketActions>());
  auto& time = Get<TimeService>();
  const OfferHandler& wheel = *Get<OffersService>().FindHandler("wheelOfFortune");
  const std::string offer = R"({"offers":{"wheelOfFortune":{"claimType":"Click",)";
  constexpr std::int64_t While = Day / 4;  // on the same day
  Change(offer + R"("chargesResetTime":)" + std::to_string(time.ServerTimestampSeconds() + While) + "}}}");
  auto load = Get<OffersService>().UpdateOffers();
  WaitUntil([&] { return load.IsDone() && !wheel.CanClaim(); });
  Change(offer + R"("canClaim":true}}})");
  time.SetServerTimestamp(time.ServerTimestampSeconds() + While);
  WaitUntil([&] { return wheel.CanClaim(); });
}

TEST_F(OffersTest, NameAndFaceAreChangedFromTheirOffer) {
  Change(R"({"doOffersComeUp":false,"offers":{"nameAndAvatar":{"popupWeight":500,"claimType":"Click",
             "reward":{"currency":"Chips","amount":1500}}}})");
  Enter();
  std::int64_t chips = Wallet().Chips;
  visitor->Tap(*Find<NameAndAvatarOfferWidget>());
  WaitUntil([&] { return Find<NameAndAvatarOfferPopup>(); });
  visitor->Wait(1);
  TapIn(*Find<NameAndAvatarOfferPopup>(), "claim");  // too early
  TapIn(*Find<NameAndAvatarOfferPopup>(), "changeName");
  visitor->Wait(1);
  visitor->SavePicture("pictures/offer-change-name.png");
  EXPECT_TRUE(Find<ChangeNameDialog>());
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  EXPECT_FALSE(Find<ChangeNameDialog>());
  EXPECT_EQ(Wallet().Chips, chips);
  TapIn(*Find<NameAndAvatarOfferPopup>(), "close");
  WaitUntil([&] { return !Find<NameAndAvatarOfferPopup>(); });
  visitor->SavePicture("pictures/offer-tiles.png");
}

TEST_F(OffersTest, WhetherNameAndFaceAreDoneIsAskedOnlyWhenTheyHaveChanged) {
  Enter();
  WaitForNews(Get<SocialSocketActions>());
  OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("nameAndAvatar"));
  visitor->WaitForPictures();
  int questions = 0;
  LogListener log([&](LogLevel, std::string_view line) {
    questions += line.find("getOffer") != std::string_view::npos && line.find("(Success)") != std::string_view::npos;
  });
  Get<SocialSocketActions>().NewsMissed.Raise();
  visitor->Wait(3);
  visitor->WaitForPictures();
  EXPECT_EQ(questions, 0);
}

TEST_F(OffersTest, AnOfferMayGoWhileItsPopupAsksForIt) {
  const std::string offer = R"({"popupWeight":500,"claimType":"Click","reward":{"currency":"Chips","amount":1500}})";
  Change(R"({"doOffersComeUp":false,"offers":{"nameAndAvatar":)" + offer + "}}");
  Enter();
  Change(R"({"offers":{"nameAndAvatar":null},"faults":[{"path":"/api/v1/offers/lobby/getOffer","delay":1,"status":200,
             "body":")" +
         std::string(R"({\"offer\":{\"popupWeight\":500}})") + R"("}]})");
  visitor->Tap(*Find<NameAndAvatarOfferWidget>());
  WaitUntil([&] { return Find<NameAndAvatarOfferPopup>(); });
  Load();
  EXPECT_FALSE(Get<OffersService>().FindHandler("nameAndAvatar")->Offer());
  WaitUntil([&] { return !Find<NameAndAvatarOfferPopup>(); });
}

/// Also in an open popup, after a breakthrough as in a new season.
TEST_F(OffersTest, FreeChipsAreThoseOfTheLeagueThatOneIsInNow) {
  constexpr int Season = 600;
  Enter();
  WaitForNews(Get<SocialSocketActions>());
  auto& popup = OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("rewarded"));
  auto waitFor = [&](std::int64_t chips) {
    const auto& reward = *popup.GetNode().FindBelow("reward")->FindBelow<Text>();
    WaitUntil([&] { return reward.GetText().ends_with(" " + ToSeparatedString(chips)); });
  };
  waitFor(500);
  Control("league", R"({"playerId":100001,"amount":1000})");
  waitFor(1000);
  Control("league", R"({"playerId":100001,"amount":1900})");
  Change(R"({"seasonSeconds":)" + std::to_string(Season) + "}");
  visitor->WaitForPictures();
  Change(R"({"clockShift":)" + std::to_string(clockShift + Season) + "}");
  waitFor(1500);
}

/// Also if the time for which they are doubled ends during the ad.
TEST_F(OffersTest, LeaguePointsAreThoseThatWereShown) {
  Enter();
  Control("league", R"({"playerId":100001,"amount":10})");
  WaitUntil([&] { return Find<LeagueReelPopup>(); });
  WaitUntil([&] { return !Find<LeagueReelPopup>(); });
  Take("leagueRatingMultiplier");
  Get<LastGameDataKeeper>().UpdateLastGameEnd(Get<TimeService>().ServerTimestampSeconds());
  Load();
  core::Start(Get<OffersService>().ManualShowOfferPopup("leagueRatingOffer"));
  auto shows80 = [](const Component& popup) {
    bool isFound = false;
    popup.GetNode().ForEachBelow<Text>([&](const Text& label) { isFound |= label.GetText().ends_with(" 80"); });
    return isFound;
  };
  auto& popup = See<LeagueRatingOfferPopup>("offer-rating-at-its-end");
  EXPECT_TRUE(shows80(popup));
  TapIn(popup, "claim");
  visitor->WaitFor("The reward is yours");
  Change(R"({"clockShift":)" + std::to_string(clockShift + 31 * 60) + "}");
  TapIn(*app->GetStage().Root().FindBelow<TestAd>(), "close");
  EXPECT_TRUE(shows80(See<ResourcesRewardPopup>("offer-rating-at-its-end-paid")));
}

TEST_F(OffersTest, LeaguesStandInTheirOrder) {
  Enter();
  TapIn(OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("rewarded")), "hint");
  visitor->Wait(1);
  visitor->SavePicture("pictures/offer-rewarded-leagues.png");
  auto heightOf = [this](std::string_view league) { return visitor->Find(league).ToStage()({}).y; };
  EXPECT_LT(heightOf("Bronze league"), heightOf("Silver league"));
  EXPECT_LT(heightOf("Silver league"), heightOf("Gold league"));
}

/// As it would not be paid any more.
TEST_F(OffersTest, HelpGoesWithTheNeedForIt) {
  Enter();
  WaitForNews(Get<SocialSocketActions>());
  Pay("Chips", 100 - Wallet().Chips, "game_bet");
  Load();
  OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("bankrupt"));
  Pay("Chips", 1000, "league_reward");
  WaitUntil([&] { return !Find<BankruptOfferPopup>(); });
  EXPECT_FALSE(Get<OffersService>().FindHandler("bankrupt")->Offer());
}

/// The claim fails, but the ad was seen.
TEST_F(OffersTest, NoAdIsWatchedForNothing) {
  Change(R"({"doOffersComeUp":false,"faults":[{"path":"/api/v1/offers/lobby/claim","status":500,"times":1}]})");
  Enter();
  std::int64_t chips = Wallet().Chips;
  OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("rewarded"));
  auto& popup = See<RewardedOfferPopup>("offer-rewarded");
  TapIn(popup, "claim");
  visitor->WaitFor("The reward is yours");
  TapIn(*app->GetStage().Root().FindBelow<TestAd>(), "close");
  WaitUntil([&] { return popup.GetNode().FindBelow("claim")->Find<Button>()->IsInteractable(); });
  visitor->SavePicture("pictures/offer-rewarded-failed.png");
  EXPECT_EQ(Wallet().Chips, chips);
  TapIn(popup, "claim");
  visitor->Wait(0.5);
  EXPECT_FALSE(app->GetStage().Root().FindBelow<TestAd>());
  visitor->WaitFor("Collect");
  TapIn(See<ResourcesRewardPopup>("offer-rewarded-paid"), "button");
  WaitUntil([&] { return Wallet().Chips == chips + 500; });
}

TEST_F(OffersTest, NameAndFaceArePaidOnce) {
  Album::SavePhoto(folder / "photo.png");
  Enter([this](Scope& scope) { scope.Singleton<Album>(folder / "photo.png").As<device::UserFiles>(); });
  WaitForNews(Get<SocialSocketActions>());  // which also asks for the profile
  OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("nameAndAvatar"));
  auto& popup = See<NameAndAvatarOfferPopup>("offer-name-new");
  std::string photo = *ReadFile(folder / "photo.png");
  WriteFile(folder / "photo.png", "no picture");
  TapIn(popup, "changeAvatar");
  visitor->WaitFor("We can't read this picture");
  WriteFile(folder / "photo.png", photo);
  Change(R"({"faults":[{"path":"/api/v1/player/profile","times":1,"status":200,
             "body":"{\"photos\":[{\"id\":1}],\"photosLimits\":{\"defaultLimit\":1}}"}]})");
  WaitUntil([&] { return popup.GetNode().FindBelow("changeAvatar")->Find<Button>()->IsInteractable(); });
  TapIn(popup, "changeAvatar");
  visitor->WaitFor("All places for photos are taken");
  WaitUntil([&] { return popup.GetNode().FindBelow("changeAvatar")->Find<Button>()->IsInteractable(); });
  TapIn(popup, "changeAvatar");
  visitor->WaitFor("Which part shall we show?");
  visitor->Tap(*Find<ImageCropper>()->GetNode().FindBelow("done"));
  WaitUntil([&] { return !Get<PlayerProfileService>().PlayerProfile().Avatar.empty(); });
  TapIn(popup, "changeName");
  visitor->Wait(0.5);
  auto& field = *Find<QuarnMobileInput>();
  field.Select();
  field.SelectAll();
  app->OnText("Margo");
  visitor->Wait(0.1);
  Change(R"({"faults":[{"path":"/api/v1/offers/lobby/getOffer","times":1,"status":503}]})");
  TapIn(*Find<ChangeNameDialog>(), "change");
  WaitUntil([&] { return popup.GetNode().FindBelow("claim")->Find<Button>()->IsInteractable(); });
  visitor->SavePicture("pictures/offer-name-done.png");
  std::int64_t chips = Wallet().Chips;
  Take("nameAndAvatar");
  EXPECT_EQ(Wallet().Chips, chips + 1500);
  EXPECT_FALSE(Find<NameAndAvatarOfferWidget>());
}

TEST_F(OffersTest, WhatComesUpAfterAGameReachesItsEnd) {
  Change(R"({"offerPause":0})");
  Enter();
  Control("games", R"({"playerId":100001,"won":30})");
  Control("league", R"({"playerId":100001,"amount":10})");
  WaitUntil([&] { return Find<LeagueReelPopup>(); });
  WaitUntil([&] { return !Find<LeagueReelPopup>(); });
  EXPECT_FALSE(IsWanted("rewarded"));
  Change(R"({"doOffersComeUp":true})");
  Take("leagueRatingMultiplier");
  ComeFromTable();
  Take("dailyBonus");
  Take("wheelOfFortune");
  Take("rewarded");

  auto& rating = See<LeagueRatingOfferPopup>("offer-rating");
  EXPECT_TRUE(visitor->Sees("80"));  // twice as much as without the booster
  TapIn(rating, "claim");
  visitor->WaitFor("The reward is yours");
  TapIn(*app->GetStage().Root().FindBelow<TestAd>(), "close");
  WaitUntil([&] { return Find<LeagueReelPopup>(); });
  for (int i = 0; i < 6; ++i) {
    visitor->Wait(0.6);
    visitor->SavePicture("pictures/offer-rating-" + std::to_string(i) + ".png");
  }
  TapIn(See<ResourcesRewardPopup>("offer-rating-reward"), "button");
  WaitUntil([&] { return !Find<LeagueRatingOfferPopup>(); });

  TapIn(See<LifetimeOfferPopup>("offer-sale"), "ok");
  WaitUntil([&] { return !Find<OfferPopup>(); });
  EXPECT_FALSE(IsWanted("lifetimeOffer"));
  ComeFromTable();
  TapIn(See<TournamentsOfferPopup>("offer-tournaments"), "close");
  WaitUntil([&] { return !Find<OfferPopup>(); });
  ComeFromTable();
  auto& vip = See<VipOfferPopup>("offer-vip");
  EXPECT_TRUE(vip.GetNode().FindBelow<DecorDisplayer>()->GetPicture());
  TapIn(vip, "close");
  WaitUntil([&] { return !Find<OfferPopup>(); });
  EXPECT_FALSE(IsWanted("vip"));
  ComeFromTable();  // the store asks whether the player likes the game, and shows nothing on a desktop
  WaitUntil([&] { return !Get<OffersService>().InProcessingCycle(); });
  EXPECT_FALSE(IsWanted("rateUs"));
  ComeFromTable();
  visitor->WaitFor("The reward is yours");
  TapIn(*app->GetStage().Root().FindBelow<TestAd>(), "close");
  WaitUntil([&] { return !Get<OffersService>().InProcessingCycle(); });
  EXPECT_FALSE(IsWanted("interstitial"));
}

TEST_F(OffersTest, AClaimIsFinishedWhateverHappens) {
  Change(R"({"doOffersComeUp":true,"offerPause":0})");
  Enter();
  std::int64_t chips = Wallet().Chips;
  auto& daily = See<DailyBonusPopup>("offer-daily");
  Change(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","delay":1,"times":1},
                       {"path":"/socialSocket","status":503}]})");  // so that nobody gets a new connection
  TapIn(daily, "claim");
  Get<OffersService>().PauseOffersCycle();  // something else opens, and the popup goes
  WaitUntil([&] { return Wallet().Chips != chips; });
  visitor->Wait(1);
  EXPECT_EQ(Wallet().Chips, chips + 100);
  EXPECT_FALSE(Find<DailyBonusPopup>());
  WaitUntil([&] { return !Get<OffersService>().FindHandler("dailyBonus")->CanClaim(); });
  Get<OffersService>().ResumeOffersCycle();
  auto& wheel = See<WheelOfFortunePopup>("offer-wheel");
  Change(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","isCut":true,"times":1}]})");
  TapIn(wheel, "claim");
  WaitUntil([&] { return visitor->Sees("Spin 2/3"); });  // which is for another prize
  visitor->Wait(1);
  TapIn(wheel, "reject");
  WaitUntil([&] { return !Find<OfferPopup>(); });

  Pay("Chips", 50 - Wallet().Chips, "game_bet");
  EXPECT_TRUE(IsWanted("bankrupt"));
  OffersVisitor(*app, *visitor).Open(*Get<OffersService>().FindHandler("bankrupt"));
  Change(R"({"faults":[{"path":"/socialSocket","status":503}]})");
  Control("hub", R"({"hub":"/social","method":"drop"})");
  TapIn(See<BankruptOfferPopup>("offer-help"), "claim");
  visitor->Wait(3);
  visitor->SavePicture("pictures/offer-without-hub.png");
  app->OnKey(device::Key::Back, false, false);
  visitor->Wait(1);
  EXPECT_TRUE(Find<BankruptOfferPopup>());
  WaitUntil([&] { return !Find<BankruptOfferPopup>(); });
  EXPECT_EQ(Wallet().Chips, 50);
  Change(R"({"faults":[]})");
  WaitUntil([&] { return Wallet().Chips == 550; });
}

/// The answer to the first spin is lost, and with it the line.
TEST_F(OffersTest, TheNextSpinIsNotTakenForTheLastOne) {
  Enter();
  auto& offers = Get<OffersService>();
  WaitUntil([&] { return offers.FindHandler("wheelOfFortune"); });
  auto spin = [&] {
    auto claim = offers.FindHandler("wheelOfFortune")->ClaimOffer({});
    WaitUntil([&] { return claim.IsDone(); });
    return claim.Result();
  };
  auto spins = [&] {
    Load();
    return Offered<data::WheelOfFortuneOfferResponse>("wheelOfFortune").AvailableChargeIndex.value_or(-1);
  };
  Change(R"({"faults":[{"path":"/api/v1/offers/lobby/claim","isCut":true,"times":1},
                       {"path":"/api/v1/offers","isLost":true}]})");
  EXPECT_FALSE(spin());
  Change(R"({"faults":[]})");
  EXPECT_EQ(spins(), 1);
  EXPECT_TRUE(spin());
  EXPECT_EQ(spins(), 2) << "as its ad has been watched";
}

TEST_F(OffersTest, OddOffersAreInNobodysWay) {
  constexpr std::pair<const char*, const char*> Offers[] = {
      {"tournamentTicketsOffer", R"("shopItemKey":7)"},
      {"dailyBonus", R"("days":[{"dayNum":9,"canClaim":true}])"},
      {"wheelOfFortune", R"("totalChargesAvailable":3)"},
      {"rewarded", R"("rewardsLeague":"gold","availableRewards":{"gold":[]})"},
      {"ticketsAd", R"("availableTierIndex":5)"},
      {"emaOffer", R"("shopItemKey":"offer_chips_25000","expirationDate":5)"},
      {"lifetimeOffer", R"("shopItemKey":"nothing","expirationDate":99999999999)"},
      {"leagueRatingMultiplier", R"("canClaim":false,"activeMultiplierExpiredTimestamp":5)"},
      {"bankrupt", R"("chipsReward":500)"},  // which the service has taken back
  };
  std::string offers;
  for (auto& [name, members] : Offers) {
    offers += (offers.empty() ? "\"" : ",\"") + std::string(name) + R"(":{"showPopup":true,"claimType":"Click",
        "ignoreCooldownBetweenPopupsAfterShow":true,"popupWeight":9,"canClaim":true,)" +
              members + "}";
  }
  Change(R"({"offers":{)" + offers + "}}");
  Enter();
  std::int64_t chips = Wallet().Chips;
  int closed = 0;
  Ref<OfferPopup> last;
  WaitUntil([&] {
    if (auto* popup = Find<OfferPopup>(); popup && !popup->IsCompleted()) {
      if (!last || popup != &*last) {
        visitor->SavePicture("pictures/offer-odd-" + std::to_string(closed++) + ".png");
        last = popup;
      }
      TapIn(*popup, dynamic_cast<BankruptOfferPopup*>(popup) ? "claim" : "close");
    }
    return closed > 0 && !Get<OffersService>().InProcessingCycle();
  });
  EXPECT_EQ(closed, 3);
  EXPECT_EQ(Wallet().Chips, chips);
}

/// All of these weigh the same, and have an order of their own.
TEST_F(OffersTest, NoneHoldsUpTheNextOne) {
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
  Change(R"({"doOffersComeUp":false,"offers":{)" + offers + R"(},"faults":[{"path":"/api/v1/offers/lobby/claim",
             "status":400,"body":"{\"key\":\"offer_not_claimable_by_player\"}"}]})");
  Enter();
  for (auto& [name, members] : Offers) {
    SCOPED_TRACE(name);
    WaitUntil([&] { return Find<OfferPopup>() && Find<OfferPopup>()->GetNode().IsShown(); });
    visitor->Wait(1);
    visitor->SavePicture(std::string("pictures/offer-") + name + ".png");
    Ref<OfferPopup> popup(Find<OfferPopup>());
    EXPECT_EQ(popup->Handler().OfferName(), name);
    TapIn(*popup, "claim");
    for (int i = 0; i < 12 && popup && !popup->IsCompleted(); ++i) {  // the wheel turns for some seconds
      std::this_thread::sleep_for(std::chrono::milliseconds(50));
      visitor->Wait(1);
      if (popup && i > 1) {
        TapIn(*popup, "close");
      }
    }
    WaitUntil([&] { return !popup; });
    ASSERT_FALSE(HasFailure());
  }
}

}  // namespace

}  // namespace client
