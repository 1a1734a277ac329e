/*
 * Claims offers through the user interface and verifies the payment with the service. The expected
 * wallet is computed before the claim button is tapped, from the reported balance and the rewards
 * in the offer. After the tap, a polling loop closes ads, rewards and the popup until the client's
 * own profile matches, and a last request confirms the amounts. All services come from the scope
 * of the lobby's offers component, so the lobby must be on the stage for every step.
 */
#include "offers_driver.h"

#include <fmt/format.h>

#include <chrono>

#include "economy/ads/test_ad.h"
#include "economy/wallet/resources_reward_popup.h"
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

// The cast fails for a handler of another type, and the null result tells the caller to try the
// next one.
template <class Response>
const Response* FindOffer(const OfferHandler& handler) {
  auto* typed = dynamic_cast<const OfferHandlerOf<Response>*>(&handler);
  return typed ? typed->Offer() : nullptr;
}

/// Returns the rewards that the player can claim now.
std::vector<data::ResourceData> GetCurrentRewards(const OfferHandler& handler) {
  if (auto* daily = FindOffer<data::DailyBonusOfferResponse>(handler)) {
    // Looks for the first day whose CanClaim is true; later ones are ignored.
    auto today = std::ranges::find(daily->Days, true, &data::DailyBonusDayResponse::CanClaim);
    // Both results name the vector type, because the two sides of a conditional expression need a
    // common type.
    return today == daily->Days.end() ? std::vector<data::ResourceData>()
                                      : std::vector<data::ResourceData>(today->Rewards.begin(), today->Rewards.end());
  }
  if (auto* wheel = FindOffer<data::WheelOfFortuneOfferResponse>(handler)) {
    return {wheel->Reward};
  }
  if (auto* rewarded = FindOffer<data::RewardedOfferResponse>(handler)) {
    // Throws if there is no entry for the player's league, instead of expecting a wrong amount.
    return rewarded->AvailableRewards.at(rewarded->RewardsLeague);
  }
  if (auto* tickets = FindOffer<data::TicketsAdOfferResponse>(handler)) {
    // The index must be present and within the tiers, otherwise this throws. Index 0 of the tiers
    // 3 and 6 promises 3 tickets.
    return {
        {data::Currency::Tickets, tickets->Tiers.at(static_cast<std::size_t>(tickets->AvailableTierIndex.value()))}};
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
  // No reward is known for other offers, so their claim must leave the balance as it is.
  return {};
}

std::string Describe(const data::PlayerWallet& wallet) {
  return fmt::format("{} chips and {} tickets", wallet.Chips, wallet.Tickets);
}

// Other amounts would be missed here, so a new currency must be added both to this comparison and
// to Balance.
bool AreSame(const data::PlayerWallet& one, const data::PlayerWallet& other) {
  return one.Chips == other.Chips && one.Tickets == other.Tickets;
}

}  // namespace

// Requests the player from the server each time, so the result doesn't depend on what the client
// has stored.
data::PlayerWallet OffersDriver::Balance() const {
  auto task = _app.GetStage().Find<OffersWidgetsComponent>()->GetScope()->Get<ServerMethods>().Auth->GetCurrentPlayer();
  while (!task.IsDone()) {
    // The client has to go on running for the answer to arrive, hence the short waits instead of a
    // blocking one.
    _driver.Wait(0.01);
  }
  data::CurrentPlayer player = task.Result().Item;
  return {.Chips = player.Chips, .Tickets = player.Tickets};
}

// Returns whether a button was tapped, which says nothing about the effect of the tap.
bool OffersDriver::TapIfVisible(const Node& view, std::string_view name) {
  const Node* found = nullptr;  // the last match, because the buttons on the cards come first
  view.ForEachDescendant<Button>([&](const Button& button) {
    // A button must be shown and interactable, as a player couldn't use it otherwise.
    if (button.GetNode().Name() == name && button.GetNode().IsShown() && button.IsInteractable()) {
      found = &button.GetNode();
    }
  });
  if (found) {
    _driver.Tap(*found);
  }
  return found;
}

// Returns false if the offer has no tile. Open then keeps polling until the popup appears in
// another way.
bool OffersDriver::TapTile(const OfferHandler& handler) {
  for (const OfferWidgetComponent* tile : _app.GetStage().FindAll<OfferWidgetComponent>()) {
    if (&tile->Handler() == &handler) {
      const Node& node = tile->GetNode();
      // The tile's position is taken relative to the strip. With a tile at 700 and a strip at 20
      // that is 500 wide, the strip scrolls by 700 - 20 - 250 = 430, and the tile then starts in
      // the middle of the strip.
      auto& strip = *_app.GetStage().Find<OffersWidgetsComponent>()->GetNode().FindDescendant<ScrollView>();
      // The strip may be wider than the screen, so scroll the tile into view.
      strip.ScrollBy(node.ToStage()(Point()).x - strip.GetNode().ToStage()(Point()).x -
                     strip.GetNode().Size(Width) / 2);
      // Lets the strip come to rest before the tap.
      _driver.Wait(0.5);
      _driver.Tap(node);
      return true;
    }
  }
  return false;
}

