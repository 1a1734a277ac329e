/*
 * Plays an offer through the interface and compares what it pays with what it promises. Take opens
 * the popup, adds the rewards in the offer's data to the balance that the service reports, and
 * taps to claim. FinishTaking then deals with ads, rewards and the popup until the client's own
 * wallet matches that sum, and Take asks the service once more. Open and FinishTaking give up
 * after Visitor::Patience and throw.
 */
#include "offers_visitor.h"

#include <fmt/format.h>

#include <chrono>

#include "economy/ads/test_ad.h"
#include "economy/wallet/resources_reward_popup.h"
#include "engine/ui/scroll.h"
#include "net/rest/methods/auth_server_methods.h"
#include "net/rest/server_methods.h"
#include "offers/offer_popup.h"
#include "offers/offer_widget_component.h"
#include "offers/offers_service.h"
#include "offers/offers_widgets_component.h"
#include "services/player/player_profile_service.h"

namespace client {

namespace {

// Gives null when the handler is for another response type, so RewardsOf can try one type after
// another.
template <class Response>
const Response* OfferOf(const OfferHandler& handler) {
  auto* typed = dynamic_cast<const OfferHandlerOf<Response>*>(&handler);
  return typed ? typed->Offer() : nullptr;
}

/// What an offer promises for now.
std::vector<data::ResourceData> RewardsOf(const OfferHandler& handler) {
  if (auto* daily = OfferOf<data::DailyBonusOfferResponse>(handler)) {
    // Only the first day that can be claimed counts. If there is none, nothing is promised, and
    // Take expects an unchanged wallet.
    auto today = std::ranges::find(daily->Days, true, &data::DailyBonusDayResponse::CanClaim);
    return today == daily->Days.end() ? std::vector<data::ResourceData>()
                                      : std::vector<data::ResourceData>(today->Rewards.begin(), today->Rewards.end());
  }
  if (auto* wheel = OfferOf<data::WheelOfFortuneOfferResponse>(handler)) {
    return {wheel->Reward};
  }
  if (auto* rewarded = OfferOf<data::RewardedOfferResponse>(handler)) {
    // at() throws if the league has no entry, so a gap in the data can't pass as an empty reward.
    return rewarded->AvailableRewards.at(rewarded->RewardsLeague);
  }
  if (auto* tickets = OfferOf<data::TicketsAdOfferResponse>(handler)) {
    return {
        {data::Currency::Tickets, tickets->Tiers.at(static_cast<std::size_t>(tickets->AvailableTierIndex.value()))}};
  }
  if (auto* welcome = OfferOf<data::WelcomeBackBonusOfferResponse>(handler)) {
    return {{data::Currency::Chips, welcome->ChipsReward}};
  }
  if (auto* help = OfferOf<data::BankruptOfferResponse>(handler)) {
    return {{data::Currency::Chips, help->ChipsReward}};
  }
  if (auto* aboutPlayer = OfferOf<data::NameAndAvatarOfferResponse>(handler)) {
    return {aboutPlayer->Reward};
  }
  return {};
}

std::string Describe(const data::PlayerWallet& wallet) {
  return fmt::format("{} chips and {} tickets", wallet.Chips, wallet.Tickets);
}

bool AreSame(const data::PlayerWallet& one, const data::PlayerWallet& other) {
  return one.Chips == other.Chips && one.Tickets == other.Tickets;
}

}  // namespace

data::PlayerWallet OffersVisitor::Balance() const {
  // Asks the service instead of reading the client's profile, so that Take can check one against
  // the other.
  auto task = _app.GetStage().Find<OffersWidgetsComponent>()->Home()->Get<ServerMethods>().Auth->GetCurrentPlayer();
  while (!task.IsDone()) {
    _visitor.Wait(0.01);
  }
  data::CurrentPlayer player = task.Result().Item;
  return {.Chips = player.Chips, .Tickets = player.Tickets};
}

bool OffersVisitor::TapShown(const Node& view, std::string_view name) {
  const Node* found = nullptr;  // the last one, as those of cards come before
  view.ForEachBelow<Button>([&](const Button& button) {
    // Hidden or disabled buttons don't count, so a result of false means that nothing was tapped.
    if (button.GetNode().Name() == name && button.GetNode().IsShown() && button.IsInteractable()) {
      found = &button.GetNode();
    }
  });
  if (found) {
    _visitor.Tap(*found);
  }
  return found;
}

bool OffersVisitor::TapTile(const OfferHandler& handler) {
  for (const OfferWidgetComponent* tile : _app.GetStage().FindAll<OfferWidgetComponent>()) {
    // Handlers are compared by address, so an equal copy would not find the tile.
    if (&tile->Handler() == &handler) {
      const Node& node = tile->GetNode();
      auto& strip =
          *_app.GetStage().Find<OffersWidgetsComponent>()->GetNode().FindBelow<Scroll>();  // wider than the screen
      // Brings the tile's origin to the middle of the strip. With the tile at 900, the strip at
      // 100 and a width of 600, it scrolls by 900 - 100 - 300 = 500.
      strip.ScrollBy(node.ToStage()(Point()).x - strip.GetNode().ToStage()(Point()).x -
                     strip.GetNode().Size(Width) / 2);
      _visitor.Wait(0.5);
      _visitor.Tap(node);
      return true;
    }
  }
  return false;
}

OfferPopup& OffersVisitor::Open(const OfferHandler& handler) {
  auto end = std::chrono::steady_clock::now() + Visitor::Patience;
  while (std::chrono::steady_clock::now() < end) {
    auto* popup = _app.GetStage().Find<OfferPopup>();
    // The result of TapTile is ignored, because an offer without a tile comes up by itself. If
    // another offer is in the way, this pass closes it and a later one tries again.
    if (!popup || popup->IsCompleted()) {
      TapTile(handler);
    } else if (&popup->Handler() == &handler) {
      _visitor.Wait(0.5);  // until it has come to rest
      return *popup;
    } else {
      TapShown(popup->GetNode(), "close");
    }
    _visitor.Wait(0.1);
  }
  throw std::runtime_error("nobody sees the offer " + handler.OfferName());
}

void OffersVisitor::Take(const std::string& name, const std::function<void()>& look) {
  Scope& scope = *_app.GetStage().Find<OffersWidgetsComponent>()->Home();
  const OfferHandler& handler = *scope.Get<OffersService>().FindHandler(name);
  Ref<OfferPopup> popup(&Open(handler));
  // Read before the tap, or the reward could already be in it. With 1000 chips and a reward of
  // 200, 1200 are due; being paid twice would leave 1400 and fail the last check.
  data::PlayerWallet due = Balance();
  for (const data::ResourceData& reward : RewardsOf(handler)) {
    (reward.Currency == data::Currency::Chips ? due.Chips : due.Tickets) += reward.Amount;
  }
  TapShown(popup->GetNode(), "claim");
  // The first tap may have ended the popup, so the reference is tested before it is used again.
  if (popup) {
    TapShown(popup->GetNode(), "claim");  // as some do who are in a hurry
  }
  if (look) {
    _visitor.Wait(2);
    look();
  }
  FinishTaking(popup, due);
  if (data::PlayerWallet paid = Balance(); !AreSame(paid, due)) {
    throw std::runtime_error(
        fmt::format("the offer {} should leave {}, and the service says {}", name, Describe(due), Describe(paid)));
  }
}

/// Sees the ad to its end, collects what there is, and closes the offer if it does not do so itself.
void OffersVisitor::FinishTaking(const Ref<OfferPopup>& popup, const data::PlayerWallet& due) {
  auto& profile = _app.GetStage().Find<OffersWidgetsComponent>()->Home()->Get<PlayerProfileService>();
  auto end = std::chrono::steady_clock::now() + Visitor::Patience;
  while (std::chrono::steady_clock::now() < end) {
    _visitor.Wait(0.5);
    if (auto* ad = _app.GetStage().Root().FindBelow<TestAd>()) {
      if (!ad->IsEnabled()) {  // it is over
        TapShown(ad->GetNode(), "close");
      }
    } else if (auto* reward = _app.GetStage().Find<ResourcesRewardPopup>()) {
      TapShown(reward->GetNode(), "button");
    } else if (AreSame(profile.PlayerProfile().Wallet, due)) {
      // Reached only with no ad and no reward popup on the stage and the wallet as it is due.
      // Until then the loop just waits.
      if (!popup || popup->IsCompleted()) {
        return;
      }
      TapShown(popup->GetNode(), "close");
    }
  }
  throw std::runtime_error(fmt::format("the player never has {}", Describe(due)));
}

}  // namespace client
