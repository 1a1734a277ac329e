/*
 * Acts as a player who claims an offer, and compares the balance afterwards with the promised one.
 * Claim opens the popup, adds the rewards to the balance that the service reports, and taps the
 * claim button. FinishClaiming then deals with whatever appears until the client shows the
 * expected balance, and at last the service is asked again. Opening and finishing poll the stage
 * until a deadline. The lobby must be on the stage, because its offers component gives access to
 * the services.
 */
#include "offer_driver.h"

#include <fmt/format.h>

#include "economy/ads/test_ad.h"
#include "economy/wallet/resources_reward_popup.h"
#include "engine/core/system.h"
#include "engine/ui/scroll_view.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/server_methods.h"
#include "offers/offer_popup.h"
#include "offers/offer_widget_component.h"
#include "offers/offers_service.h"
#include "offers/offers_widgets_component.h"
#include "services/player/player_profile_service.h"

namespace client {

namespace {

// Returns null if the handler belongs to another type of offer, so GetCurrentRewards can try one
// type after another.
template <class Response>
const Response* FindOffer(const OfferHandler& handler) {
  auto* typed = dynamic_cast<const OfferHandlerOf<Response>*>(&handler);
  return typed ? typed->Offer() : nullptr;
}

/// Returns the rewards that the player can claim now.
std::vector<data::ResourceData> GetCurrentRewards(const OfferHandler& handler) {
  if (auto* daily = FindOffer<data::DailyBonusOfferResponse>(handler)) {
    // Finds the first day that can be claimed. If there is none, no reward is expected.
    auto today = std::ranges::find(daily->Days, true, &data::DailyBonusDayResponse::CanClaim);
    if (today == daily->Days.end()) {
      return {};
    }
    return {today->Rewards.begin(), today->Rewards.end()};
  }
  if (auto* wheel = FindOffer<data::WheelOfFortuneOfferResponse>(handler)) {
    return {wheel->Reward};
  }
  if (auto* rewarded = FindOffer<data::RewardedOfferResponse>(handler)) {
    return rewarded->AvailableRewards.at(rewarded->RewardsLeague);
  }
  if (auto* tickets = FindOffer<data::TicketsAdOfferResponse>(handler)) {
    // An absent index or one outside the tiers throws, so a test can't go on with a wrong
    // expectation. With tiers of 5, 10 and 20 tickets, index 1 promises 10.
    auto tier = static_cast<std::size_t>(tickets->AvailableTierIndex.value());
    return {{data::Currency::Tickets, tickets->Tiers.at(tier)}};
  }
  if (auto* welcome = FindOffer<data::WelcomeBackBonusOfferResponse>(handler)) {
    return {{data::Currency::Chips, welcome->ChipsReward}};
  }
  if (auto* bankrupt = FindOffer<data::BankruptOfferResponse>(handler)) {
    return {{data::Currency::Chips, bankrupt->ChipsReward}};
  }
  if (auto* nameAndAvatar = FindOffer<data::NameAndAvatarOfferResponse>(handler)) {
    return {nameAndAvatar->Reward};
  }
  // For other types of offers, Claim expects an unchanged balance. A new type that pays something
  // needs a branch above.
  return {};
}

/// Returns the scope of a view in the lobby, which gives access to the services of the player who is signed in.
Scope& GetLobbyScope(Application& app) { return *app.GetStage().Find<OffersWidgetsComponent>()->GetScope(); }

std::string Describe(const data::PlayerWallet& wallet) {
  return fmt::format("{} chips and {} tickets", wallet.Chips, wallet.Tickets);
}

// Compares exactly the two amounts that FetchWallet fills in.
bool AreSame(const data::PlayerWallet& one, const data::PlayerWallet& other) {
  return one.Chips == other.Chips && one.Tickets == other.Tickets;
}

}  // namespace

data::PlayerWallet OfferDriver::FetchWallet() const {
  // Asks the server instead of reading the client's own profile, so that the check covers what was
  // really paid.
  auto task = GetLobbyScope(_app).Get<ServerMethods>().Auth->GetCurrentPlayer();
  while (!task.IsDone()) {
    // Waits in small steps, because the request completes while the client keeps running.
    _driver.Wait(0.01);
  }
  data::CurrentPlayer player = task.Result().Item;
  return {.Chips = player.Chips, .Tickets = player.Tickets};
}

void OfferDriver::TapIfVisible(const Node& view, std::string_view buttonName) {
  // Tap the last match. The cards in a popup can have buttons with the same name, which come before its own button.
  const Node* lastMatch = nullptr;
  view.ForEachInTree<Button>([&](const Button& button) {
    const Node& node = button.GetNode();
    // Hidden and disabled buttons don't count, so a tap on a button that was disabled by an
    // earlier tap is skipped.
    if (node.Name() == buttonName && node.IsShown() && button.IsInteractable()) {
      lastMatch = &node;
    }
  });
  // Without a match nothing happens. The loops that call this function simply try again in their
  // next round.
  if (lastMatch) {
    _driver.Tap(*lastMatch);
  }
}

/// Does nothing if the offer has no tile.
void OfferDriver::TapTile(const OfferHandler& handler) {
  std::vector<OfferWidgetComponent*> tiles = _app.GetStage().FindAll<OfferWidgetComponent>();
  // Compares addresses, because the tile refers to the same handler object that the caller has.
  auto isTileOfOffer = [&](const OfferWidgetComponent* tile) { return &tile->Handler() == &handler; };
  auto tile = std::ranges::find_if(tiles, isTileOfOffer);
  if (tile == tiles.end()) {
    return;
  }
  const Node& node = (*tile)->GetNode();
  // The tiles may not fit on the screen, so scroll this one to the middle.
  auto& scrollView = *_app.GetStage().Find<OffersWidgetsComponent>()->GetNode().FindInTree<ScrollView>();
  // For example, a tile at 900 in a scroll view that starts at 0 and is 540 wide needs a scroll by
  // 900 - 270 = 630, which moves its left edge to 270. The result is negative for a tile left of
  // the middle.
  float tileStart = node.ToStage()(Point()).x - scrollView.GetNode().ToStage()(Point()).x;
  scrollView.ScrollBy(tileStart - scrollView.GetNode().Size(Width) / 2);
  // Gives the scrolling time to end before the tile is tapped.
  _driver.Wait(0.5);
  _driver.Tap(node);
}

OfferPopup& OfferDriver::Open(const OfferHandler& handler) {
  auto deadline = System::Get().Uptime() + UiDriver::Timeout;
  while (System::Get().Uptime() < deadline) {
    auto* popup = _app.GetStage().Find<OfferPopup>();
    // A completed popup counts as none, so it is never returned to the caller.
    if (!popup || popup->IsCompleted()) {
      TapTile(handler);
    } else if (&popup->Handler() == &handler) {
      _driver.Wait(0.5);  // until the opening animation has ended
      return *popup;
    } else {
      // The next round checks whether the other offer has really closed.
      TapIfVisible(popup->GetNode(), "close");
    }
    _driver.Wait(0.1);
  }
  throw std::runtime_error("can't open the offer " + handler.OfferName());
}

void OfferDriver::Claim(const std::string& name, const std::function<void()>& inspect) {
  const OfferHandler& handler = *GetLobbyScope(_app).Get<OffersService>().FindHandler(name);
  // Weak, because the popup can be destroyed as soon as the offer is claimed. The checks below
  // depend on this.
  WeakRef<OfferPopup> popup(&Open(handler));
  // The balance and the rewards are both read before the tap, or the payment would be counted
  // twice. With 1000 chips and a reward of 500, 1500 are expected.
  data::PlayerWallet expectedWallet = FetchWallet();
  for (const data::ResourceData& reward : GetCurrentRewards(handler)) {
    // A reference, so that the addition below changes the expected wallet. Everything but chips is
    // added to the tickets.
    auto& balance = reward.Currency == data::Currency::Chips ? expectedWallet.Chips : expectedWallet.Tickets;
    balance += reward.Amount;
  }
  TapIfVisible(popup->GetNode(), "claim");
  if (popup) {
    TapIfVisible(popup->GetNode(), "claim");  // a double tap must not claim the offer twice
  }
  if (inspect) {
    _driver.Wait(2);
    inspect();
  }
  FinishClaiming(popup, expectedWallet);
  data::PlayerWallet actualWallet = FetchWallet();
  // Differences in both directions count. If 1500 chips are expected, both 1000 (not paid) and
  // 2000 (paid twice) throw.
  if (!AreSame(actualWallet, expectedWallet)) {
    throw std::runtime_error(fmt::format("after the offer {}, the player should have {}, but the service reports {}",
                                         name, Describe(expectedWallet), Describe(actualWallet)));
  }
}

/// Watches the ad if there is one, collects the reward, and closes the offer if it is still open.
void OfferDriver::FinishClaiming(const WeakRef<OfferPopup>& popup, const data::PlayerWallet& expectedWallet) {
  auto& profile = GetLobbyScope(_app).Get<PlayerProfileService>();
  auto deadline = System::Get().Uptime() + UiDriver::Timeout;
  while (System::Get().Uptime() < deadline) {
    _driver.Wait(0.5);
    // The ad and the reward come before the balance, because the balance can already be right
    // while one of them is still open.
    if (auto* ad = _app.GetStage().Root().FindInTree<TestAd>()) {
      bool hasAdEnded = !ad->IsEnabled();
      // While the ad is still running, nothing is tapped and the loop goes on.
      if (hasAdEnded) {
        TapIfVisible(ad->GetNode(), "close");
      }
    } else if (auto* reward = _app.GetStage().Find<ResourcesRewardPopup>()) {
      TapIfVisible(reward->GetNode(), "button");
    } else if (AreSame(profile.PlayerProfile().Wallet, expectedWallet)) {
      // Success needs both the right balance and a popup that is gone or completed.
      if (!popup || popup->IsCompleted()) {
        return;
      }
      TapIfVisible(popup->GetNode(), "close");
    }
  }
  throw std::runtime_error(fmt::format("the player's balance never became {}", Describe(expectedWallet)));
}

}  // namespace client