OfferPopup& OffersDriver::Open(const OfferHandler& handler) {
  // A steady clock, so that a change of the system time can't shorten or extend the wait.
  auto deadline = std::chrono::steady_clock::now() + UiDriver::Timeout;
  while (std::chrono::steady_clock::now() < deadline) {
    auto* popup = _app.GetStage().Find<OfferPopup>();
    // A popup that is completed doesn't block the way, so the tile can be tapped again.
    if (!popup || popup->IsCompleted()) {
      TapTile(handler);
    } else if (&popup->Handler() == &handler) {
      _driver.Wait(0.5);  // until the opening animation has ended
      return *popup;
    } else {
      // Another offer is in front. It is closed here, and the tile gets its turn in a later round.
      TapIfVisible(popup->GetNode(), "close");
    }
    _driver.Wait(0.1);
  }
  throw std::runtime_error("can't open the offer " + handler.OfferName());
}

void OffersDriver::Claim(const std::string& name, const std::function<void()>& inspect) {
  Scope& scope = *_app.GetStage().Find<OffersWidgetsComponent>()->GetScope();
  const OfferHandler& handler = *scope.Get<OffersService>().FindHandler(name);
  // The popup may close by itself during the claim, so it is held weakly and checked before each
  // later use.
  WeakRef<OfferPopup> popup(&Open(handler));
  // Must come before the tap, since a balance that already includes the reward would raise the
  // expectation. From 200 chips and a reward of 50, the expectation is 250.
  data::PlayerWallet expectedWallet = Balance();
  for (const data::ResourceData& reward : GetCurrentRewards(handler)) {
    (reward.Currency == data::Currency::Chips ? expectedWallet.Chips : expectedWallet.Tickets) += reward.Amount;
  }
  TapIfVisible(popup->GetNode(), "claim");
  // The first tap may already have closed the popup.
  if (popup) {
    TapIfVisible(popup->GetNode(), "claim");  // an impatient second tap must not pay twice
  }
  if (inspect) {
    _driver.Wait(2);
    inspect();
  }
  // Returns only when the client shows the expected balance, so the request below comes after the
  // payment has reached the client.
  FinishClaiming(popup, expectedWallet);
  // Asks the service once more, because a matching profile in the client doesn't prove that the
  // service has the same amounts.
  if (data::PlayerWallet actualWallet = Balance(); !AreSame(actualWallet, expectedWallet)) {
    throw std::runtime_error(fmt::format("after the offer {}, the player should have {}, but the service reports {}",
                                         name, Describe(expectedWallet), Describe(actualWallet)));
  }
}

/// Watches the ad if there is one, collects the reward, and closes the offer unless it closes by itself.
void OffersDriver::FinishClaiming(const WeakRef<OfferPopup>& popup, const data::PlayerWallet& expectedWallet) {
  auto& profile = _app.GetStage().Find<OffersWidgetsComponent>()->GetScope()->Get<PlayerProfileService>();
  auto deadline = std::chrono::steady_clock::now() + UiDriver::Timeout;
  while (std::chrono::steady_clock::now() < deadline) {
    // Waiting comes first in each round, which gives the previous tap time to take effect.
    _driver.Wait(0.5);
    // An open ad or reward is handled before the balance is looked at, so the function doesn't
    // return while one is still found on the stage.
    if (auto* ad = _app.GetStage().Root().FindDescendant<TestAd>()) {
      if (!ad->IsEnabled()) {  // the ad has ended
        TapIfVisible(ad->GetNode(), "close");
      }
    } else if (auto* reward = _app.GetStage().Find<ResourcesRewardPopup>()) {
      TapIfVisible(reward->GetNode(), "button");
    } else if (AreSame(profile.PlayerProfile().Wallet, expectedWallet)) {
      // The balance is right at this point, so only the popup can still be in the way.
      if (!popup || popup->IsCompleted()) {
        return;
      }
      TapIfVisible(popup->GetNode(), "close");
    }
  }
  throw std::runtime_error(fmt::format("the player's balance never became {}", Describe(expectedWallet)));
}

}  // namespace client
