#include "economy/offers/daily_bonus_popup.h"
#include "economy/offers/name_and_avatar_offer_popup.h"
#include "economy/offers/offer_widgets.h"
#include "economy/offers/offers_service.h"
#include "economy/offers/wheel_of_fortune_popup.h"
#include "economy_test.h"
#include "profile/dialogs/change_name_dialog.h"

namespace client {

namespace {

class OffersTest : public EconomyTest {
 protected:
  static constexpr int Day = 24 * 60 * 60;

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
};

TEST_F(OffersTest, BringsSomethingEachDay) {
  constexpr int Chips[] = {100, 200, 300};
  for (int day = 0; day < 3; ++day) {
    SCOPED_TRACE("day " + std::to_string(day + 1));
    Change(R"({"tokenLifetime":100000000,"doOffersComeUp":true,"clockShift":)" + std::to_string(day * Day) + "}");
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
    data::MultipliedResource reward = dynamic_cast<const OfferHandlerOf<data::WheelOfFortuneOfferResponse>&>(
                                          *Get<OffersService>().FindHandler("wheelOfFortune"))
                                          .Offer()
                                          ->Reward;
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

TEST_F(OffersTest, NoneHoldsUpTheNextOne) {
  constexpr std::pair<const char*, const char*> Offers[] = {
      {"dailyBonus", R"("days":[{"dayNum":1,"canClaim":true,"rewards":[{"currency":"Chips","amount":100}]}])"},
      {"welcomeBackBonus", R"("chipsReward":1000)"},
      {"bankrupt", R"("chipsReward":500)"},
      {"wheelOfFortune", R"("reward":{"currency":"Chips","amount":100},"totalChargesAvailable":3,
                            "availableChargeIndex":0,"wheelRewards":[{"currency":"Chips","amount":100}])"},
      {"rewarded", R"("availableRewards":{"none":[{"currency":"Chips","amount":500}]},"rewardsLeague":"none")"},
      {"ticketsAd", R"("tiers":[1,2,3],"availableTierIndex":0)"},
      {"nameAndAvatar", R"("isAvatarSet":true,"isNameChanged":true,"reward":{"currency":"Chips","amount":1500})"},
      {"leagueRatingOffer", R"("availableRating":300,"multiplier":2)"},
      {"leagueRatingMultiplier", R"("multiplier":2,"multiplierDurationSeconds":1800)"},
  };
  std::string offers;
  int weight = 100;
  for (auto& [name, members] : Offers) {
    offers += (offers.empty() ? "\"" : ",\"") + std::string(name) + R"(":{"canClaim":true,"showPopup":true,
        "claimType":"Click","ignoreCooldownBetweenPopupsAfterShow":true,"popupWeight":)" +
              std::to_string(weight--) + "," + members + "}";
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
